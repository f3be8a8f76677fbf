import { readFileSync } from 'node:fs'

import { valueOf } from './values.ts'

/** These tell nothing of a topic. */
const COMMON = new Set(
  readFileSync(new URL('../../model/common.txt', import.meta.url), 'utf8')
    .trimEnd()
    .split('\n'),
)
const STEM = 4
/** Between the pieces of a plan, and behind the last one */
export const [PARTING, END] = [';', '⏎'] as const

/** The same for "swings" and "swing"; nothing for words that tell no topic. */
function stemOf(word: string): string | undefined {
  const plain = word.toLowerCase().replaceAll('’', "'").split("'")[0]!
  if (COMMON.has(plain) || !/^\p{L}/u.test(plain) || valueOf(plain)) return undefined
  return (plain.length > 3 ? plain.replace(/s$/, '') : plain).slice(0, STEM)
}

/** Whether the word is said on the other side, and in the plan: whether its piece is, and another. */
type Echo = [isSaid: number, isPieceSaid: number, isOtherSaid: number]

/**
 * Which words stand in the plan and in the message. No network sees by itself that two words are
 * the same, and without that it strikes any piece of a plan.
 */
export function echoesIn(words: string[], ofPlan: number): Echo[] {
  const stems = words.map(stemOf)
  const [planned, written] = [new Set(stems.slice(0, ofPlan)), new Set(stems.slice(ofPlan))]
  const said = stems.map((stem) =>
    Number(stem !== undefined && planned.has(stem) && written.has(stem)),
  )
  const pieces: { isSaid: number; length: number }[] = []
  let start = 0
  for (let at = 0; at < ofPlan; at++) {
    if (words[at] !== PARTING && words[at] !== END) continue
    pieces.push({ isSaid: Math.max(...said.slice(start, at + 1)), length: at + 1 - start })
    start = at + 1
  }
  const together = pieces.reduce((sum, { isSaid }) => sum + isSaid, 0)
  const ofPieces = pieces.flatMap(({ isSaid, length }) =>
    Array.from({ length }, () => [isSaid, Number(together > isSaid)] as const),
  )
  return said.map((isSaid, at) => [isSaid, ...(ofPieces[at] ?? ([0, 0] as const))])
}
