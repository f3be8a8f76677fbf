import type { Word } from '../english/grammar.ts'
import { type Ability, abilityOf, type Order, orderOf } from './abilities.ts'
import type { Clause } from './clauses.ts'
import type { Counted } from './counting.ts'
import { looksIn } from './looks.ts'
import { FORMS, isBareNumber, isCounting, type Phrase, phraseWordsAt, textOf } from './phrases.ts'
import { type Piece, piecesOf } from './pieces.ts'
import { type AskedTopic, isAboutIt, topicOf, topicsIn } from './topics.ts'

/** What one clause asks for. */
export type ClauseReading = {
  isList: boolean
  /** What is to be made: clips, a summary, an edit. */
  forms: Ability[]
  counts: Counted[]
  isMore: boolean
  /** It tells only of some of those that are planned. */
  isPart: boolean
  about: (AskedTopic & { count?: number })[]
  /** "About anything" */
  isOpen: boolean
  /** What is only named: "the oven, please". */
  named: AskedTopic[]
  without: AskedTopic[]
  isWhole: boolean
  isPauseless: boolean
  isRetakeless: boolean
  /** It wants captions or another frame, which every edit has. */
  isDressed: boolean
  /** It is to be shown where videos are upright: "as a Reel". */
  isUpright: boolean
  /** It minds what Kavrix never does: "no music". */
  isGranted: boolean
  /** How captions are to be, where that is said: "big white subtitles". */
  captionLooks: string[]
  /** What the editor does, or nobody. */
  beyond: string[]
  /** Everything that names no topic. */
  rest: Word[]
}

/** What has been said before the next piece. */
type State = {
  order?: Order
  /** A verb that Kavrix does not follow. */
  isStrange: boolean
  isBarred: boolean
  /** How many, until it is told what they are about. */
  count?: number
}

const ANYTHING = /^(?:any|some|every)thing(?: else)?$/i
/** "No, cheese", "what about cheese?" */
const CORRECTION = /^(?:about|no|rather|actually|instead|sorry)$/
const PLACE = /^(?:of|out|from|in|at|after|before|during)$/
const KEEPING = /^(?:keep|leave|add|have|want|like)$/
const WHOLE = /^(?:everything|whole|entire|full|complete|all)$/

const nothingIn = (isList: boolean): ClauseReading => ({
  isList,
  forms: [],
  counts: [],
  isMore: false,
  isPart: false,
  about: [],
  isOpen: false,
  named: [],
  without: [],
  isWhole: false,
  isPauseless: false,
  isRetakeless: false,
  isDressed: false,
  isUpright: false,
  isGranted: false,
  captionLooks: [],
  beyond: [],
  rest: [],
})

function takeOneClip({ forms, counts }: ClauseReading, at: Word): void {
  forms.push('clip')
  counts.push({ count: 1, at, isOfForm: true, isOwn: true, isMore: false })
}

/** "One about bread", "one for YouTube" */
function tellApart({ counts }: ClauseReading): void {
  const last = counts.at(-1)
  if (last) last.isOwn = true
}

function takeTopics(
  reading: ClauseReading,
  state: State,
  topics: AskedTopic[],
  [at]: Word[],
): void {
  if (state.isBarred) reading.without.push(...topics)
  else if (topics.length === 1) reading.about.push({ ...topics[0]!, count: state.count })
  else reading.about.push(...topics)
  // "Make a video about bread" wants what is said of it, and no edit of the whole.
  const isOfNewVideo = state.order === 'make' && reading.forms.at(-1) === 'edit'
  if (isOfNewVideo && !state.isBarred && !reading.isWhole) takeOneClip(reading, at!)
  if (!state.isBarred) tellApart(reading)
  state.count = undefined
}

function takeCount(
  reading: ClauseReading,
  state: State,
  { words, isMore }: Phrase,
  { count, isOfForm }: { count: number | undefined; isOfForm: boolean },
): void {
  const whole = Math.round(count ?? 0)
  if (whole < 1 || state.isBarred) return
  reading.counts.push({ count: whole, at: words[0]!, isOfForm, isOwn: false, isMore })
  state.count = whole
}

/** "The robot part" and "pricing clips" are about them. */
function topicBeforeForm({ words, head, ability }: Phrase): AskedTopic | undefined {
  const place = words.indexOf(head)
  const countedAt = words.findLastIndex((word, at) => at < place && isCounting(word))
  const telling = words
    .slice(countedAt + 1, place)
    .filter((word) => word.is('Noun', 'Gerund') && !word.is('Possessive'))
  const topic = telling.every(({ plain }) => !abilityOf(plain)) ? topicOf(telling) : undefined
  const isPart = ability !== 'clip' && words[0]!.is('Determiner')
  return topic && isPart ? { ...topic, phrase: textOf(words) } : topic
}

function takeForm(reading: ClauseReading, state: State, phrase: Phrase): void {
  const { words, head, preposition } = phrase
  const form = phrase.ability!
  if (phrase.isFormat) return void (reading.isUpright = true)
  // "Don't cut anything"
  if (state.order === 'leaveOut' && !state.isBarred && /^anything$/.test(head.plain))
    return void (reading.isWhole = true)
  const topic = topicBeforeForm(phrase)
  if (topic) takeTopics(reading, state, [topic], words)
  // "My reel" and "this clip" are there already, and a teaser may be made of "the last scene".
  const isOwn = words[0]!.is('Possessive') || /^(?:this|these|those|that)$/.test(words[0]!.plain)
  const isPlace =
    form === 'moment' &&
    (/^(?:with|from)$/.test(preposition) || (reading.forms.length > 0 && PLACE.test(preposition)))
  // "One video out of the best parts"
  if (isPlace && state.order === 'make' && reading.forms.at(-1) === 'edit')
    reading.forms.push('summary')
  if (state.isBarred || isPlace || (isOwn && form === 'clip')) return
  // "2 more, anything but the robots"
  const isAnything = head.plain === 'anything' && state.order === undefined
  reading.isOpen ||= isAnything
  // "A highlights video" is one.
  const isMany = (word: Word): boolean => word.is('Plural') || word.plain.endsWith('s')
  const isSingle = form !== 'edit' && !isMany(words.findLast((word) => word.is('Noun')) ?? head)
  const count = phrase.count ?? (isSingle && !isAnything ? 1 : undefined)
  takeCount(reading, state, phrase, { count, isOfForm: true })
  reading.forms.push(form)
}

function takeVideo(reading: ClauseReading, state: State, phrase: Phrase): void {
  const { words, count = 1 } = phrase
  reading.isWhole ||= words.some(({ plain }) => WHOLE.test(plain))
  const topic = state.isBarred && phrase.preposition === '' ? topicBeforeForm(phrase) : undefined
  if (topic) reading.without.push(topic)
  // "Into a finished video", "make two videos"
  const isNew = words[0]!.is('Value') || /^an?$/.test(words[0]!.plain)
  if (!isNew || state.isBarred) return
  if (count > 1) takeCount(reading, state, phrase, { count, isOfForm: true })
  // "The best moments in one video"
  const isOfMoments = reading.forms.includes('moment')
  reading.forms.push(count > 1 ? 'clip' : isOfMoments ? 'summary' : 'edit')
}

/** What nobody here knows is a topic, if it is more than a word by the way. */
function takeThing(reading: ClauseReading, state: State, phrase: Phrase, clause: Word[]): void {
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

/** "One of them about bread", "the first one about bread": the others stay as they are. */
function isOfThem(words: Word[], clause: Word[]): boolean {
  const end = clause.indexOf(words.at(-1)!) + 1
  const isOrdinal = words[0]!.is('Determiner') && words.some((word) => word.is('Ordinal'))
  const isPart = isOrdinal || /^of (?:them|these|those)$/.test(textOf(clause.slice(end, end + 2)))
  return isPart && clause.slice(end).some(isAboutIt)
}

const refusalOf = (words: Word[]): string =>
  `no ${textOf(words.filter((word) => !word.is('Determiner')))}`

/** "Big white subtitles" and "captions in Spanish" are more than captions. */
function captionLookIn(words: Word[], clause: Word[]): string | undefined {
  const end = clause.indexOf(words.at(-1)!) + 1
  const isPlaced = /^(?:in|at|on)$/.test(clause[end]?.plain ?? '') && clause[end]!.mark === ''
  const place = isPlaced ? phraseWordsAt(clause, end + 1) : []
  const isOwn = (word: Word): boolean => abilityOf(word.plain) !== undefined
  const isSpecial = words.some((word) => word.is('Adjective') && !isOwn(word))
  const isElsewhere = place.length > 0 && !place.some(isOwn)
  if (!isSpecial && !isElsewhere) return undefined
  return textOf([...words, ...(isElsewhere ? [clause[end]!, ...place] : [])])
}

function takePhrase(reading: ClauseReading, state: State, phrase: Phrase, clause: Word[]): void {
  const { words, ability, preposition, isMore, isApart, count } = phrase
  // "Start clip 3 earlier"
  if (state.order === 'steer') return
  // "…, 3 clips without music, with captions"
  const isShape = looksIn(textOf(words)).aspect !== undefined
  if (isApart && (isShape || reading.forms.length > 0 || count !== undefined))
    state.isBarred = false
  reading.isMore ||= isMore && (FORMS.has(ability) || isBareNumber(phrase))
  if (FORMS.has(ability)) return takeForm(reading, state, phrase)
  if (ability === 'video') return takeVideo(reading, state, phrase)
  if (isBareNumber(phrase) && isOfThem(words, clause)) return void (reading.isPart = true)
  const isCounting = /^(?:about)?$/.test(preposition)
  if (isBareNumber(phrase) && isCounting)
    return takeCount(reading, state, phrase, { count, isOfForm: false })
  if (isBareNumber(phrase)) return
  const verb = clause.find((word) => word.is('Verb'))?.root ?? ''
  const isKept = KEEPING.test(verb) && !state.isBarred
  if (ability === 'pause') reading.isPauseless ||= !isKept
  else if (ability === 'take') reading.isRetakeless ||= !isKept
  else if (ability === 'extra' && state.isBarred && state.order !== 'leaveOut')
    reading.isGranted = true
  else if (ability === 'studio' || ability === 'extra' || ability === 'time')
    reading.beyond.push(textOf(words))
  else if (ability === undefined) takeThing(reading, state, phrase, clause)
  else if (ability !== 'platform' && state.isBarred) reading.beyond.push(refusalOf(words))
  else if (words.some(({ plain }) => abilityOf(plain) === 'caption')) {
    reading.isDressed ||= !state.isStrange
    const look = captionLookIn(words, clause)
    if (look) reading.captionLooks.push(look)
  }
}

function takeVerb(reading: ClauseReading, state: State, verb: Word, order?: Order): void {
  // "Don't skip the price"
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

function take(reading: ClauseReading, state: State, piece: Piece, clause: Word[]): void {
  if (piece.kind === 'topic') {
    if (ANYTHING.test(textOf(piece.words))) reading.isOpen = true
    else if (isOfPauses(piece.words)) reading.isPauseless = true
    else takeTopics(reading, state, topicsOf(piece), piece.words)
  }
  if (piece.kind === 'audience' && !state.isBarred) tellApart(reading)
  if (piece.kind === 'phrase') takePhrase(reading, state, piece.phrase, clause)
  if (piece.kind === 'verb') takeVerb(reading, state, piece.verb, piece.order)
  // "From 1:30 to 3:00"
  if (piece.kind === 'other' && abilityOf(piece.word.plain) === 'time')
    reading.beyond.push(piece.word.text)
  // "Remove everything except the bread"
  if (piece.kind === 'barring')
    state.isBarred = !(piece.isException && state.isBarred && state.order === 'leaveOut')
  if (piece.kind === 'wanting') state.isBarred = false
}

const wordsOf = (piece: Piece): Word[] => {
  if (piece.kind === 'phrase') {
    const { words, ability, head } = piece.phrase
    // "This wide video" tells how it is, and not how it is to be.
    const isPresent = words[0]!.is('Possessive') || words[0]!.plain === 'this'
    return ability === 'video' && isPresent ? words.slice(words.indexOf(head)) : words
  }
  if (piece.kind === 'audience') return piece.words
  if (piece.kind === 'verb') return [piece.verb]
  return piece.kind === 'other' ? [piece.word] : []
}

export function readClause(clause: Clause): ClauseReading {
  const reading = nothingIn(clause.isList)
  const state: State = { isStrange: false, isBarred: false }
  const pieces = piecesOf(clause)
  for (const piece of pieces) take(reading, state, piece, clause.words)
  const { forms, counts, about, without, beyond, ...flags } = reading
  const isRead =
    [forms, counts, about, without, beyond].some(({ length }) => length > 0) ||
    flags.isPauseless ||
    flags.isRetakeless ||
    flags.isDressed
  if (state.isStrange && !isRead) beyond.push(textOf(clause.words))
  // "Make it a Reel about bread"
  if (flags.isUpright && forms.length === 0 && about.length > 0)
    takeOneClip(reading, clause.words[0]!)
  return { ...reading, rest: pieces.flatMap(wordsOf) }
}
