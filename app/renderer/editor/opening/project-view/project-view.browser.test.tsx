/*
 * Mounts the project route over a faked domain and follows it to its final address. The first two
 * rows pass through the message and its editor link, the third is redirected without a click.
 */
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'

import type { Domain } from '../../../foundation/api/index.ts'
import { mountScreen } from '../../../testing/mount-screen.tsx'
import { ProjectRoute } from './index.ts'

test.each([
  [null, undefined, '/editor/recap'],
  ['run', { kind: 'API' }, '/editor/recap'],
  ['run', { kind: 'CONVERSATION', id: 'chat' }, '/assistant/chat/results?clip=recap'],
])('a project of the run %s by %j leads to %s', async (originRunId, origin, address) => {
  // Only the two contexts that the route reads are faked, hence the cast.
  const domain = {
    getProjectsContext: () => ({ get: async () => ({ projectId: 'recap', originRunId }) }),
    getAgentRunsContext: () => ({ get: async () => ({ origin }) }),
  } as unknown as Domain
  const place = { path: '/projects/:projectId', address: '/projects/recap' }
  const { router } = mountScreen(<ProjectRoute />, domain, place)
  if (address.startsWith('/editor'))
    await page.getByRole('link', { name: 'Open in the editor' }).click()
  const shown = () => router.state.location.pathname + router.state.location.search
  // Polled, because two queries have to settle before the redirect.
  await expect.poll(shown).toBe(address)
})
