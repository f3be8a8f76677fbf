/*
 * Pins down the order of a conversation's outputs: first mention wins, and unmentioned projects
 * follow.
 */
import { expect, test } from 'vitest'

import type { Conversation } from '../../foundation/api/index.ts'
import { conversationProjectsOf } from './conversation-outputs.ts'

test('outputs stand where a message first names them; unknown ones make no row', () => {
  const naming = (...projectIds: string[]) => ({
    parts: [{ type: 'text' }, { type: 'projects', projectIds }],
  })
  // The id "constructor" guards against a plain object lookup, which would find an inherited
  // member and make a row of it.
  const conversation = {
    messages: [naming('c', 'gone', 'constructor'), naming('a', 'c')],
    projects: { a: { projectId: 'a' }, b: { projectId: 'b' }, c: { projectId: 'c' } },
  } as unknown as Conversation
  expect(conversationProjectsOf(conversation).map(({ projectId }) => projectId)).toEqual([
    'c',
    'a',
    'b',
  ])
})
