import {
  type Aspect,
  type ForeseenResult,
  isVersionOf,
  MOST_OUTPUTS,
  resultKeyOf,
  type Versions,
  versionsApart,
} from '../../../foundation/api/index.ts'
import { leftToChoose, newMomentsOf, type Plan, withNewMoments } from './plan-in-step.ts'

const keyOf = ([first]: Versions): string => resultKeyOf(first)

/** In which shape most clips are then, the finished ones with them: "the last two in square as well" is said of no other one. */
function usualShapeIn(plan: Plan): Aspect {
  const { clips = [], further = [], format } = plan
  const finished = new Map(further.map(({ projectId, aspect }) => [projectId, aspect]))
  const ofFinished = clips.flatMap(({ projectId, becomes, isBeside, aspect = format.aspect }) => {
    const own = (projectId && finished.get(projectId)) || []
    if (becomes === 'kept') return own
    return becomes === 'changed' ? [aspect].concat(isBeside ? own : []) : []
  })
  const shapes = [...ofFinished, ...newMomentsOf(plan).map((each) => each.aspect)]
  const countOf = (shape: Aspect): number => shapes.filter((each) => each === shape).length
  return shapes.reduce(
    (usual, shape) => (countOf(shape) > countOf(usual) ? shape : usual),
    format.aspect,
  )
}

/**
 * What comes in for a moment that is out takes its shape, and a further one that which all others share, unless somebody has
 * chosen one for all that may come in.
 */
function shapeOfNext(moment: ForeseenResult, plan: Plan, original: Plan): Aspect {
  const others = plan.others ?? []
  const told = original.others?.find((each) => resultKeyOf(each) === resultKeyOf(moment))
  if (told && told.aspect !== moment.aspect) return moment.aspect
  const now = new Map([...newMomentsOf(plan), ...others].map((each) => [resultKeyOf(each), each]))
  const [planned, proposed] = [plan, original].map((each) => versionsApart(newMomentsOf(each))) as [
    Versions[],
    Versions[],
  ]
  const keys = new Set(planned.map(keyOf))
  const out = proposed.filter((each) => !keys.has(keyOf(each)))
  const cameIn = planned.length - (proposed.length - out.length)
  const shapes = new Set(
    proposed.flat().flatMap((each) => now.get(resultKeyOf(each))?.aspect ?? []),
  )
  const [shared] = shapes.size === 1 ? shapes : []
  const next = out[cameIn]
  return (next && now.get(keyOf(next))?.aspect) ?? shared ?? usualShapeIn(plan)
}

/** A plan whose new clips no longer show a moment, or show it as well. Nothing where it would be too much. */
export function withMomentToggled<Planned extends Plan>(
  plan: Planned,
  moment: ForeseenResult,
  original: Plan = plan,
): Planned | undefined {
  const { outputs, others = [] } = plan
  const key = resultKeyOf(moment)
  const isOwn = (each: ForeseenResult): boolean =>
    resultKeyOf(each) === key || isVersionOf(each, moment)
  const isOther = (each: ForeseenResult): boolean => !isOwn(each)
  const planned = newMomentsOf(plan)
  const left = planned.filter(isOther)
  if (left.length < planned.length) {
    const out = planned.filter(isOwn)
    return {
      ...withNewMoments(plan, left, original),
      others: leftToChoose(plan, out, original),
    }
  }
  const [own = moment, ...further] = others.filter(isOwn)
  if (outputs + 1 + further.length > MOST_OUTPUTS) return undefined

  // What was proposed comes back to its place.
  const proposed = newMomentsOf(original).map(resultKeyOf)
  const placeOf = (each: ForeseenResult): number => {
    const at = proposed.indexOf(resultKeyOf(each))
    return at < 0 ? proposed.length : at
  }
  const isAsChosen = further.length > 0 || proposed.includes(key)
  const next: Versions = isAsChosen
    ? [own, ...further]
    : [{ ...moment, aspect: shapeOfNext(own, plan, original) }]
  const clips = versionsApart(planned)
  const behind = planned.findIndex((each) => {
    const [first] = clips.find((own) => own.includes(each))!
    return Math.min(placeOf(each), placeOf(first)) > placeOf(next[0])
  })
  const moments = planned.toSpliced(behind < 0 ? planned.length : behind, 0, ...next)
  return { ...withNewMoments(plan, moments, original), others: others.filter(isOther) }
}
