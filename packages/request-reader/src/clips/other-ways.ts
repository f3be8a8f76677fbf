import { type Sequence, softmax } from '../layers.ts'
import { isNew, isThere, type KnownStory, type Shape, SHAPE_SETS } from './known-story.ts'

/** In which shapes each story is there, what becomes of its clips, and how many of any other one come, each by its number */
export type Way = { sets: number[]; extents: number[]; added: number }

export type Scores = {
  shapes: number[][]
  extents: Sequence
  added: Float32Array
  coming: Float32Array
}

const logsOf = (scores: ArrayLike<number>): number[] =>
  softmax(Float32Array.from(scores)).map(Math.log)

const numberOf = (shapes: Shape[]): number =>
  SHAPE_SETS.findIndex(
    (set) => set.length === shapes.length && set.every((shape) => shapes.includes(shape)),
  )

const union = (one: Shape[], other: Shape[]): number => numberOf([...new Set([...one, ...other])])

/** How likely a way is: the logarithm of that, but for what all ways have in common */
function createWorth(stories: KnownStory[], scores: Scores): (way: Way) => number {
  const shapes = scores.shapes.map(logsOf)
  const extents = scores.extents.map(logsOf)
  const [added, coming] = [scores.added, scores.coming].map(logsOf)
  return (way) => {
    const named = way.sets.filter((set, at) => set > 0 && isNew(stories[at]!)).length
    const all = Math.min(named + way.added, coming!.length - 1)
    return way.sets.reduce(
      (sum, set, at) => sum + shapes[at]![set]! + (set > 0 ? extents[at]![way.extents[at]!]! : 0),
      added![way.added]! + coming![all]!,
    )
  }
}

/** Ways in which one thing is otherwise, or the same thing of all clips that are spoken of */
function waysNear(stories: KnownStory[], way: Way, scores: Scores): Way[] {
  const withSets = (setOf: (set: number, story: KnownStory, at: number) => number): Way => ({
    ...way,
    sets: way.sets.map((set, at) => setOf(set, stories[at]!, at)),
  })
  const withExtent = (place: number, extent: number): Way => ({
    ...way,
    extents: way.extents.with(place, extent),
  })
  const isTurned = (set: number, { there }: KnownStory): boolean =>
    set > 0 && there.length > 0 && SHAPE_SETS[set]!.some((shape) => !there.includes(shape))
  const turned = new Set(way.sets.filter((set, at) => isTurned(set, stories[at]!)))
  const news = [...stories.keys()].filter((at) => isNew(stories[at]!))
  return [
    ...stories.flatMap((_, at) =>
      SHAPE_SETS.map((__, other) => withSets((set, ___, own) => (own === at ? other : set))),
    ),
    ...stories.flatMap((_, at) =>
      Array.from(scores.extents[at]!, (__, extent) => withExtent(at, extent)),
    ),
    // Beside those that are there, or in the place of these
    withSets((set, story) => (isTurned(set, story) ? union(SHAPE_SETS[set]!, story.there) : set)),
    withSets((set, story) =>
      isTurned(set, story)
        ? numberOf(SHAPE_SETS[set]!.filter((shape) => !story.there.includes(shape)))
        : set,
    ),
    ...[...turned].map((other) => withSets((set, story) => (isThere(story) ? other : set))),
    // Another story than the one that is taken for what somebody names
    ...news.flatMap((out) =>
      way.sets[out]! > 0
        ? news
            .filter((at) => way.sets[at] === 0)
            .map((at) => ({ ...way, sets: way.sets.with(at, way.sets[out]!).with(out, 0) }))
        : [],
    ),
    ...[way.added - 1, way.added + 1]
      .filter((added) => added >= 0 && added < scores.added.length)
      .map((added) => ({ ...way, added })),
  ]
}

const keyOf = ({ sets, extents, added }: Way): string =>
  [sets, extents.filter((_, at) => sets[at]! > 0), added].join(';')

/** What else a message may mean, the likeliest first, each with how much less likely it is than what it is taken for */
export function otherWays(
  stories: KnownStory[],
  way: Way,
  scores: Scores,
): (Way & { lack: number })[] {
  const worthOf = createWorth(stories, scores)
  const worth = worthOf(way)
  const near = new Map(waysNear(stories, way, scores).map((each) => [keyOf(each), each]))
  near.delete(keyOf(way))
  return [...near.values()]
    .map((each) => ({ ...each, lack: worth - worthOf(each) }))
    .toSorted((one, other) => one.lack - other.lack)
}
