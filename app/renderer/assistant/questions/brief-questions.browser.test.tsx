import { beforeEach, expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'

import {
  AssistantUploadsProvider,
  ConversationProvider,
  useConversationComposer,
} from '../../features/conversations/index.ts'
import type { BrandRecord, Conversation, Domain } from '../../foundation/api/index.ts'
import { mountScreen } from '../../testing/mount-screen.tsx'
import { QuestionsDock } from './questions-dock.tsx'

const brief = { goal: 'EDIT', level: 'advanced', editStyle: { family: 'bold' }, media: [] }
const thread = {
  conversationId: 'c',
  messages: [{ messageId: 'plan', role: 'ASSISTANT', parts: [{ type: 'brief', brief }] }],
  resources: [],
} as unknown as Conversation
const earlierEdit = {
  projectId: 'tour',
  title: 'Studio tour',
  headRevision: 3,
  originRunId: 'run',
  status: 'READY',
  createdAt: '2026-01-01T00:00:00Z',
}

function Screen() {
  const { composerRef } = useConversationComposer()
  return (
    <>
      <QuestionsDock thread={thread} canAnswer />
      <textarea ref={composerRef} />
    </>
  )
}

function mountQuestions() {
  const saved: BrandRecord[] = []
  const assistant = {
    get: async () => thread,
    getBrand: async () => null,
    saveBrand: async (record: BrandRecord) => (saved.push(record), record),
  }
  const domain = {
    getAssistantContext: () => assistant,
    getMediaContext: () => ({}),
    getProjectsContext: () => ({ list: async () => ({ projects: [earlierEdit] }) }),
  } as unknown as Domain
  mountScreen(
    <AssistantUploadsProvider>
      <ConversationProvider conversationId="c">
        <Screen />
      </ConversationProvider>
    </AssistantUploadsProvider>,
    domain,
  )
  return saved
}

const card = page.getByTestId('chat-question')
const button = (name: string | RegExp) => page.getByRole('button', { name })

beforeEach(() => localStorage.clear())

test('the questions follow what is picked, keep the keyboard in place and end for good', async () => {
  const saved = mountQuestions()
  await expect.element(page.getByText('Question 1 of 2')).toBeVisible()
  await expect.element(button(/^Studio tour/)).toHaveAttribute('aria-pressed', 'true')
  await button(/^New style/).click()
  await expect.element(page.getByText('Question 1 of 4')).toBeVisible()

  await userEvent.keyboard('{Tab}{Enter}')
  await expect.element(card).toHaveAccessibleName("Pick your video's style")
  await expect.element(card).toHaveFocus()
  await expect.element(button(/^Bold/)).toHaveAttribute('aria-pressed', 'true')
  await button('Next').click()

  await expect.element(button('Next')).toBeDisabled()
  await button(/^I'll choose the colours/).click()
  await button('Next').click()
  await expect.element(page.getByText('Question 4 of 4')).toBeVisible()
  expect(saved.map(({ colors }) => colors)).toEqual([['#FFE135', '#FF4F1F']])

  await button('No, thanks').click()
  await expect.element(card).not.toBeInTheDocument()
  await expect.element(page.getByRole('textbox')).toHaveFocus()
  expect(localStorage.getItem('kavrix.brief-questions-done.c')).toMatch(/^\d{4}-/)
})
