import {
  type Aspect,
  keepsOldClips,
  type PlannedClip,
  type Project,
} from '../../../foundation/api/index.ts'
import type { Plan } from './plan-in-step.ts'

export const shapeOf = ({ width, height }: Project): Aspect => {
  if (width === height) return '1:1'
  return height > width ? '9:16' : '16:9'
}

/** The shape that a clip gets by a plan, if it is another one than it has. */
export function newShapeOf(
  { becomes, aspect, projectId = '' }: PlannedClip,
  { format }: Pick<Plan, 'format'>,
  projects: Partial<Record<string, Project>>,
): Aspect | undefined {
  const project = projects[projectId]
  const next = aspect ?? format.aspect
  return becomes === 'changed' && project && shapeOf(project) !== next ? next : undefined
}

/**
 * Whether the old clip stays beside new versions of it, where that changes by their shapes: beside one in its own shape,
 * nobody needs it.
 */
function hasOldOne(
  [before, now]: [Aspect[], Aspect[]],
  projectId: string,
  original: Plan,
  project?: Project,
): boolean | undefined {
  const isMadeAnew = (shapes: Aspect[]): boolean =>
    project !== undefined && shapes.includes(shapeOf(project))
  const isProposed =
    keepsOldClips(original) ||
    original.clips?.some((each) => each.projectId === projectId && each.isBeside)
  return isProposed && isMadeAnew(before) !== isMadeAnew(now) ? isMadeAnew(before) : undefined
}

/** What a plan does with a finished clip that it makes in these shapes, by what it does with each version of it */
export function clipsShaped(
  own: PlannedClip[],
  shapes: Aspect[],
  original: Plan,
  project?: Project,
): PlannedClip[] {
  const [first] = own as [PlannedClip]
  const before = own.map(({ aspect = original.format.aspect }) => aspect)
  const hasOld = hasOldOne([before, shapes], first.projectId!, original, project)
  return shapes.map((aspect, at) => {
    const { isBeside, ...clip } = own[at] ?? {
      ...first,
      ...(first.place !== undefined && { place: first.place + at }),
    }
    return { ...clip, aspect, ...((hasOld ?? isBeside) && { isBeside: true }) }
  })
}
