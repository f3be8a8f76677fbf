import { writeFile } from 'node:fs/promises'

import { temporaryFolder } from '@kavrix/desktop-media/testing'
import { expect, test } from 'vitest'

import { openObjectStore } from '../storage/object-store.ts'
import { openRecordStore } from '../store/record-store.ts'
import { deletedProjectsIn, removeDeletedProjects } from './deleted-projects.ts'

test('documents of deleted projects go at the next start, and no others', async () => {
  const folder = await temporaryFolder()
  const store = await openRecordStore(folder)
  const objects = await openObjectStore(folder, store, () => Promise.reject(new Error('unused')))
  const pathOf = (projectId: string) => `documents/projects/someone/${projectId}/revision-1.json`
  for (const projectId of ['deleted', 'kept']) {
    await objects.create(pathOf(projectId), 'application/json', (file) => writeFile(file, '{}'))
  }
  deletedProjectsIn(store).put('deleted', { projectId: 'deleted' } as never)

  await removeDeletedProjects(store, objects)
  expect(['deleted', 'kept'].map((id) => objects.get(pathOf(id)) !== undefined)).toEqual([
    false,
    true,
  ])
  expect(deletedProjectsIn(store).all()).toEqual([])
})
