import { type Likelihoods, type Network, readNetwork } from './network.ts'
import { type Token, tokensIn } from './tokens.ts'
import { readVocabulary, type Vocabulary } from './vocabulary.ts'

/** Each takes a millisecond or two, and nobody orders clips in a novel. */
const MOST_WORDS = 300
/** In the order of the training. */
const PARTS = ['none', 'wanted', 'unwanted', 'count'] as const
type Part = (typeof PARTS)[number]
const OPPOSITES: Partial<Record<Part, Part>> = { wanted: 'unwanted', unwanted: 'wanted' }
/** Each has learnt by itself; together they err less, and know better when they may. */
const NETWORKS = ['first', 'second']
const FORMS = ['clips', 'summary', 'teaser', 'edit', 'nothing', 'unsaid'] as const

/** Words that belong together: a topic that is wanted or not, or how many videos are to be made. */
export type Passage = {
  part: 'wanted' | 'unwanted' | 'count'
  text: string
  start: number
  /** How sure it is, from 0 to 1. */
  likelihood: number
  /** How likely it means the opposite: that what seems wanted is to stay out. */
  contrary: number
}

export type Understanding = {
  passages: Passage[]
  form: (typeof FORMS)[number]
  formLikelihood: number
  /** How likely a word of the text plays a part: of "dog", that it is a wanted topic. */
  likelihoodOf: (part: Part, isMeant: (word: string) => boolean) => number
}

const likeliestOf = (likelihoods: number[]): number => likelihoods.indexOf(Math.max(...likelihoods))

/** What is probably nothing may be something: better a question too many than a topic too few. */
const partOf = ([none = 0, ...others]: number[]): number =>
  none > 0.6 ? 0 : 1 + likeliestOf(others)

type Told = Token & { likelihoods: number[]; likeliest: number }

/** Items of a list are topics of their own. */
const PARTING = /^[•;]$/

function passagesIn(text: string, told: Told[]): Passage[] {
  const groups: Told[][] = []
  for (const [at, token] of told.entries()) {
    if (token.likeliest === 0 || PARTING.test(token.text)) continue
    const isJoined = !PARTING.test(told[at - 1]?.text ?? ';')
    if (isJoined && told[at - 1]!.likeliest === token.likeliest) groups.at(-1)!.push(token)
    else groups.push([token])
  }
  return groups.map((group) => {
    const [first, last] = [group[0]!, group.at(-1)!]
    const part = PARTS[first.likeliest] as Passage['part']
    const likelihoodOf = (asked: Part | undefined): number =>
      asked === undefined
        ? 0
        : group.reduce((sum, { likelihoods }) => sum + likelihoods[PARTS.indexOf(asked)]!, 0) /
          group.length
    return {
      part,
      text: text.slice(first.start, last.end),
      start: first.start,
      likelihood: likelihoodOf(part),
      contrary: likelihoodOf(OPPOSITES[part]),
    }
  })
}

const NOTHING: Understanding = {
  passages: [],
  form: 'unsaid',
  formLikelihood: 1,
  likelihoodOf: (part) => Number(part === 'none'),
}

type Learnt = { vocabulary: Vocabulary; networks: Network[] }

function readAll(): Learnt {
  const vocabulary = readVocabulary()
  return { vocabulary, networks: NETWORKS.map((name) => readNetwork(name, vocabulary)) }
}

const meanOf = (all: number[][]): number[] =>
  all[0]!.map((_, at) => all.reduce((sum, each) => sum + each[at]!, 0) / all.length)

function meanLikelihoodsOf(all: Likelihoods[]): Likelihoods {
  return {
    parts: all[0]!.parts.map((_, at) => meanOf(all.map(({ parts }) => parts[at]!))),
    forms: meanOf(all.map(({ forms }) => forms)),
  }
}

let learnt: Learnt | undefined

/** What somebody wants of a video, by a network that has learnt from thousands of requests. */
export function understandingOf(text: string): Understanding {
  learnt ??= readAll()
  const { vocabulary, networks } = learnt
  const tokens = tokensIn(text).slice(0, MOST_WORDS)
  const words = tokens.map((token) => token.text)
  // "Asdf!"
  const isKnown = (word: string): boolean =>
    /[\p{L}\p{N}]/u.test(word) && vocabulary.vectorOf(word) !== undefined
  if (!words.some(isKnown)) return NOTHING
  const { parts, forms } = meanLikelihoodsOf(networks.map((network) => network(words)))
  const told = tokens.map((token, at) => ({
    ...token,
    likelihoods: parts[at]!,
    likeliest: partOf(parts[at]!),
  }))
  const form = likeliestOf(forms)
  return {
    passages: passagesIn(text, told),
    form: FORMS[form]!,
    formLikelihood: forms[form]!,
    likelihoodOf: (part, isMeant) =>
      Math.max(
        0,
        ...told
          .filter((token) => isMeant(token.text))
          .map(({ likelihoods }) => likelihoods[PARTS.indexOf(part)]!),
      ),
  }
}
