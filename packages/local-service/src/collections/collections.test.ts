import { expect, test } from 'vitest'

import { collectionsPageSchema, projectsPageSchema } from '@kavrix/service-records'
import { beginUpload, testVideo } from '../testing/test-media.ts'
import { startTestService } from '../testing/test-service.ts'

test('a clip that could not be cut leaves no project behind', async () => {
  await using service = await startTestService()
  const { ask, ...client } = await service.signIn()
  const { collections } = await ask(collectionsPageSchema, 'GET', 'collections')
  const { collectionId } = collections[0]!
  const projectsInside = async () => {
    const path = `projects?limit=100&collectionId=${collectionId}`
    const { projects } = await ask(projectsPageSchema, 'GET', path)
    return projects.map(({ projectId }) => projectId)
  }
  const before = await projectsInside()

  const { media } = await beginUpload({ ask, ...client }, await testVideo(4))
  const clip = { mediaId: media.mediaId, startMs: 0, endMs: 2_000 }
  expect(await client.outcome('POST', `collections/${collectionId}/clips`, clip)).toMatch(/^[45]/)
  expect(await projectsInside()).toEqual(before)
})
