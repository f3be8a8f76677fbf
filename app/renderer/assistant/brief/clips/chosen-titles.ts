import {
  calledBy,
  type ForeseenResult,
  inOwnTitles,
  type Project,
  resultKeyOf,
  type Versions,
} from '../../../foundation/api/index.ts'
import type { Plan } from './plan-in-step.ts'

/** A plan whose new clip is called so, in all of its versions */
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

/** A plan that calls finished clips what they are called now */
export function withOwnTitles<Planned extends Plan>(
  plan: Planned,
  projects: Partial<Record<string, Project>>,
): Planned {
  const own = Object.values(projects).flatMap((project) => project ?? [])
  const called = (told?: ForeseenResult[]) => told && inOwnTitles(told, own)
  const { results, joining, further } = plan
  return { ...plan, results: called(results), joining: called(joining), further: called(further) }
}
