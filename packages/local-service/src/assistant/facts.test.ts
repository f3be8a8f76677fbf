import { expect, test, vi } from 'vitest'

import { factsOf } from './facts.ts'

test('a conversation looks through its runs once, however many results it has', () => {
  const deliveredIn = vi.fn(() => [])
  const own = ['a', 'b', 'c'].map((projectId) => ({ projectId, title: projectId }))
  const media = { allOf: () => [] }
  const collaborators = { media, projects: { allOf: () => own }, deliveredIn }
  const { resultsOf } = factsOf(
    { messages: [], resources: [] } as unknown as Parameters<typeof factsOf>[0],
    collaborators as unknown as Parameters<typeof factsOf>[1],
  )
  expect(resultsOf(['c', 'gone', 'a']).titles).toEqual(['c', 'a'])
  expect(deliveredIn).toHaveBeenCalledTimes(1)
})
