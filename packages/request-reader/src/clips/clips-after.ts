import { readOnce } from '../read-once.ts'
import { tokensIn } from '../tokens.ts'
import { type Extent, EXTENTS, type KnownStory, type Shape, SHAPE_SETS } from './known-story.ts'
import { likeliest } from './likeliest.ts'
import { otherWays, type Way } from './other-ways.ts'
import { outcomesOf } from './outcomes.ts'
import { storiesMeant } from './stories-meant.ts'

export type StoryAfter = { shapes: Shape[]; extent: Extent }

export type Outcome = {
  stories: StoryAfter[]
  /** So many others come, whichever they are. */
  added: number
}

export type ClipsAfter = Outcome & {
  /** What else it may mean, the likeliest first, each with how much less likely that is */
  others: (Outcome & { lack: number })[]
}

const MOST_KEPT = 50
const MOST_OTHERS = 24

const extentBy = (scores: Float32Array): number => scores.indexOf(Math.max(...scores))

const NOTHING: StoryAfter = { shapes: [], extent: 'same' }

/**
 * What a message makes of the clips. `before` holds the messages that an open plan has come from,
 * the latest last. Stories that are there come first, in their order, then planned ones, then those
 * that went, and last all others that the film tells.
 */
export const clipsAfter = readOnce(
  MOST_KEPT,
  (text: string, before: string[], all: KnownStory[], hasPlan: boolean): ClipsAfter => {
    const words = [...before, text].flatMap((each) => tokensIn(each).map((token) => token.text))
    const stories = storiesMeant(words, all)
    const clips = stories.reduce((sum, { there }) => sum + there.length, 0)
    const scores = outcomesOf('clips', text, before, stories, hasPlan, clips)
    const way = {
      ...likeliest(stories, scores),
      extents: scores.extents.map(extentBy),
    }
    const outcomeOf = ({ sets, extents, added }: Way): Outcome => {
      const after = new Map(
        stories.map((story, at) => [
          story,
          { shapes: SHAPE_SETS[sets[at]!]!, extent: EXTENTS[extents[at]!]! },
        ]),
      )
      return { stories: all.map((story) => after.get(story) ?? NOTHING), added }
    }
    const others = otherWays(stories, way, scores).slice(0, MOST_OTHERS)
    return {
      ...outcomeOf(way),
      others: others.map((each) => ({ ...outcomeOf(each), lack: each.lack })),
    }
  },
)
