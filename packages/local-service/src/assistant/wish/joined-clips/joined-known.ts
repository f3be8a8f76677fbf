import { isDeepStrictEqual } from 'node:util'

import type { Aspect, Compilation } from '@kavrix/service-records'

import { isMade, type PlannedClip } from '../../../runs/brief.ts'
import { isTeaser } from '../clips-together/compilations.ts'
import { joinableIn } from '../clips-together/joinable-clips.ts'
import { isPutTogether } from '../clips-together/put-together.ts'
import { ASPECTS } from '../clips-wanted/there/planned-clips.ts'
import { plannedBy } from '../clips-wanted/there/planned.ts'
import { thereIn } from '../clips-wanted/there/stories-known.ts'
import type { Facts } from '../facts.ts'
import type { Wish } from '../wish.ts'
import { type Pieces, piecesKnown } from './pieces-known.ts'

/** A clip that shows several one after the other: a finished one, or one that a plan puts together, perhaps in several shapes */
export type Joined = {
  /** Its project, or how a plan knows it */
  id: string
  isFinished: boolean
  /** What an open plan makes of it */
  planned: PlannedClip[]
  /** The shapes that it has, or is to get */
  aspects: Aspect[]
  /** How long it is to be; a teaser stays as long as it is, whatever it shows */
  lasting?: string
  compilation?: Compilation
}

export const showsSame = (one: PlannedClip, other: PlannedClip): boolean =>
  one.compilation === other.compilation && isDeepStrictEqual(one.joins, other.joins)

/** All clips that show several, those that a plan puts together behind those that are there */
export function joinedIn(plan: Wish, facts: Facts): Joined[] {
  const there = thereIn(plan)
  const { projectIds, shapes, lengthsMs = [] } = there?.results ?? { projectIds: [], shapes: [] }
  const planned = plan.isDone || !plan.goal ? [] : plannedBy(plan)
  const finished = projectIds.flatMap((id, at): Joined | [] => {
    if (!isPutTogether(id, facts)) return []
    const own = planned.filter(({ clip }) => clip.projectId === id && isMade(clip))
    const compilation = there!.compilations?.[id]
    const seconds = Math.round((lengthsMs[at] ?? 0) / 1_000)
    const lasting = isTeaser({ kind: compilation }) ? `about ${seconds} seconds` : undefined
    return {
      id,
      isFinished: true,
      planned: own.map(({ clip }) => clip),
      aspects: own.length > 0 ? own.map(({ shape }) => ASPECTS[shape]) : [shapes[at]!],
      lasting: own[0]?.clip.lasting ?? lasting,
      compilation,
    }
  })
  const together = planned.filter(({ clip }) => clip.joins)
  const news = together.flatMap(({ id, clip }, at): Joined | [] => {
    const versions = together.filter((each) => showsSame(each.clip, clip))
    if (versions[0] !== together[at]) return []
    return {
      id,
      isFinished: false,
      planned: versions.map((each) => ({ ...each.clip, aspect: ASPECTS[each.shape] })),
      aspects: versions.map(({ shape }) => ASPECTS[shape]),
      lasting: clip.lasting,
      compilation: clip.compilation,
    }
  })
  return [...finished, ...news]
}

/** What such a clip shows, in its order, among all that may join it */
export function piecesOf({ id, isFinished, planned }: Joined, plan: Wish, facts: Facts): Pieces {
  if (isFinished) return piecesKnown(id, thereIn(plan)!, plan, facts)
  return { ...joinableIn({ ...plan, clips: planned }, facts), own: [] }
}

/** Whether an open plan makes nothing else than these */
export const makesOnly = (joined: Joined[], { clips = [] }: Wish): boolean => {
  const count = joined.flatMap(({ planned }) => planned).length
  return count > 0 && clips.filter(isMade).length === count
}
