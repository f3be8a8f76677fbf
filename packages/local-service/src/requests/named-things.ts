import type { Word } from '../english/grammar.ts'
import { abilityOf, orderOf } from './abilities.ts'
import type { ClauseReading, State } from './clause-record.ts'
import { looksIn } from './looks.ts'
import { FORMS, type Phrase, phraseWordsAt, textOf } from './phrases.ts'
import { topicOf } from './topics.ts'

/** "No, cheese", "what about cheese?" */
const CORRECTION = /^(?:about|no|rather|actually|instead|sorry)$/

/** What nobody here knows is a topic, if it is more than a word by the way. */
export function takeThing(reading: ClauseReading, state: State, phrase: Phrase, clause: Word[]): void {
  const { words, preposition } = phrase
  const topic = topicOf(words)
  // "The funnier the better"
  if (words.at(-1)!.is('Comparative') || orderOf(phrase.head.root) === 'steer') return
  // "A mix of the best moments"
  const end = clause.indexOf(words.at(-1)!) + 1
  const inner = clause[end]?.plain === 'of' ? phraseWordsAt(clause, end + 1) : []
  if (inner.some(({ plain }) => FORMS.has(abilityOf(plain)))) return
  // "An Instagram post", "a professional one"
  const isLook = words.at(-1)!.plain === 'one' && looksIn(textOf(words)).level !== undefined
  if (isLook || words.some(({ plain }) => abilityOf(plain) === 'platform')) return
  if (!topic || !(preposition === '' || (state.isBarred && preposition === 'of'))) return
  // "No cuts"
  if (state.isBarred && /^cuts?$/.test(phrase.head.plain)) return void (reading.isWhole = true)
  if (state.isBarred) return void reading.without.push(topic)
  const isCorrection = clause.some(({ plain }) => CORRECTION.test(plain))
  const isNamed = isCorrection || words[0]!.is('Determiner', 'Possessive', 'ProperNoun')
  const isQuoting = clause.at(-1)!.after.includes(':')
  const isWanted = state.order === 'make' || (state.order === undefined && isNamed)
  if (isWanted && !state.isStrange && !isQuoting) reading.named.push(topic)
}

export const refusalOf = (words: Word[]): string =>
  `no ${textOf(words.filter((word) => !word.is('Determiner')))}`

/** "Big white subtitles" and "captions in Spanish" are more than captions. */
export function captionLookIn(words: Word[], clause: Word[]): string | undefined {
  const end = clause.indexOf(words.at(-1)!) + 1
  const isPlaced = /^(?:in|at|on)$/.test(clause[end]?.plain ?? '') && clause[end]!.mark === ''
  const place = isPlaced ? phraseWordsAt(clause, end + 1) : []
  const isOwn = (word: Word): boolean => abilityOf(word.plain) !== undefined
  const isSpecial = words.some((word) => word.is('Adjective') && !isOwn(word))
  const isElsewhere = place.length > 0 && !place.some(isOwn)
  if (!isSpecial && !isElsewhere) return undefined
  return textOf([...words, ...(isElsewhere ? [clause[end]!, ...place] : [])])
}

