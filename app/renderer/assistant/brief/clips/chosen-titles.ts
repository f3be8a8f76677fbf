import { calledBy, resultKeyOf, type Versions } from '../../../foundation/api/index.ts'
import type { Plan } from './plan-in-step.ts'

/** A plan whose clip is called so, in all of its versions */
export function withTitle<Planned extends Plan>(
  plan: Planned,
  versions: Versions,
  written: string,
): Planned {
  const keys = versions.map(resultKeyOf)
  const results = plan.results?.map((each) =>
    keys.includes(resultKeyOf(each)) ? calledBy(each, written) : each,
  )
  return { ...plan, results }
}
