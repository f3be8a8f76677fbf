import { certainly } from './marked/passages.ts'
import type { Reading } from './reading.ts'
import { type Looks, looksIn } from './words/looks.ts'
import { inEnglish } from './words/own-sentences.ts'

/** What one of the assistant's own buttons says, or somebody in words that leave no doubt. */
export type OwnReply = Partial<Pick<Reading, 'acts' | 'subjects' | 'passages' | 'isAgain'>> & {
  looks?: Partial<Looks & { color: string }>
}

const COLOR = /^I want this colou?r: (#[\da-f]{6})$/i
const STYLE = /^(?:Use the \w+|You pick the) style$/
const COUNT = /^(?:Make )?(\d+) clips?(?: of the best moments?)?$/
const AGAIN =
  /^\W*(?:prepare the same brief again\b|(?:please )?(?:make|do) (?:it|that|this|them) again(?:,? please)?\W*$)/i
const REPLIES: Record<string, OwnReply> = {
  'Edit it into one video': { acts: ['order', 'edit'] },
  'Make a teaser': { acts: ['order', 'teaser'] },
  'A fast one, please': { looks: { level: 'basic' } },
  'A professional one, please': { looks: { level: 'advanced' } },
}

/** What the assistant's own buttons say needs no reader. */
export function ownReplyIn(message: string): OwnReply | undefined {
  const text = inEnglish(message).trim()
  if (Object.hasOwn(REPLIES, text)) return REPLIES[text]
  if (STYLE.test(text)) return { looks: { family: looksIn(text).family ?? 'auto' } }
  if (AGAIN.test(text)) return { acts: ['go'], isAgain: true }
  const [, color] = COLOR.exec(text) ?? []
  if (color) return { looks: { color: color.toUpperCase() } }
  const [, count] = COUNT.exec(text) ?? []
  return count ? { acts: ['change', 'clips'], passages: [certainly('count', count)] } : undefined
}
