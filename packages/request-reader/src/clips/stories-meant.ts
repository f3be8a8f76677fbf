import { isNew, type KnownStory } from './known-story.ts'
import { toldOfWords } from './told-of-words.ts'

/** The network has learnt from films with up to so many stories. */
const MOST = 12
/** Where a word's numbers tell that only this story says it, and that it is nearest to this one */
const [SAID, NEARER] = [0, 5]

/** All that clips show, and of the others in a long film those with which the words have most to do */
export function storiesMeant(words: string[], stories: KnownStory[]): KnownStory[] {
  if (stories.length <= MOST) return stories
  const told = toldOfWords(words, stories)
  const worths = told.map((ofStory) =>
    ofStory.reduce((sum, ofWord) => sum + ofWord[SAID]! + Math.max(0, ofWord[NEARER]!), 0),
  )
  const others = [...stories.keys()]
    .filter((at) => isNew(stories[at]!))
    .toSorted((one, other) => worths[other]! - worths[one]!)
  const left = new Set(others.slice(0, Math.max(1, MOST - stories.length + others.length)))
  return stories.filter((story, at) => !isNew(story) || left.has(at))
}
