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

let learnt: Learnt | undefined

/** What all networks together make of some words; nothing where they know none of them. */
export function likelihoodsOf(words: string[]): Likelihoods | undefined {
  learnt ??= readAll()
  const { vocabulary, networks } = learnt
  // "Asdf!"
  const isKnown = (word: string): boolean =>
    /[\p{L}\p{N}]/u.test(word) && vocabulary.vectorOf(word) !== undefined
  return words.some(isKnown)
    ? meanLikelihoodsOf(networks.map((network) => network(words)))
    : undefined
}
