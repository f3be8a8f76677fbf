import type { AgentBrief, ForeseenResult } from './brief.ts'
import type { PlannedClip } from './planned-clip.ts'

type Ending = Pick<PlannedClip, 'projectId' | 'becomes' | 'isBeside' | 'place' | 'isOut'>

/** Whether a plan makes it anew, of a film or of other clips */
export const isNewClip = ({ becomes }: Pick<PlannedClip, 'becomes'>): boolean =>
  becomes === 'new' || becomes === 'joined'

const isMadeClip = (clip: Pick<PlannedClip, 'becomes'>): boolean =>
  clip.becomes === 'changed' || isNewClip(clip)

/**
 * What a run has made of the clips that it changes, and what else: it makes those that its plan names in their order, and
 * then all others.
 */
export function resultsApart<Made>(
  clips: Ending[],
  results: Made[],
): { changed: Made[]; added: Made[] } {
  const made = clips.filter(isMadeClip)
  const isChanged = (_result: Made, at: number): boolean => made[at]?.becomes === 'changed'
  return {
    changed: results.filter(isChanged),
    added: results.filter((each, at) => !isChanged(each, at)),
  }
}

/**
 * All results that belong together after a run: new ones stand in the places of those that they follow,
 * and where fewer could be made than were planned, no more go than come.
 */
export function madeAfter<Made = string>(
  clips: Ending[] = [],
  results: Made[],
  planned = 0,
): (string | Made)[] {
  const { changed, added } = resultsApart(clips, results)
  const made = clips.filter(isMadeClip)
  const isJoined = (result: Made): boolean => made[results.indexOf(result)]?.becomes === 'joined'
  let missing = planned - results.length
  const beside: Made[] = []
  const placed: { result: string | Made; place: number }[] = []
  const there = clips.map(({ projectId = '', becomes, isBeside, place, isOut }) => {
    if (becomes === 'kept' && place === undefined) return [projectId]
    if (becomes === 'kept') placed.push({ result: projectId, place: place! })
    if (becomes === 'kept' || isOut) return []
    // What is put together rather comes beside others than for one of them.
    const first = becomes === 'replaced' ? added.findIndex((each) => !isJoined(each)) : 0
    const next = (becomes === 'changed' ? changed : added).splice(Math.max(0, first), 1)
    const isLeft = becomes === 'replaced' && next.length === 0 && missing-- > 0
    // "The third one" is still the third.
    if (isBeside && place === undefined) beside.push(...next)
    else if (isBeside) placed.push(...next.map((result) => ({ result, place: place! })))
    return isBeside || isLeft ? [projectId] : next
  })
  const end = clips.findLastIndex((clip, at) => !isNewClip(clip) && there[at]!.length > 0) + 1
  const all = [...there.slice(0, end), beside, ...there.slice(end), added].flat()
  const others = new Set(all).difference(new Set(placed.map(({ result }) => result)))
  return placed
    .toSorted((one, other) => one.place - other.place)
    .reduce(
      (set, { result, place }) => (set.includes(result) ? set : set.toSpliced(place, 0, result)),
      [...others],
    )
}

/** A clip that stays, by its id, or one that a plan makes, by its place among these */
export type Standing = string | number

type Plan = Pick<AgentBrief, 'clips' | 'outputs'>

/** All clips as they stand once a plan is carried out: its run lays them out so. */
export const standingAfter = ({ clips, outputs }: Plan): Standing[] =>
  madeAfter(clips, [...Array(outputs).keys()], outputs)

/** Clips that go, each as far in front as what comes in its place; one that stays after all has the place that it had. */
function goingIn(clips: PlannedClip[], made: number[]): PlannedClip[] {
  const going = clips.filter(({ becomes }) => becomes === 'replaced')
  const { added } = resultsApart(
    clips,
    made.toSorted((one, other) => one - other),
  )
  const followed = going.filter(({ isOut }) => !isOut)
  const placeOf = (clip: PlannedClip): number => {
    const next = clip.isOut ? undefined : added[followed.indexOf(clip)]
    return next === undefined ? made.length : made.indexOf(next)
  }
  const there = clips.filter(({ projectId, isBack }) => projectId && !isBack)
  return going
    .toSorted((one, other) => placeOf(one) - placeOf(other))
    .map((clip) => ({ ...clip, place: clip.place ?? there.indexOf(clip) }))
}

/** Each clip that a plan makes, also those that look like any other */
const madeBy = ({ clips = [], outputs }: Plan): PlannedClip[] => {
  const named = clips.filter(isMadeClip)
  return Array.from({ length: outputs }, (_, at) => named[at] ?? { becomes: 'new' })
}

/** The clips of a plan that is to leave them standing so, and what it makes in the order in which it does then */
export function clipsStanding(
  plan: Plan,
  standing: Standing[],
): { clips: PlannedClip[]; made: number[] } {
  const { clips = [] } = plan
  const all = madeBy(plan).map((clip, at) => ({ clip, at }))
  const next = standing.flatMap((each): { clip: PlannedClip; at?: number }[] => {
    if (typeof each === 'number') return all[each]!.clip.isBeside ? [] : [all[each]!]
    const beside = all.filter(({ clip }) => clip.isBeside && clip.projectId === each)
    if (beside.length > 0)
      return beside.map(({ clip, at }) => ({ at, clip: { ...clip, place: standing.indexOf(at) } }))
    const kept = clips.find(({ projectId, becomes }) => projectId === each && becomes === 'kept')
    const { place: _before, ...clip } = kept ?? {}
    return kept ? [{ clip: { ...clip, becomes: 'kept' } }] : []
  })
  const made = next.flatMap(({ at }) => at ?? [])
  return { clips: [...next.map(({ clip }) => clip), ...goingIn(clips, made)], made }
}

/** What each clip shows that a plan makes, in the order in which it does; nothing of those that nobody has looked up */
export function shownBy({
  results = [],
  ...plan
}: Plan & Pick<AgentBrief, 'results'>): (ForeseenResult | undefined)[] {
  const left = [...results]
  return madeBy(plan).map(({ projectId }) => {
    const at = left.findIndex((each) => each.projectId === projectId)
    return at < 0 ? undefined : left.splice(at, 1)[0]
  })
}

/** A plan that leaves its clips standing so, with what they show in the same order */
export function withStanding<Planned extends Plan & Pick<AgentBrief, 'results'>>(
  plan: Planned,
  standing: Standing[],
): Planned {
  const { clips, made } = clipsStanding(plan, standing)
  const shown = shownBy(plan)
  const left = plan.results?.filter((each) => !shown.includes(each)) ?? []
  return {
    ...plan,
    ...(plan.clips && { clips }),
    ...(plan.results && { results: [...made.flatMap((at) => shown[at] ?? []), ...left] }),
  }
}

/** Whether clips that stay stand in another order once a plan is carried out than they do now */
export function isInNewOrder(plan: Plan, present: string[]): boolean {
  const staying = standingAfter(plan).filter((each) => present.includes(`${each}`))
  return staying.join() !== present.filter((id) => staying.includes(id)).join()
}
