import {
  type AgentBrief,
  type ForeseenResult,
  MOST_OUTPUTS,
  resultKeyOf,
} from '../../../foundation/api/index.ts'

export type PlannedClip = NonNullable<AgentBrief['clips']>[number]
export type Plan = Pick<
  AgentBrief,
  'clips' | 'outputs' | 'format' | 'results' | 'others' | 'joining'
>

export const countOf = (clips: PlannedClip[] = [], becomes: PlannedClip['becomes']): number =>
  clips.filter((clip) => clip.becomes === becomes).length

/** Whether a new clip comes for each that a plan takes out. */
export const fillsPlaces = ({ clips, outputs }: Plan): boolean =>
  outputs - countOf(clips, 'changed') >= countOf(clips, 'replaced')

/** What the new clips of a plan show. */
export const newMomentsOf = ({ results = [] }: Pick<Plan, 'results'>): ForeseenResult[] =>
  results.filter(({ projectId }) => !projectId)

const isAmong = (moments: ForeseenResult[]) => {
  const keys = new Set(moments.map(resultKeyOf))
  return (moment: ForeseenResult): boolean => keys.has(resultKeyOf(moment))
}

/**
 * A plan whose outputs were just counted anew, with a moment for each new clip: the last ones that are too
 * many go to the front of the others, and the first of these come for those that are missing. Nothing
 * where it can't make so many.
 */
export function planInStep<Planned extends Plan>(
  plan: Planned,
  original: Plan,
): Planned | undefined {
  const { clips, outputs, results = [], others } = plan
  if (outputs < 1 || outputs > MOST_OUTPUTS) return undefined
  if (!others) return plan
  const count = outputs - countOf(clips, 'changed')
  const planned = newMomentsOf(plan)
  const added = others.slice(0, Math.max(0, count - planned.length))
  const chosen = [...planned.slice(0, count), ...added]
  if (chosen.length < count) return undefined

  // What was proposed comes back to its place, and in the look that it was to have.
  const proposed = newMomentsOf(original)
  const isProposed = isAmong(proposed)
  const moments = [
    // As it is chosen now, whatever was proposed to be said in it
    ...proposed.flatMap((moment) => chosen.find(isAmong([moment])) ?? []),
    ...chosen.filter((moment) => !isProposed(moment)),
  ]
  const looks = original.clips?.filter(({ becomes }) => becomes === 'new') ?? []
  const places = new Map(proposed.map((moment, at) => [resultKeyOf(moment), at]))
  const lookOf = (moment: ForeseenResult): PlannedClip =>
    looks[places.get(resultKeyOf(moment)) ?? -1] ?? { becomes: 'new' }
  return {
    ...plan,
    ...(clips && {
      clips: [
        ...clips.filter(({ becomes }) => becomes !== 'new'),
        ...(looks.length > 0 ? moments.map(lookOf) : []),
      ],
    }),
    results: [...results.filter(({ projectId }) => projectId), ...moments],
    others: [...planned.slice(count), ...others.slice(added.length)],
  }
}
