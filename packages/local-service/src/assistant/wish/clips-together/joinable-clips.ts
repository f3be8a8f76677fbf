import type { Aspect } from '@kavrix/service-records'

import type { JoinedClip } from '../../../runs/brief.ts'
import { isJoined } from '../../../runs/record/taken.ts'
import { presentOf } from '../clips-spoken-of/present.ts'
import { thereIn } from '../clips-wanted/there/stories-known.ts'
import type { Facts } from '../facts.ts'
import type { NamedClips } from '../named-clips/clip-names.ts'
import type { Wish } from '../wish.ts'

/** Clips that may be put together, by all that people call them by */
export type Joinable = {
  joins: JoinedClip[]
  names: NamedClips
  shapes: Aspect[]
  /** The places of those that are meant where nobody names some, in their order */
  usual: number[]
  /** The places of those of which none was put together of others */
  singles: number[]
}

/** Whoever puts all together once more means those of which one was put together before. */
function singleIn(joins: JoinedClip[]): number[] {
  const all = [...joins.keys()]
  const single = all.filter((at) => !isJoined(joins[at]!.parts))
  return single.length > 1 ? single : all
}

/** The finished clips, or else those that an open plan is to make; one that puts some together speaks of these. */
export function joinableIn(wish: Wish, facts: Facts): Joinable {
  const there = thereIn(wish)
  const planned = wish.isDone ? undefined : wish.clips?.find(({ joins }) => joins)?.joins
  if (there) {
    const { projectIds, titles, shapes } = there.results!
    const joins = projectIds.map((projectId, at): JoinedClip => {
      return { projectId, title: titles[at]!, parts: facts.shownIn(projectId) }
    })
    const singles = singleIn(joins)
    const usual = planned?.map(({ projectId }) => projectIds.indexOf(projectId!))
    return { joins, names: presentOf(there, facts), shapes, usual: usual ?? singles, singles }
  }
  const { foreseen = [] } = wish
  const joins = planned ?? foreseen.map(({ title, parts }) => ({ title, parts }))
  const said = joins.map(({ parts }) => parts.map(facts.saidWithin).join(' '))
  return {
    joins,
    names: { titles: joins.map(({ title }) => title), said: () => said },
    shapes: foreseen.map(({ aspect }) => aspect),
    usual: [...joins.keys()],
    singles: [...joins.keys()],
  }
}
