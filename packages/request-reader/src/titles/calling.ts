/*
 * Scores each stem of a story from its word's vector joined with what its sayings tell, then
 * scales the scores against the highest.
 */
import { joined, positive } from '../layers.ts'
import type { readLayers } from '../saved-layers.ts'
import { knownVocabulary } from '../vocabulary.ts'
import type { Sentence } from './sentence.ts'
import { sayingsIn, toldOfWord } from './told-of-words.ts'

/** How surely people call a story by each of its stems, beside the surest one: from 0 to 1 */
export function callingIn(
  sentences: Sentence[],
  through: ReturnType<typeof readLayers>['through'],
): Map<string, number> {
  const { vectorOf, placeOf, size } = knownVocabulary()
  const stems = [...sayingsIn(sentences)]
  const known = stems.map(([, sayings]) => {
    const words = sayings.map(({ sentence, at }) => sentences[sentence]!.words[at]!)
    // Prefers a saying the vocabulary knows; failing that, the first one stands with a vector of
    // zeros.
    const { bare, rarity } = words.find((word) => placeOf(word.bare) !== undefined) ?? words[0]!
    const vector = vectorOf(bare) ?? new Float32Array(size)
    return joined(vector, toldOfWord(sayings, sentences, rarity))
  })
  const worths = through('called', through('thing', known).map(positive)).map(([worth]) => worth!)
  // Scores of 2 and 1 become 1 and about 0.37.
  const highest = Math.max(...worths)
  return new Map(stems.map(([stem], at) => [stem, Math.exp(worths[at]! - highest)]))
}
