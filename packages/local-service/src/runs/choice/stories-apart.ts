import { doOverlap } from '../../choosing/index.ts'
import type { Share } from '../../requests/index.ts'
import type { TopicPassage } from '../film/wanted-passages.ts'

/** A thing that is wanted as a clip of its own, with what may tell of it, the likeliest first */
export type Wanted = { share: Share; passages: TopicPassage[] }

/** Another story than the likeliest one has to tell nearly as much of it. */
const NEARLY = 3 / 4
/** What is left of a parted story has to be a clip. */
const SHORTEST_PART_MS = 6_000

const isOfStory = (one: TopicPassage, other: TopicPassage): boolean =>
  one.mediaId === other.mediaId && doOverlap(one.around, other.around)

/** The stories that still tell of it beside those of others */
function openTo({ passages }: Wanted, taken: TopicPassage[]): TopicPassage[] {
  const [best] = passages
  return passages.filter(
    (each) =>
      each.likeness >= NEARLY * best!.likeness && !taken.some((other) => isOfStory(each, other)),
  )
}

/** How much somebody loses who gets the next likely story instead */
const lostWithout = ([best, next]: TopicPassage[]): number =>
  best ? best.likeness - (next?.likeness ?? 0) : -Infinity

/**
 * Where two things are told in one story, it is cut where the one ends and the other begins; nothing where
 * too little would be left of it.
 */
function cutApart(one: TopicPassage, other: TopicPassage): TopicPassage[] | undefined {
  const [first, last] = one.startMs < other.startMs ? [one, other] : [other, one]
  const { mediaId, startMs, endMs } = one.around
  const shareAt = ({ sentences = [], likeness }: TopicPassage, at: number): number =>
    (sentences[at]?.likeness ?? 0) / likeness
  const cuts = (last.sentences ?? []).flatMap(({ startMs: ms }, cut, all) => {
    const isBetween = ms > first.startMs && ms <= last.startMs
    const isLong = Math.min(ms - startMs, endMs - ms) >= SHORTEST_PART_MS
    const worth = all.reduce((sum, _, at) => {
      const leaning = shareAt(first, at) - shareAt(last, at)
      return sum + (at < cut ? leaning : -leaning)
    }, 0)
    return isBetween && isLong ? { ms, worth } : []
  })
  const [best] = cuts.toSorted((left, right) => right.worth - left.worth)
  if (!best) return undefined
  const before = { ...first, around: { mediaId, startMs, endMs: best.ms } }
  const behind = { ...last, around: { mediaId, startMs: best.ms, endMs } }
  return first === one ? [before, behind] : [behind, before]
}

/**
 * The story of each thing that is wanted by itself: no two have the same one, and whoever would lose most by
 * another one chooses first. Nothing for what is only told in the same words as another thing.
 */
export function storiesApart(wanted: Wanted[]): Map<Share, TopicPassage> {
  const own = new Map<Share, TopicPassage>()
  const left = new Set(wanted.filter(({ passages }) => passages.length > 0))
  while (left.size > 0) {
    const taken = [...own.values()]
    const [next] = [...left]
      .map((each) => ({ each, open: openTo(each, taken) }))
      .toSorted((one, other) => lostWithout(other.open) - lostWithout(one.open))
    const { each, open } = next!
    left.delete(each)
    if (open[0]) {
      own.set(each.share, open[0])
      continue
    }
    const best = each.passages[0]!
    const sharing = [...own].find(([, story]) => doOverlap(story.around, best))
    const parts = sharing && cutApart(sharing[1], best)
    if (!parts) continue
    own.set(sharing[0], parts[0]!)
    own.set(each.share, parts[1]!)
  }
  return own
}
