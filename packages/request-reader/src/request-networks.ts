import { createEnsemble, meanOf, meanOfEach } from './ensemble.ts'
import { readTrunk } from './trunk.ts'

/**
 * How likely each word plays each part and tells of each manner, each form is meant, and whether
 * it is one clip; in the order of the training.
 */
type Likelihoods = {
  parts: number[][]
  manners: number[][]
  forms: number[]
  single: number[]
}

/** They have learnt from first messages what is wanted of a video. */
export const requestNetworks = createEnsemble<void, Likelihoods>(
  ['first', 'second', 'third'],
  (name, vocabulary) => {
    const { read, likelihoodsBy } = readTrunk(name, vocabulary)
    return (words) => {
      const { states, highest } = read(words)
      return {
        parts: states.map((state) => likelihoodsBy('part', state)),
        manners: states.map((state) => likelihoodsBy('manner', state)),
        forms: likelihoodsBy('form', highest),
        single: likelihoodsBy('single', highest),
      }
    }
  },
  (all) => ({
    parts: meanOfEach(all.map(({ parts }) => parts)),
    manners: meanOfEach(all.map(({ manners }) => manners)),
    forms: meanOf(all.map(({ forms }) => forms)),
    single: meanOf(all.map(({ single }) => single)),
  }),
)
