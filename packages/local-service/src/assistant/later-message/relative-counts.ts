import type { PlanFigures } from './plan-figures.ts'

const TIMES: [RegExp, number][] = [
  [/\bhalf (?:as many|the (?:number|amount))(?: of (?:them|those|these))?\b/i, 0.5],
  [/\b(?:twice as many|(?:double|twice) the (?:number|amount))(?: of (?:them|those|these))?\b/i, 2],
]
const OF_CLIPS = /(?: of)?(?: the)?(?: clips| shorts| reels)?/.source

/** "Twice as many", "half the number of clips" */
export function withRelativeCounts(line: string, { count, isOne }: PlanFigures): string {
  if (isOne) return line
  const said = TIMES.find(([words]) => words.test(line))
  if (!said) return line
  const [words, times] = said
  const wanted = Math.max(1, Math.round(count * times))
  return line.replace(new RegExp(words.source + OF_CLIPS, 'i'), `${wanted} clips`)
}
