import { expect, test } from 'vitest'

import type { RecordStore } from '../../store/record-store.ts'
import { picturesFor } from './pictures-shown.ts'

test('a finished clip gets its own pictures, and those that no run has finished with since they were sent', () => {
  const run = (status: string, mediaId: string, clip: string) => ({
    conversationId: 'chat',
    status,
    createdAt: '2027-01-02',
    brief: { resources: [{ mediaId }] },
    projectIds: [clip],
    resources: [{ mediaId, used: true, piece: 0 }],
  })
  const runs = [
    run('SUCCEEDED', 'boat', 'first'),
    run('SUCCEEDED', 'sea', 'second'),
    run('CANCELLED', 'bridge', 'third'),
    run('SUCCEEDED', 'sent again', 'third'),
  ]
  const sent = { resources: [{ mediaId: 'sent again', addedAt: '2027-01-03' }] }
  const store = { table: () => ({ all: () => runs, get: () => sent }) } as unknown as RecordStore
  const pictures = ['boat', 'sea', 'bridge', 'sent again']
  const resources = pictures.map((mediaId) => ({ mediaId }))
  const picturesOf = (becomes: 'changed' | 'kept') =>
    picturesFor(store, 'chat', { clips: [{ projectId: 'first', becomes }], resources }).map(
      ({ mediaId }) => mediaId,
    )
  expect(picturesOf('changed')).toEqual(['boat', 'bridge', 'sent again'])
  expect(picturesOf('kept')).toEqual(pictures)
})
