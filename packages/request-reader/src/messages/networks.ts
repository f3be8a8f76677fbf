import { knownVocabulary } from '../vocabulary.ts'
import { type Likelihoods, type Network, readNetwork } from './network.ts'
import type { Present } from './present.ts'

/** What has been read so far, for another thread that then need not read the same again. */
export type Readings = ReadonlyMap<string, Likelihoods>

const NAMES = ['first', 'second', 'third']
const MOST_KEPT = 200

const kept = new Map<string, Likelihoods>()
let networks: Network[] | undefined

export const readingsSoFar = (): Readings => kept

export function keepReadings(readings: Readings): void {
  for (const [message, likelihoods] of readings) kept.set(message, likelihoods)
  const surplus = [...kept.keys()].slice(0, Math.max(0, kept.size - MOST_KEPT))
  for (const message of surplus) kept.delete(message)
}

const meanOf = (all: number[][]): number[] =>
  all[0]!.map((_, at) => all.reduce((sum, each) => sum + each[at]!, 0) / all.length)

const meanOfEach = (all: number[][][]): number[][] =>
  all[0]!.map((_, at) => meanOf(all.map((each) => each[at]!)))

/** "45", but not "asdf!" */
const isKnown = (word: string): boolean =>
  /\p{N}/u.test(word) || (/\p{L}/u.test(word) && knownVocabulary().vectorOf(word) !== undefined)

/**
 * What the networks make of a message; nothing where they know no word of it. Each has learnt by
 * itself: together they err less, and know better when they may.
 */
export function likelihoodsOf(message: string[], present: Present): Likelihoods | undefined {
  const key = `${JSON.stringify(present)} ${message.join(' ')}`
  const known = kept.get(key)
  if (known) return known
  if (!message.some(isKnown)) return undefined
  networks ??= NAMES.map(readNetwork)
  const all = networks.map((network) => network(message, present))
  const together = {
    acts: meanOf(all.map(({ acts }) => acts)),
    marks: meanOfEach(all.map(({ marks }) => marks)),
    planned: all[0]!.planned.map((_, at) => meanOfEach(all.map(({ planned }) => planned[at]!))),
  }
  keepReadings(new Map([[key, together]]))
  return together
}
