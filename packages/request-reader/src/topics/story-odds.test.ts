/*
 * Each test asks which of five tiny stories gets the highest odds for a topic, so only their order
 * is checked, never the size of the odds. The saved weights are read for it.
 */
import { expect, test } from 'vitest'

import { storyOddsOf } from './story-odds.ts'

const STORIES = [
  'hello today i talk about the hut the goat and the people who come',
  'he come to repair the panel on the roof and he stay|a year later he be my husband',
  'when i start you can see the ice from here|now it melt and end far up in the valley',
  'a goat live behind the kitchen|he eat the map of a guest and half of a rucksack',
  'take your bag and bottle with you|we carry nineteen sack of it down to the road',
].map((story, at, all) => ({
  words: story.split('|').map((sentence) => sentence.split(' ')),
  meant: 0,
  isFirst: at === 0,
  isLast: at === all.length - 1,
}))

const COMMON = 'the in a of where she tell you how they have to for and then what'.split(' ')

const oddsOf = (topic: string, stories = STORIES): number[] =>
  storyOddsOf(topic.split(' '), stories, (word) => COMMON.includes(word))

// "goat" is said in stories 0 and 3, "kitchen" only in 3. The last topic has 13 words, more than
// the 10 that are kept, so its common ones go and "do" and "map" remain.
test.each([
  ['the goat in the kitchen', 3],
  ['marriag', 1],
  ['the glacier', 2],
  ['trash', 4],
  ['where she tell you what they have to do then for the map', 3],
])('%s is told by the words of a story, also where the welcome names it, too', (topic, story) => {
  const odds = oddsOf(topic)
  expect(odds.indexOf(Math.max(...odds))).toBe(story)
})

test('what nobody knows is left to what is meant by all of it', () => {
  const meant = STORIES.map((story, at) => ({ ...story, meant: at === 3 ? 0.6 : 0 }))
  const odds = oddsOf('xqzzt', meant)
  expect(odds.indexOf(Math.max(...odds))).toBe(3)
  // A story without sentences has the length log(1 + 0) = 0 and no related words.
  const empty = [...STORIES, { ...STORIES[1]!, words: [] }]
  expect([...oddsOf('', empty), ...oddsOf('trash', empty)].every(Number.isFinite)).toBe(true)
})
