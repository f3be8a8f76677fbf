import { expect, test } from 'vitest'

import { createDelivered } from './delivered.ts'

test('a result that a later run delivers again shows its parts once', () => {
  const part = { mediaId: 'film', startMs: 0, endMs: 9_000, result: 0 }
  const next = { ...part, startMs: 20_000, endMs: 30_000, result: 1 }
  const run = { conversationId: 'c', brief: { request: '2 clips' } }
  const runs = [
    { ...run, projectIds: ['one', 'two'], moments: [part, next] },
    { ...run, projectIds: ['two'], moments: [{ ...next, result: 0 }] },
  ]
  const table = (name: string) => ({ all: () => (name === 'runs' ? runs : []) })
  const delivered = createDelivered({ table } as never)('c')
  expect(delivered.map(({ projectId, startMs }) => [projectId, startMs])).toEqual([
    ['one', 0],
    ['two', 20_000],
  ])
})
