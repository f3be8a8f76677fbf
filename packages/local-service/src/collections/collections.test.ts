import {
  collectionsPageSchema,
  folderSchema,
  mediaLibraryPageSchema,
  projectSchema,
  projectsPageSchema,
} from '@kavrix/service-records'
import { expect, test } from 'vitest'
import { z } from 'zod/mini'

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

test('a clip that its owner does not name is called by what is said in it', async () => {
  await using service = await startTestService()
  const { ask } = await service.signIn()
  const { collections } = await ask(collectionsPageSchema, 'GET', 'collections')
  const { media } = await ask(mediaLibraryPageSchema, 'GET', 'media?contentKind=VIDEO')
  const source = media.find(({ fileName }) => fileName === 'lisbon-street-food.mp4')!
  const path = `collections/${collections[0]!.collectionId}/clips`
  const range = { mediaId: source.mediaId, startMs: 3_000, endMs: 9_000 }
  const { projectId } = await ask(z.pick(projectSchema, { projectId: true }), 'POST', path, range)
  const { title } = await ask(projectSchema, 'GET', `projects/${projectId}`)
  expect(title).toBe('Breakfast for 1 euro?')
})

test('filing a project, looking at it and deleting its folder leave its date', async () => {
  await using service = await startTestService()
  const { ask, outcome } = await service.signIn()
  const datesOf = async () => {
    const { collections } = await ask(collectionsPageSchema, 'GET', 'collections')
    return collections.map(({ collectionId, updatedAt }) => ({ collectionId, updatedAt }))
  }
  const before = await datesOf()
  const { folderId } = await ask(folderSchema, 'POST', 'folders', { name: 'Old' })
  for (const { collectionId } of before) {
    expect(await outcome('PATCH', `collections/${collectionId}`, { folderId })).toBe('200')
    expect(await outcome('POST', `collections/${collectionId}/viewed`)).toBe('204')
  }
  expect(await datesOf()).toEqual(before)
  expect(await outcome('DELETE', `folders/${folderId}`)).toBe('204')
  expect(await datesOf()).toEqual(before)
})
