import { expect, test } from 'vitest'

import type { Message } from '../conversation/conversation-shelf.ts'
import { wishOf } from './conversation-wish.ts'
import type { Stop } from './facts.ts'
import { finishedClips } from './testing/finished-clips.ts'

const { facts: FACTS } = finishedClips({ ring: ['He lost his ring.'], goat: ['We bought a goat.'] })
const BRIEF = { goal: 'CLIPS', format: { aspect: '9:16' }, level: 'basic', media: ['film'] }
const SQUARE = [
  { projectId: 'ring', becomes: 'changed', aspect: '1:1' },
  { projectId: 'goat', becomes: 'kept' },
]
const said = (role: string, ...parts: object[]) => ({ role, parts }) as unknown as Message

/** What is wanted after a plan for finished clips, whose run has stopped */
function wishAfter(text: string, stop: Stop = 'failed') {
  const facts = { ...FACTS, stopOf: (runId: string) => (runId === 'second' ? stop : undefined) }
  const first = { ...BRIEF, request: '2 clips', outputs: 2, results: [] }
  return wishOf(
    [
      said('ASSISTANT', { type: 'brief', brief: first }),
      said('ASSISTANT', { type: 'run', runId: 'first' }),
      said('ASSISTANT', { type: 'projects', projectIds: ['ring', 'goat'] }),
      said('ASSISTANT', { type: 'brief', brief: { ...first, outputs: 1, clips: SQUARE } }),
      said('ASSISTANT', { type: 'run', runId: 'second' }),
      said('USER', { type: 'text', text }),
    ],
    facts,
  )
}

test.each([
  'try again',
  'again please',
  'one more try',
  'start it again',
  'Prepara el mismo plan otra vez para que pueda cambiar lo que quiera y empezar de nuevo.',
  'what happened?',
])('after a run that has failed, “%s” gets the same plan', (text) => {
  const { latest, clips } = wishAfter(text)
  expect(latest!.said.isAgain).toBe(true)
  expect(clips).toEqual(SQUARE)
  expect(wishAfter(text, 'cancelled').clips).toEqual(SQUARE)
})

test('after a run that has failed, whoever wants something else changes its plan', () => {
  const { clips, latest } = wishAfter('and the goat one square as well')
  expect(latest!.said.isAgain).toBeUndefined()
  expect(clips!.map(({ becomes }) => becomes)).toEqual(['changed', 'changed'])
})
