import type { ForeseenResult } from '@kavrix/service-records'
import { expect, test } from 'vitest'

import type { Brief } from '../../runs/brief.ts'
import type { Message } from '../conversation/conversation-shelf.ts'
import { withTitlesKept } from './titles-kept.ts'

const clip = (title: string, at: number, changes: Partial<ForeseenResult> = {}): ForeseenResult => {
  const parts = [{ mediaId: 'talk', startMs: at * 1_000, endMs: at * 1_000 + 30_000 }]
  return { title, headline: title, score: 50, aspect: '9:16', parts, ...changes }
}
const isNamed = true
const [BOOTS, RYE] = [
  clip('Boots', 0, { isNamed }),
  clip('Rye', 100, { isNamed, projectId: 'rye' }),
]

test.each<[string, ForeseenResult, string]>([
  ['a shorter version of it', clip('The goat ate them', 10), 'Boots'],
  ['another story', clip('It snowed', 50), 'It snowed'],
  ['the finished clip', clip('A goose came in', 100, { projectId: 'rye' }), 'Rye'],
  ['a new clip of the same story', clip('A goose came in', 100), 'A goose came in'],
  ['a clip that a message has called otherwise', clip('Goat', 0, { isNamed }), 'Goat'],
])('a title that somebody has written in the open plan: %s', (_, next, title) => {
  const told = (results: ForeseenResult[]) => ({ results }) as Brief
  const messages = [
    { parts: [{ type: 'brief', brief: told([BOOTS, RYE]), summary: '' }] },
    { parts: [{ type: 'text', text: 'A bit shorter' }] },
  ] as unknown as Message[]
  expect(withTitlesKept(told([next]), messages).results![0]!.title).toBe(title)
  const run = { parts: [{ type: 'run', runId: '1' }] } as unknown as Message
  expect(withTitlesKept(told([next]), [...messages, run]).results).toEqual([next])
})
