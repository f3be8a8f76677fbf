import { createEnsemble, meanOf, meanOfEach } from '../ensemble.ts'
import type { Sequence } from '../layers.ts'
import { readTrunk } from '../trunk.ts'
import { knownBeside, type Present } from './present.ts'

/** How likely a message does each thing, and how likely each word counts for what. */
type Likelihoods = { acts: number[]; marks: number[][] }

const sigmoid = (score: number): number => 1 / (1 + Math.exp(-score))

const joined = (left: Float32Array, right: Float32Array): Float32Array =>
  Float32Array.from([...left, ...right])

/** They have learnt how a message is meant by what there is when it is written. */
export const messageNetworks = createEnsemble<Present, Likelihoods>(
  ['messages-first', 'messages-second', 'messages-third'],
  (name, vocabulary) => {
    const { read, scoresBy, likelihoodsBy } = readTrunk(name, vocabulary)
    return (words, present) => {
      const known: Sequence = knownBeside(words, present)
      const { states, highest } = read(words, known)
      return {
        acts: Array.from(scoresBy('act', joined(highest, known[0]!)), sigmoid),
        marks: states.map((state, at) => likelihoodsBy('mark', joined(state, known[at]!))),
      }
    }
  },
  (all) => ({
    acts: meanOf(all.map(({ acts }) => acts)),
    marks: meanOfEach(all.map(({ marks }) => marks)),
  }),
)
