import { expect, test } from 'vitest'

import { openTestChat } from '../testing/test-chat.ts'
import { startTestService } from '../testing/test-service.ts'

test('clips outlast their film, and a message about them is told why they stay as they are', async () => {
  await using service = await startTestService()
  const client = await service.signIn()
  const { start, write, latest, mediaId } = await openTestChat(client)
  const run = await start()
  await expect.poll(async () => (await run()).status).toBe('SUCCEEDED')
  await client.outcome('DELETE', `media/${mediaId}`)

  await write({ parts: [{ type: 'text', text: 'Make them square' }] })
  expect((await latest('text'))?.text).toMatch(/^“.+” and “.+” stay as they are: their film was/)
  await write({ parts: [{ type: 'text', text: 'Make the first one shorter' }] })
  expect((await latest('text'))?.text).toMatch(/^“[^“]+” stays as it is/)
})
