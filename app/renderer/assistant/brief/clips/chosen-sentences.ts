import {
  clipSaying,
  type ForeseenResult,
  joinedFor,
  placesSaid,
  resultKeyOf,
  titledAnew,
} from '../../../foundation/api/index.ts'
import type { Plan } from './plan-in-step.ts'

/** Two versions of one clip that say the same go on doing so. */
const isVersionOf = (one: ForeseenResult, other: ForeseenResult): boolean =>
  one.projectId !== undefined &&
  one.projectId === other.projectId &&
  placesSaid(one).join() === placesSaid(other).join()

/**
 * A plan of which a clip no longer says this sentence of its story, or says it as well. Nothing where it would have
 * nothing left to say.
 */
export function withSentenceToggled<Planned extends Plan>(
  plan: Planned,
  clip: ForeseenResult,
  place: number,
): Planned | undefined {
  const said = placesSaid(clip)
  const next = said.includes(place) ? said.filter((each) => each !== place) : [...said, place]
  if (!clipSaying(clip, next)) return undefined
  const key = resultKeyOf(clip)
  const joins = joinedFor(plan, clip)
  const toggled = (each: ForeseenResult): ForeseenResult => {
    if (resultKeyOf(each) !== key && !isVersionOf(each, clip)) return each
    const own = clipSaying(each, next)!
    return joins ? titledAnew(own, joins) : own
  }
  return { ...plan, results: plan.results?.map(toggled), others: plan.others?.map(toggled) }
}
