/*
 * Turns a phrase that names a form, or a video as a whole, into entries on the clause's reading.
 * Both exported functions return nothing and work by changing that shared record. What they do
 * depends on the forms already in it, so phrases must be taken in the order they are said. The
 * state tells whether a phrase is barred and which order it falls under.
 */
import type { Word } from '../../english/grammar.ts'
import { abilityOf } from '../words/abilities.ts'
import { isCounting, type Phrase, textOf } from '../words/phrases.ts'
import { type AskedTopic, isAboutIt, saidBackOf, topicOf } from '../words/topics.ts'
import {
  type ClauseReading,
  type State,
  takeCount,
  takeOneClip,
  takeTopics,
} from './clause-record.ts'

const PLACE = /^(?:of|out|from|in|at|after|before|during)$/
const WHOLE = /^(?:everything|whole|entire|full|complete|all)$/

/** "The robot part" and "pricing clips" are about them. */
function topicBeforeForm({ words, head, ability }: Phrase): AskedTopic | undefined {
  const place = words.indexOf(head)
  // With nothing counted before the head this is -1, so the slice below starts at the first word.
  // In "two robot clips" it is 0, which leaves "robot".
  const countedAt = words.findLastIndex((word, at) => at < place && isCounting(word))
  const telling = words
    .slice(countedAt + 1, place)
    .filter((word) => word.is('Noun', 'Gerund') && !word.is('Possessive'))
  // One word with an ability of its own is enough to drop the whole topic.
  const topic = telling.every(({ plain }) => !abilityOf(plain)) ? topicOf(telling) : undefined
  const isPart = ability !== 'clip' && words[0]!.is('Determiner')
  return topic && isPart ? { ...topic, phrase: saidBackOf(words) } : topic
}

const isPresent = ([first]: Word[]): boolean =>
  first!.is('Possessive') || /^(?:this|these|those|that)$/.test(first!.plain)

/** "Make that 2 clips" */
const isMadeInto = ([first, second]: Word[]): boolean =>
  /^(?:this|that)$/.test(first!.plain) && second?.is('Cardinal') === true && second.plain !== 'one'

const isMany = (word: Word): boolean =>
  word.is('Plural') || word.plain.endsWith('s') || word.plain === 'stuff'

export function takeForm(reading: ClauseReading, state: State, phrase: Phrase): void {
  const { words, head, preposition } = phrase
  const form = phrase.ability!
  if (phrase.isFormat) return void (reading.isUpright = true)
  // "Don't cut anything"
  if (state.order === 'leaveOut' && !state.isBarred && /^anything$/.test(head.plain))
    return void (reading.isWhole = true)
  const topic = topicBeforeForm(phrase)
  // This comes before the return for barred and owned phrases, so "my robot clips" still passes on
  // its topic though it adds no form.
  if (topic) takeTopics(reading, state, [topic], words)
  // "My reel" and "this clip" are there already, and a teaser may be made of "the last scene".
  const isOwn = isPresent(words) && !isMadeInto(words)
  const isPlace =
    form === 'moment' &&
    (/^(?:with|from)$/.test(preposition) || (reading.forms.length > 0 && PLACE.test(preposition)))
  // "Into something for my channel"
  if (head.plain === 'something' && /^(?:to|into)$/.test(phrase.preposition)) {
    if (reading.isWhole) reading.forms.push('edit')
    return
  }
  // "One video out of the best parts"
  if (isPlace && state.order === 'make' && reading.forms.at(-1) === 'edit') {
    // "Parts" turns the edit before it into a summary as well, while a single "scene" goes to
    // takeOneClip. The moment itself is not added, since a place returns just below.
    if (isMany(head)) reading.forms.push('summary')
    else takeOneClip(reading, head)
  }
  if (state.isBarred || isPlace || (isOwn && form === 'clip')) return
  // "2 more, anything but the robots"
  const isAnything =
    head.plain === 'anything' && (state.order === undefined || reading.forms.length > 0)
  // "A highlights video" is one.
  const isSingle = form !== 'edit' && !isMany(words.findLast((word) => word.is('Noun')) ?? head)
  // "A clip" without a number counts as 1, but "clips" stays undefined, and so does an edit.
  const count = phrase.count ?? (isSingle && !isAnything ? 1 : undefined)
  takeCount(reading, state, phrase, count, form)
  reading.forms.push(form)
}

const isAboutNext = ({ words }: Phrase, clause: Word[]): boolean => {
  const end = clause.indexOf(words.at(-1)!) + 1
  return clause.slice(end, end + 4).some(isAboutIt)
}

export function takeVideo(
  reading: ClauseReading,
  state: State,
  phrase: Phrase,
  clause: Word[],
): void {
  const { words, count = 1 } = phrase
  // "From the second video"
  if (phrase.preposition === 'from' && words.some((word) => word.is('Ordinal')))
    return void reading.beyond.push(`from ${textOf(words)}`)
  // "Everything about the animals"
  const isOfTopic = /^everything$/.test(phrase.head.plain) && isAboutNext(phrase, clause)
  if (isOfTopic && !state.isBarred) return void reading.forms.push('moment')
  // This stands before the return for videos that are not new, so "the whole video" is marked as
  // whole yet adds no form.
  if (!state.isBarred) reading.isWhole ||= words.some(({ plain }) => WHOLE.test(plain))
  const topic = state.isBarred && phrase.preposition === '' ? topicBeforeForm(phrase) : undefined
  if (topic) reading.without.push(topic)
  // "Into a finished video", "make two videos"
  const isNew = words[0]!.is('Value') || /^an?$/.test(words[0]!.plain)
  if (!isNew || state.isBarred) return
  if (count > 1) takeCount(reading, state, phrase, count, 'clip')
  // "The best 3 moments in one video"
  const isJoined =
    /^(?:in|into|to|as)$/.test(phrase.preposition) &&
    (reading.forms.includes('clip') || reading.named.length > 0)
  const isOfMoments = reading.forms.includes('moment') || isJoined
  // For "the best 3 moments in one video" the 3 was recorded with the moments. It is dropped here
  // so that it isn't read as a number of results, and the forms end as moment, summary.
  if (count === 1 && isOfMoments) reading.counts = []
  // Several videos are clips: "make two videos" records a count of 2 and the form clip.
  reading.forms.push(count > 1 ? 'clip' : isOfMoments ? 'summary' : 'edit')
}
