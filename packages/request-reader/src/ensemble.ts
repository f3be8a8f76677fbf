import { type Likelihoods, type Network, readNetwork } from './network.ts'
import { readVocabulary, type Vocabulary } from './vocabulary.ts'

/** Each has learnt by itself; together they err less, and know better when they may. */
const NETWORKS = ['first', 'second', 'third']

type Learnt = { vocabulary: Vocabulary; networks: Network[] }

function readAll(): Learnt {
  const vocabulary = readVocabulary()
  return { vocabulary, networks: NETWORKS.map((name) => readNetwork(name, vocabulary)) }
}

const meanOf = (all: number[][]): number[] =>
  all[0]!.map((_, at) => all.reduce((sum, each) => sum + each[at]!, 0) / all.length)

const meanOfEach = (all: number[][][]): number[][] =>
  all[0]!.map((_, at) => meanOf(all.map((each) => each[at]!)))

const meanLikelihoodsOf = (all: Likelihoods[]): Likelihoods => ({
  parts: meanOfEach(all.map(({ parts }) => parts)),
  manners: meanOfEach(all.map(({ manners }) => manners)),
  forms: meanOf(all.map(({ forms }) => forms)),
  single: meanOf(all.map(({ single }) => single)),
})

/** What has been read, by its words. */
export type Readings = ReadonlyMap<string, Likelihoods>

const MOST_KEPT = 200
const readings = new Map<string, Likelihoods>()

/** For another thread, which then need not read the same again. */
export const readingsSoFar = (): Readings => readings

export function keepReadings(others: Readings): void {
  for (const [words, likelihoods] of others) readings.set(words, likelihoods)
  const surplus = [...readings.keys()].slice(0, Math.max(0, readings.size - MOST_KEPT))
  for (const words of surplus) readings.delete(words)
}

let learnt: Learnt | undefined

/** What all networks together make of some words; nothing where they know none of them. */
export function likelihoodsOf(words: string[]): Likelihoods | undefined {
  const key = words.join(' ')
  const known = readings.get(key)
  if (known) return known
  learnt ??= readAll()
  const { vocabulary, networks } = learnt
  // "Asdf!"
  const isKnown = (word: string): boolean =>
    /[\p{L}\p{N}]/u.test(word) && vocabulary.vectorOf(word) !== undefined
  if (!words.some(isKnown)) return undefined
  const likelihoods = meanLikelihoodsOf(networks.map((network) => network(words)))
  keepReadings(new Map([[key, likelihoods]]))
  return likelihoods
}
