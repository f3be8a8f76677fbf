import {
  type ForeseenResult,
  joinedFor,
  joinsLeftIn,
  type Project,
} from '../../../foundation/api/index.ts'
import { withClipToggled } from './chosen-clips.ts'
import { newMomentsOf, type Plan } from './plan-in-step.ts'

type Projects = Partial<Record<string, Project>>

/** The finished clips that a new one of a plan tells again, together with others, whether they stay beside it or go */
export function singleClips(plan: Plan, projects: Projects): string[] {
  const joinedIn = (clip: ForeseenResult): string[] =>
    joinsLeftIn(joinedFor(plan, clip) ?? [], clip).flatMap(({ projectId = [] }) => projectId)
  const joined = new Set(newMomentsOf(plan).flatMap(joinedIn))
  const open = (plan.clips ?? []).flatMap(({ projectId = '', becomes }) =>
    (becomes === 'kept' || becomes === 'replaced') && projects[projectId] ? projectId : [],
  )
  return open.filter((id) => joined.has(id))
}

const isOutOf = ({ clips = [] }: Plan, id: string): boolean =>
  clips.some(({ projectId, becomes }) => projectId === id && becomes === 'replaced')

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
