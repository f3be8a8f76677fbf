import { expect, test } from 'vitest'

import { createThreads } from './idle-threads.ts'

const scriptOf = (answer: string): URL =>
  new URL(
    `data:text/javascript,${encodeURIComponent(`
      import { parentPort, threadId } from 'node:worker_threads'
      parentPort.on('message', (question) => { ${answer} })
    `)}`,
  )
const OWN_NUMBER = scriptOf('parentPort.postMessage(threadId)')

test('who asks again is answered by the same thread, and who asks meanwhile by another one', async () => {
  const ask = createThreads(OWN_NUMBER, 60_000)
  const first = await ask<number>('')
  expect(await ask('')).toBe(first)
  const [one, other] = await Promise.all([ask<number>(''), ask<number>('')])
  expect(one).toBe(first)
  expect(other).not.toBe(first)
  expect([one, other]).toContain(await ask(''))
})

test('a thread that has failed, has ended or was not asked for long gives way to a new one', async () => {
  const ask = createThreads(
    scriptOf(`if (question === 'fail') throw new Error('No model')
      parentPort.postMessage(threadId)
      if (question === 'end') setTimeout(() => process.exit())`),
    60_000,
  )
  const first = await ask<number>('end')
  await expect.poll(() => ask('')).not.toBe(first)
  await expect(ask('fail')).rejects.toThrow('No model')
  expect(await ask<number>('')).toBeGreaterThan(first)

  const askSeldom = createThreads(OWN_NUMBER, 1)
  const before = await askSeldom('')
  await expect.poll(() => askSeldom('')).not.toBe(before)
})
