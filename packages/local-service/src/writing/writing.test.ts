import { postSuggestionSchema, projectsPageSchema } from '@kavrix/service-records'
import { expect, test } from 'vitest'

import { startTestService } from '../testing/test-service.ts'

test('texts for a post are taken from what is said in it', async () => {
  await using service = await startTestService()
  const { ask } = await service.signIn()
  const { projects } = await ask(projectsPageSchema, 'GET', 'projects?limit=100')
  const { projectId } = projects.find(({ title }) => title === 'The one-euro breakfast')!
  const path = `assistant/projects/${projectId}/revisions/1/post-suggestion`
  expect(await ask(postSuggestionSchema, 'PUT', path)).toMatchObject({
    status: 'READY',
    tiktok: { caption: 'The one-euro breakfast\nBreakfast for 1 euro?' },
  })
})
