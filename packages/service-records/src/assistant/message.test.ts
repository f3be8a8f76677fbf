import { expect, test } from 'vitest'

import { cleanStyleSummary, runEditStyleOf } from './brief.ts'
import { assistantMessageSchema, parseTurnEvent } from './message.ts'

const BRIEF = {
  goal: 'CLIPS',
  request: 'The best moments',
  format: { aspect: '9:16' },
  outputs: 3,
  language: 'en',
  platforms: ['tiktok'],
  media: ['m1'],
  tier: 'gold',
}

const messageWith = (...parts: unknown[]) => ({
  messageId: 'a',
  seq: 1,
  role: 'ASSISTANT',
  createdAt: '2026-01-01T00:00:00Z',
  parts,
})

test('a message keeps the parts it can read, in order', () => {
  const { parts } = assistantMessageSchema.parse(
    messageWith(
      { type: 'text', text: 'Here' },
      { type: 'hologram' },
      { type: 'brief', brief: { ...BRIEF, goal: undefined } },
      { type: 'brief', brief: BRIEF, savedStyle: { summary: 'Warm · Bold font' }, summary: 4 },
    ),
  )
  expect(parts).toEqual([
    { type: 'text', text: 'Here' },
    {
      type: 'brief',
      brief: BRIEF,
      savedStyle: { summary: 'Warm', colors: [], hasBrandAssets: false },
      summary: null,
    },
  ])
  expect(assistantMessageSchema.safeParse({ ...messageWith(), parts: 'none' }).success).toBe(false)
})

test('a brief does without the wishes it cannot read', () => {
  const [part] = assistantMessageSchema.parse(
    messageWith({
      type: 'brief',
      brief: {
        ...BRIEF,
        level: 'expert',
        refs: { links: [{ url: 'https://a.test', kind: 'scent', use: 'style' }] },
        style: { summary: 'Letras grandes', colors: ['#fff'] },
        editStyle: { family: 'auto' },
      },
    }),
  ).parts
  expect(part).toMatchObject({
    brief: {
      level: undefined,
      refs: undefined,
      style: { summary: undefined, colors: ['#fff'] },
      editStyle: { family: 'auto' },
    },
  })
})

test('a summary of style says nothing of its lettering', () => {
  expect(cleanStyleSummary('Soft blue · Tipografía clara ·  · Fast cuts')).toBe(
    'Soft blue · Fast cuts',
  )
  expect(cleanStyleSummary('Sous-titres · Big font')).toBeNull()
  expect(cleanStyleSummary(undefined)).toBeNull()
})

test('a run has an edit style once it is chosen', () => {
  expect(runEditStyleOf({ editStyle: { family: 'auto' } })).toBeNull()
  expect(runEditStyleOf({ editStyle: { family: 'bold', inspiration: 3 } })).toEqual({
    family: 'bold',
    inspiration: null,
  })
})

test.each([
  ['message', messageWith(), { type: 'message', message: { messageId: 'a' } }],
  ['delta', { text: 'Hel' }, { type: 'delta', text: 'Hel' }],
  ['card', { part: { type: 'run', runId: 'r' } }, { type: 'card', part: { runId: 'r' } }],
  ['error', { code: 'out_of_tea' }, null],
  ['applause', {}, null],
  ['delta', 'no JSON', null],
])('reads the turn event %s %o', (type, data, event) => {
  const parsed = parseTurnEvent(type, typeof data === 'string' ? data : JSON.stringify(data))
  if (event) expect(parsed).toMatchObject(event)
  else expect(parsed).toBeNull()
})
