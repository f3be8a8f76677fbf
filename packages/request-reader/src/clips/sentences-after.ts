import { readOnce } from '../read-once.ts'
import type { KnownStory, Shape } from './known-story.ts'
import { outcomesOf } from './outcomes.ts'
import { toldOfSentences } from './told-of-sentences.ts'

/** A sentence that a clip shows, that an open plan leaves in it or brings (the same as now without one), or that an earlier version showed */
export type KnownSentence = {
  said: string
  /** It belongs to the story before the clip's own one, or behind it. */
  isBeyond: boolean
  isThere: boolean
  isPlanned: boolean
  wasThere: boolean
  /** As of a story */
  nearness?: Record<string, number>
}

const MOST_KEPT = 50

const clipsOf = (isShown: boolean): Shape[] => (isShown ? ['upright'] : [])

/** A sentence is told of like a story that has an upright clip wherever it is shown. */
const asStory = ({ said, isThere, isPlanned, wasThere, nearness }: KnownSentence): KnownStory => ({
  said,
  nearness,
  there: clipsOf(isThere),
  planned: clipsOf(isPlanned),
  gone: clipsOf(wasThere && !isThere),
})

/**
 * Which sentences a clip shows after a message that cuts it. They are all those of its story and the
 * three before and behind it, in the order of the film. `before` holds the messages that an open plan
 * has come from, the latest last.
 */
export const sentencesAfter = readOnce(
  MOST_KEPT,
  (text: string, before: string[], sentences: KnownSentence[], hasPlan: boolean): boolean[] => {
    // It has learnt of one clip at a time.
    const stories = sentences.map(asStory)
    const besides = toldOfSentences(text, sentences)
    const { shapes } = outcomesOf('sentences', text, before, stories, hasPlan, 1, besides)
    // How much likelier a sentence is shown than not
    const scores = shapes.map(([unshown, shown]) => shown! - unshown!)
    const isShown = scores.map((score) => score > 0)
    if (sentences.every(({ isPlanned }, at) => isPlanned === isShown[at])) {
      // Something is to change: whatever is least sure to stay.
      const surest = scores.map(Math.abs)
      const at = surest.indexOf(Math.min(...surest))
      isShown[at] = !isShown[at]
    }
    return isShown
  },
)
