import { shorterStoryOf } from '../../choosing/shorter-stories.ts'
import { judgedStoriesIn, timeOf } from './stories.ts'

/** As much longer as a cut may be than the one that somebody has made */
const SPARE = 1.1

/** Of the sentences that may not be missing, how many are there, and of those that need an earlier one, how many lack it */
export type Shares = { kept: number; lacking: number }

export function sharesIn(file: string): Shares {
  const [isKept, isLacking]: boolean[][] = [[], []]
  for (const { said, sentences, needs, keeps } of judgedStoriesIn(file))
    for (const wanted of keeps) {
      const mostMs = timeOf(sentences, wanted) * SPARE
      const parts = shorterStoryOf(sentences, { leastMs: 0, bestMs: mostMs, mostMs }) ?? []
      const shown = new Set(parts.flat().map(({ text }) => said.indexOf(text)))
      isKept!.push(...wanted.map((at) => shown.has(at)))
      for (const [place, needed] of needs)
        if (shown.has(place)) isLacking!.push(...needed.map((at) => !shown.has(at)))
    }
  const shareOf = (each: boolean[]): number => each.filter(Boolean).length / each.length
  return { kept: shareOf(isKept!), lacking: shareOf(isLacking!) }
}
