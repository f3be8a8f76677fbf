import { clipsStanding, type Standing, standingAfter } from '@kavrix/service-records'

import { doOverlap } from '../../../choosing/index.ts'
import { type Brief, isMade, type ToldStory } from '../../../runs/brief.ts'
import { newStoriesIn } from '../../../runs/foresight/foreseen-results.ts'

/** A finished clip, whatever becomes of it, or the story of a new one, as far as that is known */
type Known = string | ToldStory | undefined

/** What each clip is known by that a plan makes */
function madeBy(plan: Brief): Known[] {
  const made = plan.clips?.filter(isMade) ?? []
  const stories = [...(newStoriesIn(plan) ?? [])]
  return Array.from({ length: plan.outputs }, (_, at): Known => {
    const { projectId, becomes, aspect, isBeside } = made[at] ?? {}
    if (projectId) return isBeside ? `${projectId} ${aspect}` : projectId
    return becomes === 'joined' ? becomes : stories.shift()
  })
}

const isSame = (one: Known, other: Known): boolean =>
  typeof one === 'object' && typeof other === 'object'
    ? one.mediaId === other.mediaId && doOverlap(one, other)
    : one !== undefined && one === other

/**
 * A plan whose clips stand like those of the one before it, as far as they are the same: a message that tells no order
 * changes none that was chosen.
 */
export function withOrderKept(plan: Brief, before: Brief): Brief {
  if (!plan.clips || !before.clips) return plan
  const [made, known] = [madeBy(plan), madeBy(before)]
  const standing = standingAfter(plan)
  const asBefore = standingAfter(before).flatMap((then): Standing[] => {
    const own = typeof then === 'string' ? then : known[then]
    const next = standing.find((each) => isSame(typeof each === 'string' ? each : made[each], own))
    return next === undefined ? [] : [next]
  })
  const staying = new Set(asBefore)
  const left = [...staying]
  const next = standing.map((each) => (staying.has(each) ? left.shift()! : each))
  if (next.every((each, at) => each === standing[at])) return plan
  const { clips, made: order } = clipsStanding(plan, next)
  const stories = order.flatMap((at) => {
    const story = made[at]
    return typeof story === 'object' ? story : []
  })
  return { ...plan, clips, ...(plan.shows && { shows: stories }) }
}
