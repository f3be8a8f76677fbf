import type { Act, MarkedPassage, Subject } from '@kavrix/request-reader'

import type { Form } from './form.ts'
import type { Looks } from './words/looks.ts'
import { inEnglish } from './words/own-sentences.ts'

/** What one of the assistant's own buttons says, or somebody in words that leave no doubt. */
export type OwnReply = {
  acts: Act[]
  subjects: Subject[]
  passages: MarkedPassage[]
  looks: Partial<Looks & { color: string }>
  form?: Form
  count?: number
  /** The same plan is wanted once more, whether it was carried out or not. */
  isAgain?: boolean
}

const COLOR = /^I want this colou?r: (#[\da-f]{6})$/i
const COUNT = /^(?:Make )?(\d+) clips?(?: of the best moments?)?$/
const OFFER = /^1 clip from ([\d:]+ to [\d:]+)$/
/** "Oh, never mind", and nothing else */
const END =
  /^\W*(?:(?:please|actually|ok|oh|no|just)\b[\s,]*)*(?:cancel|stop|abort|never ?mind|forget|no more(?: clips)?)(?: (?:it|that|this|about it))?(?:,? (?:please|thanks|that's enough))*\W*$/i
const AGAIN =
  /^\W*(?:prepare the same brief again\b|(?:please )?(?:make|do) (?:it|that|this|them) again(?:,? please)?\W*$)/i
const FORMS: Record<string, Form> = {
  'Edit it into one video': 'edit',
  'Make a teaser': 'teaser',
}
const LOOKS: Record<string, Partial<Looks>> = {
  'A fast one, please': { level: 'basic' },
  'A professional one, please': { level: 'advanced' },
  'Use the minimal style': { family: 'minimal' },
  'Use the bold style': { family: 'bold' },
  'Use the informative style': { family: 'info' },
  'Use the elegant style': { family: 'elegant' },
  'Use the fun style': { family: 'fun' },
  'Use the aesthetic style': { family: 'aesthetic' },
  'You pick the style': { family: 'auto' },
}

const passage = (mark: MarkedPassage['mark'], text: string): MarkedPassage => ({
  mark,
  text,
  start: 0,
  likelihood: 1,
  contrary: 0,
})

/** What the assistant's own buttons say needs no reader. */
export function ownReplyIn(message: string): OwnReply | undefined {
  const text = inEnglish(message).trim()
  const plain: OwnReply = { acts: ['change'], subjects: [], passages: [], looks: {} }
  if (AGAIN.test(text)) return { ...plain, acts: ['go'], isAgain: true }
  if (Object.hasOwn(LOOKS, text)) return { ...plain, looks: LOOKS[text]! }
  if (END.test(text)) return { ...plain, acts: ['chat'], subjects: ['stop'] }
  if (Object.hasOwn(FORMS, text)) return { ...plain, acts: ['order'], form: FORMS[text] }
  const [, color] = COLOR.exec(text) ?? []
  if (color) return { ...plain, looks: { color: color.toUpperCase() } }
  const [, place] = OFFER.exec(text) ?? []
  const [, count = place && '1'] = COUNT.exec(text) ?? []
  if (!count) return undefined
  const passages = [passage('count', count), ...(place ? [passage('from', place)] : [])]
  return { ...plain, form: 'clips', count: Number(count), passages }
}
