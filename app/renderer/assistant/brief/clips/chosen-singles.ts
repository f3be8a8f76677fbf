import { joinedFor, joinsLeftIn, type Project } from '../../../foundation/api/index.ts'
import { withClipToggled } from './chosen-clips.ts'
import { newMomentsOf, type Plan } from './plan-in-step.ts'

type Projects = Partial<Record<string, Project>>

const isOutOf = ({ clips = [] }: Plan, id: string): boolean =>
  clips.some(({ projectId, becomes }) => projectId === id && becomes === 'replaced')

/** The finished clips that new ones of a plan tell again, together with others */
const joinedIn = (plan: Plan): string[] =>
  newMomentsOf(plan).flatMap((clip) =>
    joinsLeftIn(joinedFor(plan, clip) ?? [], clip).flatMap(({ projectId = [] }) => projectId),
  )

/**
 * Those of them that stay beside it or go; also where the new one has been taken out since, for nobody to lose the clips that
 * were to go for it.
 */
export function singleClips(plan: Plan, original: Plan, projects: Projects): string[] {
  const left = joinedIn(original).filter((id) => isOutOf(plan, id))
  const joined = new Set([...joinedIn(plan), ...left])
  return (plan.clips ?? []).flatMap(({ projectId = '', becomes }) => {
    const isOpen = becomes === 'kept' || becomes === 'replaced'
    return isOpen && projects[projectId] && joined.has(projectId) ? projectId : []
  })
}

/** Whether all of these clips go */
export const areSinglesOut = (plan: Plan, singles: string[]): boolean =>
  singles.every((id) => isOutOf(plan, id))

/** A plan that takes all of these clips out, or leaves them */
export const withSinglesOut = <Planned extends Plan>(
  plan: Planned,
  singles: string[],
  areOut: boolean,
  original: Plan,
  projects: Projects,
): Planned =>
  singles
    .filter((id) => isOutOf(plan, id) !== areOut)
    .reduce((next, id) => withClipToggled(next, id, original, projects, 'replaced') ?? next, plan)
