import type { Passage, Understanding } from '@kavrix/request-reader'

import { wordsWithTagsIn } from '../../english/grammar.ts'
import { stemOf, wordsIn } from '../../english/words.ts'
import type { GrammarReading } from '../grammar/grammar-reading.ts'
import type { AskedTopic, WantedTopic } from '../words/topics.ts'
import { introducedIn, withName } from './introductions.ts'
import { isMention } from './mentions.ts'
import { isOfSome, isWithin } from './partial-topics.ts'
import { asSaid } from './said-sides.ts'
import { isListed, isNamedIn, isSame, NAMELESS, topicIn } from './topic-passages.ts'
import { isClearBetween, shareAgainst, type Side } from './topic-sides.ts'

type ToldTopics = {
  about: WantedTopic[]
  without: AskedTopic[]
  /** Nobody can tell whether these are to be in it or to stay out. */
  unclear: AskedTopic[]
}

/** "He goes on and on about taxes, cut that": here it is asked even if both readers agree. */
const CONTESTED = 0.35
/** Less likely ones are only told to be left aside. */
const LIKELY = 0.5
const SURE = 0.7
/** What only the grammar takes for a topic has to be likelier than the first, and its opposite less than the second. */
const FOUNDED = [0.3, 0.1] as const

type Known = { topic: WantedTopic; side: Side }
type Told = Known & { isClear: boolean }

/** "Cut out the part about the price, so I can play it" may want that part, or the rest. */
const TAKEN_OUT =
  /\b(?:cut|take|pull) (?:[^.!?,]{1,40} )?out\b[^.!?]*\b(?:so (?:that )?(?:i|we|they) can|for (?:me|us|my|our)|to (?:show|play|post|send|share|use)|and (?:send|post|share))\b/i

/** "Our visit at the next parents' evening" is about the visit. */
const OCCASION =
  /.\b(?:at|for|during) (?:the|our|my|your|a|next)\b[^.!?]*\b(?:evening|night|meeting|party|assembly|birthday|school|club|conference|dinner|lunch|wedding|event|fair|service|course)$/i

/** "Getting up early" tells more than "getting up", and "the christmas story" more than "christmas". */
function fullerOf(known?: WantedTopic, told?: AskedTopic): WantedTopic | undefined {
  if (!known || !told || OCCASION.test(known.phrase)) return told ?? known
  return wordsIn(told.phrase).length > wordsIn(known.phrase).length ? { ...known, ...told } : known
}

/** "The part where the guest talks" is about no "the guest talks". */
function asClause(topic: WantedTopic | undefined, before: string): WantedTopic | undefined {
  const isBehindWhere = /\b(?:where|when) $/i.test(before)
  if (!topic || !isBehindWhere || /^(?:where|when) /i.test(topic.phrase)) return topic
  const isClause = wordsWithTagsIn(topic.phrase).some((word) =>
    word.is('PresentTense', 'PastTense'),
  )
  return isClause ? { ...topic, phrase: `where ${topic.phrase}` } : topic
}

/** What the grammar knows under the same name, or else the words themselves. */
function toldIn(passage: Passage, text: string, known: Known[], cut: AskedTopic[]): Told[] {
  const side = passage.part as Side
  const before = text.slice(0, passage.start)
  const after = text.slice(before.length + passage.text.length)
  if (isMention(passage, before, after)) return []
  const isTakenOut = TAKEN_OUT.test(text)
  const near = known.filter(({ topic }) => isNamedIn(topic, passage))
  const gone = near.filter(({ topic }) => cut.includes(topic))
  if (gone.length > 0 && !isTakenOut) return gone.map((each) => ({ ...each, isClear: true }))
  const same = near.filter(({ topic }) => isSame(topic, passage))
  const isAgreed = near.some((each) => each.side === side) && !(isTakenOut && side === 'unwanted')
  const alike = same.filter((each) => each.side === side)
  const isContested = side === 'wanted' && shareAgainst(passage) > CONTESTED
  // In a list, "Maria and the coffee" is one.
  const isWhole = (each: Known): boolean =>
    each.side === side && each.topic.phrase.includes(passage.text)
  const own = near.length === 1 ? (alike[0] ?? same[0] ?? near.find(isWhole)) : undefined
  const topic = asClause(fullerOf(own?.topic, topicIn(withName(passage, text))), before)
  if (isAgreed && topic) return [{ topic, side, isClear: !isContested }]

  const isOpposed = near.some((each) => each.side !== side)
  const isClear =
    !(isTakenOut && side === 'unwanted') && isClearBetween(before, after, passage, isOpposed)
  const isAsked = passage.likelihood >= LIKELY
  return topic && (isClear || isAsked) ? [{ topic, side, isClear }] : []
}

/** "No jokes" and "start with a question" tell how it is to be, and not what it is about. */
const isOfManner = (passage: Passage, { wishes }: Understanding): boolean =>
  wishes.some(
    (wish) =>
      (wish.manner === 'other' || wish.manner === 'length') &&
      isWithin(passage, wish) &&
      wish.likelihood > passage.likelihood + passage.contrary,
  )

/** "Where he talks about family: his father, the goat and the bees" is about these. */
const isHeading = (text: string, passages: Passage[], at: number): boolean => {
  const [{ start }, next, other] = passages.slice(at) as [Passage, Passage?, Passage?]
  if (!next || !other || /[.!?\n]/.test(text.slice(start, other.start))) return false
  const isList = /\blists? $/i.test(text.slice(0, start))
  return isList || /^[^,]*:\s*$/.test(text.slice(start, next.start))
}

/** What is not clear alone is meant like its neighbour in a list. */
function asInLists(text: string, passages: Passage[], told: Told[][]): Told[] {
  const clearAt = (at: number): Told | undefined => told[at]?.find(({ isClear }) => isClear)
  return told.flatMap((each, at) => {
    const beside =
      (isListed(text, passages, at) ? clearAt(at - 1) : undefined) ??
      (isListed(text, passages, at + 1) ? clearAt(at + 1) : undefined)
    return each.map((one) => (one.side === beside?.side ? { ...one, isClear: true } : one))
  })
}

/** A topic that is named twice is one. */
const withoutRepeated = (told: Told[]): Told[] =>
  told.filter(
    ({ topic, side }, at) =>
      !told.some(
        (other, place) =>
          other.side === side &&
          place !== at &&
          topic.stems.every((stem) => other.topic.stems.includes(stem)) &&
          (place < at || other.topic.stems.length > topic.stems.length),
      ),
  )

/** "Dog or no dog": whoever says both has to be asked. */
const asContradicted = (told: Told[]): Told[] =>
  told.map((each) => ({
    ...each,
    isClear:
      each.isClear &&
      !told.some(
        ({ topic, side }) =>
          side !== each.side && topic.stems.join(' ') === each.topic.stems.join(' '),
      ),
  }))

/** "Goals 1, 2 and 3" */
const isNumber = ({ topic }: Known): boolean => /^\d+$/.test(topic.phrase)

/** Whether what only the grammar takes for a topic may be one. */
function isFounded({ topic, side }: Known, { likelihoodOf, wishes }: Understanding): boolean {
  const isNamed = (word: string): boolean => topic.stems.includes(stemOf(word))
  const isManner = wishes.some(
    ({ manner, text }) => manner !== 'some' && wordsIn(text).some((word) => isNamed(word)),
  )
  // Of a very long text, the networks read only the start and the end.
  if (likelihoodOf('none', isNamed) === 0) return true
  const [least, most] = FOUNDED
  const opposite = side === 'wanted' ? 'unwanted' : 'wanted'
  return !isManner && likelihoodOf(side, isNamed) >= least && likelihoodOf(opposite, isNamed) < most
}

/**
 * The grammar knows what people usually say, the reader what they mean. Where the two differ, the
 * reader counts if it is sure.
 */
export function topicsTold(
  text: string,
  understanding: Understanding,
  { about, without, cut }: Pick<GrammarReading, 'about' | 'without' | 'cut'>,
): ToldTopics {
  const topics = understanding.passages
    .filter((passage) => passage.part !== 'count' && !isOfManner(passage, understanding))
    .map((passage) => asSaid(passage, text))
  const headings = topics.filter((_, at) => isHeading(text, topics, at))
  const passages = topics.filter((passage) => !headings.includes(passage))
  const known: Known[] = [
    ...about.map((topic) => ({ topic, side: 'wanted' as const })),
    ...without.map((topic) => ({ topic, side: 'unwanted' as const })),
  ]
  const told = passages.map((passage) => {
    const named = toldIn(passage, text, known, cut)
    if (passage.part !== 'wanted' || !isOfSome(text, passage, understanding)) return named
    // Nobody has to ask about what is to be the last thing in it.
    const isSure = understanding.wishes.some(
      (wish) => wish.manner === 'some' && wish.likelihood >= SURE && isWithin(passage, wish),
    )
    return named.map(({ topic, side, isClear }) => ({
      side,
      topic: { ...topic, count: undefined, isOfSome: true },
      isClear: isClear || isSure,
    }))
  })
  const others = known.filter(
    (each) =>
      !topics.some((passage) => isNamedIn(each.topic, passage)) &&
      !NAMELESS.test(each.topic.phrase) &&
      (isNumber(each) || isFounded(each, understanding)),
  )
  const all = asContradicted(
    withoutRepeated([
      ...asInLists(text, passages, told),
      ...others.map((each) => ({ ...each, isClear: true })),
    ]),
  )
  const topicsOf = (asked: Side): AskedTopic[] =>
    all.flatMap(({ topic, side, isClear }) => (isClear && side === asked ? topic : []))
  const unclear = all.filter(({ isClear }) => !isClear).map(({ topic }) => topic)
  const wanted = topicsOf('wanted')
  const introduced = wanted.length > 0 ? undefined : introducedIn(text)
  return {
    about: introduced ? [introduced] : wanted,
    without: topicsOf('unwanted'),
    unclear: unclear.filter(
      ({ phrase }, at) => unclear.findIndex((other) => other.phrase === phrase) === at,
    ),
  }
}
