import {
  type Aspect,
  isInNewOrder,
  type Project,
  resultKeyOf,
  shownBy,
  type Standing,
  standingAfter,
  withStanding,
} from '../../../foundation/api/index.ts'
import { shapeOf } from './clip-shapes.ts'
import { withMoved } from './moved.ts'
import type { Plan } from './plan-in-step.ts'
import { durationTextOf, lengthTextOf } from './result-length.ts'

/** One of the clips that there are once a plan is carried out */
export type ClipThen = {
  key: string
  title: string
  shape: Aspect
  /** "32 s" */
  length?: string
  standing: Standing
}

/** All clips in the order in which they stand once a plan is carried out; none where nobody knows what it makes */
export function clipsThen(plan: Plan, projects: Partial<Record<string, Project>>): ClipThen[] {
  const shown = shownBy(plan)
  if (shown.includes(undefined)) return []
  return standingAfter(plan).flatMap((standing): ClipThen[] => {
    const made = typeof standing === 'number' ? shown[standing] : undefined
    if (made) {
      const { title, aspect: shape } = made
      return [{ key: resultKeyOf(made), title, shape, length: lengthTextOf(made), standing }]
    }
    const project = projects[standing]
    if (!project) return []
    const { projectId: key, title, durationMs } = project
    const length = durationMs ? durationTextOf(durationMs) : undefined
    return [{ key, title, shape: shapeOf(project), length, standing }]
  })
}

/** A plan after which the clip at one place stands at another, by those that are there now */
export function withClipMoved<Planned extends Plan>(
  plan: Planned,
  clips: ClipThen[],
  from: number,
  to: number,
  present: string[],
): Planned {
  const listed = clips.map(({ standing }) => standing)
  const next = withMoved(listed, from, to)
  const moved = withStanding(
    plan,
    standingAfter(plan).map((each) => (listed.includes(each) ? next.shift()! : each)),
  )
  return { ...moved, isOrdered: isInNewOrder(moved, present) }
}
