import type { Passage } from '@kavrix/request-reader'

import { wordsWithTagsIn } from '../../english/grammar.ts'
import { stemOf, tellingStemsIn as stemsOf } from '../../english/words.ts'
import { type AskedTopic, topicOf } from '../words/topics.ts'

/** "The christmas story" is Christmas. */
const HOLDERS = new Set(
  'story part bit stuff thing section scene moment passage one'.split(' ').map(stemOf),
)
/** "Wrong story" names none, "political stories" may. */
const LEAST_OF_ADJECTIVE = 0.8
const SOMEBODY = /^(?:i|we|you|he|she|it|they)\b/i
/** "Wasps, stings or mud" */
const JOINT = /^[\s,;/•&+]*(?:(?:and|or|nor|plus)\s+)?(?:(?:no|any)\s+)?$/i

export const isNamedIn = ({ stems }: AskedTopic, { text }: Passage): boolean =>
  stemsOf(text).some((stem) => stems.includes(stem))

/** Whether both name the same: "the oven" and "the broken oven". */
export function isSame({ stems, details = [] }: AskedTopic, { text }: Passage): boolean {
  const said = stemsOf(text)
  const all = [...stems, ...details]
  const shared = all.filter((stem) => said.includes(stem))
  const isWhole = all.every((stem) => said.includes(stem) || HOLDERS.has(stem))
  return isWhole && shared.length > 0 && said.length - shared.length <= 1
}

/** "The one with the dog", "everything bar politics" */
const HOLDER =
  /^(?:(?:the )?(?:one|bit|part|story|thing) (?:with|about|of|where|when)|bar|with|about|of) /i
/** "Each with the story and then the lesson" names neither. */
export const NAMELESS =
  /^(?:in )?the (?:whole|entire) (?:interview|video|recording|talk)$|^(?:the |a |an |his |her |every )?(?:lesson|following|preference|missing|story|stories|answer|point|topic|moral|punchline|subject|section|chapter|message)s?$|^(?:level )?[abc][12]$|^what (?:i|we|you) (?:love|like|enjoy|want|need|prefer)$/i

/** "The part about Martin, I think" */
const THINKING = /,? i (?:think|guess|believe|suppose)$/i

const OPEN_END = / (?:at|for|on|in|of|with|to|from)(?: the)?$/i

export function topicIn({ part, text: said, likelihood }: Passage): AskedTopic | undefined {
  const text = said.replace(HOLDER, '').replace(THINKING, '').replace(OPEN_END, '')
  if (NAMELESS.test(text)) return undefined
  const words = wordsWithTagsIn(text)
  const isAdjective = words.every((word) => word.is('Adjective'))
  if (isAdjective && part === 'wanted' && likelihood < LEAST_OF_ADJECTIVE) return undefined
  const topic = topicOf(words, true)
  if (topic) return SOMEBODY.test(text) ? { ...topic, phrase: `where ${topic.phrase}` } : topic
  // "How she got started" is told in other words: as a whole, it is the stem of none.
  const isQuestion = /^(?:what|how|why)\b/i.test(text) && part === 'wanted'
  // “Stop saying sorry”
  const stems = isQuestion ? [text.toLowerCase()] : stemsOf(text)
  return stems.length > 0 ? { phrase: text.replace(/^\P{L}+/u, ''), stems } : undefined
}

/** "The bit where I get stung" as the assistant says it back: "where you get stung". */
export const topicPhraseOf = (text: string): string =>
  topicIn({ part: 'wanted', text, start: 0, likelihood: 1, contrary: 0 })?.phrase ?? text

/** What the assistant has asked about, by the name that it gave it. */
export const topicNamed = (phrase: string): AskedTopic => ({
  stems: stemsOf(phrase),
  ...topicOf(wordsWithTagsIn(phrase), true),
  phrase,
})

/** Whether a passage follows the one before it in a list. */
export function isListed(text: string, passages: Passage[], at: number): boolean {
  const [before, passage] = [passages[at - 1], passages[at]]
  if (!before || !passage) return false
  return JOINT.test(text.slice(before.start + before.text.length, passage.start))
}
