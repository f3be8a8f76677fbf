import { joined, sigmoid } from '../layers.ts'
import { tokensIn } from '../tokens.ts'
import { readTrunk } from '../trunk.ts'
import { END, PARTING } from './echoes.ts'
import { knownBeside, type Present } from './present.ts'

/** How likely a message does each thing, and how likely each word counts for what. */
export type Likelihoods = {
  acts: number[]
  marks: number[][]
  /** How likely a further order begins with each word. */
  openings: number[]
  /** Of each word that the plan is about, by its piece. */
  planned: number[][][]
}

/** It has learnt how a message is meant by what there is when it is written. */
export type Network = (message: string[], present: Present) => Likelihoods

const wordsIn = (text: string): string[] => tokensIn(text).map((token) => token.text)

export function readNetwork(name: string): Network {
  const { read, scoresBy, likelihoodsBy } = readTrunk(name)
  return (message, present) => {
    const pieces = (present.about ?? []).map(wordsIn)
    const plan = pieces.flatMap((piece, at) => [...piece, at < pieces.length - 1 ? PARTING : END])
    const words = [...plan, ...message]
    const known = knownBeside(words, present, plan.length)
    const { states, highest } = read(words, known)
    const byWord = states.map((state, at) => joined(state, known[at]!))
    const marks = byWord.map((state) => likelihoodsBy('mark', state))
    const ofMessage = byWord.slice(plan.length)
    let start = 0
    return {
      acts: Array.from(scoresBy('act', joined(highest, known[0]!)), sigmoid),
      marks: marks.slice(plan.length),
      openings: ofMessage.map((state) => sigmoid(scoresBy('opening', state)[0]!)),
      planned: pieces.map(({ length }) => {
        const ofPiece = marks.slice(start, start + length)
        start += length + 1
        return ofPiece
      }),
    }
  }
}
