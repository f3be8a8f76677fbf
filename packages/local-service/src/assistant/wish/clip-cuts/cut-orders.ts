import { type ClipSentence, sharesSaid } from '../../../choosing/index.ts'
import { tellingStemsIn } from '../../../english/words.ts'
import {
  type ClipShare,
  type CutPiece,
  type CutWant,
  namesNothing,
} from '../../../requests/index.ts'
import { tellingIn } from '../named-clips/telling-words.ts'

/** What a message wants of some sentences, by their places in the story of a clip */
export type CutOrder = {
  wants: CutWant
  places: number[]
  beside?: CutPiece['beside']
  piece: CutPiece
  /** How much of what it names these sentences say */
  share: number
}

/** With a smaller share of what is named, no sentence is meant; less will do where an edge is named. */
export const LEAST_SHARE = { mentioned: 0.6, counted: 0.2, edge: 0.3, sentence: 0.4, any: 0.45 }
/** Of two that say as much, the likelier one is there, or isn't, and lies where the message looks. */
const WORTH_OF_PLACE = 0.1
const WORTH_OF_END = 0.3
/** Whoever wants nothing of Owen wants none of the sentences that name him. */
const NEARLY = 0.9

type Found = Pick<CutOrder, 'places' | 'share'>
type Story = { sentences: ClipSentence[]; shown: number[]; isName: (piece: CutPiece) => boolean }

const NOTHING: Found = { places: [], share: 0 }

const isOfEdge = (wants?: CutWant): boolean => wants === 'start' || wants === 'end'

export const between = (from: number, to: number): number[] =>
  Array.from({ length: Math.max(0, to - from) }, (_, at) => from + at)

/** The sentences that are told in a part of the time that some of them take */
function placesInShare(places: number[], { from, to }: ClipShare, sentences: ClipSentence[]) {
  const lengths = places.map((at) => sentences[at]!.endMs - sentences[at]!.startMs)
  const all = lengths.reduce((sum, ms) => sum + ms, 0)
  let before = 0
  return places.filter((_, place) => {
    const middle = (before + lengths[place]! / 2) / all
    before += lengths[place]!
    return middle >= from && middle < to
  })
}

function placesCounted(
  { counted, isKept, isSaidAgain }: CutPiece,
  wants: CutWant | undefined,
  { sentences, shown }: Story,
): number[] {
  const { at, count, isMore, isFewer, share } = counted!
  if (share) {
    const own = [...sentences.keys()].filter((each) => !sentences[each]!.isBeyond)
    const isOfShown = wants === 'only' || wants === 'out'
    return placesInShare(isOfShown ? shown : own, share, sentences)
  }
  // What a plan has left out of the clip is still its last sentence.
  if ((isKept || isSaidAgain) && !isMore && !isFewer) {
    const isOfClip = sentences.some(({ isThere }) => isThere)
    const known = [...sentences.keys()].filter((each) => {
      const { isThere, isBeyond } = sentences[each]!
      return shown.includes(each) || (isOfClip ? isThere : !isBeyond)
    })
    return at === 'start' ? known.slice(0, count) : known.slice(-count)
  }
  const [first, last] = [shown[0]!, shown.at(-1)!]
  // "It lacks the last line" speaks of its story.
  const isLacking = !isMore && (wants === 'lacking' || wants === 'in')
  if (isLacking) return at === 'start' ? between(0, count) : [...sentences.keys()].slice(-count)
  if (at === 'start') {
    if (isMore) return between(Math.max(0, first - count), first)
    return isFewer ? shown.slice(count, count + 1) : shown.slice(0, count)
  }
  if (isMore) return between(last + 1, Math.min(sentences.length, last + 1 + count))
  return isFewer ? shown.slice(-1 - count, -count) : shown.slice(-count)
}

/**
 * How much each sentence says of what a piece names. "His question at the start" is one, whatever it asks: the first
 * or the last, where none says more of that.
 */
function sharesAsked({ words, isOfQuestion, near }: CutPiece, { sentences, shown }: Story) {
  const shares = sharesSaid(words, sentences)
  const isKnown = (at: number): boolean => shown.includes(at) || sentences[at]!.isThere
  const asked = [...sentences.keys()].filter(
    (at) => isKnown(at) && sentences[at]!.text.endsWith('?'),
  )
  if (!isOfQuestion || asked.length === 0) return shares
  const likeliest = asked.toSorted((one, other) => shares[other]! - shares[one]!)[0]!
  const any = near === 'end' ? asked.at(-1)! : asked[0]!
  const place = shares[likeliest]! >= LEAST_SHARE.counted ? likeliest : any
  return shares.map((_, at) => Number(at === place))
}

/** The sentences that a piece of a message speaks of, where any says enough of it */
function placesSaid(piece: CutPiece, wants: CutWant | undefined, story: Story): Found {
  const { sentences, shown, isName } = story
  if (!isOfEdge(wants) && !piece.isOfSentence && !piece.near && isName(piece)) return NOTHING
  const isLikely = (at: number): boolean =>
    wants === 'out' || isOfEdge(wants) ? shown.includes(at) : !shown.includes(at)
  const worthOf = (share: number, at: number): number => {
    const away = (piece.near === 'start' ? at : sentences.length - 1 - at) / sentences.length
    const near = piece.near ? WORTH_OF_END * (1 - away) : 0
    return share + WORTH_OF_PLACE * Number(isLikely(at)) + near
  }
  const shares = sharesAsked(piece, story)
  const least =
    LEAST_SHARE[
      isOfEdge(wants) ? 'edge' : piece.isOfSentence || piece.isQuoted ? 'sentence' : 'any'
    ]
  const worths = shares.map((share, at) => (share >= least ? worthOf(share, at) : 0))
  const most = Math.max(...worths)
  if (most === 0) return NOTHING
  // In doubt, a clip loses nothing by where it ends; nobody who quotes leaves any.
  const enough = piece.isQuoted ? most : NEARLY * most
  const best =
    wants === 'end' ? worths.findLastIndex((worth) => worth >= enough) : worths.indexOf(most)
  const alike = [...worths.keys()].filter((at) => worths[at]! >= NEARLY * most && isLikely(at))
  // "The ghost has to go" speaks of all that its clip is about.
  const isBare = piece.isThrown && !piece.isOfSentence && !piece.isQuoted && !piece.near
  if (wants === 'out' && isBare && alike.length > 1) return NOTHING
  return { places: wants === 'out' && isLikely(best) ? alike : [best], share: shares[best]! }
}

/** A number of sentences is known without what they say, but that tells whose they are. */
function placesOf(piece: CutPiece, wants: CutWant | undefined, story: Story): Found {
  const named = placesSaid(piece, wants, story)
  // "The last sentence, the one with the bakery"
  const isNamed =
    named.places.length > 0 && named.share >= LEAST_SHARE.mentioned && !namesNothing(piece)
  if (!piece.counted || (piece.counted.count === 1 && isNamed)) return named
  const places = placesCounted(piece, wants, story)
  const shares = sharesSaid(piece.words, story.sentences)
  return { places, share: Math.max(LEAST_SHARE.counted, ...places.map((at) => shares[at]!)) }
}

/** What a piece wants: without saying it, what the last one was waiting for, or goes on with */
function wantsOf(
  { wants, isAlso, isOfNewSentence, isAt, isAgain, beside }: CutPiece,
  last: CutOrder | undefined,
  next: CutPiece | undefined,
): CutWant | undefined {
  const isOpen = last && isOfEdge(last.wants) && namesNothing(last.piece) && !last.beside
  // "Start earlier, with the plank"
  const isGoingOn =
    last && !isOfNewSentence && ((isOpen && isAt) || (isAgain && last.piece.counted))
  if (wants && !isGoingOn) return wants
  if (isGoingOn || (last && !isOfNewSentence && (isOpen || isAlso || beside))) return last!.wants
  // "The letters and the tea back in"
  return next?.isAlso && !next.isOfNewSentence ? next.wants : undefined
}

/** "Cut everything after the bucket" ends with it. */
function atEdge({ wants, ...order }: CutOrder, last?: CutOrder): CutOrder | undefined {
  const { beside } = order
  if (!beside || isOfEdge(wants)) return { wants, ...order }
  if (wants !== 'out' || last?.places.length !== 0) return undefined
  return { ...order, wants: beside === 'after' ? 'end' : 'start', beside: undefined }
}

const together = (one: Found, other: Found): Found => ({
  places: [...new Set([...one.places, ...other.places])],
  share: Math.max(one.share, other.share),
})

/**
 * "That's the sentence I'd like it to start with", "one sentence more at the end: …": what is quoted, or named
 * for an end, is what an edge without a name means, or is to come in.
 */
function withNamed(orders: CutOrder[], named: CutOrder[], shown: number[]): CutOrder[] {
  return named.reduce((all, order) => {
    const edge = all.find(
      ({ wants, places, beside, piece }) =>
        isOfEdge(wants) && places.length === 0 && !beside && namesNothing(piece),
    )
    if (edge) return all.map((each) => (each === edge ? { ...order, wants: edge.wants } : each))
    return order.places.some((at) => shown.includes(at)) ? all : [...all, order]
  }, orders)
}

type CutOrders = {
  orders: CutOrder[]
  /** All pieces that speak of any of these sentences */
  spoken: CutPiece[]
}

/**
 * What the pieces of a message want of the sentences of one clip's story; what clips are called speaks of
 * none of them. Of one that is named, anything may go but what others are called.
 */
export function cutOrdersIn(
  pieces: CutPiece[],
  sentences: ClipSentence[],
  names: string[],
  isNamed = false,
): CutOrders {
  const shown = [...sentences.keys()].filter((at) => sentences[at]!.isShown)
  const called = names.map(tellingStemsIn)
  const isName = ({ words, isThrown }: CutPiece): boolean => {
    const stems = tellingIn(words)
    return (
      (isThrown || !isNamed) &&
      stems.length > 0 &&
      called.some((name) => stems.every((stem) => name.includes(stem)))
    )
  }
  const story = { sentences, shown, isName }
  const orders: CutOrder[] = []
  const spoken: CutPiece[] = []
  const unordered: CutOrder[] = []
  let mentioned = NOTHING
  let isOpen = false
  let last: CutOrder | undefined
  for (const [at, piece] of pieces.entries()) {
    if (piece.isOfNewSentence) [last, isOpen] = [undefined, false]
    const wants = wantsOf(piece, last, pieces[at + 1])
    const named = placesOf(piece, wants, story)
    const isOfMentioned =
      named.places.length === 0 && piece.isPointing && !piece.beside && !pieces[at + 1]?.beside
    const found = isOfMentioned && (wants === 'in' || wants === 'out') ? mentioned : named
    if (found.places.length > 0) spoken.push(piece)
    // "I knew those people" names no sentence that "take that out" may mean.
    const isNamed = wants !== undefined || piece.counted || named.share >= LEAST_SHARE.mentioned
    if (named.places.length > 0 && isNamed) {
      mentioned = piece.isAlso || isOpen ? together(mentioned, named) : named
      isOpen = !wants
    }
    if (piece.isAgain && last?.piece.counted && named.places.length > 0) orders.pop()
    const isSurely = named.share >= LEAST_SHARE.mentioned && (piece.isQuoted || piece.near)
    if (!wants && isSurely && !piece.beside) unordered.push({ wants: 'in', ...named, piece })
    // "Rather the sandwiches than the fires", of which the sandwiches are in another story
    if (!wants || (piece.isInstead && last?.places.length === 0)) continue
    const order = atEdge({ wants, ...found, beside: piece.beside, piece }, last)
    if (order) orders.push(order)
    last = order ?? last
  }
  return { orders: withNamed(orders, unordered, shown), spoken }
}
