import { clipsJoinedIn } from '@kavrix/service-records'

import { firstOrderOf } from '../../../requests/index.ts'
import { rangeOf } from '../../../runs/record/taken.ts'
import { thereIn } from '../clips-wanted/there/stories-known.ts'
import type { Facts } from '../facts.ts'
import { formOf, type Wish } from '../wish.ts'
import {
  ordersApartIn,
  storyNamesIn,
  wantsOwnClip,
  wantsStoriesTogether,
} from './stories-ordered.ts'

/** A plan that sums up its film, once a message wants a clip beside that, or names the stories that it is to show */
export function besideSummary(plan: Wish, line: string, facts: Facts): Wish | undefined {
  const [shown] = plan.foreseen ?? []
  if (plan.isDone || !shown || formOf(plan) !== 'summary' || thereIn(plan)) return undefined
  const { links, aspect, level, family, color } = plan
  const start: Wish = { request: '', links, aspect, level, family, color }
  const isListed = (order: string): boolean =>
    wantsStoriesTogether(order) && storyNamesIn(order).length > 1
  if (ordersApartIn(line).some(isListed)) return { ...start, off: plan }
  if (!wantsOwnClip(line) || firstOrderOf(line).form !== 'clips') return undefined
  const joins = clipsJoinedIn(shown.parts).map((parts) => ({
    title: facts.titleWithin(rangeOf(parts)),
    parts: parts.map(({ isJoint: _joint, ...part }) => part),
  }))
  return {
    ...start,
    request: '1 clip',
    goal: 'CLIPS',
    count: 1,
    clips: [{ becomes: 'joined', joins, aspect: shown.aspect, isAsLong: true }],
  }
}
