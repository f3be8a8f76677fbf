import { beforeEach, expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'

import {
  AssistantUploadsProvider,
  ConversationProvider,
  useConversationComposer,
} from '../../features/conversations/index.ts'
import type {
  BrandRecord,
  Conversation,
  Domain,
  OutgoingMessage,
} from '../../foundation/api/index.ts'
import { mountScreen } from '../../testing/mount-screen.tsx'
import { QuestionsDock } from './questions-dock.tsx'

/**
 * An advanced brief without a base project is what makes the questions necessary; its bold family
 * is expected to be preselected later.
 */
const brief = { goal: 'EDIT', level: 'advanced', editStyle: { family: 'bold' }, media: [] }
const thread = {
  conversationId: 'c',
  messages: [{ messageId: 'plan', role: 'ASSISTANT', parts: [{ type: 'brief', brief }] }],
  resources: [],
} as unknown as Conversation
/**
 * With this one earlier edit on offer, the question about earlier work comes first.
 */
const earlierEdit = {
  projectId: 'tour',
  title: 'Studio tour',
  headRevision: 3,
  originRunId: 'run',
  status: 'READY',
  createdAt: '2026-01-01T00:00:00Z',
}

/**
 * The run would end the questions before an edit, but the last message asks about the style, so
 * the card must still appear.
 */
const threadWithRun = {
  ...thread,
  conversationId: 'edited',
  messages: [
    { messageId: 'run', role: 'ASSISTANT', parts: [{ type: 'run', runId: 'run' }] },
    {
      messageId: 'style',
      role: 'ASSISTANT',
      parts: [{ type: 'choices', options: [{ label: 'Fun', reply: 'A fun one', family: 'fun' }] }],
    },
  ],
} as unknown as Conversation

function Screen({ thread }: { thread: Conversation }) {
  // The text area takes the composer's ref, so that the focus can be seen to return there when the
  // questions end.
  const { composerRef } = useConversationComposer()
  return (
    <>
      <QuestionsDock thread={thread} canAnswer />
      <textarea ref={composerRef} />
    </>
  )
}

function mountQuestions(asked = thread, brand: BrandRecord | null = null) {
  const saved: BrandRecord[] = []
  const sent: OutgoingMessage[] = []
  const assistant = {
    get: async () => asked,
    sendMessage: async (_id: string, message: OutgoingMessage) => {
      sent.push(message)
      // The promise never settles, so the reply stays under way and no answer of the assistant
      // changes the screen.
      return new Promise(() => {})
    },
    getBrand: async () => brand,
    // The comma expression records the brand and then returns it, as if the service had accepted
    // it unchanged.
    saveBrand: async (record: BrandRecord) => (saved.push(record), record),
  }
  const domain = {
    getAssistantContext: () => assistant,
    getMediaContext: () => ({}),
    getProjectsContext: () => ({ list: async () => ({ projects: [earlierEdit] }) }),
  } as unknown as Domain
  mountScreen(
    <AssistantUploadsProvider>
      <ConversationProvider conversationId={asked.conversationId}>
        <Screen thread={asked} />
      </ConversationProvider>
    </AssistantUploadsProvider>,
    domain,
  )
  return { saved, sent }
}

const card = page.getByTestId('chat-question')
const button = (name: string | RegExp) => page.getByRole('button', { name })

// Only storage is emptied. The steps and refusals held in module memory survive from test to test,
// which is why each test uses a conversation id of its own.
beforeEach(() => localStorage.clear())

test('the questions follow what is picked, keep the keyboard in place and end for good', async () => {
  const { saved } = mountQuestions()
  // The earlier edit is preselected, which leaves only that question and the one about resources.
  await expect.element(page.getByText('Question 1 of 2')).toBeVisible()
  await expect.element(button(/^Studio tour/)).toHaveAttribute('aria-pressed', 'true')
  await button(/^New style/).click()
  // Declining the earlier edit adds the style and the brand, so the count grows from two to four.
  await expect.element(page.getByText('Question 1 of 4')).toBeVisible()

  // The focus has to stay on the clicked option for a single Tab to reach the button that moves
  // on.
  await userEvent.keyboard('{Tab}{Enter}')
  await expect.element(card).toHaveAccessibleName("Pick your video's style")
  await expect.element(card).toHaveFocus()
  await expect.element(button(/^Bold/)).toHaveAttribute('aria-pressed', 'true')
  await button('Next').click()

  // Unlike the steps before it, the brand question starts without an answer, so it cannot be
  // passed at once.
  await expect.element(button('Next')).toBeDisabled()
  await button(/^I'll choose the colours/).click()
  await button('Next').click()
  await expect.element(page.getByText('Question 4 of 4')).toBeVisible()
  // Choosing one's own colours saves exactly one brand, with the two colours offered at the start.
  expect(saved.map(({ colors }) => colors)).toEqual([['#FFE135', '#FF4F1F']])

  await button('No, thanks').click()
  await expect.element(card).not.toBeInTheDocument()
  await expect.element(page.getByRole('textbox')).toHaveFocus()
  // The stored value is an ISO time, of which only the leading year is checked.
  expect(localStorage.getItem('kavrix.brief-questions-done.c')).toMatch(/^\d{4}-/)
})

test('who lets the assistant choose saves no brand, and has none for this chat', async () => {
  const { saved } = mountQuestions({ ...thread, conversationId: 'plain' })
  await button(/^New style/).click()
  await button('Next').click()
  await button('Next').click()
  // Read anew at each call, because the entry is expected to appear and later to vanish.
  const isLeftOut = () => localStorage.getItem('kavrix.brand-left-out.plain') !== null
  await button(/^No, you choose/).click()
  await button('Next').click()
  await expect.element(page.getByText('Question 4 of 4')).toBeVisible()
  expect([saved, isLeftOut()]).toEqual([[], true])

  // Going back and choosing colours must undo the refusal as well as save a brand.
  await button('Back').click()
  await button(/^I'll choose the colours/).click()
  await button('Next').click()
  await expect.element(page.getByText('Question 4 of 4')).toBeVisible()
  expect([saved.length, isLeftOut()]).toEqual([1, false])
})

test('a saved brand is shown to whoever has something, and is enough', async () => {
  const links = [{ url: 'https://koala.test', kind: 'web' as const }]
  const brand = { colors: [], logo: 'logo', document: null, references: [], links }
  // The brand record holds only the logo's id; its file name is found in this entry, which must be
  // there before the screen mounts.
  localStorage.setItem('kavrix.brand-files', '{"logo":{"name":"Koala.png","thumbnailUrl":null}}')
  const { saved } = mountQuestions({ ...thread, conversationId: 'branded' }, brand)
  await button(/^New style/).click()
  await button('Next').click()
  await button('Next').click()
  await button(/^Yes, I have something/).click()
  // The text of the list's entries is compared without a separator: first the logo's file name,
  // then the link reduced to its host.
  await expect
    .element(page.getByRole('list', { name: 'My brand' }))
    .toHaveTextContent('Koala.pngkoala.test')
  await button('Next').click()
  await expect.element(page.getByText('Question 4 of 4')).toBeVisible()
  // Moving on without a change saves the brand once, with the same content.
  expect(saved).toEqual([brand])
})

test('after a run, a question about the style is still answered with a picture', async () => {
  const { sent } = mountQuestions(threadWithRun)
  await expect.element(card).toHaveAccessibleName("Pick your video's style")
  await button(/^Fun/).click()
  await expect.element(button(/^Fun/)).toHaveAttribute('aria-pressed', 'true')
  // What goes out is the reply that belongs to the option, "A fun one", and not its label "Fun".
  expect(sent).toMatchObject([{ parts: [{ text: 'A fun one' }] }])
})
