import { expect, test } from 'vitest'

import type { TurnState, UploadBatch } from '../../features/conversations/index.ts'
import type { UploadItem } from '../../features/uploads/index.ts'
import type { AssistantMessage } from '../../foundation/api/index.ts'
import { storedRowsOf, type ThreadSources, unstoredRowsOf } from './thread-rows.ts'

const user = (seq: number, clientMessageId: string): AssistantMessage => ({
  messageId: `m${seq}`,
  seq,
  clientMessageId,
  role: 'USER',
  parts: [],
  createdAt: '',
})
const assistant = (seq: number, runId?: string): AssistantMessage => ({
  messageId: `m${seq}`,
  seq,
  role: 'ASSISTANT',
  parts: runId ? [{ type: 'run', runId }] : [],
  createdAt: '',
})
const turnOf = (clientMessageId: string, fields?: Partial<TurnState>) =>
  ({
    message: { clientMessageId, parts: [], reply: true },
    status: 'sending',
    savedMessage: null,
    ...fields,
  }) as TurnState

function rowsOf(given: Partial<ThreadSources>) {
  const sources = { messages: [], batches: [], items: [], queued: undefined, turn: null, ...given }
  return [...storedRowsOf(sources.messages), ...unstoredRowsOf(sources)]
}
const keysOf = (sources: Partial<ThreadSources>) => rowsOf(sources).map(({ key }) => key)

test('a question and its answer keep their rows from the queue to the store', () => {
  const turn = turnOf('x')
  expect(keysOf({ queued: turn.message })).toEqual(['question:x'])
  for (const sources of [
    { queued: turn.message, turn },
    { messages: [user(1, 'x')], turn },
    { messages: [user(1, 'x'), assistant(2)], turn },
  ]) {
    expect(keysOf(sources)).toEqual(['question:x', 'answer:x'])
  }
})

test('a message that the service stored is shown as cut off, not as unsent', () => {
  const rows = rowsOf({
    messages: [user(1, 'x')],
    turn: turnOf('x', { status: 'failed', failure: 'network' }),
  })
  expect(rows[1]).toMatchObject({ turn: { status: 'interrupted', failure: null } })
})

test('a request to start over has no row', () => {
  const messages = [assistant(1), assistant(2, 'A')]
  const keys = ['answer:m1', 'run-after:m1', 'answer:start-over-A']
  expect(keysOf({ messages, turn: turnOf('start-over-A') })).toEqual(keys)
  expect(keysOf({ messages: [...messages, user(3, 'start-over-A'), assistant(4)] })).toEqual(keys)
})

test('once a batch is in the thread, only its files without a media id wait below', () => {
  const batch = {
    id: 'b',
    clientMessageId: 'x',
    itemIds: ['a', 'b'],
    mediaIds: [] as string[],
    status: 'waiting',
  } as UploadBatch
  const items = [
    { id: 'a', mediaId: 'A' },
    { id: 'b', mediaId: null },
  ] as UploadItem[]
  expect(rowsOf({ batches: [batch], items })).toMatchObject([{ items }])
  expect(rowsOf({ batches: [batch], items, messages: [user(1, 'x')] })[1]).toMatchObject({
    items: [items[1]],
  })
})
