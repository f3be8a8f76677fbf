import { doOverlap, type Stretch } from './film.ts'
import { leansOnEarlier } from './leaning.ts'
import { type Speech, spokenSentencesOf } from './sentences.ts'

/** What says no more than half of what the most telling sentence does is about something else. */
const SHARE = 1 / 2

/** What is to stay out of a stretch, with the sentence behind it that says little without it. */
export function unwantedIn({ words, without, taken }: Speech, stretch: Stretch): Stretch[] {
  const sentences = spokenSentencesOf(words, without, { taken }).filter((each) =>
    doOverlap(each, stretch),
  )
  // Without "the cat's salmon", the story of the cat goes on.
  const worthOf = (stem: string): number =>
    1 / sentences.filter(({ topical }) => topical.includes(stem)).length
  const told = sentences.map(({ topical }) => topical.reduce((sum, stem) => sum + worthOf(stem), 0))
  const isTold = sentences.map(
    ({ barred }, at) => barred !== undefined || told[at]! > SHARE * Math.max(...told),
  )
  return sentences
    .filter(({ text }, at) => isTold[at] || (isTold[at - 1] && leansOnEarlier(text, false)))
    .map(({ startMs, endMs }) => ({ startMs, endMs }))
}
