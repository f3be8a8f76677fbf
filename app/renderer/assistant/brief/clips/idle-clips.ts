import {
  type ForeseenResult,
  isVersionOf,
  partsKeyOf,
  type PlannedClip,
  type Project,
} from '../../../foundation/api/index.ts'
import { shapeOf } from './clip-shapes.ts'
import { leftToChoose, newMomentsOf, type Plan, withNewMoments } from './plan-in-step.ts'
import { isSaidAgain } from './result-length.ts'

type Projects = Partial<Record<string, Project>>

/** Whether a clip is only made again as it is: the professional way may give it another look. */
export const isShownAgain = (
  { level }: Pick<Plan, 'level'>,
  made: ForeseenResult,
  project: Project,
): boolean => level !== 'advanced' && made.aspect === shapeOf(project) && isSaidAgain(made, project)

/** Where a clip shows what it did, it is the old one itself, and no other one stays beside it. */
export function withoutDoubles<Planned extends Plan>(plan: Planned, projects: Projects): Planned {
  const again = (plan.results ?? []).flatMap((each) => {
    const project = projects[each.projectId ?? '']
    return project && isShownAgain(plan, each, project) ? project.projectId : []
  })
  const isDouble = ({ projectId = '', isBeside }: PlannedClip): boolean =>
    isBeside === true && again.includes(projectId)
  if (!plan.clips?.some(isDouble)) return plan
  const clips = plan.clips.map((clip) => {
    const { isBeside: _old, ...alone } = clip
    return isDouble(clip) ? alone : clip
  })
  return { ...plan, clips }
}

/** What each finished clip that stays shows, with its shape */
function keysStaying({ clips = [], further = [] }: Plan, projects: Projects): Set<string> {
  const staying = clips.filter(({ becomes, isBeside }) => becomes === 'kept' || isBeside)
  return new Set(
    staying.flatMap(({ projectId = '' }) => {
      const project = projects[projectId]
      const own = further.find((each) => each.projectId === projectId)
      return project && own ? shapeOf(project) + partsKeyOf(own.parts) : []
    }),
  )
}

const isFinished = ({ projectId }: ForeseenResult): boolean => projectId !== undefined

/** What becomes of finished clips once these versions of them are not made: one without any goes, or stays as it is. */
function clipsWithout({ clips = [], format }: Plan, repeats: ForeseenResult[]): PlannedClip[] {
  const isRepeat = ({ projectId, becomes, aspect = format.aspect }: PlannedClip): boolean =>
    becomes === 'changed' &&
    repeats.some((each) => each.projectId === projectId && each.aspect === aspect)
  return clips.flatMap((clip, at): PlannedClip[] => {
    const { projectId, isBeside } = clip
    if (!isRepeat(clip)) return [clip]
    const own = clips.filter((each) => each.projectId === projectId)
    if (clips.indexOf(own[0]!) < at || !own.every(isRepeat)) return []
    return [
      isBeside ? { projectId, becomes: 'kept' } : { projectId, becomes: 'replaced', isOut: true },
    ]
  })
}

/**
 * Whatever would be just like another clip that stays comes no second time, and goes where it was to be that alone. It can
 * still be chosen: by the shapes of its other versions, or else as what is out.
 */
export function withoutRepeats<Planned extends Plan>(
  plan: Planned,
  original: Plan,
  projects: Projects,
): Planned {
  const { results = [], joining = [] } = plan
  const there = keysStaying(plan, projects)
  const repeats = results.filter(({ aspect, parts }) => there.has(aspect + partsKeyOf(parts)))
  if (plan.level === 'advanced' || repeats.length === 0) return plan
  const news = newMomentsOf(plan)
  const others = news.filter((each) => !repeats.includes(each))
  const left = others.length < news.length ? withNewMoments(plan, others, original) : plan
  const finished = repeats.filter(isFinished)
  const out = repeats.filter((each) =>
    results.every((other) => repeats.includes(other) || !isVersionOf(other, each)),
  )
  const moments = out.filter((each) => !isFinished(each))
  return {
    ...left,
    clips: clipsWithout(left, repeats),
    outputs: left.outputs - finished.length,
    results: left.results?.filter((each) => !finished.includes(each)),
    ...(finished.length > 0 && { joining: [...joining, ...out.filter(isFinished)] }),
    ...(moments.length > 0 && { others: leftToChoose(plan, moments, original) }),
  }
}
