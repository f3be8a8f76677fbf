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

const isTurned = (set: number, { there }: KnownStory): boolean =>
  there.length > 0 && SHAPE_SETS[set]!.some((shape) => !there.includes(shape))

/** Ways in which one thing is otherwise */
function waysNear(stories: KnownStory[], way: Way, { extents, added }: Scores): Way[] {
  const news = [...stories.keys()].filter((at) => isNew(stories[at]!))
  const [there, out] = [true, false].map((isShown) =>
    news.filter((at) => way.sets[at]! > 0 === isShown),
  )
  return [
    ...stories.flatMap((_, at) =>
      SHAPE_SETS.map((__, set) => ({ ...way, sets: way.sets.with(at, set) })),
    ),
    ...stories.flatMap((_, at) =>
      Array.from(extents[at]!, (__, extent) => ({
        ...way,
        extents: way.extents.with(at, extent),
      })),
    ),
    // Another story than the one that is taken for what somebody names
    ...there!.flatMap((gone) =>
      out!.map((at) => ({ ...way, sets: way.sets.with(at, way.sets[gone]!).with(gone, 0) })),
    ),
    ...Array.from(added, (_, count) => ({ ...way, added: count })),
  ]
}

/** Ways in which the same thing is otherwise of all clips that get another shape, or of all that there are */
function waysTogether(stories: KnownStory[], way: Way): Way[] {
  const withSets = (setOf: (set: number, there: Shape[]) => number): Way => ({
    ...way,
    sets: way.sets.map((set, at) =>
      isTurned(set, stories[at]!) ? setOf(set, stories[at]!.there) : set,
    ),
  })
  const turned = new Set(way.sets.filter((set, at) => isTurned(set, stories[at]!)))
  return [
    // Beside those that are there, or in the place of these
    withSets((set, there) => numberOf([...new Set([...SHAPE_SETS[set]!, ...there])])),
    withSets((set, there) => numberOf(SHAPE_SETS[set]!.filter((shape) => !there.includes(shape)))),
    ...[...turned].map((other) => ({
      ...way,
      sets: way.sets.map((set, at) => (isThere(stories[at]!) ? other : set)),
    })),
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
  // Whoever means the same of several clips decides once.
  const lackOf = (each: Way): number =>
    (worth - worthOf(each)) /
    Math.max(1, each.sets.filter((set, at) => set !== way.sets[at]).length)
  const near = waysNear(stories, way, scores).map((each) => ({
    ...each,
    lack: worth - worthOf(each),
  }))
  const together = waysTogether(stories, way).map((each) => ({ ...each, lack: lackOf(each) }))
  const different = new Map([...near, ...together].map((each) => [keyOf(each), each]))
  different.delete(keyOf(way))
  return [...different.values()].toSorted((one, other) => one.lack - other.lack)
}
