import { expect, test } from 'vitest'

import { openTestChat } from '../../testing/test-chat.ts'
import { startTestService } from '../../testing/test-service.ts'

test('two shapes of a clip that are to have the same one become a single clip, for one price', async () => {
  await using service = await startTestService()
  const { say, run, latest } = await openTestChat(await service.signIn())
  await say('1 clip')
  await run()
  await say('Also make the first one square, and keep the vertical one')
  await run()

  const text = await say('Now make them all horizontal')
  expect(text).toMatch(/only one.*costs 10 credits/)
  expect((await latest('brief')).brief.outputs).toBe(1)
  expect((await run()).projectIds).toHaveLength(1)
  expect(await say('Make them all square')).toMatch(/back. It costs nothing/)
})
