import { isDeepStrictEqual } from 'node:util'

import { quoteOf } from '@kavrix/speech/sentences'

import {
  type ClipSentence,
  lengthOf,
  partsShowing,
  quotesOf,
  saidBeside,
} from '../../../choosing/index.ts'
import {
  type CutPiece,
  cutPiecesIn,
  LONGEST_CLIP_MS,
  shapeIn,
  wantsWhole,
} from '../../../requests/index.ts'
import type { PlannedClip } from '../../../runs/brief.ts'
import { filled, REPLIES } from '../../replies.ts'
import { type CutOrder, cutOrdersIn, LEAST_SHARE } from './cut-orders.ts'
import { isSaidIn, ownStoryIn, storyReached } from './story-reached.ts'

/** A clip with all that is said in its story, of which it shows some */
export type SpokenClip = {
  projectId: string
  /** What it is called, and what it was asked for */
  name: string
  sentences: ClipSentence[]
  /** The last messages were about it. */
  isSpokenOf?: boolean
}

/** What a clip is to show, and what is said in it then that wasn't before */
export type ClipCut = { projectId: string; cut: NonNullable<PlannedClip['cut']>; added: string }

const between = (from: number, to: number): number[] =>
  Array.from({ length: Math.max(0, to - from) }, (_, at) => from + at)

const shownIn = (sentences: ClipSentence[]): number[] =>
  [...sentences.keys()].filter((at) => sentences[at]!.isShown)

/** Where the story begins that this sentence belongs to, and where it ends */
function storyAround(sentences: ClipSentence[], place: number): [number, number] {
  const first = sentences.findLastIndex(({ isOpening }, at) => isOpening && at <= place)
  const next = sentences.findIndex(({ isOpening }, at) => isOpening && at > place)
  return [Math.max(0, first), (next === -1 ? sentences.length : next) - 1]
}

/** The last edge that a message names counts; "where he sits down and laughs" names one in two pieces. */
function edgeIn(orders: CutOrder[], wants: 'start' | 'end'): number | undefined {
  const own = orders.filter((order) => order.wants === wants && order.places.length > 0)
  const last = own.at(-1)
  if (!last) return undefined
  const together = last.piece.isAlso && !last.piece.wants ? own.slice(-2) : [last]
  const places = together.flatMap((order) => order.places)
  const place = wants === 'start' ? Math.min(...places) : Math.max(...places)
  const step = { before: -1, after: wants === 'start' ? 1 : 0 }
  return place + (last.beside ? step[last.beside] : 0)
}

/** What a clip shows between two edges: what was left out comes back as far as an edge lies outside of it. */
function reaching(shown: number[], from: number, to: number): number[] {
  const next = shown.find((each) => each >= from) ?? to + 1
  const before = shown.findLast((each) => each <= to) ?? from - 1
  return [
    ...between(from, Math.min(next, to + 1)),
    ...shown.filter((each) => each >= from && each <= to),
    ...between(Math.max(before, from - 1) + 1, to + 1),
  ]
}

/** The places of the sentences that a clip shows once all that is ordered of them is done */
function shownAfter(
  { sentences }: SpokenClip,
  orders: CutOrder[],
  pieces: CutPiece[],
  isWhole: boolean,
): number[] {
  const before = shownIn(sentences)
  const [first, last] = [before[0]!, before.at(-1)!]
  const [opening, closing] = [storyAround(sentences, first)[0], storyAround(sentences, last)[1]]
  const placesOf = (...wants: CutOrder['wants'][]): number[] =>
    orders.filter((order) => wants.includes(order.wants)).flatMap(({ places }) => places)
  const added = placesOf('in', 'lacking').filter((at) => !before.includes(at))
  const isAsStory = (edge: 'start' | 'end'): boolean =>
    pieces.some(({ asStory }) => asStory.includes(edge))
  // "With the ribbon, and without the bickering at the end", where nobody says that word
  const isEndOut = orders.some(
    ({ wants, places, piece }) => wants === 'out' && places.length === 0 && piece.near === 'end',
  )
  const ending = isEndOut && added.length > 0 ? Math.max(...added) : undefined
  // What is to begin earlier never begins later, whatever else is named.
  const named = { start: edgeIn(orders, 'start'), end: edgeIn(orders, 'end') ?? ending }
  const isLater = isAsStory('start') && (named.start ?? Infinity) > first
  const isEarlier = isAsStory('end') && (named.end ?? -1) < last
  // "Earlier, with the two brothers" wants their story, too.
  const isOfOther = isAsStory('start') && (named.start ?? Infinity) < opening
  const start = isLater
    ? opening
    : isOfOther
      ? storyAround(sentences, named.start!)[0]
      : named.start
  // What was said before a clip begins is not its end.
  const isBefore = (named.end ?? Infinity) < (start ?? first)
  const end = isEarlier ? closing : isBefore ? undefined : named.end
  const [from, to] = isWhole ? [opening, closing] : [start ?? first, end ?? last]
  // Who tells where it begins and where it ends wants all that is between.
  const isOfBoth = isWhole || (start !== undefined && end !== undefined)
  const shown = isOfBoth ? between(from, to + 1) : reaching(before, from, to)
  // A question is nothing without its answer.
  const answers = added.flatMap((at) => (sentences[at]!.text.endsWith('?') ? at + 1 : []))
  const out = placesOf('out').filter((at) => before.includes(at) || isWhole)
  const isOfEnd = pieces.some(({ near, wants }) => near === 'end' && wants !== 'in')
  const late = isOfEnd ? out.filter((at) => before.indexOf(at) >= before.length / 2) : []
  const lastOut = Math.min(...late)
  return [...new Set([...shown, ...added, ...answers])]
    .filter((at) => at < sentences.length && !out.includes(at))
    .filter((at) => at < lastOut || placesOf('in', 'lacking').includes(at))
    .toSorted((one, other) => one - other)
}

/** Sentences one after the other, by the first and the last of them */
function rowsOf(places: number[], among: number[]): number[][] {
  return places.reduce<number[][]>((rows, at) => {
    const last = rows.at(-1)
    const isNext = last && among.indexOf(last.at(-1)!) + 1 === among.indexOf(at)
    return isNext ? [...rows.slice(0, -1), [...last, at]] : [...rows, [at]]
  }, [])
}

/** “We had a dog” and “He ate it”; of more than two in a row, the first to the last */
const quotesTold = (sentences: ClipSentence[], places: number[], among: number[]): string => {
  const quotes = (row: number[]): string[] => row.map((at) => `“${quoteOf(sentences[at]!.text)}”`)
  return new Intl.ListFormat('en').format(
    rowsOf(places, among).flatMap((row) => {
      const [from, ...others] = quotes(row)
      return others.length > 1
        ? filled(REPLIES.those.row, { from, to: others.at(-1) })
        : [from!, ...others]
    }),
  )
}

/** What comes into a clip, and what goes: whoever knows it needs no more */
function cutTold(sentences: ClipSentence[], before: number[], after: number[]): string {
  const { those } = REPLIES
  const all = [...sentences.keys()]
  const added = after.filter((at) => !before.includes(at))
  const gone = before.filter((at) => !after.includes(at))
  if (after.length === 1)
    return filled(those.cutToOne, { quotes: quotesTold(sentences, after, all) })
  const told = [
    ...(added.length > 0
      ? [filled(those.cutWith, { quotes: quotesTold(sentences, added, all) })]
      : []),
    ...(gone.length > 0
      ? [filled(those.cutOut, { quotes: quotesTold(sentences, gone, before) })]
      : []),
  ]
  return told.join(', ') || those.uncut
}

/** What a clip becomes that shows these sentences of its story from now on */
export function cutOf(clip: SpokenClip, after: number[]): ClipCut {
  const { projectId, sentences } = clip
  const before = [...sentences.keys()].filter((at) => sentences[at]!.isThere)
  const added = after.filter((at) => !before.includes(at)).map((at) => sentences[at]!.text)
  const cut = {
    parts: partsShowing(sentences, after),
    told: cutTold(sentences, before, after),
  }
  return { projectId, cut, added: added.join(' ') }
}

const isPossible = ({ sentences }: SpokenClip, after: number[]): boolean => {
  const lengthMs = partsShowing(sentences, after).reduce((sum, part) => sum + lengthOf(part), 0)
  return after.length > 0 && lengthMs <= LONGEST_CLIP_MS
}

/** The names of clips in a message, with those that they mean */
export type NamedClips = { start: number; end: number; projectIds: string[] }[]

const isOfWhole = ({ sentence }: CutPiece): boolean => wantsWhole(sentence)

/** Said of whole clips, and not of a sentence */
const OF_CLIPS = /\b(?:rather|instead|swap|replace|all|both|others?)\b/i

/**
 * What a message orders or asks beside its cuts: each order that none of them came from, and of the others
 * what is said of new clips, of whole ones, or of their shape.
 */
function restOf(
  orders: string[],
  pieces: CutPiece[],
  cutting: CutPiece[],
  isOfClips: SaidOfCuts['isOfClips'],
): string[] {
  const cut = new Set(cutting.map(({ sentence }) => sentence))
  let end = 0
  const left = orders.flatMap((order) => {
    const start = end
    end += order.length
    const own = pieces.filter((piece) => piece.start >= start && piece.start < end)
    if (!own.some((piece) => cutting.includes(piece))) return order.trim()
    return own.map((piece, at) => {
      const { sentence, isNew, isAsked } = piece
      const isOther = isNew || isAsked || OF_CLIPS.test(sentence) || isOfClips(sentence)
      if (!cut.has(sentence)) return isOther ? sentence : ''
      const words = order.slice(piece.start - start, piece.end - start)
      const isOfNew = isNew || shapeIn(words) !== undefined
      return isOfNew ? order.slice(piece.start - start, (own[at + 1]?.start ?? end) - start) : ''
    })
  })
  return [...new Set(left.map((each) => each.trim()))].filter(Boolean)
}

/** What else belongs to a clip, without a word on what is said in it */
const isAlike = (one: SpokenClip, other: SpokenClip): boolean =>
  one.sentences.every(({ text, isShown }, at) => {
    const each = other.sentences[at]
    return each?.text === text && each.isShown === isShown
  })

/** Who names so much of a sentence speaks of that one, also where nothing is to do. */
const SURELY_SAID = 0.55

type Read = {
  clip: SpokenClip
  orders: CutOrder[]
  spoken: CutPiece[]
  after: number[]
  share: number
  isWhole: boolean
}

/** What the pieces of a message that speak of one clip make of it: of any, where none of them names it */
function readIn(own: CutPiece[], clips: SpokenClip[], names: string[], isNamed: boolean): Read[] {
  const isWhole = own.some(isOfWhole)
  const read = clips.map((clip): Read => {
    const { orders, spoken } = cutOrdersIn(own, clip.sentences, names, isNamed)
    const after = shownAfter(clip, orders, own, isWhole)
    const share = orders.reduce(
      (sum, order) => sum + (order.places.length > 0 ? order.share : 0),
      0,
    )
    return { clip, orders, spoken, after, share: isWhole ? share + 1 : share, isWhole }
  })
  // Of several that may be meant, the likeliest stands first, and one in two shapes stays one.
  const most = Math.max(...read.map(({ share }) => share))
  const likeliest = read.find(({ share }) => share === most)
  return read.filter(({ clip }) => isAlike(clip, likeliest!.clip))
}

export type ClipCuts = {
  cuts: ClipCut[]
  /** The clips that it surely speaks of are as it wants them already. */
  isSame: boolean
  /** One is to begin or end within a sentence: it does so beside it. */
  isWithin: boolean
  /** What the message says beside them, in its order */
  rest: string[]
}

/** So many words of a sentence beside its quote are heard, or missed. */
const MANY_BESIDE = 3

/** "After 1887, before what he paid", of one sentence, or a quote from the middle of one */
const isWithinSentence = (orders: CutOrder[], sentences: ClipSentence[]): boolean =>
  orders.some(({ wants, places, beside, piece }) =>
    places.some((at) => {
      const { before, behind } = saidBeside(piece.words, sentences[at]!)
      const isOfBoth = orders.some(
        (each) => each.wants === wants && each.places.includes(at) && each.beside !== beside,
      )
      if (wants === 'start') return !beside && before > MANY_BESIDE
      return wants === 'end' && (isOfBoth || (beside !== 'before' && behind > MANY_BESIDE))
    }),
  )

/** The pieces that a clip is cut by */
const cuttingIn = ({ spoken, orders }: Read, pieces: CutPiece[]): CutPiece[] => [
  ...spoken,
  ...orders.flatMap(({ places, piece }) => (places.length > 0 ? piece : [])),
  ...pieces.filter((piece) => piece.asStory.length > 0 || isOfWhole(piece)),
]

/** What is known of a message before anybody looks what its words mean in clips */
type SaidOfCuts = {
  orders: string[]
  /** What it surely wants nothing of */
  refused: { start: number; end: number }[]
  /** Whether a sentence takes whole clips out, or wants them back */
  isOfClips: (sentence: string) => boolean
}

/** What a message makes of what is said in finished clips; none where it wants anything else. */
export function clipCutsIn(
  text: string,
  clips: SpokenClip[],
  names: NamedClips,
  { orders = [text], refused = [], isOfClips = () => false }: Partial<SaidOfCuts> = {},
): ClipCuts {
  const said = clips.flatMap(({ sentences }) => sentences)
  const isRefused = ({ start, end, wants, beside }: CutPiece): boolean =>
    !wants && !beside && refused.some((each) => each.start < end && each.end > start)
  const pieces = cutPiecesIn(text, quotesOf(text, said), names).map((piece): CutPiece =>
    isRefused(piece) ? { ...piece, wants: 'out' } : piece,
  )
  // What is said before any clip is named is said of the first one.
  const clipsOf = ({ end }: CutPiece): string =>
    (names.findLast((each) => each.start < end) ?? names[0])?.projectIds.join() ?? ''
  const isOfSaid = ({ isNew, isAsked, isOfSentence, isQuoted, sentence }: CutPiece): boolean =>
    !isNew && !isAsked && (isOfSentence || isQuoted || !isOfClips(sentence))
  const ofClips = Map.groupBy(pieces.filter(isOfSaid), clipsOf)
  const readings = [...ofClips].flatMap(([ids, own]) => {
    const isNamed = ({ projectId }: SpokenClip): boolean => ids.includes(projectId)
    const [likeliest] = clips
    const isMeant = (clip: SpokenClip): boolean =>
      ids ? isNamed(clip) : clip === likeliest && (clip.isSpokenOf || clips.length === 1)
    // What another clip says is none that an unnamed one lacks.
    const isElsewhere = (clip: SpokenClip, piece: CutPiece): boolean =>
      !ids && clips.some((each) => each !== clip && isSaidIn(ownStoryIn(each.sentences), piece))
    const storyOf = (clip: SpokenClip): ClipSentence[] =>
      isMeant(clip)
        ? storyReached(
            clip.sentences,
            own.filter((piece) => !isElsewhere(clip, piece)),
          )
        : ownStoryIn(clip.sentences)
    const told = clips.map((clip): SpokenClip => ({ ...clip, sentences: storyOf(clip) }))
    const named = told.filter(isNamed)
    const others = told.filter((clip) => !isNamed(clip))
    const namesOf = (all: SpokenClip[]): string[] => all.map(({ name }) => name)
    const ofNamed = named.length > 0 ? readIn(own, named, namesOf(others), true) : []
    // Of two clips with a pew, the one with the beer is meant.
    if (ofNamed.some(({ share }) => share >= LEAST_SHARE.edge)) return ofNamed
    // "Not in place of the neck" speaks of a clip, and of no sentence in any.
    // Who names a clip speaks of another one only where that surely says what they name.
    return readIn(own, [...named, ...others], namesOf(told), false).filter(
      ({ clip, share }) =>
        named.length === 0 || named.includes(clip) || share >= LEAST_SHARE.mentioned,
    )
  })
  // What is said of another clip may sound like a sentence of this one.
  const read = readings.filter(({ clip, share }) =>
    readings.every((other) => other.clip.projectId !== clip.projectId || other.share <= share),
  )
  const isSame = ({ clip, after }: Read): boolean =>
    isDeepStrictEqual(after, shownIn(clip.sentences))
  const isPlanned = ({ clip }: Read): boolean =>
    clip.sentences.some(({ isShown, isThere }) => isShown !== isThere)
  const isSure = (each: Read): boolean =>
    each.isWhole ||
    each.orders.filter(({ share }) => share >= SURELY_SAID).length > 1 ||
    each.orders.some(({ wants, share, piece: { isOfSentence, isQuoted } }) => {
      const isOfSaid = wants === 'start' || wants === 'end' || isOfSentence || isQuoted
      return share >= SURELY_SAID && (isOfSaid || isPlanned(each))
    })
  const changed = read.filter((each) => !isSame(each) && isPossible(each.clip, each.after))
  const meant = changed.length > 0 ? changed : read.filter((each) => isSame(each) && isSure(each))
  return {
    cuts: meant.map(({ clip, after }) => cutOf(clip, after)),
    isSame: changed.length === 0,
    isWithin: changed.some(({ orders, clip }) => isWithinSentence(orders, clip.sentences)),
    rest: restOf(
      orders,
      pieces,
      meant.flatMap((each) => cuttingIn(each, pieces)),
      isOfClips,
    ),
  }
}
