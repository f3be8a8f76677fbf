import type { Sequence } from '../layers.ts'
import { saidSentenceOf, shareSaid } from '../said-sentence.ts'

const USUAL_LENGTH = 20

/** Where a sentence stands: in the story that a clip tells, or before or behind it */
export type Spoken = { said: string; isBeyond: boolean }

/** What is known of each sentence beside the others, whatever a message says */
export function toldOfSentences(sentences: Spoken[]): Sequence {
  const said = sentences.map((each) => saidSentenceOf(each.said))
  const first = sentences.findIndex(({ isBeyond }) => !isBeyond)
  const last = sentences.findLastIndex(({ isBeyond }) => !isBeyond)
  return said.map((own, at) =>
    Float32Array.from(
      [
        at < first,
        at > last,
        at === first,
        at === last,
        own.isReferring,
        own.isGoingOn,
        own.isAsking,
        own.isShort,
        own.words.length / USUAL_LENGTH,
        shareSaid(own, said.slice(Math.max(0, at - 1), at)),
        shareSaid(own, said.slice(at + 1, at + 2)),
        shareSaid(own, said.toSpliced(at, 1)),
      ].map(Number),
    ),
  )
}
