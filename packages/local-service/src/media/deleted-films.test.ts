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

  for (const [text, answer] of [
    ['Make them square', /^“.+” and “.+” stay as they are: their film was/],
    ['Put the first and the last one together', /“.+” and “.+” stay as they are/],
    ['Make the first one shorter', /“[^“]+” stays as it is/],
    ['Take the first one out', /^I've taken “[^“]+” out/],
  ] as const) {
    await write({ parts: [{ type: 'text', text }] })
    expect((await latest('text'))?.text).toMatch(answer)
  }
})
