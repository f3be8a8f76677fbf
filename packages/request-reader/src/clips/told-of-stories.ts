import type { Sequence } from '../layers.ts'
import { hasPlace, isThere, type KnownStory, type Shape, SHAPES } from './known-story.ts'
import { topicOf } from './said-words.ts'

const PLACES = 7
/** The training leaves two places empty. */
const EMPTY = 0
const KINDS = 6

/** About as fast as people speak: it only tells which clip is the longest. */
const MS_PER_WORD = 400

const lengthOf = ({ lengthMs, said }: KnownStory): number =>
  lengthMs ?? said.split(/\s+/).length * MS_PER_WORD

/** All behind the first ones count as one. */
const amongPlaces = (place: number): boolean[] =>
  Array.from({ length: PLACES }, (_, at) => at === Math.min(place, PLACES - 1))

const amongShapes = (shapes: Shape[]): boolean[] => SHAPES.map((shape) => shapes.includes(shape))

const areSame = (some: Shape[], others: Shape[]): boolean =>
  some.toSorted().join() === others.toSorted().join()

/** What is known of each story, whatever the words are */
export function toldOfStories(
  stories: KnownStory[],
  isFollowing: boolean,
  hasPlan: boolean,
): Sequence {
  const placed = stories.filter(hasPlace)
  const there = stories.filter(isThere)
  const clips = there.flatMap((story) => story.there)
  const upright = clips.filter((shape) => shape === 'upright')
  const lengths = there.map(lengthOf)
  return stories.map((story) => {
    const { isNewest = false, isCut = false, isPlannedCut = false } = story
    const length = isThere(story) && there.length > 1 ? lengthOf(story) : undefined
    return Float32Array.from(
      [
        ...amongPlaces(placed.indexOf(story)),
        ...amongPlaces(placed.toReversed().indexOf(story)),
        ...[story.there, story.planned, story.gone].flatMap(amongShapes),
        isNewest,
        isPlannedCut || !areSame(story.planned, story.there),
        isPlannedCut,
        isFollowing,
        hasPlan,
        there.length / 5,
        EMPTY,
        (placed.length - there.length) / 3,
        clips.length === 0,
        hasPlace(story) && !isThere(story),
        isCut,
        !hasPlace(story),
        upright.length / Math.max(1, clips.length),
        topicOf(story).size > 0,
        length === Math.max(...lengths),
        length === Math.min(...lengths),
        EMPTY,
        ...Array.from({ length: KINDS }, (_, at) => story.kinds?.[at] ?? 0),
      ].map(Number),
    )
  })
}
