import { expect, test } from 'vitest'

import { filmWordOf } from '../../film-names/film-words.ts'
import { partsOf } from '../message-parts.ts'
import { readingOf } from '../read-message.ts'

const MADE = {
  state: 'made',
  form: 'clips',
  count: 4,
  seconds: 30,
  about: ['the best moments'],
} as const
const PLAN = { state: 'plan', form: 'clips', count: 4, about: ['2 about A', '2 about B'] } as const

test.each([
  [
    'Can you take 2 clips about A and 2 about B, the A sheep definately',
    { state: 'none' },
    ['some: 2', 'wanted: A', 'some: 2', 'wanted: B', 'wanted: the A sheep'],
  ],
  [
    'These are all about A? I wanted 2 about A and 2 about B',
    PLAN,
    ['some: 2', 'wanted: A', 'some: 2', 'wanted: B'],
  ],
  ['I need sheep + fog of A', PLAN, ['wanted: sheep', 'wanted: fog of A']],
  [
    'I need the A ones to be 15 seconds each, the B ones can stay as they are',
    MADE,
    ['results: the A ones', 'length: 15 seconds', 'kept: the B ones'],
  ],
  [
    'about A: the cake. And about B one more, the slugs',
    MADE,
    ['wanted: the cake of A', 'further: one more', 'wanted: the slugs of B'],
  ],
  ['I mean the beginning of A.', MADE, ['wanted: the beginning of A']],
] as const)('“%s” is read alike, whichever films it names', (message, present, marks) => {
  for (const ids of [
    ['talk', 'tour'],
    ['ferry', 'garden'],
    ['1', '2'],
  ]) {
    const [a, b] = ids.map(filmWordOf) as [string, string]
    const named = (text: string): string => text.replaceAll(/\bA\b/g, a).replaceAll(/\bB\b/g, b)
    const about = 'about' in present ? present.about.map(named) : undefined
    const { passages } = readingOf(named(message), { ...present, about })
    expect(passages.map(({ mark, text }) => `${mark}: ${text}`)).toEqual(marks.map(named))
  }
})

test.each([
  ['2 more about A, one of them about the potatoes', 1],
  ['one more about A, the last crossing', 1],
  ['1 more about A, and make the first one square', 2],
])('“%s” gives %i orders: what stands behind a film is told there', (message, orders) => {
  expect(
    partsOf(message.replace('A', filmWordOf('talk')), { ...MADE, about: [...MADE.about] }),
  ).toHaveLength(orders)
})
