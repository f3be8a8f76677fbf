import type { Word } from '../../english/grammar.ts'
import { abilityOf, type Order, orderOf } from '../words/abilities.ts'
import {
  FORMS,
  isFormat,
  isInPhrase,
  isOpenForm,
  type Phrase,
  phraseOf,
  phraseWordsAt,
  textOf,
} from '../words/phrases.ts'
import { isAboutIt, isSpeaking, topicEndOf, topicOf } from '../words/topics.ts'
import type { Clause } from './clauses.ts'

/** What a clause is put together from. */
export type Piece =
  | { kind: 'phrase'; phrase: Phrase }
  | { kind: 'verb'; verb: Word; order?: Order }
  /** What something is about. */
  | { kind: 'topic'; words: Word[]; isScene: boolean }
  /** Who is to watch, and where: "for people who love the sea". */
  | { kind: 'audience'; words: Word[] }
  /** What others are to feel or do: "that make people laugh". */
  | { kind: 'purpose'; words: Word[] }
  /** "Without", "not": what follows is not wanted. */
  | { kind: 'barring'; word: Word; isException: boolean }
  /** What follows is wanted again. */
  | { kind: 'wanting' }
  | { kind: 'other'; word: Word }

type Found = { piece: Piece; end: number }

const BARRING = /^(?:no|nobody|not|without|except|nothing|none|never|instead|than)$/
export const isBarring = (word: Word): boolean => BARRING.test(word.plain) || word.is('Negative')

const SCENE_WORD = /^(?:where|when|how|what|why)$/

/** "Clips", "the part" or only "one": something that may be about anything. */
const isOpen = ({ ability, count, words }: Phrase): boolean =>
  isOpenForm(ability) ||
  // "A video of our trip"
  (ability === 'video' && (count !== undefined || /^an?$/.test(words[0]!.plain))) ||
  (ability === undefined && count !== undefined)

/** "Clips of the christmas story", but not "of the best moments" or "of my class video" */
function isTopicOf(words: Word[], { plain }: Word): boolean {
  const isVideo = words.some((word) => ['video', 'time'].includes(abilityOf(word.plain) ?? ''))
  const own = words.filter((word) => abilityOf(word.plain) === undefined)
  // "With the strongest opening"
  if (words.some((word) => word.is('Superlative'))) return false
  // "Post them on Friday"
  if (plain === 'on' && words.some((word) => word.is('Date'))) return false
  if (isVideo || !topicOf(own)) return false
  // "With the dog" is about it, and "with captions" wants some.
  const isDefinite = words[0]!.is('Determiner', 'Possessive')
  return plain !== 'with' || (isDefinite && own.length === words.length)
}

/** "About five clips", but not "about three dogs" */
function isRoughly(words: Word[], at: number): boolean {
  const named = phraseWordsAt(words, at + 1)
  const isOwn = named.some(({ plain }) => FORMS.has(abilityOf(plain)))
  return named[0]?.is('Cardinal') === true && (isOwn || named.length === 1)
}

/** Where the words begin that tell what something is about, if they do so here. */
function topicStartAt(words: Word[], at: number, before: Piece[]): number | undefined {
  const [word, next] = words.slice(at, at + 2) as [Word, Word?]
  // "How about square?" proposes it.
  const isProposal = at === 1 && /^(?:how|what)$/.test(words[0]!.plain)
  if (isAboutIt(word)) return isProposal || isRoughly(words, at) ? undefined : at + 1
  const named = before.flatMap((piece) => (piece.kind === 'phrase' ? piece.phrase : []))
  // "The same again, but for the bees"
  const isSame = word.plain === 'for' && words.slice(0, at).some(({ plain }) => plain === 'same')
  if (isSame && isTopicOf(phraseWordsAt(words, at + 1), word)) return at + 1
  const isOfForm = named.some(isOpen)
  if (/^(?:on|of|covering|with)$/.test(word.plain)) {
    // "Of the guest talking about burnout"
    const telling = words.slice(at, asideEndOf(words, at) + 1)
    const isTelling = telling.some(isSpeaking) && isAboutIt(telling.at(-1)!)
    if (isOfForm && isTelling) return at + telling.length
    const isTold = next !== undefined && /^(?:what|how|why|when|who)$/.test(next.plain)
    const isNear = word.plain !== 'of' || named.slice(-1).some(isOpen)
    // "With the oven", said of a plan
    const isOpening = word.plain === 'with' && before.every(({ kind }) => kind === 'other')
    // "A clip of him laughing"
    const isSomebody = next?.is('Pronoun') === true && !next.is('Possessive')
    const isDoing = isSomebody && words[at + 2]?.is('Noun', 'Gerund') === true
    const isTopic = isTold || isDoing || isTopicOf(phraseWordsAt(words, at + 1), word)
    return (isOfForm || isOpening) && isNear && isTopic ? at + 1 : undefined
  }
  // "All the times I say thank you"
  const isOccasion = /^times?$/.test(named.at(-1)?.head.plain ?? '')
  const isOfMoment = (named.at(-1)?.ability === 'moment' || isOccasion) && word.mark === ''
  const isScene = isOfMoment && word.is('Pronoun') && !word.is('Possessive')
  // "The moment he proposes", "the moment the oven breaks"
  if (isScene && next?.is('Verb') && !next.is('Modal')) return at
  const isNext = isOfMoment && before.at(-1)?.kind === 'phrase' && word.is('Determiner')
  if (isNext && isTopicOf(phraseWordsAt(words, at), word)) return at
  const isOrdered = before.some((piece) => piece.kind === 'verb' && piece.order !== undefined)
  if (!SCENE_WORD.test(word.plain) || !(isOfForm || isOrdered)) return undefined
  // "Zoom in when he laughs"
  const verb = before.findLast((piece) => piece.kind === 'verb')
  const isStrange =
    (verb?.verb.is('Infinitive') && verb.order === undefined) ||
    named.findLast(({ preposition }) => preposition === '')?.ability === 'extra'
  if (word.plain === 'when' && isStrange) return undefined
  const end = asideEndOf(words, at)
  const inner = words.findIndex((each, place) => place > at && place <= end && isAboutIt(each))
  return inner < 0 ? at : inner + 1
}

const isSearching = (words: Word[], at: number): boolean =>
  /^(?:look|search)$/.test(words[at - 1]?.root ?? '')

/** The place of the next word that opens something else. */
function asideEndOf(words: Word[], start: number): number {
  const isPast = (word: Word, index: number): boolean =>
    index > 0 &&
    (word.mark !== '' ||
      isAboutIt(word) ||
      isBarring(word) ||
      /^(?:with|where|from)$/.test(word.plain))
  const length = words.slice(start).findIndex(isPast)
  return length < 0 ? words.length : start + length
}

const isShown = ({ plain }: Word): boolean => /^(?:look|platform)$/.test(abilityOf(plain) ?? 'look')

/** "Clips that make people laugh", but not "clips that have captions" */
function purposeAt(words: Word[], at: number, before: Piece[]): Found | undefined {
  const [word, next] = words.slice(at, at + 2) as [Word, Word?]
  const lead = words[at - 1]
  const isOfForm =
    lead?.is('Noun', 'Pronoun', 'Value') === true && before.some(({ kind }) => kind === 'phrase')
  const isRelative = /^(?:that|which|who)$/.test(word.plain) && next?.is('Verb', 'Pronoun')
  const isAim = word.plain === 'to' && next?.is('Infinitive')
  if (!isOfForm || word.mark !== '' || !(isRelative || isAim)) return undefined
  const end = asideEndOf(words, at)
  const said = words.slice(at, end)
  const isTelling = said.some((each) => each.is('Negative') || isSpeaking(each))
  const isToldOf = words[end] !== undefined && isAboutIt(words[end])
  if (isTelling || isToldOf || !said.every(isShown)) return undefined
  return { piece: { kind: 'purpose', words: said }, end }
}

/** "For my students", but not "look for the oven" or "what do you want for two clips" */
function audienceAt(words: Word[], at: number): Found | undefined {
  // "For just 2 clips"
  const start = words[at + 1]?.is('Adverb') ? at + 2 : at + 1
  const named = phraseWordsAt(words, start)
  const isForm = named.some(({ plain }) => FORMS.has(abilityOf(plain)))
  if (words[at]!.plain !== 'for' || isForm || isSearching(words, at)) return undefined
  const isPast = (word: Word, index: number): boolean =>
    word.mark !== '' ||
    isAboutIt(word) ||
    isBarring(word) ||
    /^(?:with|where|from|as)$/.test(word.plain) ||
    // "One for Instagram and one for YouTube"
    (word.is('Conjunction') && words[at + index + 2]?.is('Cardinal') === true)
  const length = words.slice(at + 1).findIndex(isPast)
  const end = length < 0 ? words.length : at + 1 + length
  return { piece: { kind: 'audience', words: named }, end }
}

/** "Cut the boring parts", but not "cut the best parts" or "cut the part about bread" */
function isCutAway(words: Word[], at: number): boolean {
  const named = phraseWordsAt(words, at + 1)
  const isPart = named[0]?.plain === 'the' && abilityOf(named.at(-1)!.plain) === 'moment'
  const isPicked = named.some((word) => word.is('Superlative', 'Value') || word.plain === 'best')
  const isAll = at + 1 + named.length === words.length
  return words[at]!.root === 'cut' && isPart && isAll && !isPicked
}

/** "Cut that out for me as a clip" */
const isIntoClip = (word: Word, at: number, words: Word[]): boolean =>
  /^(?:as|into)$/.test(word.plain) &&
  phraseWordsAt(words, at + 1).some(({ plain }) => abilityOf(plain) === 'clip')

/** "Take it out" and "cut everything about it" leave something out. */
function orderAt(words: Word[], at: number): Order | undefined {
  const { root } = words[at]!
  const object = words.slice(at + 1, at + 6)
  const isOut = object.some(({ plain }) => plain === 'out' || plain === 'off')
  // "Cut out four clips" wants them.
  const isForm =
    object.some(({ plain }) => abilityOf(plain) === 'clip') || words.slice(at).some(isIntoClip)
  const isAll = root === 'cut' && /^(?:every|any)thing$/.test(words[at + 1]?.plain ?? '')
  // "Let's start with 3 clips"
  if (/^(?:start|begin)$/.test(root) && words[at + 1]?.plain === 'with' && isForm) return 'make'
  return isAll ||
    isCutAway(words, at) ||
    (isOut && !isForm && /^(?:take|leave|cut|edit|keep|throw|kick|filter|trim|weed)$/.test(root))
    ? 'leaveOut'
    : orderOf(root)
}

export const isLosing = ({ root }: Word): boolean => root === 'cut' || orderOf(root) === 'leaveOut'

function pieceAt(words: Word[], at: number, before: Piece[]): Found {
  const [word, next] = words.slice(at, at + 2) as [Word, Word?]
  const start = topicStartAt(words, at, before)
  if (start !== undefined && start < words.length) {
    const end = topicEndOf(words, start)
    // "The moment he proposes" is the one where he does.
    const isScene = start === at && !SCENE_WORD.test(word.plain)
    return { piece: { kind: 'topic', words: words.slice(start, end), isScene }, end }
  }
  const aside = audienceAt(words, at) ?? purposeAt(words, at, before)
  if (aside) return aside
  const end = at + 1
  // "Everything but the price"
  const isBut = word.plain === 'but' && /^(?:any|every)thing$/.test(words[at - 1]?.plain ?? '')
  if ((isBarring(word) || isBut) && next?.mark === '') {
    return { piece: { kind: 'barring', word, isException: isBut || word.plain === 'except' }, end }
  }
  // "Instead of clips I'd like a summary", "no cuts, only captions"
  const isInstead = /^(?:only|just)$/.test(word.plain) && word.mark !== ''
  if (isInstead || (word.is('Pronoun') && word.is('Modal')))
    return { piece: { kind: 'wanting' }, end }
  // "Without losing the part about the budget"
  const isSparing = word.is('Gerund') && before.at(-1)?.kind === 'barring' && isLosing(word)
  if (isInPhrase(word) && !word.is('Infinitive', 'Imperative') && !isSparing) {
    const named = phraseWordsAt(words, at)
    // "Shorten it a bit", "a little bit longer"
    const degree = /^a (?:little )?bit(?! \S+ \S)/i.exec(textOf(named))?.[0].split(' ').length ?? 0
    // "Zoom in a bit when he laughs"
    const isOfMove = /^(?:in|out|up|down)$/.test(words[at - 1]?.plain ?? '')
    const isDegree = at + degree === words.length || words[at + degree]?.is('Adjective') || isOfMove
    if (degree > 0 && isDegree) return { piece: { kind: 'other', word }, end: at + degree }
    const last = before.findLast(({ kind }) => kind !== 'phrase')
    const preposition =
      word.mark === '' &&
      last?.kind === 'other' &&
      last.word.is('Preposition') &&
      !isSearching(words, words.indexOf(last.word))
        ? last.word.plain
        : ''
    const lead = words[at - 1]
    const isLed =
      lead?.is('Adverb', 'Preposition', 'Conjunction') === true && before.at(-1)?.kind !== 'barring'
    const isApart = word.mark !== '' || (isLed && lead!.mark !== '')
    const phrase = phraseOf(named, preposition)
    const isShape = isFormat(phrase, word.mark === '' ? lead : undefined)
    return {
      piece: { kind: 'phrase', phrase: { ...phrase, isApart, isFormat: isShape } },
      end: at + named.length,
    }
  }
  if (word.is('Verb') || isSparing)
    return { piece: { kind: 'verb', verb: word, order: orderAt(words, at) }, end }
  return { piece: { kind: 'other', word }, end }
}

export function piecesOf({ words, isList }: Clause): Piece[] {
  const pieces: Piece[] = []
  let at = 0
  // "Two clips: the price and the oven"
  if (isList && !words.some(isAboutIt) && abilityOf(words[0]!.plain) === undefined) {
    at = topicEndOf(words, 0)
    pieces.push({ kind: 'topic', words: words.slice(0, at), isScene: false })
  }
  while (at < words.length) {
    const { piece, end } = pieceAt(words, at, pieces)
    pieces.push(piece)
    at = end
  }
  return pieces
}
