import type { AgentBrief } from './brief.ts'
import type { Aspect, PlannedClip } from './planned-clip.ts'

type IsThere = (projectId: string) => boolean

/** The finished clips of a plan, as far as they are still there: one that is made in two shapes is one to choose. */
const finishedIn = ({ clips = [] }: Pick<AgentBrief, 'clips'>, isThere: IsThere): PlannedClip[] => {
  const there = clips.filter(({ projectId }) => projectId !== undefined && isThere(projectId))
  return there.filter(
    ({ projectId }, at) => at === there.findIndex((each) => each.projectId === projectId),
  )
}

const idsOf = (clips: PlannedClip[]): string[] => clips.map(({ projectId }) => projectId!)

/** Whether a plan only leaves clips standing, in whatever order: from all of them, somebody has still to choose. */
const isOfNone = (there: PlannedClip[], outputs: number): boolean =>
  outputs === 0 && there.every(({ becomes, isBack }) => becomes === 'kept' && !isBack)

/**
 * The finished clips among which a plan changes or replaces some, or else those that only come back; all where it does
 * nothing. Its card lists them with what it costs, to choose others, or what is said in them.
 */
export function choosableClipIds(
  plan: Pick<AgentBrief, 'clips' | 'outputs' | 'results'>,
  isThere: IsThere,
): string[] {
  const { clips = [], outputs, results = [] } = plan
  const there = finishedIn(plan, isThere)
  const isOfSome = there.some(({ becomes }) => becomes !== 'kept')
  if (isOfNone(there, outputs)) return idsOf(there)
  if (!isOfSome) return idsOf(there.filter(({ isBack }) => isBack))
  const [first] = idsOf(there)
  const hasNew = outputs > clips.filter(({ becomes }) => becomes === 'changed').length
  const isHeard = results.some(({ projectId, story }) => projectId === first && story)
  return there.length > 1 || hasNew || isHeard ? idsOf(there) : []
}

/** The finished clips of a plan that leaves them all alone, and does something else */
export function untouchedClipIds(
  plan: Pick<AgentBrief, 'clips' | 'outputs'>,
  isThere: IsThere,
): string[] {
  const there = finishedIn(plan, isThere)
  const isOfSome = there.some(({ becomes }) => becomes !== 'kept')
  return isOfSome || isOfNone(there, plan.outputs)
    ? []
    : idsOf(there.filter(({ isBack }) => !isBack))
}

/** The clip with which most others of a plan share what becomes of them, the first of several */
function mostAlike(clips: PlannedClip[]): PlannedClip | undefined {
  const alike = Map.groupBy(clips, ({ aspect, isBeside }) => JSON.stringify([aspect, isBeside]))
  return [...alike.values()].toSorted((one, other) => other.length - one.length)[0]?.[0]
}

/**
 * How a further finished clip is made anew: in the shapes that most others get which get another one. What it says stays
 * as it is, however long others are to be, for somebody to choose.
 */
export function joiningClips(
  { clips = [], format }: Pick<AgentBrief, 'clips' | 'format'>,
  projectId: string,
  shapeOf: (projectId: string) => Aspect | undefined,
): PlannedClip[] {
  const isReshaped = ({ becomes, aspect = format.aspect, projectId: id }: PlannedClip): boolean =>
    becomes === 'changed' && ![aspect, undefined].includes(shapeOf(id!))
  // What is cut out of a clip, or chosen of it alone, tells nothing of others.
  const like = mostAlike(clips.filter((clip) => isReshaped(clip) || clip.lasting !== undefined))
  const asItIs: PlannedClip = { projectId, becomes: 'changed', isAsLong: true }
  if (!like || !isReshaped(like)) return [{ ...asItIs, aspect: shapeOf(projectId) }]
  return clips
    .filter((clip) => clip.projectId === like.projectId)
    .map(({ aspect, isBeside }) => {
      // Beside a version in its own shape, nobody needs the old one.
      const isOther = (aspect ?? format.aspect) !== shapeOf(projectId)
      return { ...asItIs, ...(aspect && { aspect }), ...(isBeside && isOther && { isBeside }) }
    })
}
