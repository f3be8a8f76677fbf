import {
  type AgentBrief,
  agentRunSchema,
  conversationAnswerSchema,
  mediaLibraryPageSchema,
  openPlanIn,
  startedRunSchema,
} from '@kavrix/service-records'
import { afterAll, beforeAll, expect, test } from 'vitest'

import { startTestService, type TestClient, type TestService } from '../testing/test-service.ts'

let service: TestService
let client: TestClient
let conversation: string
let plan: { messageId: string; brief: AgentBrief }

/** The open plan, as the page reads it */
async function planShown() {
  const { messages } = await client.ask(conversationAnswerSchema, 'GET', conversation)
  const open = openPlanIn(messages!)
  const part = open?.parts.find(({ type }) => type === 'brief')
  return part?.type === 'brief' ? { messageId: open!.messageId, brief: part.brief } : undefined
}

const write = (clientMessageId: string, message: object) =>
  client.outcome('POST', `${conversation}/messages`, { clientMessageId, ...message })

beforeAll(async () => {
  service = await startTestService()
  client = await service.signIn()
  const opened = await client.ask(conversationAnswerSchema, 'POST', 'assistant/conversations')
  conversation = `assistant/conversations/${opened.conversationId}`
  const { media } = await client.ask(mediaLibraryPageSchema, 'GET', 'media?contentKind=VIDEO')
  const film = { type: 'media', mediaIds: [media[0]!.mediaId] }
  await write('first', { parts: [film, { type: 'text', text: '2 clips' }] })
  plan = (await planShown())!
})
afterAll(() => service[Symbol.asyncDispose]())

const ENDLESS = Array(1_000_000).fill('x')

const HARMLESS: Record<string, unknown> = {
  refs: { links: 'everywhere' },
  style: { colors: [{}] },
  editStyle: { family: ['bold'] },
  former: [{ projectId: 7 }],
  level: 9,
  isOrdered: 'yes',
  results: ENDLESS,
  others: [null],
  shows: { title: 'The cat' },
  refused: ENDLESS,
  unheardOf: ENDLESS,
}
const REFUSED: Record<string, unknown> = {
  goal: 'FAME',
  request: null,
  format: { aspect: '4:3' },
  outputs: 51,
  language: {},
  platforms: ENDLESS,
  media: ENDLESS,
  tier: undefined,
  baseProject: 'the last one',
  resources: [{ mediaId: 'm', note: {} }],
  clips: ENDLESS.map(() => ({ becomes: 'new' })),
}

test.each([
  ...Object.entries(HARMLESS).map(([name, value]) => [name, value, '200'] as const),
  ...Object.entries(REFUSED).map(
    ([name, value]) => [name, value, '400 InvalidAgentBriefException'] as const,
  ),
])(
  'a plan whose %s nobody can have chosen spoils no conversation',
  async (name, value, outcome) => {
    const brief = { ...plan.brief, [name]: value }
    expect(await client.outcome('POST', 'agentruns/estimate', { brief })).toBe(outcome)
    const parts = [{ type: 'text', text: 'Thanks' }]
    expect(await write(name, { parts, plan: { ...plan, brief } })).toBe('200')
    expect((await planShown())?.messageId).toBe(plan.messageId)
  },
)

test('a plan starts without what nobody can read of it', async () => {
  const start = `${conversation}/messages/${plan.messageId}/start`
  const brief = { ...plan.brief, ...HARMLESS }
  const { runId } = await client.ask(startedRunSchema, 'POST', start, { brief })
  const run = await client.ask(agentRunSchema, 'GET', `agentruns/${runId}`)
  expect(run.brief).not.toHaveProperty('unheardOf')
  const { messages } = await client.ask(conversationAnswerSchema, 'GET', conversation)
  const shown = messages!.find(({ messageId }) => messageId === plan.messageId)
  expect(shown?.parts.map(({ type }) => type)).toContain('brief')
})
