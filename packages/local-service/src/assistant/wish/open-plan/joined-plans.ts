import type { Aspect } from '@kavrix/service-records'

import {
  askedOf,
  type PlanLine,
  shapeIn,
  topicsTogether,
  withPlanLines,
} from '../../../requests/index.ts'
import { clipsThat, isMade, type PlannedClip } from '../../../runs/brief.ts'
import type { Facts } from '../facts.ts'
import { clipsWanted, isNew } from '../measures/own-looks.ts'
import { shareLineOf, sharesPlanned } from '../topics/topic-shares.ts'
import type { Wish } from '../wish.ts'

/** What a plan does with each clip, each with the look that it gets by it. */
export function clipsOf(plan: Wish): PlannedClip[] {
  const { aspect, request } = plan
  const length = askedOf(request).length?.phrase
  return clipsWanted(plan).map((clip) =>
    isMade(clip)
      ? {
          ...clip,
          aspect: clip.aspect ?? (aspect === 'own' ? undefined : aspect) ?? '9:16',
          lasting: clip.lasting ?? (clip.isAsLong ? undefined : length),
        }
      : clip,
  )
}

/** What is known of a clip beside its plans, and of the order that the later one carries out */
type Known = {
  /** The shape that the clip has */
  shape?: Aspect
  /** Whether that order wants a shape, and whether it names the clip by the one that it has */
  isShaped: boolean
  isOfOwnShape: boolean
}

/** What becomes of a clip that both plans speak of, or one of them: the later one holds for what the earlier one makes of it. */
function joinedClip(
  clip: PlannedClip,
  nexts: PlannedClip[],
  { shape, isShaped, isOfOwnShape }: Known,
): PlannedClip[] {
  const [next, ...others] = nexts
  // "Replace the first one", and then "the first one wide"
  if (!next || next.becomes === 'kept' || clip.becomes === 'replaced') return [clip]
  if (clip.becomes === 'kept' || next.becomes === 'replaced' || others.length > 0) return nexts
  const isInPlace = clip.aspect === shape
  if (next.isBeside && clip.aspect !== next.aspect) {
    // "Without the beer, and wide, too": a further version shows what is left.
    const further = { ...next, cut: next.cut ?? clip.cut }
    return isInPlace
      ? [clip, { ...further, isBeside: clip.isBeside }]
      : [{ ...clip, isBeside: true }, further]
  }
  // "Wide, too, and the upright one without the beer"
  if (clip.isBeside && !isInPlace && isOfOwnShape)
    return [next, { ...clip, isBeside: next.isBeside }]
  // "10 seconds each, and the first one square"
  const aspect = isShaped ? next.aspect : clip.aspect
  // "Without the beer, and square", "and 20 seconds": what was cut stays cut.
  if (next.cut) return [{ ...next, aspect }]
  const isAsLong = clip.isAsLong && next.isAsLong
  if (isAsLong && clip.cut) return [{ ...next, aspect, cut: clip.cut }]
  return [{ ...next, aspect, cut: clip.cut, lasting: next.lasting ?? clip.lasting, isAsLong }]
}

/** "One more about the cat", and "the moose instead of the first one": each keeps its own topic. */
function topicLinesOf(plans: Wish[]): PlanLine[] {
  const shares = plans.flatMap(({ request, ...plan }) => {
    const count = clipsWanted({ request, ...plan }).filter(isNew).length
    return sharesPlanned({ request, count })
  })
  const lines = shares.flatMap(({ count, topics }) => {
    const topic = topicsTogether(topics)
    return topic ? [shareLineOf({ count, phrase: topic.phrase })] : []
  })
  return lines.length === 0 ? [] : [['About', 'anything'], ...lines]
}

/** Where in the film the new ones of a later plan are, and what stays out of them */
function limitLinesOf({ request }: Wish): PlanLine[] {
  const { places, barred } = askedOf(request)
  return [
    ...places.map(({ isOut, phrase }): PlanLine => [isOut ? 'Leaving out' : 'From', phrase]),
    ...barred.map(({ phrase }): PlanLine => ['Without', phrase]),
  ]
}

/** Two plans for the same finished clips as one: what each does with some is done, and all new ones come. */
export function joinedPlans(one: Wish, other: Wish, facts: Facts): Wish {
  const [first, second] = [one, other].map(clipsOf) as [PlannedClip[], PlannedClip[]]
  const { text = '', looks } = other.latest?.said ?? {}
  const isShaped = looks?.aspect !== undefined
  const there = first.flatMap((clip, at) => {
    const { projectId } = clip
    if (!projectId) return []
    const isLast = !first.slice(at + 1).some((each) => each.projectId === projectId)
    const next = isLast ? second.filter((each) => each.projectId === projectId) : []
    const [shape] = facts.resultsOf([projectId]).shapes
    const isOfOwnShape = !isShaped && shapeIn(text) === shape
    return joinedClip(clip, next, { shape, isShaped, isOfOwnShape })
  })
  const isKnown = ({ projectId }: PlannedClip): boolean =>
    first.some((clip) => clip.projectId === projectId)
  const back = second.filter((clip) => clip.projectId && !isKnown(clip))
  const withBack = back.reduce((all, clip) => {
    const before = second.slice(0, second.indexOf(clip)).map(({ projectId }) => projectId)
    const place = all.findLastIndex(({ projectId }) => before.includes(projectId)) + 1
    return all.toSpliced(place, 0, clip)
  }, there)
  const added = [...first, ...second].filter(isNew)
  const together = [...first, ...second].filter(({ joins }) => joins)
  const plansOfNew = [one, other].filter((plan) => clipsWanted(plan).some(isNew))
  const base = plansOfNew[0] ?? other
  const lines =
    plansOfNew.length > 1 ? [...topicLinesOf(plansOfNew), ...limitLinesOf(plansOfNew[1]!)] : []
  const request = withPlanLines(base.request, lines)
  const length = askedOf(request).length?.phrase
  const clips = [...withBack, ...together, ...added]
  const made = clips.filter(isMade)
  const aspect = (added[0] ?? made[0])?.aspect
  const changed = new Set(clipsThat({ clips }, 'changed'))
  const shows = plansOfNew.flatMap((plan) => plan.shows ?? [])
  return {
    ...other,
    request,
    shows,
    refused: one.refused,
    aspect,
    count: made.length,
    clips: clips.map((clip) => ({
      ...clip,
      ...(!clip.joins && {
        aspect: clip.aspect === aspect ? undefined : clip.aspect,
        lasting: clip.lasting === length ? undefined : clip.lasting,
      }),
    })),
    from: { ...(other.from ?? one.from)!, results: facts.resultsOf([...changed]) },
  }
}
