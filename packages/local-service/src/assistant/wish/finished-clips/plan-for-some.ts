import { askedOf, type PlanLine, withPlanLines } from '../../../requests/index.ts'
import type { PlannedClip } from '../../../runs/brief.ts'
import { areAlike, keepingOf } from '../clip-set/arranged.ts'
import { withoutClips } from '../clips-spoken-of/clips-meant.ts'
import type { Facts } from '../facts.ts'
import { changedWish } from '../message/changed-wish.ts'
import { isOfQuestions } from '../message/questions-there.ts'
import { changesPlan, type Latest, type Making, wantsOthers, type Wish } from '../wish.ts'
import { plannedClipsOf } from './clips-there.ts'

/** What further clips are to be about: no topic whose clips have all been taken out. */
function requestLeft({ request, makings = {}, results }: Wish, facts: Facts): string {
  const { topics: made = [] } = facts.resultsOf(Object.keys(makings))
  const left = results?.topics ?? []
  const isGone = (phrase: string): boolean =>
    made.some((each) => each.includes(phrase)) && !left.some((each) => each.includes(phrase))
  const { wanted } = askedOf(request)
  const staying = wanted.filter(({ phrase }) => !isGone(phrase))
  if (staying.length === wanted.length || !left.some(Boolean)) return request
  return withPlanLines(request, [
    ['About', 'anything'],
    ...staying.map(({ phrase }): PlanLine => ['With', phrase]),
  ])
}

/** What new clips are to be about: nothing that a single one of those that stay was asked for. */
function requestBeside(request: string, { results }: Wish, going: string[]): string {
  const { projectIds, topics = [] } = results!
  const isAsked = (phrase: string, isGoing: boolean): boolean =>
    topics.some((each, at) => each.includes(phrase) && going.includes(projectIds[at]!) === isGoing)
  const told = askedOf(request).wanted.filter(
    ({ phrase, count }) => count === 1 && isAsked(phrase, false) && !isAsked(phrase, true),
  )
  return withPlanLines(
    request,
    told.map(({ phrase }): PlanLine => ['Ending', phrase]),
  )
}

/** Some of the results, with what they were asked for, as if there were no others. */
export function onlyThose(there: Wish, ids: string[], latest: Latest, facts: Facts): Wish {
  const { acts } = latest
  const { makings = {} } = there
  const results = facts.resultsOf(ids)
  const picked = { ...there, count: ids.length, results, spokenOf: undefined }
  const own = ids.flatMap((id): Making[] => (makings[id] ? [makings[id]] : []))
  // Further ones are like all.
  if (own.length === 0 || acts.includes('more'))
    return {
      ...picked,
      count: there.count,
      request: requestBeside(requestLeft(there, facts), there, []),
    }
  const isOfOneWay = areAlike(own.map(({ level, family }) => [level, family]))
  return {
    ...picked,
    ...own[0],
    ...(wantsOthers(latest) && { request: requestBeside(own[0]!.request, there, ids) }),
    aspect: picked.results.shapes[0] ?? there.aspect,
    // Nobody can tell which of two ways all of them are to have: it is asked.
    ...(!isOfOneWay && { level: undefined, family: 'auto' }),
  }
}

/** A plan that changes or replaces these, and leaves the others as they are. */
export function planFor(there: Wish, meant: Wish, ids: string[], changed: Wish, latest: Latest) {
  const { said, spoken } = latest
  const plan = { ...changed, latest: { ...changed.latest!, said, spoken } }
  const before = there.isArranged ? there.sets!.at(-1)! : []
  const gone = before
    .filter((id) => !there.made!.includes(id))
    .map((projectId): PlannedClip => ({ projectId, becomes: 'replaced' }))
  // "The same format as the first ones" is that of the clips, and no longer that of the video.
  const like = wantsOthers(latest) ? there : meant
  return {
    ...plan,
    ...keepingOf(there),
    aspect: plan.aspect === 'own' ? like.results?.shapes[0] : plan.aspect,
    clips: plannedClipsOf(there, meant, ids, plan)?.concat(gone),
    before: there,
    from: meant,
    isArranged: undefined,
    open: 'changed' as const,
  }
}

/** A single clip in another shape or way, or without its questions, which is asked for where it is open; no tool does it. */
export function wishForOne(there: Wish, id: string, text: string, facts: Facts): Wish | undefined {
  const latest = changedWish(there, text, facts).latest!
  const { aspect, level } = latest.said.looks
  const isOfOne = there.makings?.[id] && !wantsOthers(latest) && changesPlan(latest.acts)
  if (!isOfOne || !(aspect ?? level ?? isOfQuestions(latest.said))) return undefined
  const meant = onlyThose(there, [id], latest, facts)
  return planFor(there, meant, [id], changedWish(meant, text, facts, withoutClips(latest)), latest)
}
