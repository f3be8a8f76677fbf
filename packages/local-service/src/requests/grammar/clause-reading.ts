import type { Word } from '../../english/grammar.ts'
import { type Ability, abilityOf, type Order } from '../words/abilities.ts'
import { looksIn } from '../words/looks.ts'
import { FORMS, isBareNumber, type Phrase, phraseWordsAt, textOf } from '../words/phrases.ts'
import { type AskedTopic, isAboutIt, topicsIn } from '../words/topics.ts'
import {
  type ClauseReading,
  nothingIn,
  type State,
  takeCount,
  takeOneClip,
  takeTopics,
  tellApart,
} from './clause-record.ts'
import { type Clause, isTitling } from './clauses.ts'
import { takeForm, takeVideo } from './made-forms.ts'
import { isOfOtherColors, isOtherShape, refusalOf, takeBeyond, takeThing } from './named-things.ts'
import { isLosing, type Piece, piecesOf } from './pieces.ts'

const ANYTHING = /^(?:any|some|every)thing(?: else)?$/i
const KEEPING = /^(?:keep|leave|add|have|want|like)$/

/** "One of them about bread", "the first one about bread": the others stay as they are. */
function isOfThem(words: Word[], clause: Word[]): boolean {
  const end = clause.indexOf(words.at(-1)!) + 1
  const isOrdinal =
    words[0]!.is('Determiner') && words.some((word) => word.is('Ordinal') || word.plain === 'last')
  const isPart = isOrdinal || /^of (?:them|these|those)$/.test(textOf(clause.slice(end, end + 2)))
  return isPart && clause.slice(end).some(isAboutIt)
}

/** "Add one about the dog", "and one about the dog as well" */
function isAdding(words: Word[], clause: Word[]): boolean {
  const isAlso =
    clause.some(({ plain }) => /^(?:add|also)$/.test(plain)) || clause.at(-1)!.plain === 'too'
  const next = clause[clause.indexOf(words.at(-1)!) + 1]
  const isNext = /^(?:and|plus)$/.test(clause[0]!.plain) && clause.indexOf(words[0]!) === 1
  return words[0]!.is('Value') && (isAlso || (isNext && next !== undefined && isAboutIt(next)))
}

/** "A couple of clips" */
function countedIn(words: Word[], clause: Word[]): Ability | undefined {
  const end = clause.indexOf(words.at(-1)!) + 1
  const counted = clause[end]?.plain === 'of' ? phraseWordsAt(clause, end + 1) : []
  return counted.map(({ plain }) => abilityOf(plain)).find((ability) => FORMS.has(ability))
}

/** "4, please", "the first one about bread", "the story about the van and the one about the letter" */
function takeNumber(reading: ClauseReading, state: State, phrase: Phrase, clause: Word[]): void {
  const { words, preposition, count } = phrase
  if (isOfThem(words, clause)) return void (reading.isPart = true)
  const isJoined = clause[clause.indexOf(words[0]!) - 1]?.plain === 'and'
  const isAnother = /^the one$/i.test(textOf(words)) && isJoined && reading.counts.length > 0
  if (isAnother) takeCount(reading, state, phrase, 1)
  else if (/^(?:about|for)?$/.test(preposition))
    takeCount(reading, state, phrase, count, countedIn(words, clause))
}

/** How it is to look and sound. */
function takeLook(reading: ClauseReading, state: State, phrase: Phrase, clause: Word[]): void {
  const { words, ability } = phrase
  const isLeftOut = state.order === 'leaveOut'
  const isAbility = (...asked: Ability[]): boolean =>
    ability !== undefined && asked.includes(ability)
  const isRefused = state.isBarred && looksIn(textOf(words)).aspect === undefined
  if (isAbility('extra', 'time') && state.isBarred && !isLeftOut) return
  if (isAbility('studio', 'look', 'caption') && isRefused) reading.beyond.push(refusalOf(words))
  else if (isAbility('studio', 'extra', 'time') || isOtherShape(words) || isOfOtherColors(words))
    takeBeyond(reading, phrase, clause)
  else if (words.some(({ plain }) => plain === 'logo')) reading.isBranded = true
  else if (words.some(({ plain }) => abilityOf(plain) === 'caption')) {
    reading.isDressed ||= !state.isStrange
  }
}

/** "Not the wasps, the bees" */
function isContrast({ barredBy }: State, words: Word[], clause: Word[]): boolean {
  const said = barredBy ? clause.slice(clause.indexOf(barredBy)) : []
  return (
    barredBy?.plain === 'not' &&
    words[0]!.is('Determiner') &&
    words.at(-1) === clause.at(-1) &&
    !said.some(({ plain }) => /^(?:and|or|nor)$/.test(plain))
  )
}

/** "…, 3 clips without music, with captions", "no subtitles, better sound" */
function endsBar(state: State, { forms }: ClauseReading, phrase: Phrase, clause: Word[]): boolean {
  const { isNounBarred } = state
  const { words, isApart, count } = phrase
  if (isApart && isContrast(state, words, clause)) return true
  const isShape = looksIn(textOf(words)).aspect !== undefined
  const isOther =
    isNounBarred === true && words.some((word) => word.is('Comparative', 'Determiner'))
  return isApart === true && (isOther || isShape || forms.length > 0 || count !== undefined)
}

function takePhrase(reading: ClauseReading, state: State, named: Phrase, clause: Word[]): void {
  const phrase = { ...named, isMore: named.isMore || isAdding(named.words, clause) }
  const { ability, preposition, count } = phrase
  // "Start clip 3 earlier"
  if (state.order === 'steer') return
  if (endsBar(state, reading, phrase, clause)) state.isBarred = false
  const isOfVideos = ability === 'video' && (count !== undefined || phrase.head.plain === 'ones')
  if (FORMS.has(ability) || isBareNumber(phrase) || isOfVideos)
    reading.isMore ||= phrase.isMore && !state.isBarred
  const verb = clause.find((word) => word.is('Verb'))?.root ?? ''
  const isKept = KEEPING.test(verb) && !state.isBarred
  if (FORMS.has(ability)) takeForm(reading, state, phrase)
  else if (ability === 'video') takeVideo(reading, state, phrase, clause)
  // "In black and white" counts nothing.
  else if (isBareNumber(phrase) && preposition !== 'in') takeNumber(reading, state, phrase, clause)
  else if (ability === 'pause') reading.isPauseless ||= !isKept
  else if (ability === 'take') reading.isRetakeless ||= !isKept
  else if (ability === undefined) takeThing(reading, state, phrase, clause)
  else takeLook(reading, state, phrase, clause)
}

const isIntoForm = (word: Word, at: number, words: Word[]): boolean =>
  /^(?:into|as|for)$/.test(word.plain) &&
  phraseWordsAt(words, at + 1).some(({ plain }) => abilityOf(plain) === 'clip')

/** "Cut the part about bread", but not "cut it into a clip" */
function isCuttingPart(words: Word[], verb: Word): boolean {
  const at = words.indexOf(verb) + 1
  const named = phraseWordsAt(words, at)
  const isPart =
    named[0]?.is('Determiner') && /^(?:moment|)$/.test(abilityOf(named.at(-1)!.plain) ?? '')
  return verb.root === 'cut' && isPart === true && !words.slice(at).some(isIntoForm)
}

/** "Start with the wasps" */
function isArranging(words: Word[], verb: Word): boolean {
  const next = words[words.indexOf(verb) + 1]
  return (
    /^(?:start|begin|open|end|finish)$/.test(verb.root) &&
    /^(?:with|on|at)$/.test(next?.plain ?? '')
  )
}

function takeVerb(reading: ClauseReading, state: State, verb: Word, order?: Order): void {
  if (state.isNounBarred && order && verb.is('Infinitive', 'Imperative')) state.isBarred = false
  if (state.isBarred && isLosing(verb)) state.isSparing = true
  if (order === 'leaveOut') state.isBarred = !state.isBarred
  if (order === 'edit') reading.forms.push('edit')
  if (order === 'split') reading.forms.push('clip')
  if (order === 'tighten') reading.isPauseless = true
  if (order === 'sumUp') reading.forms.push('summary')
  if (order === 'frame') reading.isDressed = true
  const isMain =
    verb.is('Infinitive', 'Imperative') && verb.root !== 'be' && reading.forms.length === 0
  if (order === undefined && isMain && state.order === undefined) state.isStrange = true
  // "My boss wants ten clips" is not about the boss.
  if (order !== undefined && state.order === undefined) reading.named = []
  state.order = order ?? state.order
}

/** "A version where the dead air is gone" */
const isOfPauses = (words: Word[]): boolean =>
  /^(?:where|when)$/.test(words[0]!.plain) &&
  words.some(({ plain }) => abilityOf(plain) === 'pause')

const topicsOf = ({ words, isScene }: Piece & { kind: 'topic' }): AskedTopic[] =>
  topicsIn(words).map((topic, at) =>
    isScene && at === 0 ? { ...topic, phrase: `where ${topic.phrase}` } : topic,
  )

/** "Don't cut anything" speaks of all of it. */
const isThing = (piece: Piece): boolean =>
  piece.kind === 'topic' ||
  (piece.kind === 'phrase' && !/^(?:anything|everything)$/.test(piece.phrase.head.plain))

/** Nobody can promise that "the joke" stays where the best is chosen. */
function takeSpared({ beyond }: ClauseReading, { barredBy }: State, clause: Word[]): void {
  const wish = textOf(clause.slice(clause.indexOf(barredBy!)))
  if (!beyond.includes(wish)) beyond.push(wish)
}

function take(reading: ClauseReading, state: State, piece: Piece, clause: Word[]): void {
  if (state.isSparing && isThing(piece)) return void takeSpared(reading, state, clause)
  if (piece.kind === 'topic') {
    if (isOfPauses(piece.words)) reading.isPauseless = true
    else if (!ANYTHING.test(textOf(piece.words)))
      takeTopics(reading, state, topicsOf(piece), piece.words)
  }
  if (piece.kind === 'audience' && !state.isBarred) tellApart(reading)
  if (piece.kind === 'phrase') takePhrase(reading, state, piece.phrase, clause)
  if (piece.kind === 'verb') {
    reading.isCutting ||= isCuttingPart(clause, piece.verb)
    takeVerb(reading, state, piece.verb, piece.order)
  }
  // "From 1:30 to 3:00"
  if (piece.kind === 'other' && abilityOf(piece.word.plain) === 'time')
    reading.beyond.push(piece.word.text)
  // "Remove everything except the bread"
  if (piece.kind === 'barring') {
    state.barredBy = piece.word
    state.isNounBarred = /^(?:no|none|instead)$/.test(piece.word.plain)
    state.isBarred = !(piece.isException && state.isBarred && state.order === 'leaveOut')
  }
  if (piece.kind === 'wanting') state.isBarred = state.isSparing = false
}

const wordsOf = (piece: Piece): Word[] => {
  if (piece.kind === 'phrase') {
    const { words, ability, head } = piece.phrase
    // "This wide video" tells how it is, and not how it is to be.
    const isPresent = words[0]!.is('Possessive') || words[0]!.plain === 'this'
    return ability === 'video' && isPresent ? words.slice(words.indexOf(head)) : words
  }
  if (piece.kind === 'audience' || piece.kind === 'purpose') return piece.words
  if (piece.kind === 'verb') return [piece.verb]
  return piece.kind === 'other' || piece.kind === 'barring' ? [piece.word] : []
}

export function readClause(clause: Clause): ClauseReading {
  const reading = nothingIn(clause.isList)
  const start = clause.words.findIndex((word) => !word.is('Conjunction'))
  const order = clause.words.slice(Math.max(0, start))
  if (isTitling(order[0], order[1])) return { ...reading, beyond: [textOf(order)] }
  const state: State = { isStrange: false, isBarred: false }
  const pieces = piecesOf(clause)
  for (const piece of pieces) take(reading, state, piece, clause.words)
  const { forms, counts, about, without, beyond, ...flags } = reading
  const isRead =
    [forms, counts, about, without, beyond].some(({ length }) => length > 0) ||
    flags.isPauseless ||
    flags.isRetakeless ||
    flags.isDressed
  const arranging = clause.words.find((word) => word.is('Verb') && isArranging(clause.words, word))
  if (arranging && forms.length === 0)
    beyond.push(textOf(clause.words.slice(clause.words.indexOf(arranging))))
  if (state.isStrange && !isRead) beyond.push(textOf(order))
  // "Make it a Reel about bread"
  if (flags.isUpright && forms.length === 0 && about.length > 0)
    takeOneClip(reading, clause.words[0]!)
  return { ...reading, rest: pieces.flatMap(wordsOf) }
}
