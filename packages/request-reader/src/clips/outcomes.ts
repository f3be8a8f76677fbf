import { joined, type Sequence } from '../layers.ts'
import { conversationOf } from './conversation.ts'
import { asFated } from './fates.ts'
import { type KnownStory, type Shape, SHAPE_SETS } from './known-story.ts'
import { networkOf, type NetworkName, type Told } from './network.ts'
import { toldOfPhrases } from './told-of-phrases.ts'
import { toldOfStories } from './told-of-stories.ts'
import { toldOfWords } from './told-of-words.ts'

/** What is planned stays so unless the words speak against it. */
const AS_PLANNED = 2
/** A correction speaks of what is new more often than of finished clips. */
const AS_PLANNED_OF_FINISHED = 3

type Outcomes = {
  /** Of each story, the scores of all shapes that its clips may have together */
  shapes: number[][]
  /** The scores of what becomes of each clip, and of the numbers of those that come */
  extents: Sequence
  added: Float32Array
  coming: Float32Array
}

/** What a network finds for a message that is written when so many clips are there. */
export function outcomesOf(
  name: NetworkName,
  text: string,
  before: string[],
  stories: KnownStory[],
  hasPlan: boolean,
  clips: number,
  besides: Sequence = [],
): Outcomes {
  const { words, acts, phrases, ...heard } = conversationOf(name, text, before, clips)
  const ofWords = toldOfWords(words, stories)
  const ofStories = toldOfStories(stories, before.length > 0, hasPlan)
  const ofPhrases = toldOfPhrases(words.length, phrases, stories)
  const told = ofStories.map((ofStory, story): Told => ({
    ofStory,
    ofWords: ofWords[story]!.map((ofWord, at) => joined(ofWord, ofPhrases[story]![at]!)),
    besides: besides[story],
  }))
  const { shapes, extents, ...others } = networkOf(name).scores(heard, told, acts)
  const asPlanned = (set: Shape[], { there, planned }: KnownStory): number => {
    const worth = hasPlan && there.length > 0 ? AS_PLANNED_OF_FINISHED : AS_PLANNED
    return set.reduce((sum, shape) => sum + (planned.includes(shape) ? worth : -worth), 0)
  }
  const scores = stories.map((each, story) =>
    SHAPE_SETS.map((set, at) => shapes[story]![at]! + asPlanned(set, each)),
  )
  const ofFates = stories.map((story, at) =>
    asFated(story, { shapes: scores[at]!, extents: extents[at]! }),
  )
  return {
    shapes: ofFates.map((each) => each.shapes),
    extents: ofFates.map((each) => each.extents),
    ...others,
  }
}
