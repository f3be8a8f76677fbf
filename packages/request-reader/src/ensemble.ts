import { knownVocabulary, type Vocabulary } from './vocabulary.ts'

/** Each has learnt by itself; together they err less, and know better when they may. */
type Network<Context, Likelihoods> = (words: string[], context: Context) => Likelihoods

/** What has been read, by its words. */
type Kept<Likelihoods> = Map<string, Likelihoods>

export type Ensemble<Context, Likelihoods> = {
  /** What the networks together make of some words; nothing where they know none of them. */
  likelihoodsOf: (words: string[], context: Context) => Likelihoods | undefined
  kept: ReadonlyMap<string, Likelihoods>
  keep: (others: ReadonlyMap<string, Likelihoods>) => void
}

const MOST_KEPT = 200

export const meanOf = (all: number[][]): number[] =>
  all[0]!.map((_, at) => all.reduce((sum, each) => sum + each[at]!, 0) / all.length)

export const meanOfEach = (all: number[][][]): number[][] =>
  all[0]!.map((_, at) => meanOf(all.map((each) => each[at]!)))

/** "45", but not "asdf!" */
const isKnown = (word: string, vocabulary: Vocabulary): boolean =>
  /\p{N}/u.test(word) || (/\p{L}/u.test(word) && vocabulary.vectorOf(word) !== undefined)

export function createEnsemble<Context, Likelihoods>(
  names: string[],
  read: (name: string, vocabulary: Vocabulary) => Network<Context, Likelihoods>,
  togetherOf: (all: Likelihoods[]) => Likelihoods,
): Ensemble<Context, Likelihoods> {
  const kept: Kept<Likelihoods> = new Map()
  let networks: Network<Context, Likelihoods>[] | undefined

  const keep: Ensemble<Context, Likelihoods>['keep'] = (others) => {
    for (const [words, likelihoods] of others) kept.set(words, likelihoods)
    const surplus = [...kept.keys()].slice(0, Math.max(0, kept.size - MOST_KEPT))
    for (const words of surplus) kept.delete(words)
  }

  return {
    kept,
    keep,
    likelihoodsOf: (words, context) => {
      const key = `${JSON.stringify(context ?? null)} ${words.join(' ')}`
      const known = kept.get(key)
      if (known) return known
      const vocabulary = knownVocabulary()
      if (!words.some((word) => isKnown(word, vocabulary))) return undefined
      networks ??= names.map((name) => read(name, vocabulary))
      const likelihoods = togetherOf(networks.map((network) => network(words, context)))
      keep(new Map([[key, likelihoods]]))
      return likelihoods
    },
  }
}
