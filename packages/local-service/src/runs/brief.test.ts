import {
  type AgentBrief,
  type Aspect,
  levelEstimatesSchema,
  projectsPageSchema,
} from '@kavrix/service-records'
import { afterAll, beforeAll, expect, test } from 'vitest'

import { openTestChat } from '../testing/test-chat.ts'
import { beginUpload, silentVideo } from '../testing/test-media.ts'
import { startTestService, type TestClient, type TestService } from '../testing/test-service.ts'

let service: TestService
let client: TestClient
let chat: Awaited<ReturnType<typeof openTestChat>>

beforeAll(async () => {
  service = await startTestService()
  client = await service.signIn()
  chat = await openTestChat(client)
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
const REFUSED: [string, unknown][] = [
  ['goal', 'FAME'],
  ['request', null],
  ['request', '3 clips\n'.repeat(100_000)],
  ['format', { aspect: '4:3' }],
  ['outputs', 51],
  ['language', {}],
  ['platforms', ENDLESS],
  ['media', ENDLESS],
  ['tier', undefined],
  ['baseProject', 'the last one'],
  ['resources', [{ mediaId: 'm', note: {} }]],
  ['clips', ENDLESS],
  ['clips', [{ becomes: 'joined', joins: [{ title: '', parts: [], sought: 1e9 }] }]],
]

test.each([
  ...Object.entries(HARMLESS).map(([name, value]) => [name, value, '200'] as const),
  ...REFUSED.map((entry) => [...entry, '400 InvalidAgentBriefException'] as const),
])(
  'a plan whose %s nobody can have chosen spoils no conversation',
  async (name, value, outcome) => {
    const { write, latest, plan } = chat
    const brief = { ...plan.brief, [name]: value }
    expect(await client.outcome('POST', 'agentruns/estimate', { brief })).toBe(outcome)
    const parts = [{ type: 'text', text: 'Thanks' }]
    expect(await write({ parts, plan: { ...plan, brief } })).toBe('200')
    expect((await latest('brief'))?.messageId).toBe(plan.messageId)
  },
)

test('a plan starts without what nobody can read of it', async () => {
  const { start, plan, latest } = await openTestChat(client)
  const run = await start({ ...plan.brief, ...HARMLESS })
  expect((await run()).brief).toMatchObject({ request: plan.brief.request, outputs: 2 })
  expect((await latest('brief'))?.messageId).toBe(plan.messageId)
})

const priceOf = async (brief: AgentBrief) =>
  (await client.ask(levelEstimatesSchema, 'POST', 'agentruns/estimate', { brief })).basic

test('the price of a plan tells nothing of the videos of others', async () => {
  const { brief } = chat.plan
  const other = await service.signIn('mia@kavrix.test')
  const { media } = await beginUpload(other, await silentVideo(5))
  const [theirs, nobodys] = [media.mediaId, 'nowhere'].map((id) => ({ ...brief, media: [id] }))
  expect(await priceOf(theirs!)).toEqual(await priceOf(nobodys!))
})

test('clips of others that a plan names before its own change nothing of its price', async () => {
  const { start, plan } = await openTestChat(client)
  const run = await start(plan.brief)
  await expect.poll(async () => (await run()).status).toBe('SUCCEEDED')
  const { projectIds, brief } = await run()
  const other = await service.signIn('mia@kavrix.test')
  const { projects } = await other.ask(projectsPageSchema, 'GET', 'projects')
  const theirs = projects.map(({ projectId }) => ({ projectId, becomes: 'kept' as const }))
  const pricesIn = async (aspect: Aspect) => {
    const own = projectIds.map((projectId) => ({ projectId, becomes: 'changed' as const, aspect }))
    const plans = [own, [...theirs, ...own]].map((clips) => ({
      ...brief,
      results: undefined,
      clips,
    }))
    const prices = await Promise.all(plans.map(priceOf))
    return prices.map((price) => price?.creditsExpected)
  }
  // Nobody pays twice for the same.
  expect(await pricesIn(brief.format.aspect)).toEqual([0, 0])
  expect(await pricesIn('1:1')).toEqual([20, 20])
})
