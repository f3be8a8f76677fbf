import { type Likelihoods, type Network, readNetwork } from './network.ts'
import { type Token, tokensIn } from './tokens.ts'
import { readVocabulary, type Vocabulary } from './vocabulary.ts'

/** Each takes a millisecond or two, and nobody orders clips in a novel. */
const MOST_WORDS = 300
/** In the order of the training. */
const PARTS = ['none', 'wanted', 'unwanted', 'count'] as const
type Part = (typeof PARTS)[number]
const MANNERS = ['none', 'length', 'other', 'some'] as const
type Manner = (typeof MANNERS)[number]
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

/** How the videos are to be: how long, in what other way, or what only some of them are to show. */
export type Wish = {
  manner: Exclude<Manner, 'none'>
  text: string
  start: number
  likelihood: number
}

export type Understanding = {
  passages: Passage[]
  wishes: Wish[]
  /** Words that may mean something, though probably they don't. */
  hints: string[]
  form: (typeof FORMS)[number]
  formLikelihood: number
  /** How likely it is one clip that is wanted, where it is clips. */
  singleLikelihood: number
  /** How likely a word of the text plays a part: of "dog", that it is a wanted topic. */
  likelihoodOf: (part: Part, isMeant: (word: string) => boolean) => number
  /** How likely a word tells how the videos are to be. */
  mannerLikelihoodOf: (isMeant: (word: string) => boolean) => number
}

const HINT = 0.25

const likeliestOf = (likelihoods: number[]): number => likelihoods.indexOf(Math.max(...likelihoods))

/** What is probably nothing may be something: better a question too many than a topic too few. */
const partOf = ([none = 0, ...others]: number[]): number =>
  none > 0.6 ? 0 : 1 + likeliestOf(others)

type Told = Token & { likelihoods: number[]; likeliest: number }
type Group = {
  likeliest: number
  text: string
  start: number
  likelihoodOf: (at: number) => number
}

/** Items of a list are topics of their own. */
const PARTING = /^[•;]$/

/** "People who want to move to the mountains" are one topic, even if these are doubted. */
const LINK = /^(?:to|of|in|on|for|from|at|with|the|a|an|his|her|my|their)$/i

function withLinks(told: Told[]): Told[] {
  let isQuoted = false
  return told.map((token, at) => {
    if (/^["“”]$/.test(token.text)) isQuoted = !isQuoted
    const [before, after] = [told[at - 1]?.likeliest, told[at + 1]?.likeliest]
    const isLinking = LINK.test(token.text) || (isQuoted && token.text === ',')
    const isLink = token.likeliest === 0 && before === after && isLinking
    return isLink ? { ...token, likeliest: before ?? 0 } : token
  })
}

/** Neighbours that play the same part. */
function groupsIn(text: string, alone: Told[]): Group[] {
  const told = withLinks(alone)
  const groups: Told[][] = []
  for (const [at, token] of told.entries()) {
    if (token.likeliest === 0 || PARTING.test(token.text)) continue
    const isJoined = !PARTING.test(told[at - 1]?.text ?? ';')
    if (isJoined && told[at - 1]!.likeliest === token.likeliest) groups.at(-1)!.push(token)
    else groups.push([token])
  }
  return groups.map((group) => {
    const [{ likeliest, start }, { end }] = [group[0]!, group.at(-1)!]
    const likelihoodOf = (asked: number): number =>
      group.reduce((sum, { likelihoods }) => sum + likelihoods[asked]!, 0) / group.length
    return { likeliest, text: text.slice(start, end), start, likelihoodOf }
  })
}

const passageOf = ({ likeliest, text, start, likelihoodOf }: Group): Passage => {
  const part = PARTS[likeliest] as Passage['part']
  const opposite = OPPOSITES[part]
  const contrary = opposite ? likelihoodOf(PARTS.indexOf(opposite)) : 0
  return { part, text, start, likelihood: likelihoodOf(likeliest), contrary }
}

const wishOf = ({ likeliest, text, start, likelihoodOf }: Group): Wish => ({
  manner: MANNERS[likeliest] as Wish['manner'],
  text,
  start,
  likelihood: likelihoodOf(likeliest),
})

const NOTHING: Understanding = {
  passages: [],
  wishes: [],
  hints: [],
  form: 'unsaid',
  formLikelihood: 1,
  singleLikelihood: 0,
  likelihoodOf: (part) => Number(part === 'none'),
  mannerLikelihoodOf: () => 0,
}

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
  const { parts, manners, forms, single } = meanLikelihoodsOf(
    networks.map((network) => network(words)),
  )
  const toldBy = (all: number[][], likeliestIn: (likelihoods: number[]) => number): Told[] =>
    tokens.map((token, at) => {
      const likelihoods = all[at]!
      return { ...token, likelihoods, likeliest: likeliestIn(likelihoods) }
    })
  const told = toldBy(parts, partOf)
  const toldManners = toldBy(manners, partOf)
  const highestOf = (
    all: Told[],
    isMeant: (word: string) => boolean,
    likelihoodIn: (likelihoods: number[]) => number,
  ): number =>
    Math.max(
      0,
      ...all
        .filter((token) => isMeant(token.text))
        .map(({ likelihoods }) => likelihoodIn(likelihoods)),
    )
  const form = likeliestOf(forms)
  return {
    passages: groupsIn(text, told).map(passageOf),
    wishes: groupsIn(text, toldManners).map(wishOf),
    hints: groupsIn(
      text,
      tokens.map((token, at) => {
        const likelihoods = [parts[at]![0]!, manners[at]![0]!]
        return { ...token, likelihoods, likeliest: Number(Math.min(...likelihoods) < 1 - HINT) }
      }),
    ).map((group) => group.text),
    form: FORMS[form]!,
    formLikelihood: forms[form]!,
    singleLikelihood: single[1]!,
    likelihoodOf: (part, isMeant) =>
      highestOf(told, isMeant, (likelihoods) => likelihoods[PARTS.indexOf(part)]!),
    mannerLikelihoodOf: (isMeant) => highestOf(toldManners, isMeant, ([none = 1]) => 1 - none),
  }
}
