import { expect, test } from 'vitest'

import { applyCaptionTexts, captionPageAt, captionPages, retimeRowText } from './index.ts'

const WORDS = [0, 0.5, 1.75, 2.25, 2.75, 3.25].map((start) => ({
  text: `w${start}`,
  start,
  end: start + 0.5,
}))

test('a page ends at a silence or when it is full, and none shows between pages', () => {
  const pages = captionPages(WORDS)
  expect(pages.map(({ length }) => length)).toEqual([2, 3, 1])
  expect([1, 1.2, 2.3].map((time) => captionPageAt(pages, time))).toEqual([
    { page: pages[0], activeWordIndex: 1 },
    null,
    { page: pages[1], activeWordIndex: 1 },
  ])
})

test.each([
  ['longer x', ['longer 0-0.5', 'x 0.5-1']],
  [' a  bb c', ['a 0-0.25', 'bb 0.25-0.75', 'c 0.75-1']],
  ['  ', []],
])('the correction "%s" shares the time of its row', (typed, expected) => {
  const words = retimeRowText(WORDS.slice(0, 2), typed)
  expect(words.map(({ text, start, end }) => `${text} ${start}-${end}`)).toEqual(expected)
})

test('typed texts replace the words of their own rows only', () => {
  const rows = captionPages(WORDS, { maxWords: 8 })
  const words = applyCaptionTexts(rows, { 1.75: 'all new', 99: 'nowhere' })
  expect(words.map(({ text, start }) => `${text} ${start}`)).toEqual([
    'w0 0',
    'w0.5 0.5',
    'all 1.75',
    'new 2.75',
  ])
})
