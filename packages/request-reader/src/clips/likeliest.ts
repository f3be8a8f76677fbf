import { softmax } from '../layers.ts'
import { isNew, type KnownStory } from './known-story.ts'

type Scores = { shapes: number[][]; added: Float32Array; coming: Float32Array }

const highestIn = (scores: number[]): number => scores.indexOf(Math.max(...scores))

/** In which shapes the clips of a story are likeliest there, if any are, and how much likelier than none */
function likeliestShown([none, ...others]: number[]): { set: number; worth: number } {
  const set = highestIn(others)
  return { set: set + 1, worth: others[set]! - none! }
}

/** How many clips of any story come, and how many stories that no clip has shown yet */
function numbersComing(
  ofNew: number[],
  { added, coming }: Omit<Scores, 'shapes'>,
): { others: number; named: number } {
  const [ofOthers, ofAll] = [added, coming].map((scores) => softmax(scores).map(Math.log))
  let [best, highest] = [{ others: 0, named: 0 }, -Infinity]
  for (const others of ofOthers!.keys())
    for (let [named, sum] = [0, 0]; named <= ofNew.length; sum += ofNew[named]!, named++) {
      const all = Math.min(others + named, ofAll!.length - 1)
      const worth = ofOthers![others]! + ofAll![all]! + sum
      if (worth > highest) [best, highest] = [{ others, named }, worth]
    }
  return best
}

/**
 * By its number among all sets of shapes, in which each story is there, and how many clips of any other one come. Of the stories that no clip has
 * shown yet there are as many as are likely to come, whether each of them is likely or not.
 */
export function likeliest(
  stories: KnownStory[],
  { shapes, ...numbers }: Scores,
): { sets: number[]; added: number } {
  const sets = shapes.map(highestIn)
  const news = [...stories.keys()]
    .filter((at) => isNew(stories[at]!))
    .map((at) => ({ at, ...likeliestShown(shapes[at]!) }))
    .toSorted((one, other) => other.worth - one.worth)
  const worths = news.map(({ worth }) => worth)
  const { others, named } = numbersComing(worths, numbers)
  for (const [place, { at, set }] of news.entries()) sets[at] = place < named ? set : 0
  return { sets, added: others }
}
