import { saidWordsIn } from '../clips/said-words.ts'
import { type Sequence, sumOf } from '../layers.ts'
import { type SaidSentence, saidSentenceOf, shareSaid } from '../said-sentence.ts'
import { knownVocabulary } from '../vocabulary.ts'

const MOST_LINKS = 3

/** A sentence of a story, with where its words lie together among all words */
type StorySentence = SaidSentence & { direction: Float32Array }

function storySentenceOf(text: string): StorySentence {
  const { directions } = saidWordsIn(text)
  const none = new Float32Array(knownVocabulary().size)
  const sum = directions.reduce(sumOf, none)
  const direction = sum.map((value) => value / Math.max(1, directions.length))
  return { ...saidSentenceOf(text), direction }
}

/** Where each stem is first and last said among those that are kept, by their places there */
type Places = { first: Map<string, number>; last: Map<string, number> }

function placesIn(story: StorySentence[], kept: number[]): Places {
  const [first, last] = [new Map<string, number>(), new Map<string, number>()]
  for (const [place, at] of kept.entries())
    for (const stem of story[at]!.stems) {
      if (!first.has(stem)) first.set(stem, place)
      last.set(stem, place)
    }
  return { first, last }
}

const likenessOf = (one: Float32Array, other: Float32Array): number =>
  one.reduce((sum, value, at) => sum + value * other[at]!, 0)

const linksIn = (stems: string[]): number => Math.min(MOST_LINKS, stems.length) / MOST_LINKS

/** A story, with where each stem is first said in it */
export type Story = { sentences: StorySentence[]; firstSaid: Map<string, number> }

export function storyOf(said: string[]): Story {
  const sentences = said.map(storySentenceOf)
  return { sentences, firstSaid: placesIn(sentences, [...sentences.keys()]).first }
}

type Kept = { places: number[]; left: Set<number>; stems: Places; sum: Float32Array }

/** What is known of one of the sentences that are kept, each told by its place in the story */
function toldOfOne({ sentences, firstSaid }: Story, kept: Kept, place: number): number[] {
  const { places, left, stems: said, sum } = kept
  const at = places[place]!
  const own = sentences[at]!
  const [before, behind] = [places[place - 1], places[place + 1]]
  const [last, next] = [before, behind].map((other) =>
    other === undefined ? undefined : sentences[other],
  )
  const stems = [...own.stems]
  const isSaidBefore = (stem: string): boolean => said.first.get(stem)! < place
  const isSaidBehind = (stem: string): boolean => said.last.get(stem)! > place
  const shareOf = (isSaid: (stem: string) => boolean): number =>
    stems.length > 0 ? stems.filter(isSaid).length / stems.length : 0
  // What later ones speak of is first said here, or was said where nobody hears it any more.
  const opened = stems.filter((stem) => !isSaidBefore(stem) && isSaidBehind(stem))
  const lost = stems.filter((stem) => !left.has(firstSaid.get(stem)!))
  return [
    place === 0,
    place === places.length - 1,
    place === 1,
    place === places.length - 2,
    at === 0,
    at === sentences.length - 1,
    at / Math.max(1, sentences.length - 1),
    places.length / 10,
    own.words.length / 20,
    own.isShort,
    own.isReferring,
    own.isGoingOn,
    own.isAsking,
    own.words.some((word) => /^\p{Nd}+$/u.test(word)),
    shareOf(isSaidBefore),
    shareOf(isSaidBehind),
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
    next ? likenessOf(next.direction, own.direction) : 0,
    last ? likenessOf(last.direction, own.direction) : 0,
    likenessOf(sum, own.direction) / places.length,
  ].map(Number)
}

/** What is known of each sentence that a clip still shows, and where its words lie */
export function toldOfKept(story: Story, places: number[]): { known: Sequence; words: Sequence } {
  const words = places.map((at) => story.sentences[at]!.direction)
  const kept: Kept = {
    places,
    left: new Set(places),
    stems: placesIn(story.sentences, places),
    sum: words.reduce(sumOf),
  }
  return {
    known: places.map((_, place) => Float32Array.from(toldOfOne(story, kept, place))),
    words,
  }
}
