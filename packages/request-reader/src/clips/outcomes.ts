import { type Sequence, sigmoid } from '../layers.ts'
import { conversationOf } from './conversation.ts'
import { type KnownStory, SHAPES } from './known-story.ts'
import { networkOf, type NetworkName, type Told } from './network.ts'
import { toldOfStories } from './told-of-stories.ts'
import { toldOfWords } from './told-of-words.ts'

/** From here on it is so. */
export const LIKELY = 0.5
/** What is planned stays so unless the words speak against it. */
const AS_PLANNED = 2

type Outcomes = {
  /** How likely each story is there in each shape */
  shapes: number[][]
  /** The scores of what becomes of each clip, and of the number of others that come */
  extents: Sequence
  added: Float32Array
}

/** What a network finds for a message that is written when so many clips are there. */
export function outcomesOf(
  name: NetworkName,
  text: string,
  before: string[],
  stories: KnownStory[],
  hasPlan: boolean,
  clips: number,
): Outcomes {
  const { words, acts, ...heard } = conversationOf(name, text, before, clips)
  const ofWords = toldOfWords(words, stories)
  const ofStories = toldOfStories(stories, before.length > 0, hasPlan)
  const told = ofStories.map((ofStory, at): Told => ({ ofStory, ofWords: ofWords[at]! }))
  const { shapes, ...others } = networkOf(name).scores(heard, told, acts)
  const likelihoods = stories.map(({ planned }, story) =>
    SHAPES.map((shape, at) =>
      sigmoid(shapes[story]![at]! + (planned.includes(shape) ? AS_PLANNED : -AS_PLANNED)),
    ),
  )
  return { shapes: likelihoods, ...others }
}
