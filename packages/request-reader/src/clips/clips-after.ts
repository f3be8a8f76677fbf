import { tokensIn } from '../tokens.ts'
import { type Extent, EXTENTS, type KnownStory, type Shape } from './known-story.ts'
import { likeliest } from './likeliest.ts'
import { outcomesOf } from './outcomes.ts'
import { readOnce } from './read-once.ts'
import { storiesMeant } from './stories-meant.ts'

export type StoryAfter = { shapes: Shape[]; extent: Extent }

export type ClipsAfter = {
  stories: StoryAfter[]
  /** So many others come, whichever they are. */
  added: number
}

const MOST_KEPT = 50

const extentBy = (scores: Float32Array): Extent => EXTENTS[scores.indexOf(Math.max(...scores))]!

const NOTHING: StoryAfter = { shapes: [], extent: 'same' }

/**
 * What a message makes of the clips. `before` holds the messages that an open plan has come from,
 * the latest last. Stories that are there come first, in their order, then planned ones, then those
 * that went, and last all others that the film tells. `isMore` tells that something surely comes.
 */
export const clipsAfter = readOnce(
  MOST_KEPT,
  (
    text: string,
    before: string[],
    all: KnownStory[],
    hasPlan: boolean,
    isMore?: boolean,
  ): ClipsAfter => {
    const words = [...before, text].flatMap((each) => tokensIn(each).map((token) => token.text))
    const stories = storiesMeant(words, all)
    const clips = stories.reduce((sum, { there }) => sum + there.length, 0)
    const { extents, ...scores } = outcomesOf('clips', text, before, stories, hasPlan, clips)
    const { shapes, added } = likeliest(stories, scores, Number(isMore ?? false))
    const after = new Map(
      stories.map((story, at) => [story, { shapes: shapes[at]!, extent: extentBy(extents[at]!) }]),
    )
    return { stories: all.map((story) => after.get(story) ?? NOTHING), added }
  },
)
