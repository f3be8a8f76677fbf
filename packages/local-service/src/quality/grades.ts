/** What a check of a recording says: a score out of 100, and what to mend if anything. */
export type Grade = { score: number; issue?: string }

/** Something that can be wrong, from 0 for not at all to 1 for as bad as it gets. */
export type Fault = { issue: string; extent: number }

const WORTH_TELLING = 0.25
const WORST_SCORE = 10

/** How far a value has come on its way from a fine one to a bad one. */
export const extentOf = (value: number, fine: number, bad: number): number =>
  Math.min(1, Math.max(0, (value - fine) / (bad - fine)))

/** The worst fault decides. */
export function gradeOf(faults: Fault[]): Grade {
  const worst = faults.reduce((most, fault) => (fault.extent > most.extent ? fault : most))
  const score = Math.max(WORST_SCORE, Math.round(100 * (1 - worst.extent)))
  return worst.extent > WORTH_TELLING ? { score, issue: worst.issue } : { score }
}
