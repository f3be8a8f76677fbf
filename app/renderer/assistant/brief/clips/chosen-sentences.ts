import {
  clipSaying,
  type ForeseenResult,
  isVersionOf,
  placesSaid,
  resultKeyOf,
  titledAnew,
} from '../../../foundation/api/index.ts'
import { newMomentsOf, type Plan, withNewMoments } from './plan-in-step.ts'

/** A plan of which a clip shows something else, as do its other versions */
export function withClipChanged<Planned extends Plan>(
  plan: Planned,
  clip: ForeseenResult,
  change: (version: ForeseenResult) => ForeseenResult,
): Planned {
  const key = resultKeyOf(clip)
  const changed = (each: ForeseenResult): ForeseenResult =>
    resultKeyOf(each) === key || isVersionOf(each, clip) ? change(each) : each
  const next = {
    ...plan,
    results: plan.results?.map(changed),
    others: plan.others?.map(changed),
  }
  return clip.projectId ? next : withNewMoments(next, newMomentsOf(next), next)
}

/** A plan of which a clip says just these sentences of its story. Nothing where it would have nothing left to say. */
export function withSentences<Planned extends Plan>(
  plan: Planned,
  clip: ForeseenResult,
  places: number[],
): Planned | undefined {
  if (!clipSaying(clip, places)) return undefined
  return withClipChanged(plan, clip, (each) => titledAnew(clipSaying(each, places)!))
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
