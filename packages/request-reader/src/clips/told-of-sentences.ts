import type { Sequence } from '../layers.ts'
import { saidSentenceOf, shareSaid } from '../said-sentence.ts'
import { tokensIn } from '../tokens.ts'

const USUAL_LENGTH = 20

/** Where a sentence stands: in the story that a clip tells, or before or behind it */
export type Spoken = { said: string; isBeyond: boolean }

/** Fewer words that follow one another are said by chance. */
const [FEWEST_QUOTED, MOST_QUOTED] = [3, 6]

/** Nobody who quotes minds the signs: "dont buy a piano". */
const writtenIn = (text: string): string[] =>
  tokensIn(text).flatMap((token) =>
    /^[\p{L}\p{N}]/u.test(token.text) ? token.text.toLowerCase().replaceAll(/['’]/g, '') : [],
  )

/** How many words of a sentence stand in a message one behind the other */
function quotedIn(written: string[], words: string[]): number {
  let longest = 0
  let lengths = [0, ...words.map(() => 0)]
  for (const own of written) {
    lengths = [0, ...words.map((word, at) => (word === own ? lengths[at]! + 1 : 0))]
    longest = Math.max(longest, ...lengths)
  }
  return Math.min(longest, MOST_QUOTED)
}

/** What is known of each sentence beside the others, and how much of it a message quotes */
export function toldOfSentences(text: string, sentences: Spoken[]): Sequence {
  const said = sentences.map((each) => saidSentenceOf(each.said))
  const first = sentences.findIndex(({ isBeyond }) => !isBeyond)
  const last = sentences.findLastIndex(({ isBeyond }) => !isBeyond)
  const written = writtenIn(text)
  const quoted = sentences.map((each) => quotedIn(written, writtenIn(each.said)))
  const most = Math.max(FEWEST_QUOTED, ...quoted)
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
        quoted[at]! / MOST_QUOTED,
        quoted[at] === most,
      ].map(Number),
    ),
  )
}
