import { type Clues, cluesIn, oddsOf, weightsOf } from './clues.ts'

export const cluesOf = (sentences: string[], at: number): Clues =>
  new Map(
    [-1, 0, 1].flatMap((place) =>
      cluesIn(sentences[at + place] ?? '').map(([clue, amount]) => [`${place} ${clue}`, amount]),
    ),
  )

/** Of each sentence of a talk, the logarithm of the odds that another story begins with it. */
export const openingsOf = (sentences: string[]): number[] =>
  sentences.map((_, at) => oddsOf(cluesOf(sentences, at), weightsOf('openings')))
