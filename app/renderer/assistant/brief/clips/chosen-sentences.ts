import {
  clipSaying,
  type ForeseenResult,
  placesSaid,
  resultKeyOf,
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
  const toggled = (each: ForeseenResult): ForeseenResult =>
    resultKeyOf(each) === key || isVersionOf(each, clip) ? clipSaying(each, next)! : each
  return { ...plan, results: plan.results?.map(toggled), others: plan.others?.map(toggled) }
}
