import type { Aspect } from '@kavrix/service-records'

import { withPlanLines } from '../../../requests/index.ts'
import { isMade, type PlannedClip } from '../../../runs/brief.ts'
import { type Entry, newInShapes } from '../clips-wanted/there/planned-clips.ts'
import { isTold, plannedBy } from '../clips-wanted/there/planned.ts'
import { isNew } from '../measures/own-looks.ts'
import { shareLineOf } from '../topics/topic-shares.ts'
import { ALL_TOPICS } from '../topics/whole-list.ts'
import type { Wish } from '../wish.ts'
import { shapedIn } from './new-in-shape.ts'

export type Look = {
  aspects: Aspect[]
  lasting?: string
  /** These come beside the shape that it has. */
  isBeside?: boolean
}

/** A plan whose new clips get these looks, one after the other, each once for every shape that it is to have */
export function withNewLooking(plan: Wish, looks: (Look | undefined)[]): Wish {
  const left = [...looks]
  const planned = plannedBy(plan)
  const entries = shapedIn(plan).flatMap((clip, at): Entry[] => {
    const look = isNew(clip) ? left.shift() : undefined
    const { told } = planned[at]!
    if (!look) return [{ ...clip, told }]
    const { aspects, lasting = clip.lasting, isBeside } = look
    const shapes = new Set(isBeside ? [clip.aspect!, ...aspects] : aspects)
    return newInShapes({ ...clip, told, ...(lasting && { lasting }) }, [...shapes])
  })
  const topics = entries.flatMap(({ told }) => told?.topics?.[0] ?? [])
  const lines = [...Map.groupBy(topics, (topic) => topic)].map(([phrase, { length: count }]) =>
    shareLineOf({ phrase, count }),
  )
  const aspect = entries.find(isNew)?.aspect
  // Where each has a shape of its own, the plan tells all of them.
  const isSaid = looks.every((look) => look && look.aspects.length > 0)
  return {
    ...plan,
    request: withPlanLines(plan.request, lines.length > 0 ? [ALL_TOPICS, ...lines] : []),
    aspect,
    clips: entries.map(({ told: _told, ...clip }): PlannedClip => ({
      ...clip,
      aspect: clip.aspect === aspect && !isSaid ? undefined : clip.aspect,
    })),
    count: entries.filter(isMade).length,
    shows: entries.flatMap(({ told }) => (told && isTold(told) ? told : [])),
  }
}
