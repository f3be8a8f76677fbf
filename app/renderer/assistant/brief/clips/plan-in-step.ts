import {
  type AgentBrief,
  type ForeseenResult,
  isNewClip,
  isVersionOf,
  lookShowing,
  type PlannedClip,
  resultKeyOf,
} from '../../../foundation/api/index.ts'

export type Plan = Pick<
  AgentBrief,
  'clips' | 'outputs' | 'format' | 'results' | 'others' | 'joining' | 'further' | 'level'
>

export const countOf = (clips: PlannedClip[] = [], becomes: PlannedClip['becomes']): number =>
  clips.filter((clip) => clip.becomes === becomes).length

/** What the new clips of a plan show. */
export const newMomentsOf = ({ results = [] }: Pick<Plan, 'results'>): ForeseenResult[] =>
  results.filter(({ projectId }) => !projectId)

/** What new clips may show instead, with what they no longer do: each where it was offered at first */
export function leftToChoose(
  { others = [] }: Plan,
  out: ForeseenResult[],
  original: Plan,
): ForeseenResult[] {
  const offered = original.others?.map(resultKeyOf) ?? []
  const placeOf = (each: ForeseenResult): number => {
    const at = offered.indexOf(resultKeyOf(each))
    return at < 0 ? offered.length : at
  }
  return [...others, ...out].toSorted((one, other) => placeOf(one) - placeOf(other))
}

/** What a plan does with a new clip beside what it shows, or else with another version of it */
function lookIn(plan: Plan, moment: ForeseenResult): PlannedClip | undefined {
  const key = resultKeyOf(moment)
  const planned = newMomentsOf(plan)
  const own = planned.findIndex((each) => resultKeyOf(each) === key)
  const at = own < 0 ? planned.findIndex((each) => isVersionOf(each, moment)) : own
  return plan.clips?.filter(isNewClip)[at]
}

/** Those that are planned keep their looks, and one that comes back has the proposed one, but for its shape. */
function looksOf(moments: ForeseenResult[], plan: Plan, original: Plan): PlannedClip[] {
  return moments.map((moment) => {
    const look = lookIn(plan, moment) ?? lookIn(original, moment) ?? { becomes: 'new' }
    const { aspect = plan.format.aspect } = look
    return lookShowing(aspect === moment.aspect ? look : { ...look, aspect: moment.aspect }, moment)
  })
}

/** New clips keep their places among the finished ones; one that comes in stands before the next of them. */
function inPlaces(looks: PlannedClip[], moments: ForeseenResult[], plan: Plan): PlannedClip[] {
  const planned = newMomentsOf(plan)
  const keys = new Set(planned.map(resultKeyOf))
  // A further version of one stands beside it.
  const known = planned.map((each) =>
    moments.findLastIndex((moment) => {
      const key = resultKeyOf(moment)
      return keys.has(key) ? key === resultKeyOf(each) : isVersionOf(moment, each)
    }),
  )
  const left = [...looks]
  const clips = (plan.clips ?? []).flatMap((clip) => {
    if (!isNewClip(clip)) return clip
    const taken = looks.length - left.length
    return left.splice(0, Math.max(0, (known.shift() ?? -1) + 1 - taken))
  })
  return [...clips, ...left]
}

/** A plan whose new clips show these moments, each in its own shape */
export function withNewMoments<Planned extends Plan>(
  plan: Planned,
  moments: ForeseenResult[],
  original: Plan,
): Planned {
  const { clips = [], outputs, results = [] } = plan
  const looks = looksOf(moments, plan, original)
  const isNamed = [...clips, ...(original.clips ?? [])].some(isNewClip)
  const hasLooks = isNamed || looks.some(({ aspect }) => aspect)
  return {
    ...plan,
    clips: hasLooks ? inPlaces(looks, moments, plan) : plan.clips,
    outputs: outputs + moments.length - newMomentsOf(plan).length,
    results: [...results.filter(({ projectId }) => projectId), ...moments],
  }
}
