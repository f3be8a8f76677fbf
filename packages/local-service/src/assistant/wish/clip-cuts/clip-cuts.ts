import { isDeepStrictEqual } from 'node:util'

import type { Aspect } from '@kavrix/service-records'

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
  isSameCounted,
  LONGEST_CLIP_MS,
} from '../../../requests/index.ts'
import { ONLY_KEPT } from '../clips-wanted/shown/named-sentences.ts'
import { placesKeeping } from '../clips-wanted/shown/sentences-wanted.ts'
import { ordersLeft, restOf, type SaidOfCuts } from './beside-cuts.ts'
import { type CutOrder, cutOrdersIn, LEAST_SHARE } from './cut-orders.ts'
import { type ClipCut, cutOf, isSameVersion, type SpokenClip } from './cut-told.ts'
import { keptPlaces, shownAfter, shownIn } from './sentences-shown.ts'
import { isSaidIn, ownStoryIn, storyReached } from './story-reached.ts'

const isPossible = ({ sentences }: SpokenClip, after: number[]): boolean => {
  const lengthMs = partsShowing(sentences, after).reduce((sum, part) => sum + lengthOf(part), 0)
  return after.length > 0 && lengthMs <= LONGEST_CLIP_MS
}

/** The names of clips in a message, with those that they mean */
export type NamedClips = {
  start: number
  end: number
  projectIds: string[]
  /** Of these, only the versions that a plan makes in this shape */
  aspect?: Aspect
  /** It only tells whose sentences are counted beside it. */
  isOfCount?: true
}[]

const meantBy = ({ projectIds, aspect }: NamedClips[number]) => [projectIds, aspect]

/** What else belongs to a clip, without a word on what is said in it */
const isAlike = (one: SpokenClip, other: SpokenClip): boolean =>
  one.sentences.every(({ text, isShown }, at) => {
    const each = other.sentences[at]
    return each?.text === text && each.isShown === isShown
  })

/** Who names so much of a sentence speaks of that one, also where nothing is to do. */
const SURELY_SAID = 0.55
const ALL_SAID = 0.9

/**
 * A clip that is to last no longer than so does, with all that is named for it: something else goes. One that is there
 * loses nothing for what comes in.
 */
function withinLength(clip: SpokenClip, after: number[], orders: CutOrder[]): number[] {
  const { sentences, length, planned } = clip
  const isNew = !sentences.some(({ isThere }) => isThere)
  const isMore = after.some((at) => !sentences[at]!.isShown)
  const longest = planned ?? (isNew && isMore ? length : undefined)
  const named = orders.flatMap(({ wants, places }) => (wants === 'out' ? [] : places))
  return longest && named.length > 0
    ? placesKeeping(sentences, after, { named, title: clip.name }, longest)
    : after
}

type Read = {
  clip: SpokenClip
  orders: CutOrder[]
  spoken: CutPiece[]
  after: number[]
  share: number
  isWhole: boolean
}

const isSame = ({ clip, after }: Read): boolean => isDeepStrictEqual(after, shownIn(clip.sentences))

/** What the pieces of a message that speak of one clip make of it: of any, where none of them names it */
function readIn(own: CutPiece[], clips: SpokenClip[], names: string[], isNamed: boolean): Read[] {
  const isWhole = own.some((piece) => piece.isOfWhole)
  const read = clips.map((clip): Read => {
    const { orders, spoken } = cutOrdersIn(own, clip.sentences, names, isNamed)
    const after = withinLength(clip, shownAfter(clip, orders, own, isWhole), orders)
    const share = orders.reduce(
      (sum, order) => sum + (order.places.length > 0 ? order.share : 0),
      0,
    )
    return { clip, orders, spoken, after, share: isWhole ? share + 1 : share, isWhole }
  })
  // Of several that may be meant, the likeliest stands first, and one in two shapes stays one.
  const most = Math.max(...read.map(({ share }) => share))
  const likely = read.filter(({ share }) => share === most)
  // What one version has lost already, another one still says.
  const likeliest = likely.find((each) => !isSame(each)) ?? likely[0]!
  return read.filter(({ clip }) => isAlike(clip, likeliest.clip))
}

type ClipCuts = {
  cuts: ClipCut[]
  /** The clips that it surely speaks of are as it wants them already. */
  isSame: boolean
  /** Those in which just what is quoted, or named for an end, is meant, whether or not that changes them */
  exact: ClipCut[]
  /** Sentences of which only some is to be shown: they stay whole. */
  parted: string[]
  /** The orders of which no clip says anything */
  left: string[]
  /** What the message says beside them, in its order */
  rest: string[]
}

/** So many words of a sentence beside its quote are heard, or missed. */
const MANY_BESIDE = 3

/** "After 1887, before what he paid", of one sentence, or a quote from the middle of one */
function isPartedAt(at: number, orders: CutOrder[], sentences: ClipSentence[]): boolean {
  const own = orders.filter(({ places }) => places.includes(at))
  return own.some(({ wants, beside, piece }) => {
    const { before, behind } = saidBeside(piece.words, sentences[at]!)
    const isOfBoth = own.some((each) => each.wants === wants && each.beside !== beside)
    if (wants === 'start') return !beside && before > MANY_BESIDE
    if (wants === 'end') return isOfBoth || (beside !== 'before' && behind > MANY_BESIDE)
    return wants === 'out' && keptPlaces(own).includes(at)
  })
}

const partedIn = ({ orders, clip: { sentences } }: Read): string[] =>
  sentences.flatMap(({ text }, at) => (isPartedAt(at, orders, sentences) ? text : []))

/** Whether a message quotes something of a clip, or counts some, or surely names it for where that begins or ends */
const isExact = ({ orders, clip: { sentences } }: Read): boolean => {
  const own = orders.filter(({ places }) => places.length > 0)
  const isSurely = ({ wants, places, share, piece }: CutOrder): boolean =>
    piece.isQuoted ||
    piece.counted !== undefined ||
    piece.isOfQuestion ||
    // "The donkey's name" is said in one sentence, however often the donkey is.
    (wants === 'out' && !piece.isOnlyMarked && share >= ALL_SAID && places.length === 1) ||
    ((wants === 'start' || wants === 'end') &&
      share >= SURELY_SAID &&
      places.every((at) => !sentences[at]!.isBeyond))
  return own.some(isSurely)
}

/** The pieces that order something of what a clip says */
const orderingIn = ({ orders }: Read, pieces: CutPiece[]): CutPiece[] => [
  ...orders.flatMap(({ places, piece }) => (places.length > 0 ? piece : [])),
  ...pieces.filter(({ asStory, isOfWhole }) => asStory.length > 0 || isOfWhole),
]

/** The pieces that a clip is cut by */
const cuttingIn = (read: Read, pieces: CutPiece[]): CutPiece[] => [
  ...read.spoken,
  ...orderingIn(read, pieces),
]

/** What the pieces of a message that speak of the same clips make of them, which it may name */
function readingsOf(
  own: CutPiece[],
  name: NamedClips[number] | undefined,
  clips: SpokenClip[],
): Read[] {
  const isNamed = ({ projectId, aspect }: SpokenClip): boolean =>
    name !== undefined &&
    name.projectIds.includes(projectId) &&
    (!name.aspect || name.aspect === aspect)
  const [likeliest] = clips
  const isMeant = (clip: SpokenClip): boolean =>
    name ? isNamed(clip) : clip === likeliest && (clip.isSpokenOf || clips.length === 1)
  // What another clip says is none that an unnamed one lacks.
  const isElsewhere = (clip: SpokenClip, piece: CutPiece): boolean =>
    !name && clips.some((each) => each !== clip && isSaidIn(ownStoryIn(each.sentences), piece))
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
  // What is said of several clips holds for each.
  const ofNamed = named.flatMap((clip) => readIn(own, [clip], namesOf(others), true))
  // Of two clips with a pew, the one with the beer is meant.
  const isCounted = ({ orders }: Read): boolean =>
    orders.some(({ places, piece }) => places.length > 0 && piece.counted !== undefined)
  if (ofNamed.some((each) => each.share >= LEAST_SHARE.edge || isCounted(each)))
    return ofNamed.filter(({ share }) => share > 0)
  // "Not in place of the neck" speaks of a clip, and of no sentence in any.
  // Who names a clip speaks of another one only where that surely says what they name.
  return readIn(own, [...named, ...others], namesOf(told), false).filter(
    ({ clip, share }) =>
      named.length === 0 || named.includes(clip) || share >= LEAST_SHARE.mentioned,
  )
}

/** Whether a message surely speaks of what is said in a clip, also where nothing is to do */
function isSure(each: Read): boolean {
  const isPlanned = each.clip.sentences.some(({ isShown, isThere }) => isShown !== isThere)
  return (
    each.isWhole ||
    each.orders.filter(({ share }) => share >= SURELY_SAID).length > 1 ||
    each.orders.some(({ wants, share, piece: { isOfSentence, isQuoted } }) => {
      const isOfSaid = wants === 'start' || wants === 'end' || isOfSentence || isQuoted
      return share >= SURELY_SAID && (isOfSaid || isPlanned)
    })
  )
}

/** What a message makes of what is said in finished clips; none where it wants anything else. */
export function clipCutsIn(
  text: string,
  clips: SpokenClip[],
  names: NamedClips,
  { orders = [text], before = [], refused = [], isOfClips = () => false }: Partial<SaidOfCuts> = {},
): ClipCuts {
  const said = clips.flatMap(({ sentences }) => sentences)
  const isRefused = ({ start, end, wants, beside, sentence }: CutPiece): boolean =>
    (!wants || wants === 'in') &&
    !ONLY_KEPT.test(sentence) &&
    !beside &&
    refused.some((each) => each.start < end && each.end > start)
  const saidBefore = before.flatMap((each) => cutPiecesIn(each, [], []))
  const pieces = cutPiecesIn(text, quotesOf(text, said), names)
    .map((piece): CutPiece =>
      isRefused(piece) ? { ...piece, wants: 'out', isOnlyMarked: true } : piece,
    )
    .map((piece): CutPiece => ({
      ...piece,
      isSaidAgain: saidBefore.some((each) => isSameCounted(each, piece)),
    }))
  // What is said before any clip is named is said of the first one.
  const nameOf = ({ end }: CutPiece): NamedClips[number] | undefined => {
    const name = names.findLast((each) => each.start < end) ?? names[0]
    // Whoever names it twice speaks of the same clip.
    return names.find((each) => isDeepStrictEqual(meantBy(each), name && meantBy(name)))
  }
  const isOfSaid = ({ isNew, isAsked, isOfSentence, isQuoted, sentence }: CutPiece): boolean =>
    !isNew && !isAsked && (isOfSentence || isQuoted || !isOfClips(sentence))
  const ofClips = Map.groupBy(pieces.filter(isOfSaid), nameOf)
  const readings = [...ofClips].flatMap(([name, own]) => readingsOf(own, name, clips))
  // What is said of another clip may sound like a sentence of this one.
  const read = readings.filter(({ clip, share }) =>
    readings.every((other) => !isSameVersion(other.clip, clip) || other.share <= share),
  )
  const changed = read.filter((each) => !isSame(each) && isPossible(each.clip, each.after))
  const meant = changed.length > 0 ? changed : read.filter((each) => isSame(each) && isSure(each))
  const cutting = meant.flatMap((each) => cuttingIn(each, pieces))
  return {
    cuts: meant.map(({ clip, after }) => cutOf(clip, after)),
    isSame: changed.length === 0,
    exact: read.filter(isExact).map(({ clip, after }) => cutOf(clip, after)),
    parted: meant.flatMap(partedIn),
    left: ordersLeft(
      orders,
      pieces,
      read.flatMap((each) => orderingIn(each, pieces)),
    ),
    rest: restOf(orders, pieces, cutting, isOfClips),
  }
}
