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
import { shapeOf } from './chosen-clips.ts'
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

/** A plan after which the clip at this place stands before the one that it follows, by those that are there now */
export function withClipForward<Planned extends Plan>(
  plan: Planned,
  clips: ClipThen[],
  place: number,
  present: string[],
): Planned | undefined {
  const [before, own] = clips.slice(Math.max(0, place - 1), place + 1)
  if (!before || !own || place < 1) return undefined
  const others = standingAfter(plan).filter((each) => each !== own.standing)
  const standing = others.toSpliced(others.indexOf(before.standing), 0, own.standing)
  const next = withStanding(plan, standing)
  return { ...next, isOrdered: isInNewOrder(next, present) }
}
