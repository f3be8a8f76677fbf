import { expect, test } from 'vitest'

import { shownMsOf } from '../clips/moment.ts'
import { toldStories } from './testing/told-stories.ts'

const STORIES = [
  [
    'My dog has a passport.',
    'They made him sit still for the picture.',
    'He hated every second of it.',
  ],
  [
    'Our roof blew off in March.',
    'It landed on the school.',
    'They sent it back with a drawing on it.',
  ],
]

test.each([[5], [9]])(
  'in %s seconds, a teaser has the beginning of each story and keeps the last point to itself',
  (seconds) => {
    const { words, joined } = toldStories(STORIES, 14_000)
    const teaser = joined(`about ${seconds} seconds`, 'teaser')
    const parts = [teaser, ...teaser.sequels!]
    const said = words.filter(({ start, end }) =>
      parts.some((part) => start >= part.startMs && end <= part.endMs),
    )
    const text = said.map((word) => word.text).join(' ')
    expect(teaser.title).toBe('Teaser: Talk')
    for (const [opening = ''] of STORIES) expect(text).toContain(opening)
    expect(text).not.toContain('drawing')
    expect(shownMsOf(teaser)).toBeLessThan(seconds * 1_250)
  },
)
