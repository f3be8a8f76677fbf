import { partsTogether } from '@kavrix/service-records'

import type { JoinedClip } from '../../../runs/brief.ts'
import { rangeOf, type ShownPart } from '../../../runs/record/taken.ts'
import { plannedParts } from '../clip-cuts/planned-parts.ts'
import { type Joinable, storiesCalled, withStories } from '../clips-together/joinable-clips.ts'
import {
  isPutTogether,
  saidAround,
  storiesShownIn,
  titleAround,
} from '../clips-together/put-together.ts'
import { isShownIn } from '../clips-together/stories-found.ts'
import type { Facts } from '../facts.ts'
import type { NamedClips } from '../named-clips/clip-names.ts'
import type { Ordered } from '../sequence/order-told.ts'
import type { Wish } from '../wish.ts'

/** What a clip shows that is put together, in its order, among all that may join it */
export type Pieces = Joinable &
  Ordered & {
    /** The places of what no other clip shows */
    own: number[]
  }

/** A word for a clip that somebody calls by its number: "the first one" is the first that is shown there. */
const wordFor = (at: number): string => `clip${String.fromCodePoint(97 + (at % 26))}`
export const withClipsCalled = (text: string): string =>
  text.replaceAll(
    /\b(?:clip|number|nr) (\d+)\b|\b(?:clips|numbers) (\d+(?:(?:,|,? and| &| \+) \d+)+)\b/gi,
    (_, one?: string, several?: string) =>
      (one ?? several)!.replaceAll(/\d+/g, (number) => wordFor(Number(number) - 1)),
  )

/** What a finished clip was put together of, or what an open plan makes of it */
function shownIn(id: string, plan: Wish, facts: Facts): ShownPart[] {
  const shown = facts.shownIn(id)
  const planned = plan.isDone ? undefined : plannedParts(plan, id)
  const isWhole = (part: Partial<ShownPart>): part is ShownPart => part.mediaId !== undefined
  return planned?.every(isWhole) ? planned : shown
}

export function piecesKnown(id: string, there: Wish, plan: Wish, facts: Facts): Pieces {
  const { projectIds, titles, topics = [] } = there.results!
  const singles = projectIds.flatMap((projectId, at): (JoinedClip & { at: number })[] =>
    isPutTogether(projectId, facts)
      ? []
      : [{ projectId, title: titles[at]!, parts: facts.shownIn(projectId), at }],
  )
  const pieces = storiesShownIn(shownIn(id, plan, facts), facts).map((own) => {
    const parts = partsTogether([own])
    const single = singles.find((each) => isShownIn(each, rangeOf(parts)))
    return { title: single?.title ?? titleAround(parts, facts), parts, single }
  })
  // A story that is there in several shapes is a single one.
  const versionsOf = (one: JoinedClip) =>
    singles.filter((each) => isShownIn(one, rangeOf(each.parts)))
  const others = singles.filter(
    (each) =>
      versionsOf(each)[0] === each &&
      pieces.every(({ single }) => !single || !versionsOf(single).includes(each)),
  )
  const joins: JoinedClip[] = [
    ...pieces.map(({ title, parts, single }) => ({ projectId: single?.projectId, title, parts })),
    ...others.map(({ projectId, title, parts }) => ({ projectId, title, parts })),
  ]
  const known = [...pieces.map(({ single }) => single), ...others]
  const said = joins.map(({ parts }, at) => {
    const own = known[at]?.projectId
    return own ? facts.saidIn(own) : saidAround(parts, facts)
  })
  const names: NamedClips = {
    ...withStories({ titles: [] }, storiesCalled(joins, facts)),
    topics: known.map((single) =>
      single
        ? [topics[single.at] ?? '', ...versionsOf(single).map(({ at }) => wordFor(at))].join(' ')
        : '',
    ),
    said: () => said,
  }
  const usual = [...pieces.keys()]
  return {
    own: usual.filter((at) => !pieces[at]!.single),
    joins,
    names,
    shapes: [],
    usual,
    singles: [...joins.keys()],
  }
}
