import { expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'

import {
  AssistantUploadsProvider,
  ConversationProvider,
} from '../../../features/conversations/index.ts'
import {
  type AgentBrief,
  ApiError,
  type Conversation,
  type Domain,
} from '../../../foundation/api/index.ts'
import { mountScreen } from '../../../testing/mount-screen.tsx'
import { setPriorProjectPick } from '../prior/index.ts'
import { BriefCard } from './brief-card.tsx'

const BRIEF: AgentBrief = {
  goal: 'EDIT',
  request: 'Edit it',
  format: { aspect: '9:16' },
  outputs: 1,
  language: 'en',
  platforms: [],
  media: [],
  tier: 'standard',
  level: 'advanced',
}
const KOALA = { summary: undefined, colors: ['#FF0000'], logo: 'koala' }
const TAPIR = { summary: null, colors: ['#0000FF'], logo: 'tapir', hasBrandAssets: true }
const EDIT = { projectId: 'tour', headRevision: 3, originRunId: 'run', status: 'READY' }

const logo = (name: string) => page.getByRole('img', { name })

/** The last customer's brand is the tapir, and an earlier edit was made for the koala. */
function mountCard(conversationId: string, brief: AgentBrief, ...earlier: object[]) {
  const start = vi.fn(async (_id: string, _messageId: string, _brief?: AgentBrief) => {
    throw new Error('Nothing is made here')
  })
  const messages = [...earlier, { type: 'brief', brief }].map((part, at) => ({
    messageId: String(at),
    role: 'ASSISTANT',
    parts: [part],
  }))
  const thread = { conversationId, messages, resources: [] } as unknown as Conversation
  const pictureOf = async (mediaId: string) => ({
    mediaId,
    name: mediaId,
    status: 'READY',
    contentKind: 'IMAGE',
    posterUrl: 'data:image/gif;base64,R0lGODlhAQABAAAAACw=',
  })
  const run = { brief: { ...BRIEF, style: KOALA } }
  const getRun = vi
    .fn(async () => run)
    .mockRejectedValueOnce(new ApiError({ status: 0, code: 'network' }))
  const domain = {
    getAssistantContext: () => ({ get: async () => thread, getBrand: async () => null, start }),
    getMediaContext: () => ({ get: pictureOf }),
    getProjectsContext: () => ({ list: async () => ({ projects: [EDIT] }) }),
    getAgentRunsContext: () => ({ estimate: async () => ({}), get: getRun }),
  } as unknown as Domain
  mountScreen(
    <AssistantUploadsProvider>
      <ConversationProvider conversationId={conversationId}>
        <BriefCard
          brief={brief}
          savedStyle={TAPIR}
          thread={thread}
          messageId={messages.at(-1)!.messageId}
          isOpen
        />
      </ConversationProvider>
    </AssistantUploadsProvider>,
    domain,
  )
  return {
    start: async (name: string) => {
      await page.getByRole('button', { name }).click()
      await expect.poll(() => start).toHaveBeenCalled()
      return start.mock.calls[0]![2]
    },
  }
}

test('a change shows the brand that it keeps before anybody pays, and the saved one leaves that alone', async () => {
  const { start } = mountCard(
    'change',
    { ...BRIEF, style: KOALA },
    { type: 'brief', brief: BRIEF },
    { type: 'run', runId: 'run' },
  )
  await expect.element(logo('koala')).toBeVisible()
  await expect.element(logo('tapir')).not.toBeInTheDocument()
  // Nor does it follow the newest edit, which may be another customer's.
  expect(await start('Yes, go ahead')).toBeUndefined()
})

const prior = { projectId: EDIT.projectId, revision: EDIT.headRevision }
const NAMED = { ...BRIEF, style: KOALA, refs: { priorProject: prior } }

test.each([
  ['selected before anybody looked', BRIEF, { kind: 'last' }, 'tapir'],
  ['picked', BRIEF, { kind: 'picked', prior }, 'koala'],
  ['named', NAMED, { kind: 'last' }, 'koala'],
] as const)(
  'an edit like one that was %s has the right brand, also where that is only told later',
  async (how, brief, pick, brand) => {
    setPriorProjectPick(how, pick)
    const { start } = mountCard(how, brief)
    await expect.element(logo(brand)).toBeVisible()
    expect((await start('Start')) ?? brief).toMatchObject({
      style: { logo: brand },
      refs: { priorProject: prior },
    })
  },
)

test('whoever then wants a new style has the saved brand again', async () => {
  setPriorProjectPick('new', { kind: 'none' })
  const { start } = mountCard('new', NAMED)
  await expect.element(logo('tapir')).toBeVisible()
  expect(await start('Start')).toMatchObject({ style: { logo: 'tapir' }, refs: undefined })
})
