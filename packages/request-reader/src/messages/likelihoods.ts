import { knownVocabulary } from '../vocabulary.ts'
import { type Likelihoods, type Network, readNetwork } from './network.ts'
import type { Present } from './present.ts'

/** What has been read so far, for another thread that then need not read the same again. */
export type Readings = ReadonlyMap<string, Likelihoods>

/** A conversation is gone through again with every message: whatever of it is forgotten is read each time. */
const MOST_KEPT = 2_000

const kept = new Map<string, Likelihoods>()
let network: Network | undefined

export const readingsSoFar = (): Readings => kept

export function keepReadings(readings: Readings): void {
  for (const [message, likelihoods] of readings) kept.set(message, likelihoods)
  const surplus = [...kept.keys()].slice(0, Math.max(0, kept.size - MOST_KEPT))
  for (const message of surplus) kept.delete(message)
}

/** "45", but not "asdf!" */
const isKnown = (word: string): boolean =>
  /\p{N}/u.test(word) || (/\p{L}/u.test(word) && knownVocabulary().vectorOf(word) !== undefined)

/** What the network makes of a message; nothing where it knows no word of it. */
export function likelihoodsOf(message: string[], present: Present): Likelihoods | undefined {
  const key = `${JSON.stringify(present)} ${message.join(' ')}`
  const known = kept.get(key)
  if (known) return known
  if (!message.some(isKnown)) return undefined
  network ??= readNetwork('reader')
  const found = network(message, present)
  keepReadings(new Map([[key, found]]))
  return found
}
