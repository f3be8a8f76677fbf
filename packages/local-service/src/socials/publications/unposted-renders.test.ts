import { readFile, writeFile } from 'node:fs/promises'

import { temporaryFolder } from '@kavrix/desktop-media/testing'
import { expect, test } from 'vitest'

import { openObjectStore } from '../../storage/object-store.ts'
import { openRecordStore } from '../../store/record-store.ts'
import { removeUnpostedRenders } from './unposted-renders.ts'

test('of a deleted project’s renders only those stay that a post shows or will send', async () => {
  const folder = await temporaryFolder()
  const store = await openRecordStore(folder)
  const objects = await openObjectStore(folder, store, () => Promise.reject(new Error('unused')))
  store.table('projects').put('kept', {})
  const files = new Map<string, string>()
  for (const [id, projectId, status] of [
    ['of-project', 'kept'],
    ['unposted', 'deleted'],
    ['cancelled', 'deleted', 'CANCELLED'],
    ['planned', 'deleted', 'PENDING'],
    ['posted', 'deleted', 'SUCCEEDED'],
  ]) {
    const video = `media/renders/someone/${id}/video.mp4`
    files.set(
      id!,
      objects.fileOf(await objects.create(video, 'video/mp4', (file) => writeFile(file, ''))),
    )
    store.table('renders').put(id!, { id, projectId, video })
    if (status) store.table('publications').put(id!, { status, video })
  }
  store.table('renders').put('unfinished', { id: 'unfinished', projectId: 'deleted', video: null })

  await removeUnpostedRenders(store, objects)
  const left = ['of-project', 'planned', 'posted']
  expect(
    store
      .table<{ id: string }>('renders')
      .all()
      .map(({ id }) => id),
  ).toEqual(left)
  const found = await Promise.all(
    [...files].map(([id, file]) =>
      readFile(file).then(
        () => [id],
        () => [],
      ),
    ),
  )
  expect(found.flat()).toEqual(left)
})
