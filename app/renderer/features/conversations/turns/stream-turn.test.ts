/*
 * Runs turns against a fake assistant with a real QueryClient and checks what is left in the
 * cache: the stored messages, the turn, and whether the conversation is marked as outdated. The
 * tests of a turn go through cacheAfter, whose sendMessage argument plays the service by calling
 * onEvent, returning or throwing. One test leaves turns aside and counts the fetches of a
 * conversation.
 */
import { QueryClient, QueryObserver } from '@tanstack/react-query'
import { expect, test } from 'vitest'

import {
  ApiError,
  type AssistantContext,
  AssistantError,
  type AssistantMessage,
} from '../../../foundation/api/index.ts'
import { cachedConversation, refreshConversation } from '../conversation-cache.ts'
import { assistantQueryKeys } from '../query-keys.ts'
import { textMessageOf } from './outgoing-message.ts'
import { runTurn, type TurnRequest } from './stream-turn.ts'
import { beginTurn, cachedTurn, refusedTurnDraft } from './turn-state.ts'

/**
 * The clientMessageId is the one that cacheAfter sends, so this counts as the stored form of the
 * turn's own message.
 */
const question: AssistantMessage = {
  messageId: 'q',
  seq: 1,
  clientMessageId: 'mine',
  role: 'USER',
  parts: [],
  createdAt: '',
}
const answer: AssistantMessage = {
  messageId: 'a',
  seq: 2,
  role: 'ASSISTANT',
  parts: [],
  createdAt: '',
}
const KEY = assistantQueryKeys.conversation('c')
const offline = new ApiError({ status: 0, code: 'network' })

async function cacheAfter(
  sendMessage: AssistantContext['sendMessage'],
  cache = new QueryClient(),
  silenceLimits?: TurnRequest['silenceLimits'],
) {
  // Resources start out empty, so the one that listResources returns shows when the refresh has
  // written to the entry.
  cache.setQueryData(KEY, { conversationId: 'c', messages: [], resources: [] })
  const assistant = {
    sendMessage,
    listResources: async () => [{ mediaId: 'logo', note: null }],
  } as unknown as AssistantContext
  const { signal } = new AbortController()
  await runTurn({
    domain: { getAssistantContext: () => assistant },
    cache,
    conversationId: 'c',
    message: textMessageOf('Hello', 'mine'),
    locale: 'en',
    signal,
    silenceLimits,
  })
  return cache
}

test('a finished stream leaves both messages stored once, and never touches the turn that follows it', async () => {
  const cache = new QueryClient()
  await cacheAfter(async (_id, _message, { onEvent }) => {
    onEvent({ type: 'message', message: question })
    // A message that arrives twice must not be stored twice.
    onEvent({ type: 'message', message: question })
    for (const text of ['Hi ', 'there']) onEvent({ type: 'delta', text })
    expect(cachedTurn(cache, 'c')).toMatchObject({ status: 'streaming', text: 'Hi there' })
    onEvent({ type: 'done', message: answer })
    expect(cachedTurn(cache, 'c')).toBeNull()
    // The next turn begins while the first stream is still open. If the late delta were not
    // dropped, it would end up in the text of the new turn, which must stay empty.
    beginTurn(cache, 'c', textMessageOf('Next'))
    onEvent({ type: 'delta', text: 'late' })
    return { kind: 'streamed' }
  }, cache)
  expect(cachedConversation(cache, 'c')?.messages).toEqual([question, answer])
  expect(cachedTurn(cache, 'c')).toMatchObject({ status: 'sending', text: '' })
})

test('a cut stream leaves the conversation to be fetched again, although its resources arrive afterwards', async () => {
  // Ends without a done or error event, which is what makes a stream count as cut.
  const cache = await cacheAfter(async () => ({ kind: 'streamed' }))
  // The turn does not wait for its resources, so the test polls for them. Only after they are
  // written does the check below prove that the invalidation has outlived that write.
  await expect.poll(() => cachedConversation(cache, 'c')?.resources).toHaveLength(1)
  expect(cachedTurn(cache, 'c')?.status).toBe('interrupted')
  expect(cache.getQueryState(KEY)?.isInvalidated).toBe(true)
})

const refusal = (status: number, code: string, details = {}) =>
  new AssistantError(new ApiError({ status, code, errors: [{ code, message: '', details }] }))

// Each row holds a name, the thrown error, whether the question was stored first, and the expected
// status and failure. The two offline rows differ only in the stored flag: before storage the turn
// has failed, afterwards it is merely interrupted.
test.each([
  ['offline before it is stored', offline, false, 'failed', 'network'],
  ['offline after it is stored', offline, true, 'interrupted', null],
  ['stopped', new DOMException('', 'AbortError'), false, 'interrupted', null],
  ['during a run', refusal(409, 'ConversationBusy'), false, 'failed', 'busy'],
  ['during another answer', refusal(409, 'TurnInProgressException'), false, 'interrupted', null],
  [
    'to a deleted conversation',
    new ApiError({ status: 404, code: 'x' }),
    false,
    'failed',
    'not_found',
  ],
  [
    'with an unknown refusal',
    new ApiError({ status: 422, code: 'x' }),
    false,
    'failed',
    'turn_failed',
  ],
])('a message %s', async (_name, error, isStored, status, failure) => {
  const cache = await cacheAfter(async (_id, _message, { onEvent }) => {
    if (isStored) onEvent({ type: 'message', message: question })
    throw error
  })
  expect(cachedTurn(cache, 'c')).toMatchObject({ status, failure })
  // None of these errors is classed as refused, so no text goes back to the composer.
  expect(refusedTurnDraft(cachedTurn(cache, 'c'))).toBeNull()
})

test('a refused text comes back with the reason', async () => {
  const details = { reason: 'text_length', limit: 3 }
  const turn = cachedTurn(
    await cacheAfter(() => Promise.reject(refusal(422, 'InvalidMessageException', details))),
    'c',
  )
  expect(turn?.refusal).toEqual(details)
  expect(refusedTurnDraft(turn)).toEqual({ key: 'mine', text: 'Hello' })
})

test('refreshes asked during a fetch are followed by exactly one more', async () => {
  const cache = new QueryClient()
  // Holds the first fetch open until the test resolves it, so that both refreshes are asked while
  // it is still running.
  const older = Promise.withResolvers<string>()
  let fetches = 0
  const stop = new QueryObserver(cache, {
    queryKey: KEY,
    queryFn: () => (++fetches === 1 ? older.promise : 'newer'),
  }).subscribe(() => {})
  refreshConversation(cache, 'c')
  refreshConversation(cache, 'c')
  older.resolve('older')
  await expect.poll(() => cache.getQueryData(KEY)).toBe('newer')
  // One fetch for the observer and one for the two refreshes together, not three.
  expect(fetches).toBe(2)
  stop()
})

test('a request that hangs is given up, and an answer that takes its time is not', async () => {
  // Settles only when its signal is aborted, so here the silence limit alone can end the turn.
  const hang: AssistantContext['sendMessage'] = (_id, _message, { signal }) =>
    new Promise((_resolve, reject) =>
      signal.addEventListener('abort', () => reject(new DOMException('', 'AbortError'))),
    )
  const cache = await cacheAfter(hang, undefined, { beforeAnswerMs: 1, withinAnswerMs: 1 })
  // An abort by the silence timer counts as a lost connection; an abort by the caller would have
  // left the turn interrupted.
  expect(cachedTurn(cache, 'c')).toMatchObject({ status: 'failed', failure: 'network' })

  const answered = await cacheAfter(
    async (id, message, options) => {
      options.onEvent({ type: 'message', message: question })
      // These 10 ms exceed the 1 ms allowed before the first event. The message event has already
      // switched to the long limit, so the signal must still be open afterwards.
      await new Promise((resolve) => setTimeout(resolve, 10))
      if (options.signal.aborted) return hang(id, message, options)
      options.onEvent({ type: 'done', message: answer })
      return { kind: 'streamed' }
    },
    undefined,
    { beforeAnswerMs: 1, withinAnswerMs: 600_000 },
  )
  expect(cachedTurn(answered, 'c')).toBeNull()
})
