import { clipsJoinedIn } from '@kavrix/service-records'

import type { JoinedClip, PlannedClip } from '../../../runs/brief.ts'
import { isJoined, rangeOf, type ShownPart } from '../../../runs/record/taken.ts'
import type { Facts } from '../facts.ts'
import type { Wish } from '../wish.ts'

/** Whether a clip was put together of others: it tells no story of its own. */
export const isPutTogether = (projectId: string, facts: Pick<Facts, 'shownIn'>): boolean =>
  isJoined(facts.shownIn(projectId))

/** What such a clip was put together of, in its order */
export const joinsShownIn = (shown: ShownPart[], facts: Facts): JoinedClip[] =>
  clipsJoinedIn(shown).map((parts) => ({
    title: facts.titleWithin(rangeOf(parts)),
    parts: parts.map(({ isJoint: _joint, ...part }) => part),
  }))

/** The clips that an open plan puts together */
export const plannedTogether = ({ isDone, clips = [] }: Wish): PlannedClip[] =>
  isDone ? [] : clips.filter(({ joins }) => joins)
