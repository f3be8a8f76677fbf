/*
 * Checks that an earlier clip is told apart from its namesakes by a sentence of its own, and is
 * left out where it has none or needs none.
 */
import { expect, test } from 'vitest'

import type { Results } from '../../wish/facts.ts'
import { formerTold } from './former-told.ts'

/**
 * “Teaser: Bees” and “Teaser: Bees (2)” count as one title. All that “short” says is in “long”
 * too, so it yields nothing, and “car” has no namesake.
 */
const CLIPS: Record<string, [title: string, says: string]> = {
  fire: ['Teaser: Bees', 'We all make mistakes. There was a fire. The cat came back.'],
  glue: ['Teaser: Bees (2)', 'We all make mistakes. I invented a glue. Nobody asked.'],
  long: ['The exam', 'I wrote it in rhyme. The teacher cried. I passed.'],
  short: ['The exam', 'I wrote it in rhyme. The teacher cried.'],
  car: ['The car', 'I sold my car.'],
}
const facts = {
  resultsOf: (projectIds: string[]): Results => {
    return { projectIds, titles: projectIds.map((id) => CLIPS[id]![0]), shapes: [] }
  },
  saidIn: (id: string) => CLIPS[id]![1],
}
const messages = [
  ['fire', 'short', 'car'],
  ['glue', 'long'],
].map((clips) => {
  const part = { type: 'projects' as const, projectIds: clips, collectionId: null, clips }
  return {
    messageId: '',
    seq: 0,
    clientMessageId: null,
    role: 'USER' as const,
    parts: [part],
    createdAt: '',
  }
})

test('a clip from before is told by what only it says, if another one is called like it', () => {
  expect(formerTold({ messages }, facts)).toEqual([
    { projectId: 'fire', says: 'There was a fire.' },
  ])
})
