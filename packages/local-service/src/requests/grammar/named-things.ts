import type { Word } from '../../english/grammar.ts'
import { abilityOf, orderOf } from '../words/abilities.ts'
import { looksIn } from '../words/looks.ts'
import { FORMS, isInPhrase, type Phrase, phraseWordsAt, textOf } from '../words/phrases.ts'
import { type AskedTopic, topicOf } from '../words/topics.ts'
import { type ClauseReading, type State, takeCount, takeOneClip } from './clause-record.ts'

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

/** "Make it more exciting", "make it square" */
function isComplement(words: Word[], clause: Word[]): boolean {
  const lead = clause[clause.indexOf(words[0]!) - 1]
  return (
    /^(?:it|them|this|that|these|those)$/.test(lead?.plain ?? '') &&
    words.every((word) => word.is('Adjective', 'Gerund', 'Adverb', 'Comparative'))
  )
}

/** Words that tell no topic: "shorter this time", "a mix of the best moments", "an Instagram post" */
function isByTheWay({ words, head }: Phrase, clause: Word[]): boolean {
  const last = words.at(-1)!
  const end = clause.indexOf(last) + 1
  const inner = clause[end]?.plain === 'of' ? phraseWordsAt(clause, end + 1) : []
  return (
    /^times?$/.test(head.plain) ||
    words[0]!.plain === 'your' ||
    // "The funnier the better"
    last.is('Comparative') ||
    orderOf(head.root) === 'steer' ||
    inner.some(({ plain }) => FORMS.has(abilityOf(plain))) ||
    (last.plain === 'one' && looksIn(textOf(words)).level !== undefined) ||
    words.some(({ plain }) => abilityOf(plain) === 'platform')
  )
}

/** Whether a thing is named as what somebody wants to see: "the oven, please". */
function isNamed(words: Word[], clause: Word[]): boolean {
  const isCorrection =
    clause.some(({ plain }) => CORRECTION.test(plain)) || /^no(?:pe)?$/.test(clause[0]!.plain)
  // "Sourdough, 3 clips", "cheese and goats"
  const isHeading =
    (words[0] === clause[0] || (words[0] === clause[2] && clause[1]!.plain === 'and')) &&
    !clause.some((word) => word.is('Verb')) &&
    !words.some((word) => word.is('Value') || abilityOf(word.plain) !== undefined)
  return isCorrection || isHeading || words[0]!.is('Determiner', 'Possessive', 'ProperNoun')
}

function takeNamed(
  reading: ClauseReading,
  state: State,
  words: Word[],
  clause: Word[],
  topic: AskedTopic,
): void {
  const verb = clause.slice(0, clause.indexOf(words[0]!)).findLast((word) => word.is('Verb'))
  // "Keep the questions in" changes nothing.
  if (/^(?:keep|leave)$/.test(verb?.root ?? '') && !clause.some(isOnly)) return
  if (FINDING.test(verb?.root ?? '') && reading.forms.length === 0) takeOneClip(reading, words[0]!)
  const isOpening = state.order === 'make' && reading.forms.length === 0
  const isWanted =
    (isOpening && !words[0]!.is('Value')) || (state.order !== 'edit' && isNamed(words, clause))
  const isQuoting = clause.at(-1)!.after.includes(':')
  if (isWanted && !state.isStrange && !isQuoting) reading.named.push(topic)
}

/** What nobody here knows is a topic, if it is more than a word by the way. */
export function takeThing(
  reading: ClauseReading,
  state: State,
  phrase: Phrase,
  clause: Word[],
): void {
  const { words, preposition, count } = phrase
  const { isBarred, order } = state
  if (isComplement(words, clause)) {
    if (order === 'make' && !isKnownLook(words)) reading.beyond.push(textOf(words))
    return
  }
  const isWanted = !isBarred && order !== 'leaveOut'
  if (preposition === 'in' && isWanted && isManner(words))
    return void reading.beyond.push(`in ${textOf([...words, ...secondOf(words, clause)])}`)
  // "Cut this into 6 tips"
  if (preposition === 'into' && !isBarred && count !== undefined && words[0]!.is('Value')) {
    takeCount(reading, state, phrase, count, 'clip')
    return void reading.forms.push('clip')
  }
  // "The film noir kind of thing"
  if (/^(?:kind|sort|type|vibe|feel|mood|tone)$/.test(words.at(-1)!.plain)) return
  const topic = topicOf(words)
  // "Nothing with children in it"
  const isNear = preposition === '' || (isBarred && /^(?:of|with|from|on)$/.test(preposition))
  if (!topic || !isNear || isByTheWay(phrase, clause)) return
  // "No cuts"
  if (isBarred && /^cuts?$/.test(phrase.head.plain)) reading.isWhole = true
  else if (isBarred) reading.without.push(topic)
  else takeNamed(reading, state, words, clause, topic)
}

/** What is to be "at the beginning": "the question", "put it", and nothing in "to show at the start". */
function placedThingIn(before: Word[]): Word[] {
  const thing = before.slice(before.findLastIndex((word) => !isInPhrase(word)) + 1)
  return thing.length === 0 && before.at(-1)?.is('Pronoun') ? before.slice(-2) : thing
}

/** "My name at the beginning" is one wish. */
export function takeBeyond(
  { beyond }: ClauseReading,
  { words, preposition, ability }: Phrase,
  clause: Word[],
): void {
  // "For my website"
  if (/^(?:on|for|to)$/.test(preposition)) return
  if (ability === 'time' && preposition === 'at') {
    const thing = placedThingIn(clause.slice(0, clause.indexOf(words[0]!) - 1))
    const wish = `${textOf(thing)} at ${textOf(words)}`
    if (thing.length > 0 && !beyond.includes(wish)) beyond.push(wish)
    return
  }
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
