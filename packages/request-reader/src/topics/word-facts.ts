import { readOnce } from '../read-once.ts'
import { associationOf } from './associations.ts'

/** What a story says, sentence by sentence, as stems */
export type StoryWords = string[][]

const OPENING_SENTENCES = 2
const [LEAST_WEIGHT, WEIGHT_OF_UNSAID] = [0.02, 0.8]
const RELATED_WORDS = 6

type Story = {
  /** How often each word is said */
  said: Map<string, number>
  opening: Set<string>
  /** Words that follow one another */
  pairs: Set<string>
}

const pairOf = (before: string, behind: string): string => `${before} ${behind}`

/** Those of two long films: each topic is looked for in all of them. */
const MOST_STORIES = 600

const readStory = readOnce(MOST_STORIES, (sentences: StoryWords): Story => {
  const said = new Map<string, number>()
  for (const word of sentences.flat()) said.set(word, (said.get(word) ?? 0) + 1)
  return {
    said,
    opening: new Set(sentences.slice(0, OPENING_SENTENCES).flat()),
    pairs: new Set(
      sentences.flatMap((words) => words.slice(1).map((word, at) => pairOf(words[at]!, word))),
    ),
  }
})

/** The fewer stories say a word, the better it tells which one is meant. */
function weightsOf(stories: Story[]): Map<string, number> {
  const saidIn = new Map<string, number>()
  for (const { said } of stories)
    for (const word of said.keys()) saidIn.set(word, (saidIn.get(word) ?? 0) + 1)
  const most = Math.log(Math.max(2, stories.length))
  return new Map(
    [...saidIn].map(([word, count]) => [
      word,
      Math.max(LEAST_WEIGHT, Math.log(stories.length / count) / most),
    ]),
  )
}

/** A plain loop: each word of a topic is compared with all that a film says. */
function productOf(left: Float32Array, right: Float32Array): number {
  let sum = 0
  for (let at = 0; at < left.length; at++) sum += left[at]! * right[at]!
  return sum
}

/** How near the nearest words of each story are to one: the nearest, the next one, and some together */
function relatedIn(stories: Story[], weights: Map<string, number>, own: Float32Array): number[][] {
  const nearness = new Map<string, number>()
  for (const [word, weight] of weights) {
    const direction = associationOf(word)
    if (direction) nearness.set(word, weight * productOf(own, direction))
  }
  return stories.map(({ said }) => {
    const near = [...said.keys()]
      .flatMap((word) => nearness.get(word) ?? [])
      .toSorted((left, right) => right - left)
      .slice(0, RELATED_WORDS)
    return [near[0] ?? 0, near[1] ?? 0, near.reduce((sum, each) => sum + each, 0)]
  })
}

export type ToldStories = {
  /** What a word has to do with each story, where it stands between others in a topic */
  factsOf: (word: string, neighbours: { before?: string; behind?: string }) => Float32Array[]
}

export function readStories(told: StoryWords[], isCommon: (word: string) => boolean): ToldStories {
  const stories = told.map(readStory)
  const weights = weightsOf(stories)
  return {
    factsOf: (word, { before, behind }) => {
      const weight = weights.get(word)
      const own = isCommon(word) ? undefined : associationOf(word)
      const related = own && relatedIn(stories, weights, own)
      const pairs = [
        ...(before === undefined ? [] : [pairOf(before, word)]),
        ...(behind === undefined ? [] : [pairOf(word, behind)]),
      ]
      return stories.map(({ said, opening, pairs: spoken }, at) => {
        const times = said.get(word) ?? 0
        return Float32Array.of(
          times > 0 ? weight! : 0,
          opening.has(word) ? weight! : 0,
          times > 1 ? weight! : 0,
          pairs.some((pair) => spoken.has(pair)) ? 1 : 0,
          ...(related?.[at] ?? [0, 0, 0]),
          weight ?? WEIGHT_OF_UNSAID,
          weight === undefined ? 1 : 0,
          isCommon(word) ? 1 : 0,
        )
      })
    },
  }
}
