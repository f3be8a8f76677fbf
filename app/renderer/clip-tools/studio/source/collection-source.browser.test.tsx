import { expect, test } from 'vitest'
import { page } from 'vitest/browser'

import type { Domain } from '../../../foundation/api/index.ts'
import { mountScreen } from '../../../testing/mount-screen.tsx'
import { clipDocument, shot } from '../../testing/hook-clips.ts'
import { useCollectionSource } from './collection-source.ts'

const DOCUMENTS: Record<string, object> = {
  carrots: clipDocument({ main: [shot('a', 0, [0, 9])] }),
  pumpkins: clipDocument({ main: [shot('a', 0, [0, 9], { video: { assetId: 'other' } })] }),
}

function Sources({ clips }: { clips: string[] }) {
  return clips.map((clip) => <Source key={clip} clip={clip} />)
}

function Source({ clip }: { clip: string }) {
  const { data } = useCollectionSource('run', clip)
  return <p>{`${clip}: ${data?.media?.mediaId}`}</p>
}

function open(media: string[]): string[] {
  const read: string[] = []
  const readDocument = async (url: string) => (read.push(url), DOCUMENTS[url])
  mountScreen(<Sources clips={['carrots', 'pumpkins']} />, {
    getAgentRunsContext: () => ({ get: async () => ({ brief: { media, level: 'basic' } }) }),
    getMediaContext: () => ({ get: async (mediaId: string) => ({ mediaId }) }),
    getProjectsContext: () => ({
      get: async (projectId: string) => ({
        projectId,
        headRevision: 1,
        document: { url: projectId },
      }),
      readDocument,
    }),
  } as unknown as Domain)
  return read
}

test('of several videos, the source of a clip is the one that it is cut from', async () => {
  open(['film', 'other'])
  await expect.element(page.getByText('carrots: film')).toBeVisible()
  await expect.element(page.getByText('pumpkins: other')).toBeVisible()
})

test('with a single video no clip has to be read for it', async () => {
  const read = open(['film'])
  await expect.element(page.getByText('pumpkins: film')).toBeVisible()
  expect(read).toEqual([])
})
