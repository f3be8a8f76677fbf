import { EventEmitter } from 'node:events'
import { Worker } from 'node:worker_threads'

import { expect, test } from 'vitest'

import { threadAnswer } from './thread-answer.ts'

test.each([
  ['fails with its error', 'throw new Error("No model")', 'No model'],
  ['fails when it ends by itself', 'process.exit(0)', 'The thread ended with 0'],
  ['fails when it has nothing left to do', '', 'The thread ended with 0'],
])('whoever waits for a thread %s', async (_, script, message) => {
  await expect(threadAnswer(new Worker(script, { eval: true }))).rejects.toThrow(message)
})

test('an answer and an error count though their thread has ended since', async () => {
  const thread = new EventEmitter() as Worker
  const answer = threadAnswer(thread)
  thread.emit('message', 'Here')
  thread.emit('exit', 0)
  expect(await answer).toBe('Here')

  const failed = expect(threadAnswer(thread)).rejects.toThrow('No model')
  thread.emit('error', new Error('No model'))
  thread.emit('exit', 1)
  await failed
})
