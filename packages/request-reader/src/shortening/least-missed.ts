import { positive, softmax, sumOf, withNeighbours } from '../layers.ts'
import { readLayers } from '../saved-layers.ts'
import { storyOf, toldOfKept } from './told-of-kept.ts'

/** Each sentence is seen with the one before it and the one behind it. */
const SEEN = 3

type Through = ReturnType<typeof readLayers>['through']

let known: Through | undefined

/**
 * How much each sentence of a story is missed: the logarithm of how unlikely an editor is to leave it out before any other.
 */
export function missingIn(said: string[]): number[] {
  const through = (known ??= readLayers('shortening').through)
  const told = toldOfKept(storyOf(said), [...said.keys()])
  const ofWords = through('words', told.words)
  let states = through('known', told.known).map((state, at) => positive(sumOf(state, ofWords[at]!)))
  for (const layer of ['near', 'around']) {
    const seen = through(layer, withNeighbours(states, SEEN)).map(positive)
    states = states.map((state, at) => sumOf(state, seen[at]!))
  }
  const scores = through('dropped', states).map(([score]) => score!)
  return softmax(Float32Array.from(scores)).map((share) => -Math.log(share))
}
