import { expect, test } from 'vitest'
import { page } from 'vitest/browser'

import type { Conversation } from '../../foundation/api/index.ts'
import { mountConversation } from '../testing/mount-conversation.tsx'
import { ConversationPage } from './conversation-page.tsx'

const plan = (outputs: number) => ({
  type: 'brief',
  summary: `${outputs} clips`,
  brief: {
    goal: 'CLIPS',
    request: '',
    outputs,
    format: { aspect: '9:16' },
    language: 'en',
    platforms: [],
    media: [],
    tier: 'standard',
  },
})

/** Opens a conversation, and notes all that is sent there. */
function openWith(messages: object[]): unknown[] {
  const sent: unknown[] = []
  mountConversation(<ConversationPage />, {
    fields: { messages } as unknown as Partial<Conversation>,
    async sendMessage(_id, message) {
      sent.push(...message.parts)
      return new Promise(() => {})
    },
  })
  return sent
}

test('a plan that a message has changed leads to the one before, and asks nothing by that', async () => {
  await page.viewport(1200, 800)
  const back = { label: 'Back', reply: 'Back to the plan before', step: 'back' }
  const parts = [plan(3), { type: 'choices', options: [back] }]
  const messages = [
    { messageId: 'first', seq: 1, role: 'ASSISTANT', parts: [plan(2)] },
    { messageId: 'second', seq: 2, role: 'ASSISTANT', parts },
  ]
  const sent = openWith(messages)
  const box = page.getByRole('textbox', { name: 'Chat' })
  await expect.element(box).toHaveAttribute('placeholder', 'Ask for changes or something new…')
  await page.getByRole('button', { name: 'Previous plan' }).click()
  await expect.poll(() => sent).toEqual([{ type: 'text', text: back.reply }])
  await expect.element(box).toHaveFocus()
})

test('what is asked beside a plan is answered on its card', async () => {
  await page.viewport(1200, 800)
  const options = ['Soup', 'Bread'].map((title, at) => {
    const place = `${at + 1}`
    return { label: `“${title}”`, detail: `Number ${place}`, reply: `Call clip ${place} “Salt”` }
  })
  const parts = [plan(2), { type: 'choices', options }]
  const messages = [{ messageId: 'first', seq: 1, role: 'ASSISTANT', parts }]
  const sent = openWith(messages)
  await page.getByRole('button', { name: '“Bread” Number 2' }).click()
  await expect.poll(() => sent).toEqual([{ type: 'text', text: 'Call clip 2 “Salt”' }])
  await expect.element(page.getByRole('button', { name: '“Soup”' })).not.toBeInTheDocument()
})
