import { shorterStoryOf } from '../../choosing/shorter-stories.ts'
import { judgedStoriesIn, timeOf } from './stories.ts'

/** As much longer as a cut may be than the one that somebody has made */
const SPARE = 1.1

/**
 * Of the sentences that may not be missing, how many are there; of those that need an earlier one, how many lack it; and
 * how many stories still come to their point
 */
export type Shares = { kept: number; lacking: number; pointed: number }

export function sharesIn(file: string): Shares {
  const [isKept, isLacking, isPointed]: boolean[][] = [[], [], []]
  for (const { said, sentences, needs, keeps } of judgedStoriesIn(file))
    for (const good of keeps) {
      const mostMs = Math.max(...good.map((wanted) => timeOf(sentences, wanted))) * SPARE
      const parts = shorterStoryOf(sentences, { leastMs: 0, bestMs: mostMs, mostMs }) ?? []
      const shown = new Set(parts.flat().map(({ text }) => said.indexOf(text)))
      const shareOfWanted = (wanted: number[]): number =>
        wanted.filter((at) => shown.has(at)).length / wanted.length
      const nearest = good.toSorted((one, other) => shareOfWanted(other) - shareOfWanted(one))[0]!
      isKept!.push(...nearest.map((at) => shown.has(at)))
      isPointed!.push(good.some((wanted) => shown.has(wanted.at(-1)!)))
      for (const [place, needed] of needs)
        if (shown.has(place)) isLacking!.push(...needed.map((at) => !shown.has(at)))
    }
  const shareOf = (each: boolean[]): number => each.filter(Boolean).length / each.length
  return { kept: shareOf(isKept!), lacking: shareOf(isLacking!), pointed: shareOf(isPointed!) }
}
