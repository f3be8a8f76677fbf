import { readFileSync } from 'node:fs'

import { expect, test } from 'vitest'

import { judge, linesOf } from './judge.ts'

/** What costs somebody money, or shows what was to stay out, must not become more. */
test.each(['first-messages.txt', 'corrections.txt'])(
  'nobody in %s gets more clips than they asked for, or the opposite',
  { timeout: 600_000 },
  (file) => {
    const lines = linesOf(readFileSync(new URL(file, import.meta.url), 'utf8'))
    const wrong = lines
      .map(judge)
      .filter(({ verdict }) => verdict === 'more' || verdict === 'opposite')
      .map(({ conversation, answer }) => [conversation, answer.plan])
    expect(wrong).toEqual([])
  },
)
