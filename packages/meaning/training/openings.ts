/** Learns from the talks how stories begin: `node training/openings.ts [--kept 0]`. */
import { cluesOf } from '../src/openings.ts'
import { type Example, learn, storiesOf } from './clue-weights.ts'

/** All sentences of a talk but the first one, which opens a story in any case. */
function examplesIn(talk: string): Example[] {
  const sentences = storiesOf(talk).flatMap((story) =>
    story.map((text, at) => ({ text, isSo: at === 0 ? 1 : 0 })),
  )
  const texts = sentences.map(({ text }) => text)
  return sentences.map(({ isSo }, at) => ({ clues: cluesOf(texts, at), isSo })).slice(1)
}

learn('openings', examplesIn)
