import { expect, test } from 'vitest'

import type { AssistantMessage } from '../../foundation/api/index.ts'
import { briefRunStatesOf, startOverStateOf } from './thread-runs.ts'

const brief = (messageId: string) =>
  ({ messageId, role: 'ASSISTANT', parts: [{ type: 'brief' }] }) as AssistantMessage
const run = (runId: string) =>
  ({ role: 'ASSISTANT', parts: [{ type: 'run', runId }] }) as AssistantMessage
const user = (clientMessageId: string) =>
  ({ role: 'USER', clientMessageId, parts: [{ type: 'text' }] }) as AssistantMessage

test('a later brief supersedes a run, and is open only while nothing runs', () => {
  const messages = [brief('first'), run('one'), brief('second')]
  expect(briefRunStatesOf({ messages, activeRunId: null })).toEqual({
    openBriefMessageId: 'second',
    briefRunIds: new Map([['first', 'one']]),
    supersededRunIds: new Set(['one']),
  })
  expect(briefRunStatesOf({ messages, activeRunId: 'one' }).openBriefMessageId).toBeNull()
})

test('a plan is no longer open once other clips are there than it tells of', () => {
  const arranged = {
    role: 'ASSISTANT',
    parts: [{ type: 'projects', projectIds: ['left'], collectionId: null, clips: ['left'] }],
  } as unknown as AssistantMessage
  const messages = [brief('emptied'), user('take-out'), arranged]
  expect(briefRunStatesOf({ messages, activeRunId: null }).openBriefMessageId).toBeNull()
})

test.each([
  ['nothing', [], true, false],
  ['a text', [user('own')], false, false],
  ['the request', [user('start-over-one')], false, true],
  ['the request and its answer', [user('start-over-one'), brief('again')], false, false],
])('starting over when %s follows the run', (_name, later, isAwaitingRequest, isPreparing) => {
  expect(startOverStateOf({ messages: [run('one'), ...later], activeRunId: null }, null)).toEqual({
    runId: 'one',
    isIdle: true,
    isAwaitingRequest,
    isPreparing,
  })
})
