import { saidWordsIn } from '../clips/said-words.ts'
import { joined, type Sequence, sumOf } from '../layers.ts'
import { type SaidSentence, saidSentenceOf, shareSaid } from '../said-sentence.ts'
import { knownVocabulary } from '../vocabulary.ts'

const MOST_LINKS = 3

/** A sentence of a story, with where its words lie together among all words */
export type StorySentence = SaidSentence & { direction: Float32Array }

export function storySentenceOf(text: string): StorySentence {
  const { directions } = saidWordsIn(text)
  const none = new Float32Array(knownVocabulary().size)
  const sum = directions.reduce(sumOf, none)
  const direction = sum.map((value) => value / Math.max(1, directions.length))
  return { ...saidSentenceOf(text), direction }
}

const likenessOf = (one: Float32Array, other: Float32Array): number =>
  one.reduce((sum, value, at) => sum + value * other[at]!, 0)

const linksIn = (stems: string[]): number => Math.min(MOST_LINKS, stems.length) / MOST_LINKS

/** What is known of one of the sentences that are kept, each told by its place in the story */
function toldOfOne(story: StorySentence[], kept: number[], place: number): number[] {
  const at = kept[place]!
  const own = story[at]!
  const [before, behind] = [kept[place - 1], kept[place + 1]]
  const [last, next] = [before, behind].map((other) =>
    other === undefined ? undefined : story[other],
  )
  const saidBefore = kept.slice(0, place).map((other) => story[other]!)
  const saidBehind = kept.slice(place + 1).map((other) => story[other]!)
  const isSaid = (stem: string, among: StorySentence[]): boolean =>
    among.some(({ stems }) => stems.has(stem))
  const stems = [...own.stems]
  // What later ones speak of is first said here, or was said where nobody hears it any more.
  const opened = stems.filter((stem) => !isSaid(stem, saidBefore) && isSaid(stem, saidBehind))
  const lost = stems.filter(
    (stem) => !kept.includes(story.findIndex((each) => each.stems.has(stem))),
  )
  const likenesses = kept.map((other) => likenessOf(story[other]!.direction, own.direction))
  return [
    place === 0,
    place === kept.length - 1,
    place === 1,
    place === kept.length - 2,
    at === 0,
    at === story.length - 1,
    at / Math.max(1, story.length - 1),
    kept.length / 10,
    own.words.length / 20,
    own.isShort,
    own.isReferring,
    own.isGoingOn,
    own.isAsking,
    own.words.some((word) => /^\p{Nd}+$/u.test(word)),
    shareSaid(own, saidBefore),
    shareSaid(own, saidBehind),
    linksIn(opened),
    stems.length / 10,
    linksIn(lost),
    next?.isReferring ?? false,
    next?.isGoingOn ?? false,
    behind !== undefined && behind !== at + 1,
    before !== undefined && before !== at - 1,
    next ? shareSaid(own, [next]) : 0,
    last ? shareSaid(own, [last]) : 0,
    last?.isAsking ?? false,
    next ? likenesses[place + 1]! : 0,
    last ? likenesses[place - 1]! : 0,
    likenesses.reduce((sum, each) => sum + each, 0) / kept.length,
  ].map(Number)
}

/** What is known of each sentence that a clip still shows, and where its words lie */
export const toldOfKept = (
  story: StorySentence[],
  kept: number[],
): { known: Sequence; words: Sequence } => ({
  known: kept.map((_, place) => joined(Float32Array.from(toldOfOne(story, kept, place)))),
  words: kept.map((at) => story[at]!.direction),
})
