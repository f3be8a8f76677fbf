import { EXTENTS, type KnownStory, type Shape, SHAPE_SETS } from './known-story.ts'

/** So much less likely, nothing is taken for meant. */
const NEVER = 100

const [SAME, PLANNED] = [EXTENTS.indexOf('same'), EXTENTS.indexOf('planned')]
/** Among all sets of shapes */
const NONE = 0

type Scores = { shapes: number[]; extents: Float32Array }

const isOf = (set: Shape[], shapes: Shape[]): boolean =>
  set.length === shapes.length && set.every((shape) => shapes.includes(shape))

const highestBut = (scores: ArrayLike<number>, but: number): number =>
  Math.max(...Array.from(scores).filter((_, at) => at !== but))

const without = (scores: number[], isMeant: (at: number) => boolean): number[] =>
  scores.map((score, at) => (isMeant(at) ? score : score - NEVER))

/** The scores of what becomes of a story's clips, where it is known whether they stay */
export function asFated(
  { fate, planned, isPlannedCut }: KnownStory,
  { shapes, extents }: Scores,
): Scores {
  if (fate === undefined) return { shapes, extents }
  const own = SHAPE_SETS.findIndex((set) => isOf(set, planned))
  const ofExtent = (isMeant: (at: number) => boolean): Float32Array =>
    Float32Array.from(without([...extents], isMeant))
  if (fate === 'stays')
    return {
      shapes: without(shapes, (at) => at === own),
      extents: ofExtent((at) => at === (isPlannedCut ? PLANNED : SAME)),
    }
  const there = without(shapes, (at) => at !== NONE)
  const [ofShape, ofLength] = [
    there[own]! - highestBut(there, own),
    extents[SAME]! - highestBut(extents, SAME),
  ]
  // Whatever else is likelier of the two: another shape, or another length
  if (Math.min(ofShape, ofLength) < 0) return { shapes: there, extents }
  return ofShape < ofLength
    ? { shapes: without(there, (at) => at !== own), extents }
    : { shapes: there, extents: ofExtent((at) => at !== SAME) }
}
