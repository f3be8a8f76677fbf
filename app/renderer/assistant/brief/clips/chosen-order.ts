import {
  clipSaying,
  type ForeseenResult,
  joinedFor,
  joinedInOrder,
  placesJoined,
  placesSaid,
  resultKeyOf,
  titledAnew,
} from '../../../foundation/api/index.ts'
import type { Plan } from './plan-in-step.ts'

const withResult = <Planned extends Plan>(plan: Planned, result: ForeseenResult): Planned => {
  const key = resultKeyOf(result)
  const results = plan.results?.map((each) => (resultKeyOf(each) === key ? result : each))
  return { ...plan, results }
}

/** A plan that shows the clip at this place of a joined one before the one that it follows. */
export function withJoinedForward<Planned extends Plan>(
  plan: Planned,
  clip: ForeseenResult,
  place: number,
): Planned | undefined {
  const joins = joinedFor(plan, clip)
  const [before, own] = joins?.slice(Math.max(0, place - 1), place + 1) ?? []
  if (!before || !own || place < 1) return undefined
  const next = joins!.toSpliced(place - 1, 2, own, before)
  const clips = plan.clips!.map((each) => (each.joins === joins ? { ...each, joins: next } : each))
  return { ...withResult(plan, joinedInOrder(clip, joins!, next)), clips }
}

/** Whether a joined clip shows nothing of the one at this place */
export function isLeftOut(plan: Plan, clip: ForeseenResult, place: number): boolean {
  const own = placesJoined(joinedFor(plan, clip) ?? [])[place] ?? []
  const said = clip.story?.sentences.filter((each) => own.includes(each.clip!)) ?? []
  return said.length > 0 && said.every(({ isSaid }) => !isSaid)
}

/** A plan whose joined clip no longer shows the one at this place, or shows it again. Nothing where it would be alone. */
export function withJoinedToggled<Planned extends Plan>(
  plan: Planned,
  clip: ForeseenResult,
  place: number,
): Planned | undefined {
  const joins = joinedFor(plan, clip) ?? []
  const own = placesJoined(joins)[place] ?? []
  const places = clip.story?.sentences.flatMap((each, at) => (own.includes(each.clip!) ? at : []))
  if (!places?.length) return undefined
  const others = placesSaid(clip).filter((at) => !places.includes(at))
  const said = clipSaying(clip, isLeftOut(plan, clip, place) ? [...others, ...places] : others)
  return said && withResult(plan, titledAnew(said, joins))
}
