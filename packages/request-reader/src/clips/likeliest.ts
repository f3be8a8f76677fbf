import { softmax } from '../layers.ts'
import { isNew, type KnownStory, type Shape, SHAPES } from './known-story.ts'

type Scores = { shapes: number[][]; added: Float32Array; coming: Float32Array }

const bestOf = (scores: number[]): number => Math.max(...scores)

/** How many clips of any story come, and how many stories that no clip has shown yet; at least so many together */
function numbersComing(
  ofNew: number[],
  { added, coming }: Omit<Scores, 'shapes'>,
  least: number,
): { others: number; named: number } {
  const [ofOthers, ofAll] = [added, coming].map((scores) => softmax(scores).map(Math.log))
  let [best, highest] = [{ others: 0, named: 0 }, -Infinity]
  for (const others of ofOthers!.keys())
    for (let [named, sum] = [0, 0]; named <= ofNew.length; sum += ofNew[named]!, named++) {
      const all = Math.min(others + named, ofAll!.length - 1)
      const worth = ofOthers![others]! + ofAll![all]! + sum
      if (all >= least && worth > highest) [best, highest] = [{ others, named }, worth]
    }
  return best
}

/**
 * In which shapes each story is there, and how many clips of any other one come. Of the stories that no clip has
 * shown yet there are as many as are likely to come, whether each of them is likely or not; `least` tells how many
 * come at least, these and others.
 */
export function likeliest(
  stories: KnownStory[],
  { shapes, ...numbers }: Scores,
  least = 0,
): { shapes: Shape[][]; added: number } {
  const isLikely = shapes.map((scores) => scores.map((score) => score > 0))
  const inOrder = [...stories.keys()]
    .filter((at) => isNew(stories[at]!))
    .toSorted((one, other) => bestOf(shapes[other]!) - bestOf(shapes[one]!))
  const { others, named } = numbersComing(
    inOrder.map((at) => bestOf(shapes[at]!)),
    numbers,
    least,
  )
  for (const [place, at] of inOrder.entries()) {
    if (place >= named) isLikely[at]!.fill(false)
    else isLikely[at]![shapes[at]!.indexOf(bestOf(shapes[at]!))] = true
  }
  return {
    shapes: isLikely.map((likely) => SHAPES.filter((_, at) => likely[at])),
    added: others,
  }
}
