import { setTimeout as sleep } from 'node:timers/promises'

import {
  agentRunSchema,
  conversationAnswerSchema,
  mediaLibraryPageSchema,
  parseUserEvent,
  projectRenderSchema,
  projectsPageSchema,
  scheduledPublicationsSchema,
  startedRunSchema,
  userEventBodySchemas,
} from '@kavrix/service-records'
import { expect, test } from 'vitest'

import { startTestService, type TestClient, type TestService } from '../testing/test-service.ts'

/** Makes something of every kind that the service tells of. */
async function changeEverything({ ask, outcome }: TestClient): Promise<void> {
  const { media } = await ask(mediaLibraryPageSchema, 'GET', 'media?contentKind=VIDEO&limit=1')
  const { mediaId } = media[0]!
  await outcome('POST', `media/${mediaId}/transcript`)
  await outcome('DELETE', 'socials/networks/oauth/tiktok')

  const calendar = await ask(scheduledPublicationsSchema, 'GET', 'socials/publications')
  const planned = calendar.schedulePublications.find(({ status }) => status === 'PENDING')!
  await outcome('DELETE', `socials/publications/${planned.id}`)

  const { projects } = await ask(projectsPageSchema, 'GET', 'projects?limit=1')
  const renders = `projects/${projects[0]!.projectId}/renders`
  const order = { revision: 1, fps: 30 }
  let render = await ask(projectRenderSchema, 'POST', renders, order)
  while (render.status === 'QUEUED') {
    await sleep(10)
    render = await ask(projectRenderSchema, 'GET', `${renders}/${render.id}`)
  }

  const opened = await ask(conversationAnswerSchema, 'POST', 'assistant/conversations')
  const path = `assistant/conversations/${opened.conversationId}`
  const parts = [
    { type: 'media', mediaIds: [mediaId] },
    { type: 'text', text: 'One clip' },
  ]
  await outcome('POST', `${path}/messages`, { clientMessageId: 'one', parts })
  const { messages } = await ask(conversationAnswerSchema, 'GET', path)
  const brief = `${path}/messages/${messages!.at(-1)!.messageId}`
  const { runId } = await ask(startedRunSchema, 'POST', `${brief}/start`)
  let run = await ask(agentRunSchema, 'GET', `agentruns/${runId}`)
  while (run.finishedAt === null) {
    await sleep(20)
    run = await ask(agentRunSchema, 'GET', `agentruns/${runId}`)
  }
}

/** Everything that was told since the account was made. */
async function allEvents({ address, control }: TestService, { accessToken }: TestClient) {
  const headers = { authorization: `Bearer ${accessToken}`, 'last-event-id': '1' }
  const stream = await fetch(`${address}/api/users/me/events`, { headers })
  await control('end-streams')
  const events = (await stream.text()).matchAll(/id: (.+)\nevent: (.+)\ndata: (.+)\n\n/g)
  return [...events].map(([, id, event, data]) => ({ id, event: event!, data: data! }))
}

test('the page can read every kind of event that the service sends', async () => {
  await using service = await startTestService()
  const client = await service.signIn()
  await changeEverything(client)
  const events = await allEvents(service, client)
  const unreadable = events.filter((event) => parseUserEvent(event).kind !== 'event')
  expect(unreadable).toEqual([])
  const kinds = new Set(events.map(({ event }) => event))
  expect([...kinds].toSorted()).toEqual(Object.keys(userEventBodySchemas).toSorted())
})
