import type { MarkedPassage } from '@kavrix/request-reader'
import { expect, test } from 'vitest'

import { clearlySaid } from './clearly-said.ts'
import type { Reading } from './reading.ts'

type Marked = [mark: MarkedPassage['mark'], text: string, likelihood: number, contrary: number]

test.each<[string, Marked[], string[], string]>([
  [
    'no patients dying, the mistake and her pay',
    [
      ['wanted', 'patients dying', 0.58, 0.36],
      ['wanted', 'the mistake', 0.87, 0.09],
      ['wanted', 'her pay', 0.81, 0.15],
    ],
    ['patients dying, the mistake, and her pay'],
    '',
  ],
  [
    'bread. Dog or no dog',
    [
      ['wanted', 'bread', 0.98, 0],
      ['wanted', 'Dog', 0.76, 0.08],
      ['unwanted', 'dog', 0.45, 0.43],
    ],
    ['dog'],
    'bread',
  ],
  // Whoever may only have told something is not asked if they want to see it.
  ['nothing where they ask him', [['unwanted', 'they ask him', 0.36, 0.01]], [], 'they ask him'],
  ['the fight stays out', [['unwanted', 'the fight', 0.6, 0.33]], [], 'the fight'],
  ['the fight stays out', [['wanted', 'the fight', 0.6, 0.33]], ['the fight'], ''],
])('of "%s", marked as %j, %j is asked about, and "%s" is clear', (text, marked, asked, clear) => {
  const passages = marked.map(([mark, words, likelihood, contrary]): MarkedPassage => {
    return { mark, text: words, start: text.lastIndexOf(words), likelihood, contrary }
  })
  const reading = { text, acts: ['order'], subjects: [], passages } as unknown as Reading
  const { unclear, said } = clearlySaid(reading, { state: 'none' })
  expect(unclear.map(({ phrase }) => phrase.toLowerCase())).toEqual(asked)
  expect(said.passages.map((each) => each.text).join()).toBe(clear)
})
