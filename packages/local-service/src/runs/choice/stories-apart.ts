import { bestTogether, doOverlap } from '../../choosing/index.ts'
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

/** What tells of each thing, of all of them together the most: no two have the same story */
function storiesOfEach(wanted: Wanted[]): (TopicPassage | undefined)[] {
  const nearly = wanted.map(({ passages }) =>
    passages.filter(({ likeness }) => likeness >= NEARLY * passages[0]!.likeness),
  )
  const stories = nearly
    .flat()
    .reduce<TopicPassage[]>(
      (all, each) => (all.some((story) => isOfStory(each, story)) ? all : [...all, each]),
      [],
    )
  const tellingOf = (own: TopicPassage[], story: TopicPassage): TopicPassage | undefined =>
    own.find((each) => isOfStory(each, story))
  const found = bestTogether(
    nearly.map((own) => stories.map((story) => tellingOf(own, story)?.likeness ?? -Infinity)),
  )
  return nearly.map((own, at) =>
    found[at] === undefined ? undefined : tellingOf(own, stories[found[at]]!),
  )
}

/**
 * The story of each thing that is wanted by itself. Two that are only told in one share that; nothing for what is
 * only told in the same words as another thing.
 */
export function storiesApart(wanted: Wanted[]): Map<Share, TopicPassage> {
  const told = wanted.filter(({ passages }) => passages.length > 0)
  const stories = storiesOfEach(told)
  const own = new Map(told.flatMap(({ share }, at) => (stories[at] ? [[share, stories[at]]] : [])))
  for (const [at, { share, passages }] of told.entries()) {
    if (stories[at]) continue
    const best = passages[0]!
    const sharing = [...own].find(([, story]) => doOverlap(story.around, best))
    const parts = sharing && cutApart(sharing[1], best)
    if (!parts) continue
    own.set(sharing[0], parts[0]!)
    own.set(share, parts[1]!)
  }
  return own
}
