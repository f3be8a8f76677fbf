import {
  askedOf,
  countNamed,
  type MarkedPassage,
  type Reading,
  sharesOf,
  topicsTogether,
} from '../../../requests/index.ts'
import { isMade, type PlannedClip } from '../../../runs/brief.ts'
import type { PresentPlan } from '../clips-spoken-of/present.ts'
import type { NamedClips } from '../named-clips/clip-names.ts'
import { placesNamed } from '../named-clips/named-clips.ts'
import type { Wish } from '../wish.ts'
import { lengthLinesOf } from './length-lines.ts'

/** A plan makes it of the film, and of no clip that is there. */
export const isNew = ({ becomes }: PlannedClip): boolean => becomes === 'new'

/** All clips that there are to be, also the new ones that look like any other. */
export function clipsWanted({ clips = [], count = 1 }: Wish): PlannedClip[] {
  const missing = count - clips.filter(isMade).length
  const added = Array.from({ length: Math.max(0, missing) }, (): PlannedClip => ({
    becomes: 'new',
  }))
  // The film may hold fewer than were asked for.
  let left = clips.filter(isNew).length + Math.min(0, missing)
  return [...clips.filter((clip) => !isNew(clip) || left-- > 0), ...added]
}

type Look = Pick<PlannedClip, 'aspect' | 'lasting'>

function lookIn(said: Reading, plan: PresentPlan): Look {
  const { aspect } = said.looks
  const [, lasting] = lengthLinesOf(said, plan)[0] ?? []
  return { aspect: aspect === 'own' ? undefined : aspect, lasting }
}

/** The places of the clips that some words name or count which a look is said of; those are `taken` that have theirs. */
export function placesOfSome(
  { mark, text }: MarkedPassage,
  clips: NamedClips,
  taken: number[],
): number[] {
  if (mark === 'results') return placesNamed(text, clips, taken)
  const free = [...clips.titles.keys()].filter((at) => !taken.includes(at))
  return free.slice(0, countNamed(text, clips.titles.length) ?? 1)
}

/** "One of them square", "the last one 15 seconds": a plan in which these new clips get a look of their own. */
export function withOwnLooks(wish: Wish, plan: PresentPlan): Wish {
  const { latest, request, count } = wish
  const { ofSome } = latest?.said ?? {}
  if (!ofSome) return wish
  const all = clipsWanted(wish)
  // "The soup one", of clips with a topic each, is known before it is made.
  const topics = sharesOf(askedOf(request).wanted, count ?? 1).flatMap((share) =>
    Array.from({ length: share.count }, () => topicsTogether(share.topics)),
  )
  const titles = all.map((_, at) => topics[at]?.phrase ?? '')
  const looks = new Map<number, Look>()
  for (const said of ofSome)
    for (const at of placesOfSome(said.passages[0]!, { titles }, [...looks.keys()]))
      looks.set(at, lookIn(said, plan))
  if (looks.size === 0) return wish
  const clips = all.map((clip, at) => ({ ...clip, ...looks.get(at) }))
  return { ...wish, clips, latest: { ...latest!, isChange: true } }
}
