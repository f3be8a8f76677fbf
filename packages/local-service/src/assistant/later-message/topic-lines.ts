import { tellingStemsIn } from '../../english/words.ts'
import {
  askedOf,
  type AskedTopic,
  countNamed,
  type Form,
  type LaterReading,
  type MarkedPassage,
  namesBrand,
  type PlanLine,
  topicNamed,
  topicPhraseOf,
} from '../../requests/index.ts'
import { furtherIn } from './clip-count.ts'
import { type Marked, markedIn } from './marked.ts'
import { shareLineOf, sharesIn } from './topic-shares.ts'

/** "And shoes", "put the dog in too", "you forgot the cake" */
export const ADDING =
  /^\W*(?:and|also|plus)\b|\btoo(?=\s*(?:$|[.,!?;:)]|please|pls|and))|\b(?:also|as well|add|include|put|somewhere|forgot|missed|missing|left out|be in (?:it|there)|keep [^.!?]{1,40} in)\b/i
/** "Grandpa's speech has to be in there, too", "swap that one for the candles" */
const MUST =
  /\b(?:has|have|needs?|ought) to be (?:in|there)\b|\bmust be (?:in|there|one)\b|\b(?:forgot|forgotten|missed|missing|left out)\b|\b(?:swap|exchange|replace) (?:that|this) one\b/i
/** "Only the safety part", "the wedding instead" */
const ALONE_BEFORE = /\b(?:only|just|rather|nothing but)\b[^.!?]{0,16}$/i
const ALONE = /\b(?:instead|alone|nothing else)\b|\bonly\s*(?:[.,!?]|$)/i
/** "Anything is fine", "just the best bits" */
const ANYTHING =
  /\b(?:anything(?! (?:about|where|with|on|to do|that|from|of|like|she|he|they|i)\b)|whatever|highlights|(?:best|strongest|main|most \p{L}+) (?:bits|parts|moments|points|passages|scenes))\b/iu
/** "A summary of the whole interview" */
const ALL_OF_IT = /\b(?:whole|entire|all of it)\b/i

const isSame = (phrase: string, { stems }: AskedTopic): boolean => {
  const said = topicNamed(phrase).stems
  return said.length > 0 && said.every((stem) => stems.includes(stem))
}

/** Of "knee surgery" and "recovery", "the surgery" is the first. */
export const oneOfSeveral = (phrase: string, known: AskedTopic[]): string | undefined =>
  known.length > 1 ? known.find((topic) => isSame(phrase, topic))?.phrase : undefined

/** "3" and "it" name nothing. */
export const isTelling = (phrase: string): boolean =>
  tellingStemsIn(phrase).some((stem) => /\p{L}|\d{3}/u.test(stem))

const OPEN: PlanLine = ['About', 'anything']

/** What somebody plans, and what a message is to do to it. */
type Planned = {
  request: string
  /** How many clips there are so far. */
  count?: number
  isOfNewClips: boolean
  form: Form
  isOtherForm: boolean
}

/** "One more, about the leaf": those that are planned keep their topic. */
function furtherLinesOf(phrase: string, marked: Marked, { request, count }: Planned): PlanLine[] {
  const share = { count: furtherIn(marked) ?? 1, phrase }
  const [topic, ...others] = askedOf(request).wanted
  if (!topic) return [shareLineOf('Some about', share)]
  const isCounted = topic.count !== undefined || others.length > 0 || !count
  const own = isCounted ? [] : [shareLineOf('Clips about', { count, phrase: topic.phrase })]
  return [...own, shareLineOf('Clips about', share)]
}

/** "2 about the roof and 3 about the cellar", "one of them about the dog" */
function shareLinesOf(passages: MarkedPassage[], planned: Planned): PlanLine[] | undefined {
  const { request, isOfNewClips } = planned
  const known = askedOf(request).wanted
  const shares = sharesIn(passages)
  // "3, and one of them about the dog"
  const isOfAll = passages.some(({ mark }) => mark === 'some')
  const totals = passages.flatMap(({ mark, text }) =>
    isOfAll && mark === 'count' ? (countNamed(text, planned.count) ?? []) : [],
  )
  const count = totals.at(-1) ?? planned.count ?? 1
  const [share, ...others] = shares
  if (!share || (others.length === 0 && isOfNewClips)) return undefined
  if (others.length === 0 && share.count < count && known.length <= 1)
    return [shareLineOf('Some about', share)]
  const isKnown = shares.some(({ phrase }) => known.some((topic) => isSame(phrase, topic)))
  const lines = shares.map((each) => shareLineOf('Clips about', each))
  return isKnown ? lines : [OPEN, ...lines]
}

/** Another topic takes the place of the old one, unless it is added. */
function newLinesOf(said: LaterReading, wanted: string[], planned: Planned, isExchanged: boolean) {
  const { text, passages } = said
  const { count = 1, isOfNewClips, form } = planned
  const isAlone =
    ALONE.test(text) ||
    passages.some(({ mark, start }) => mark === 'wanted' && ALONE_BEFORE.test(text.slice(0, start)))
  const isMust = MUST.test(text) && count > wanted.length && !isOfNewClips
  // A summary goes on showing everything else, unless it is to be about that alone.
  const isOfSome = form === 'clips' ? isMust : !isAlone
  const isAdded = isExchanged || (!isOfNewClips && (isOfSome || ADDING.test(text)))
  const lines = wanted.map((phrase): PlanLine => [
    isOfSome ? 'One of them about' : 'With',
    topicPhraseOf(phrase),
  ])
  return isAdded ? lines : [OPEN, ...lines]
}

const lettersOf = (phrase: string): string => topicPhraseOf(phrase).replaceAll(/\P{L}/gu, '')
/** "The warmup" is "the warm up". */
const isSpeltAlike = (phrase: string, topic: AskedTopic): boolean =>
  lettersOf(phrase) === lettersOf(topic.phrase)

/** "The questions back in" are those that were to stay out. */
const backIn = (phrase: string, barred: AskedTopic[]): string => {
  const known = phrase.replace(/ back(?: in)?$/i, '')
  return (
    barred.find((topic) => isSame(known, topic) || isSpeltAlike(known, topic))?.phrase ?? phrase
  )
}

/** What a plan is about from now on. */
export function topicLinesOf(said: LaterReading, planned: Planned): PlanLine[] {
  const { text, passages, subjects } = said
  const { request, isOfNewClips, form, isOtherForm } = planned
  const marked = markedIn(said)
  const [wanted, unwanted] = [marked('wanted'), marked('unwanted')].map((phrases) =>
    // "Use my brand" is no topic.
    phrases.filter((phrase) => isTelling(phrase) && !(namesBrand(text) && namesBrand(phrase))),
  ) as [string[], string[]]
  const { wanted: known, barred } = askedOf(request)
  const without = unwanted.map((phrase): PlanLine => [
    'Without',
    oneOfSeveral(phrase, known) ?? topicPhraseOf(phrase),
  ])
  const isOfAnything = wanted.every((phrase) => ANYTHING.test(phrase)) && ANYTHING.test(text)
  const isOfAll = wanted.length === 0 && isOtherForm && ALL_OF_IT.test(text)
  if (isOfAnything || isOfAll) return [OPEN, ...without]
  // What comes first or last changes neither clips nor a teaser.
  const isOfOrder = subjects.includes('sequence') && form !== 'summary'
  if (wanted.length === 0 || isOfOrder) return without

  const shared = form === 'clips' ? shareLinesOf(passages, planned) : undefined
  if (shared) return [...without, ...shared]
  if (marked('further').length > 0 && !isOfNewClips && form === 'clips')
    return [...without, ...furtherLinesOf(wanted[0]!, marked, planned)]
  // Of several topics, "forget the dog, do winter instead" keeps the others.
  const isExchanged = unwanted.some((phrase) => oneOfSeveral(phrase, known))
  const named = wanted.map((phrase) => backIn(phrase, barred))
  return [...without, ...newLinesOf(said, named, planned, isExchanged)]
}
