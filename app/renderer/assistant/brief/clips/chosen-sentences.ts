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
export const isVersionOf = (one: ForeseenResult, other: ForeseenResult): boolean =>
  one.projectId !== undefined &&
  one.projectId === other.projectId &&
  placesSaid(one).join() === placesSaid(other).join()

/** A plan of which a clip says just these sentences of its story. Nothing where it would have nothing left to say. */
export function withSentences<Planned extends Plan>(
  plan: Planned,
  clip: ForeseenResult,
  places: number[],
): Planned | undefined {
  if (!clipSaying(clip, places)) return undefined
  const key = resultKeyOf(clip)
  const joins = joinedFor(plan, clip)
  const saying = (each: ForeseenResult): ForeseenResult => {
    if (resultKeyOf(each) !== key && !isVersionOf(each, clip)) return each
    return titledAnew(clipSaying(each, places)!, joins)
  }
  return { ...plan, results: plan.results?.map(saying), others: plan.others?.map(saying) }
}

/** A plan of which a clip no longer says this sentence of its story, or says it as well */
export function withSentenceToggled<Planned extends Plan>(
  plan: Planned,
  clip: ForeseenResult,
  place: number,
): Planned | undefined {
  const said = placesSaid(clip)
  const isOut = !said.includes(place)
  return withSentences(plan, clip, isOut ? [...said, place] : said.filter((at) => at !== place))
}
