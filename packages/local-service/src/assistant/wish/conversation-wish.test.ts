import { expect, test } from 'vitest'

import type { Message } from '../conversation/conversation-shelf.ts'
import { REPLIES } from '../replies.ts'
import { wishOf } from './conversation-wish.ts'
import type { Facts } from './facts.ts'
import { finishedClips } from './testing/finished-clips.ts'

const FACTS = {
  videoMs: 600_000,
  videoCount: 1,
  mediaIds: [],
  resultsOf: () => ({ projectIds: [], titles: [], shapes: [] }),
  filmsIn: () => [],
  filmCalled: () => undefined,
  saidWithin: () => '',
  storiesTold: () => [],
} as unknown as Facts

const said = (text: string) => ({ role: 'USER', parts: [{ type: 'text', text }] }) as Message
const UNREADABLE = {
  role: 'USER',
  parts: [
    {
      type: 'text',
      get text(): string {
        throw new RangeError('Maximum call stack size exceeded')
      },
    },
  ],
} as unknown as Message

test('a message that could not be read fails itself, and none that comes after it', () => {
  const before = [said('3 clips about the harbour'), UNREADABLE]
  expect(() => wishOf(before, FACTS)).toThrow(RangeError)
  expect(wishOf([...before, said('make it 2')], FACTS)).toMatchObject({ goal: 'CLIPS', count: 2 })
})

test('a run that makes nothing of a further film, and asks, leaves its plan open', () => {
  const { facts } = finishedClips({ ring: ['He lost his ring.'], goat: ['We bought a goat.'] })
  const part = (role: string, ...parts: object[]) => ({ role, parts }) as unknown as Message
  const plan = { goal: 'CLIPS', format: { aspect: '9:16' }, level: 'basic', results: [] }
  const [first, further] = [['film'], ['bees']]
  const kept = ['ring', 'goat'].map((projectId) => ({ projectId, becomes: 'kept' }))
  const next = {
    ...plan,
    request: '1 clip about the bees',
    outputs: 1,
    media: further,
    clips: kept,
  }
  const reply = '1 clip from 0:00 to 0:12'
  const { media, clips, made } = wishOf(
    [
      part('USER', { type: 'media', mediaIds: first }, { type: 'text', text: '2 clips' }),
      part('ASSISTANT', {
        type: 'brief',
        brief: { ...plan, request: '2 clips', outputs: 2, media: first },
      }),
      part('ASSISTANT', { type: 'run', runId: 'first' }),
      part('ASSISTANT', { type: 'projects', projectIds: ['ring', 'goat'] }),
      part('USER', { type: 'media', mediaIds: further }, { type: 'text', text: 'one of the bees' }),
      part('ASSISTANT', { type: 'brief', brief: next }),
      part('ASSISTANT', { type: 'run', runId: 'second' }),
      part(
        'ASSISTANT',
        { type: 'text', text: REPLIES.truth.offers.meant.replace('{topic}', 'the bees') },
        { type: 'choices', options: [{ label: '“Now let us talk about honey”', reply }] },
      ),
      part('USER', { type: 'text', text: reply }),
    ],
    facts,
  )
  expect({ media, clips, made }).toMatchObject({ media: further, clips: kept })
})
