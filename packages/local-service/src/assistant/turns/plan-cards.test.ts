import { expect, test } from 'vitest'

import type { Brief } from '../../runs/brief.ts'
import type { ConversationShelf, StoredConversation } from '../conversation/conversation-shelf.ts'
import { createPlanCards } from './plan-cards.ts'

const PLAN = {
  goal: 'CLIPS',
  request: '',
  format: { aspect: '9:16' },
  outputs: 3,
  language: 'en',
  platforms: [],
  media: [],
  tier: 'standard',
}
const saying = (messageId: string, brief: object) => ({
  messageId,
  parts: [{ type: 'brief', brief, summary: '3 clips' }],
})
const CONVERSATION = {
  messages: [saying('old', PLAN), saying('new', PLAN)],
} as unknown as StoredConversation

test.each([
  ['is the open one', { messageId: 'new', brief: { ...PLAN, outputs: 2 } }, 2],
  ['was emptied', { messageId: 'new', brief: { ...PLAN, outputs: 0 } }, 0],
  ['is an older one', { messageId: 'old', brief: { ...PLAN, outputs: 2 } }, 3],
  ['is not sound', { messageId: 'new', brief: { ...PLAN, outputs: 2_000 } }, 3],
  ['is missing', undefined, 3],
])('a message changes the open plan only where the one that it brings %s', (_, plan, outputs) => {
  const change = (_id: string, changes: object) => ({ ...CONVERSATION, ...changes })
  const cards = createPlanCards({ change } as ConversationShelf)
  const briefs = cards
    .changedBy(plan, CONVERSATION)
    .messages.flatMap(({ parts }) =>
      parts.flatMap((part) => (part.type === 'brief' ? part.brief : [])),
    )
  expect(briefs.map((brief: Brief) => brief.outputs)).toEqual([3, outputs])
})
