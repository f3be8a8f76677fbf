import { expect, test } from 'vitest'

import type { Message } from './conversation-shelf.ts'
import { wishOf } from './conversation-wish.ts'
import type { Facts } from './wish.ts'

const FACTS = {
  videoMs: 600_000,
  videoCount: 1,
  mediaIds: [],
  resultsOf: () => ({ projectIds: [], titles: [], shapes: [] }),
  filmsIn: () => [],
  filmCalled: () => undefined,
  saidWithin: () => '',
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
