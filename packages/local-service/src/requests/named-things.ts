import type { Word } from '../english/grammar.ts'
import { abilityOf, orderOf } from './abilities.ts'
import { type ClauseReading, type State, takeCount, takeOneClip } from './clause-record.ts'
import { looksIn } from './looks.ts'
import { FORMS, type Phrase, phraseWordsAt, textOf } from './phrases.ts'
import { topicOf } from './topics.ts'

/** "Take the school visit" */
const FINDING = /^(?:take|find|pull|grab|extract)$/
const isOnly = ({ plain }: Word): boolean => /^(?:only|just)$/.test(plain)
/** "No, cheese", "what about cheese?" */
const CORRECTION = /^(?:about|rather|actually|instead|sorry)$/

const isKnownLook = (words: Word[]): boolean => {
  const { length, count, level, family, aspect } = looksIn(textOf(words))
  return (
    (length ?? count ?? level ?? family ?? aspect) !== undefined || /^short$/.test(textOf(words))
  )
}

/** "In black and white" */
function secondOf(words: Word[], clause: Word[]): Word[] {
  const end = clause.indexOf(words.at(-1)!) + 1
  const isPair = clause[end]?.plain === 'and' && clause[end + 1]?.is('Adjective') === true
  return isPair ? clause.slice(end, end + 2) : []
}

/** "In Spanish", "in 4K", but not "in the kitchen" or "in advance" */
const isManner = (words: Word[]): boolean =>
  !words[0]!.is('Determiner', 'Possessive', 'Date') &&
  !/^(?:advance|total|general|time|mind|case|order|particular|person|full|short|line|there|here|between|fact|detail|full|one|which|that|what|good|great)$/.test(
    words[0]!.plain,
  )

/** What nobody here knows is a topic, if it is more than a word by the way. */
export function takeThing(
  reading: ClauseReading,
  state: State,
  phrase: Phrase,
  clause: Word[],
): void {
  const { words, preposition } = phrase
  const topic = topicOf(words)
  // "Make it more exciting"
  const lead = clause[clause.indexOf(words[0]!) - 1]
  const isComplement = words.every((word) =>
    word.is('Adjective', 'Gerund', 'Adverb', 'Comparative'),
  )
  if (isComplement && /^(?:it|them|this|that|these|those)$/.test(lead?.plain ?? '')) {
    if (state.order === 'make' && !isKnownLook(words)) reading.beyond.push(textOf(words))
    return
  }
  // "In slow motion"
  const isKnown = reading.captionLooks.some((look) => look.endsWith(textOf(words)))
  if (
    preposition === 'in' &&
    !isKnown &&
    state.order !== 'leaveOut' &&
    !state.isBarred &&
    isManner(words)
  )
    return void reading.beyond.push(`in ${textOf([...words, ...secondOf(words, clause)])}`)
  // "Shorter this time"
  if (/^times?$/.test(phrase.head.plain)) return
  // "Cut this into 6 tips"
  const isInto = preposition === 'into' && !state.isBarred
  if (isInto && phrase.count !== undefined && words[0]!.is('Value')) {
    takeCount(reading, state, phrase, phrase.count, 'clip')
    return void reading.forms.push('clip')
  }
  // "The film noir kind of thing"
  if (/^(?:kind|sort|type|vibe|feel|mood|tone)$/.test(words.at(-1)!.plain))
    return void reading.tastes.push(textOf(words))
  // "The funnier the better"
  if (words.at(-1)!.is('Comparative') || orderOf(phrase.head.root) === 'steer') return
  // "A mix of the best moments"
  const end = clause.indexOf(words.at(-1)!) + 1
  const inner = clause[end]?.plain === 'of' ? phraseWordsAt(clause, end + 1) : []
  if (inner.some(({ plain }) => FORMS.has(abilityOf(plain)))) return
  // "An Instagram post", "a professional one"
  const isLook = words.at(-1)!.plain === 'one' && looksIn(textOf(words)).level !== undefined
  if (isLook || words.some(({ plain }) => abilityOf(plain) === 'platform')) return
  // "Nothing with children in it"
  const isBarredNear = state.isBarred && /^(?:of|with|from|on)$/.test(preposition)
  if (!topic || !(preposition === '' || isBarredNear)) return
  // "No cuts"
  if (state.isBarred && /^cuts?$/.test(phrase.head.plain)) return void (reading.isWhole = true)
  if (state.isBarred) return void reading.without.push(topic)
  const isCorrection =
    clause.some(({ plain }) => CORRECTION.test(plain)) || /^no(?:pe)?$/.test(clause[0]!.plain)
  // "Sourdough, 3 clips"
  const isHeading =
    clause.indexOf(words[0]!) === 0 &&
    !clause.some((word) => word.is('Verb')) &&
    !words.some((word) => word.is('Value') || abilityOf(word.plain) !== undefined)
  const isNamed =
    isCorrection || isHeading || words[0]!.is('Determiner', 'Possessive', 'ProperNoun')
  const isQuoting = clause.at(-1)!.after.includes(':')
  // "Keep the questions in" changes nothing.
  const verb = clause.slice(0, clause.indexOf(words[0]!)).findLast((word) => word.is('Verb'))
  if (/^(?:keep|leave)$/.test(verb?.root ?? '') && !clause.some(isOnly)) return
  if (FINDING.test(verb?.root ?? '') && reading.forms.length === 0) takeOneClip(reading, words[0]!)
  // "Your choice"
  if (words[0]!.plain === 'your') return
  const isOpening = state.order === 'make' && reading.forms.length === 0
  const isWanted = (isOpening && !words[0]!.is('Value')) || (state.order !== 'edit' && isNamed)
  if (isWanted && !state.isStrange && !isQuoting) reading.named.push(topic)
}

/** "My name at the beginning" is one wish. */
export function takeBeyond(
  { beyond }: ClauseReading,
  { words, preposition }: Phrase,
  clause: Word[],
): void {
  // "For my website"
  if (/^(?:on|for|to)$/.test(preposition)) return
  const end = clause.indexOf(words.at(-1)!) + 1
  const isPlaced = /^(?:at|in|on|under|over|behind)$/.test(clause[end]?.plain ?? '')
  const near = isPlaced ? phraseWordsAt(clause, end + 1) : []
  const place = near.length > 0 ? [clause[end]!, ...near] : []
  const text = textOf(words)
  if (!beyond.some((wish) => wish.endsWith(` ${text}`))) beyond.push(textOf([...words, ...place]))
}

/** "In 4:5" */
export const isOtherShape = (words: Word[]): boolean =>
  words.some(({ plain }) => /^\d+:\d+$/.test(plain) && !/^(?:16:9|9:16|1:1)$/.test(plain))

/** "Warm colours" name none. */
export const isOfOtherColors = (words: Word[]): boolean =>
  words.some(({ plain }) => /^colou?rs$/.test(plain)) &&
  words.some(
    (word) => word.is('Adjective') && !/^(?:own|other|same|new|different)$/.test(word.plain),
  )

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
