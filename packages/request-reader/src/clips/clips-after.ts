import { softmax } from '../layers.ts'
import { type Extent, EXTENTS, type KnownStory, type Shape, SHAPES } from './known-story.ts'
import { LIKELY, outcomesOf } from './outcomes.ts'
import { readOnce } from './read-once.ts'

export type StoryAfter = {
  shapes: Shape[]
  extent: Extent
  /** How sure that is, from 0 to 1 */
  likelihood: number
}

export type ClipsAfter = {
  stories: StoryAfter[]
  /** So many others come. */
  added: number
  /** How sure all of it is */
  likelihood: number
}

const MOST_KEPT = 50

function likeliestOf(scores: Float32Array): { at: number; likelihood: number } {
  const likelihoods = softmax(scores)
  const likelihood = Math.max(...likelihoods)
  return { at: likelihoods.indexOf(likelihood), likelihood }
}

function storyAfter(likelihoods: number[], extents: Float32Array): StoryAfter {
  const extent = likeliestOf(extents)
  return {
    shapes: SHAPES.filter((_, at) => likelihoods[at]! > LIKELY),
    extent: EXTENTS[extent.at]!,
    likelihood: likelihoods.reduce(
      (product, likelihood) => product * Math.max(likelihood, 1 - likelihood),
      extent.likelihood,
    ),
  }
}

/**
 * What a message makes of the clips. `before` holds the messages that an open plan has come from,
 * the latest last. Stories that are there come first, in their order, then planned ones, then those
 * that went.
 */
export const clipsAfter = readOnce(
  MOST_KEPT,
  (text: string, before: string[], stories: KnownStory[], hasPlan: boolean): ClipsAfter => {
    const clips = stories.reduce((sum, { there }) => sum + there.length, 0)
    const { shapes, extents, added } = outcomesOf('clips', text, before, stories, hasPlan, clips)
    const after = stories.map((_, at) => storyAfter(shapes[at]!, extents[at]!))
    const others = likeliestOf(added)
    return {
      stories: after,
      added: others.at,
      likelihood: after.reduce((product, each) => product * each.likelihood, others.likelihood),
    }
  },
)
