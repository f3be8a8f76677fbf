import { collectionsPageSchema, folderSchema, foldersSchema } from '@kavrix/service-records'
import { expect, test } from 'vitest'

import { startTestService, type TestClient, type TestService } from '../testing/test-service.ts'

type SeenEvent = { id: number; type: string; version: number }

const EVENT_PATTERN = /id: (\d+)\nevent: (.+)\ndata: \{"version":(\d+).*\}\n\n/

/** The first event of a new stream. */
async function nextEvent(
  { address }: TestService,
  { accessToken }: TestClient,
  { lastEventId, onOpen }: { lastEventId?: number; onOpen?: () => Promise<unknown> },
): Promise<SeenEvent> {
  const headers = {
    authorization: `Bearer ${accessToken}`,
    ...(lastEventId && { 'last-event-id': String(lastEventId) }),
  }
  const response = await fetch(`${address}/api/users/me/events`, { headers })
  const opened = onOpen?.()
  let text = ''
  for await (const piece of response.body!.pipeThrough(new TextDecoderStream())) {
    text += piece
    if (EVENT_PATTERN.test(text)) break
  }
  await opened
  const [, id, type, version] = EVENT_PATTERN.exec(text) ?? []
  return { id: Number(id), type: type!, version: Number(version) }
}

test('a stream tells what changes, and what was missed since the last event', async () => {
  await using service = await startTestService()
  const client = await service.signIn()
  const { folderId } = await client.ask(folderSchema, 'POST', 'folders', { name: 'Old' })
  const { collections } = await client.ask(collectionsPageSchema, 'GET', 'collections')
  const file = (id: string | null) =>
    client.outcome('PATCH', `collections/${collections[0]!.collectionId}`, { folderId: id })

  const seen = await nextEvent(service, client, { onOpen: () => file(folderId) })
  expect(seen.type).toBe('collection.updated')
  await file(null)
  const missed = await nextEvent(service, client, { lastEventId: seen.id })
  expect(missed.version).toBeGreaterThan(seen.version)
})

test('versions grow across a restart, and nothing kept is lost', async () => {
  const first = await startTestService()
  const client = await first.signIn()
  const folder = await client.ask(folderSchema, 'POST', 'folders', { name: 'Kept' })
  const publish =
    ({ control }: TestService) =>
    () =>
      control('events', { email: 'sam@kavrix.test', type: 'credits.changed', data: {} })
  const before = await nextEvent(first, client, { onOpen: publish(first) })
  await first.service.stop()

  await using second = await startTestService(first.folder)
  const { id: lastEventId } = before
  const after = await nextEvent(second, client, { lastEventId, onOpen: publish(second) })
  expect(after.version).toBeGreaterThan(before.version)
  const { folders } = await (await second.signIn()).ask(foldersSchema, 'GET', 'folders')
  expect(folders).toContainEqual(folder)
})
