import { expect, test } from 'vitest'

import { firstOrderOf } from '../first-order.ts'

test.each([
  ['One clip for YouTube, about a minute, with the best of the bee lady', 'summary'],
  ['one video of about a minute with several of her stories', 'summary'],
  ['a highlights reel for Instagram, 45 seconds', 'summary'],
  ['a trailer, about a minute, with bits from both films', 'summary'],
  ['a short teaser for Instagram, 10 to 15 seconds', 'teaser'],
  ['a 30 second teaser about the goat', 'teaser'],
  ['a clip of the best part', 'clips'],
  ['4 clips of her best stories', 'clips'],
  ['a clip for each of the best moments', 'clips'],
  ['one clip about the funniest moments with the goat', 'clips'],
])('%j wants %s', (text, form) => {
  expect(firstOrderOf(text).form).toBe(form)
})

test('the best of whoever talks is about anything, and a summary with bits of all has more in it than what it names', () => {
  expect(firstOrderOf('One clip of a minute with the best of the bee lady').about).toEqual([])
  const { about } = firstOrderOf('A trailer with bits from both films, a minute, with the goat')
  expect(about.map(({ phrase, count }) => [phrase, count])).toEqual([['the goat', 1]])
})
