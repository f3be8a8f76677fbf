import type { MarkedPassage } from '@kavrix/request-reader'

import { wordsWithTagsIn } from '../english/grammar.ts'
import { tellingStemsIn } from '../english/words.ts'
import { clearlySaid } from './clearly-said.ts'
import type { Form } from './form.ts'
import { readOnce } from './kept.ts'
import { durationsIn } from './marked/durations.ts'
import { placesMarked } from './marked/film-parts.ts'
import { isLength, lengthNamed } from './marked/lengths.ts'
import { namesSeveral } from './number-meant.ts'
import type { Order } from './order.ts'
import { clipsOrdered, isAmongOthers, type OrderedClips, topicsIn } from './ordered-clips.ts'
import { readingOf } from './read-message.ts'
import type { Reading } from './reading.ts'
import { isSameSaid, NOTHING_SAID, withOrder } from './said.ts'
import { type AskedLength, LONGEST_CLIP_MS } from './words/asked-length.ts'
import { wantsOfMany } from './words/several-stories.ts'
import type { WantedTopic } from './words/topics.ts'

const NOTHING = { state: 'none' } as const
const FORMS: Form[] = ['summary', 'teaser', 'edit']
/** Of a number without a unit */
const USUAL_MS = { clips: 30_000, teaser: 10_000, summary: 120_000, edit: 600_000 }

const CLIPS = /\b(?:clips|shorts|reels|tiktoks)\b/i
/** "Turn it into a Reel" tells a shape, and not what is to be in it. */
const isOfShape = ({ text, looks, passages }: Reading): boolean =>
  looks.aspect !== undefined && passages.length === 0 && !namesSeveral(text)

/** "The best bits, 60 seconds in total" are one video. */
const isOfAllTogether = ({ text, passages }: Reading): boolean =>
  passages.some(
    (each) =>
      isLength(each) &&
      /^\W*(?:in )?(?:total|altogether|overall|all together)\b/i.test(
        text.slice(each.start + each.text.length),
      ),
  )

/** What it is to become, and what else. */
function formsIn(said: Reading, count = 1): Pick<Order, 'form' | 'beside'> {
  const { text, acts, subjects } = said
  if (!acts.includes('order')) return {}
  const [named, other] = FORMS.filter((form) => acts.includes(form))
  const isUnsaid = subjects.includes('unsaid') || isOfShape(said)
  if (!named && isUnsaid) return {}
  if (!named) return { form: count === 1 && isOfAllTogether(said) ? 'summary' : 'clips' }
  // "A summary, and 3 clips": the clips come first, but "the 3 best moments in one video" are none.
  if (count > 1 && CLIPS.test(text)) return { form: 'clips', beside: named }
  // Of a whole video that is to be shorter, the strongest parts are left.
  const isShorter = named === 'edit' && said.passages.some(isLength)
  return { form: isShorter ? 'summary' : named, beside: other }
}

/** "From the ferry onwards": when that is, only the film tells. */
const unplacedIn = (passages: MarkedPassage[]): string[] =>
  passages
    .filter((each) => tellingStemsIn(each.text).length > 0 && placesMarked([each]).length === 0)
    .flatMap(({ mark, text }) => (mark === 'from' || mark === 'leftOut' ? text : []))

/** No clip lasts longer than three minutes; how long "a third" is depends on the video. */
function lengthIn(passages: MarkedPassage[], form: Form = 'clips'): AskedLength | undefined {
  const lengths = passages.filter(isLength).filter(({ text }) => durationsIn(text).length > 0)
  const length = lengthNamed(lengths, USUAL_MS[form])
  return form === 'clips' && (length?.leastMs ?? 0) >= LONGEST_CLIP_MS ? undefined : length
}

const MORE =
  /^(?:(?:an)?others?|\d+ others)\b|\b(?:more|other|further) (?:clips?|ones?|shorts?|moments?|about|like)\b/i
const BEST_OF = /\bbest of\b/i
const isPerson = ({ phrase }: WantedTopic): boolean =>
  wordsWithTagsIn(phrase).at(-1)?.is('Actor', 'Pronoun') ?? false

/** A summary with the dog in it is about everything else, too, and "the best of the bee lady" is whatever she tells. */
function withinFilm(about: WantedTopic[], text: string): WantedTopic[] {
  const isBest = BEST_OF.test(text)
  const isAmong = isAmongOthers(text) || wantsOfMany(text)
  const isWithin = isBest || isAmong || /\b(?:mostly|especially)\b/i.test(text)
  return about
    .filter((topic) => !isBest || !isPerson(topic))
    .map((topic) => ({ ...topic, count: isWithin ? 1 : undefined }))
}

/**
 * "3 clips, what's the price?" wants them, too: of a mere question, no number is marked. And who asks if
 * there is anything for a school project has ordered nothing yet.
 */
function withOrdered(said: Reading): Reading {
  const { acts, passages } = said
  if (!acts.includes('order'))
    return passages.some(({ mark }) => mark === 'count')
      ? { ...said, acts: ['order', ...acts] }
      : said
  const isAsked = acts.every((act) => act === 'order' || act === 'ask') && acts.includes('ask')
  return isAsked && passages.length === 0 ? { ...said, acts: ['ask'] } : said
}

function orderOf(reading: Reading): Order {
  const said = clearlySaid(withOrdered(reading), NOTHING)
  const { passages } = said
  // Who only asks about the harbour wants no clip of it yet.
  const { told, count, about }: OrderedClips = said.acts.includes('order')
    ? clipsOrdered(said)
    : { about: [] }
  const { form, beside } = formsIn(said, told)
  const length = lengthIn(passages, form)
  return {
    said,
    form,
    beside,
    count: form && form !== 'clips' ? told : count,
    about: form === 'clips' || !form ? about : withinFilm(about, said.text),
    without: topicsIn(said, 'unwanted'),
    aside: [],
    doubted: unplacedIn(passages),
    length,
    credits: said.credits,
    places: placesMarked(passages),
    isMore: MORE.test(said.text),
    isPauseless: said.subjects.includes('tight'),
    isRetakeless: said.subjects.includes('takes'),
  }
}

/** "He got lost in Warsaw, and they want to see that. Also the concert": a sentence that adds something takes nothing away. */
const ADDING = /(?<=[.!?]\s+)(?=(?:also|and|plus)\b)/gi

function withTopicsBefore(reading: Reading): Reading {
  const { text, acts, passages } = reading
  const isWanted = ({ mark }: MarkedPassage): boolean => mark === 'wanted'
  const start = [...text.matchAll(ADDING)].at(-1)?.index ?? 0
  const isMissing = passages.some(isWanted) && passages.every((each) => each.start >= start)
  if (start === 0 || !acts.includes('order') || !isMissing) return reading
  const before = readingOf(text.slice(0, start), NOTHING)
  const added = before.acts.includes('order') ? before.passages.filter(isWanted) : []
  return { ...reading, passages: [...added, ...passages] }
}

function read(message: string): Order {
  const reading = withTopicsBefore(readingOf(message, NOTHING))
  const order = orderOf(reading)
  if (!reading.inDoubt) return order
  const { words, passages } = reading.inDoubt
  const other = orderOf({ ...reading, passages })
  const isSame =
    order.count === other.count &&
    isSameSaid(withOrder(NOTHING_SAID, order), withOrder(NOTHING_SAID, other))
  return isSame ? order : { ...order, inDoubt: words }
}

export const firstOrderOf = readOnce(read)
