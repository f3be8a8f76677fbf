import { expect, test } from 'vitest'

import { wordsNear } from './words-near.ts'

const STORIES = [
  'He came to repair the panels on the roof, and he stayed. A year later he was my husband.',
  'When I started, you could see the glacier from here. Now the ice ends far up in the valley.',
  'A goat lives behind the kitchen. He ate the map of a guest, and half of a rucksack.',
  'Take your rubbish with you. We carried nineteen sacks of it down to the road.',
]

test.each([
  ['falling in love', 0],
  ['climate change', 1],
  ['the animal', 2],
  ['trash', 3],
])('%s is told by the words of a story that never says so', (topic, story) => {
  const near = wordsNear(topic, STORIES)
  expect(near.indexOf(Math.max(...near))).toBe(story)
})

test('what nobody knows is near to no story, and a story without words to no topic', () => {
  expect(wordsNear('xqzzt', STORIES)).toEqual([0, 0, 0, 0])
  expect(wordsNear('trash', ['', ...STORIES]).every(Number.isFinite)).toBe(true)
})
