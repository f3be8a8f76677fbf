import type { MarkedPassage } from '@kavrix/request-reader'

import { tellingStemsIn } from '../english/words.ts'
import { clearlySaid } from './clearly-said.ts'
import type { Form } from './form.ts'
import { readOnce } from './kept.ts'
import { countNamed } from './marked/counts.ts'
import { durationsIn } from './marked/durations.ts'
import { type Place, placesNamed } from './marked/film-parts.ts'
import { isLength, lengthNamed } from './marked/lengths.ts'
import { type Share, sharesIn } from './marked/shares.ts'
import type { Order } from './order.ts'
import { readingOf } from './read-message.ts'
import type { Reading } from './reading.ts'
import { isSameSaid, NOTHING_SAID, withOrder } from './said.ts'
import { topicNamed, topicPhraseOf } from './topic-phrases.ts'
import { type AskedLength, LONGEST_CLIP_MS } from './words/asked-length.ts'
import { isMood } from './words/moods.ts'
import type { AskedTopic, WantedTopic } from './words/topics.ts'

const NOTHING = { state: 'none' } as const
const FORMS: Form[] = ['summary', 'teaser', 'edit']
/** Of a number without a unit */
const USUAL_MS = { clips: 30_000, teaser: 10_000, summary: 120_000, edit: 600_000 }

const textsOf = (passages: MarkedPassage[], ...marks: MarkedPassage['mark'][]): string[] =>
  passages.filter(({ mark }) => marks.includes(mark)).map(({ text }) => text)

const topicsIn = (passages: MarkedPassage[], mark: MarkedPassage['mark']): AskedTopic[] =>
  textsOf(passages, mark)
    .map((text) => topicNamed(topicPhraseOf(text)))
    .filter(({ stems }) => stems.length > 0)

const sumOf = (numbers: number[]): number => numbers.reduce((sum, number) => sum + number, 0)

/** "2 about the roof, 3 about the cellar", or "3 about the cellar, one of them about the dog" */
function withShares(topics: AskedTopic[], all: Share[], count = 0): WantedTopic[] {
  const sum = sumOf(all.map((share) => share.count))
  const shares = all.filter((share) => sum <= count || count === 0 || share.count < count)
  return topics.map((topic) => {
    const share = shares.find(({ phrase }) => topicPhraseOf(phrase) === topic.phrase)
    const isOfSome = sum < count || shares.length < all.length
    return share ? { ...topic, count: share.count, ...(isOfSome && { isOfSome }) } : topic
  })
}

const SEVERAL = /\b(?:clips|shorts|reels|tiktoks|moments|highlights|videos|bits|parts)\b/i
const CLIPS = /\b(?:clips|shorts|reels|tiktoks)\b/i
/** "Turn it into a Reel" tells a shape, and not what is to be in it. */
const isOfShape = ({ text, looks, passages }: Reading): boolean =>
  looks.aspect !== undefined && passages.length === 0 && !SEVERAL.test(text)

/** What it is to become, and what else. */
function formsIn(said: Reading, count = 1): Pick<Order, 'form' | 'beside'> {
  const { text, acts, subjects } = said
  if (!acts.includes('order')) return {}
  const [named, other] = FORMS.filter((form) => acts.includes(form))
  const isUnsaid = subjects.includes('unsaid') || isOfShape(said)
  if (!named) return { form: isUnsaid ? undefined : 'clips' }
  // "A summary, and 3 clips": the clips come first, but "the 3 best moments in one video" are none.
  const isOfClips = count > 1 && CLIPS.test(text)
  return isOfClips ? { form: 'clips', beside: named } : { form: named, beside: other }
}

/** "2 more about bread" are two where there are none yet. */
const NUMBERS = new Set<MarkedPassage['mark']>(['count', 'some', 'further'])

const countOf = (numbers: MarkedPassage[]): number =>
  sumOf(numbers.flatMap(({ text }) => countNamed(text) ?? []))

/** How many clips there are to be, as far as anybody can tell. */
function countIn({ text, subjects, passages }: Reading): number | undefined {
  const isOfTopic = (passage: MarkedPassage): boolean =>
    passages[passages.indexOf(passage) + 1]?.mark === 'wanted'
  // "3 about the bakery, one of them about the oven" are three.
  const hasTotal = passages.some(({ mark }) => mark === 'count')
  const isPart = (each: MarkedPassage): boolean =>
    (hasTotal && each.mark === 'some' && isOfTopic(each)) ||
    /^ of (?:them|these|those|which)\b/i.test(text.slice(each.start + each.text.length))
  const numbers = passages
    .filter(({ mark }) => NUMBERS.has(mark))
    .filter((each, at) => at === 0 || !isPart(each))
  const totals = numbers.filter((number) => !isOfTopic(number))
  const [each] = textsOf(passages, 'each')
  const topics = textsOf(passages, 'wanted').length
  // "One for each animal: goats, bees, dog", "one for each speaker, there are 4"
  if (each && topics > 1) return (countNamed(each) ?? 1) * topics
  if (each) return totals.length > 0 ? countOf(totals.slice(-1)) : undefined
  // "5 upright ones and 1 wide one", "2 for TikTok, 1 for YouTube", but "10 clips? No, 3" and "between 3 and 5"
  const isFurther = ({ start, text: { length } }: MarkedPassage): boolean => {
    const [before, behind] = [text.slice(0, start), text.slice(start + length)]
    return (
      /(?<!\bbetween \S+ )\band $/i.test(before) ||
      (before.endsWith(', ') && /^ for (?!all|every)/i.test(behind))
    )
  }
  const told = countOf(totals.slice(totals.findLastIndex((each) => !isFurther(each))))
  // "The bit from 3:00 to 4:30"
  const parts = placesIn(passages).filter(isOfClipLength).length
  return told || countOf(numbers) || (subjects.includes('single') ? 1 : parts || undefined)
}

const isOfClipLength = ({ from, to, isOut }: Place): boolean =>
  !isOut && from.share === to.share && to.ms - from.ms <= LONGEST_CLIP_MS

function placesIn(passages: MarkedPassage[]): Place[] {
  const together = textsOf(passages, 'from', 'leftOut').join('; ')
  return passages.flatMap(({ mark, text }) =>
    mark === 'from' || mark === 'leftOut' ? placesNamed(text, mark === 'leftOut', together) : [],
  )
}

/** "From the ferry onwards": when that is, only the film tells. */
const unplacedIn = (passages: MarkedPassage[]): string[] =>
  passages
    .filter((each) => tellingStemsIn(each.text).length > 0 && placesIn([each]).length === 0)
    .flatMap(({ mark, text }) => (mark === 'from' || mark === 'leftOut' ? text : []))

/** No clip lasts longer than three minutes; how long "a third" is depends on the video. */
function lengthIn(passages: MarkedPassage[], form: Form = 'clips'): AskedLength | undefined {
  const lengths = passages.filter(isLength).filter(({ text }) => durationsIn(text).length > 0)
  const length = lengthNamed(lengths, USUAL_MS[form])
  return form === 'clips' && (length?.leastMs ?? 0) >= LONGEST_CLIP_MS ? undefined : length
}

const MORE =
  /^(?:(?:an)?others?|\d+ others)\b|\b(?:more|other|further) (?:clips?|ones?|shorts?|moments?|about|like)\b/i
/** A summary with the dog in it is about everything else, too. */
const WITHIN =
  /\b(?:be|is|are) in (?:it|there)\b|\binclud\p{L}*|\b(?:has|have|needs?) to be\b|\bmust be\b|\bmostly\b|\bespecially\b/iu

/** "3 clips, what's the price?" wants them, too: of a mere question, no number is marked. */
const withOrdered = (said: Reading): Reading =>
  said.passages.some(({ mark }) => mark === 'count') && !said.acts.includes('order')
    ? { ...said, acts: ['order', ...said.acts] }
    : said

function orderOf(reading: Reading): Order {
  const { said, unclear, isBesideWhole } = clearlySaid(withOrdered(reading), NOTHING)
  const { passages } = said
  const count = countIn(said)
  const { form, beside } = formsIn(said, count)
  const length = lengthIn(passages, form)
  const wanted = topicsIn(passages, 'wanted')
  return {
    said,
    // A whole video that is to be shorter is summed up.
    form: form === 'edit' && length ? 'summary' : form,
    beside: beside ?? (isBesideWhole ? 'summary' : undefined),
    count,
    about:
      form === 'summary' && WITHIN.test(said.text)
        ? wanted.map((topic) => ({ ...topic, isOfSome: true }))
        : withShares(wanted, sharesIn(passages), count),
    without: topicsIn(passages, 'unwanted'),
    unclear,
    doubted: unplacedIn(passages),
    length,
    credits: said.credits,
    places: placesIn(passages),
    isMore: MORE.test(said.text),
    isPauseless: said.subjects.includes('tight'),
    isRetakeless: said.subjects.includes('takes'),
    tastes: textsOf(passages, 'other').filter(isMood),
  }
}

function read(message: string): Order {
  const reading = readingOf(message, NOTHING)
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
