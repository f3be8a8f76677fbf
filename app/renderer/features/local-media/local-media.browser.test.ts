import type { DesktopMediaBridge } from '@kavrix/desktop-bridge'
import type { EditorDocument, MediaSource } from '@kavrix/editor-document'
import { image, project } from '@kavrix/editor-document/testing'
import { QueryClient } from '@tanstack/react-query'
import { expect, test, vi } from 'vitest'

import type { Domain } from '../../foundation/api/index.ts'
import { clipQueryKeys } from '../clip-documents/index.ts'
import { completeRevision, holdDocument } from './index.ts'

const local = (contentHash: string): MediaSource => ({ type: 'local', contentHash })

const showing = (assetId: string) => image(`sign-${assetId}`, 0, 1, { image: { assetId } })

/** A clip with pictures on it, one that was taken off again and one that a cut took out. */
function clipWith(ids: string[]) {
  const shown = project(Object.fromEntries(ids.map((id) => [id, [showing(id)]])))
  const layers = [{ id: 'cut', clips: [showing('cut')] }]
  const cutMaterial = { scenes: [], layers, ends: [], moments: [] }
  return {
    format: 'kavrix-editor',
    version: 1,
    project: { ...shown, timeline: { ...shown.timeline, cutMaterial } },
    media: [...ids, 'gone', 'cut'].map((id) => ({
      id,
      kind: 'image',
      source: local(`${id}-hash`),
    })),
  } as EditorDocument
}

type Fault = { isOnDisk?: boolean; isUnreadable?: boolean; isRefused?: boolean; ids?: string[] }

function setUp({ isOnDisk = true, isUnreadable, isRefused, ids = ['logo'] }: Fault = {}) {
  const cache = new QueryClient()
  cache.setQueryData(clipQueryKeys.project('clip'), { projectId: 'clip', headRevision: 1 })
  cache.setQueryData(clipQueryKeys.document('clip', 1), clipWith(ids))
  const createUploads = vi.fn(async ({ files }: { files: unknown[] }) => {
    if (isRefused) throw new Error('offline')
    const media = { mediaId: 'm', url: 'gs://bucket/logo.png' }
    return files.map(() => ({ alreadyUploaded: true, media }))
  })
  const domain = {
    getProjectsContext: () => ({}),
    getMediaContext: () => ({ createUploads }),
  } as unknown as Domain
  const urls = new Map(
    ids.map((id) => [`${id}-hash`, URL.createObjectURL(new Blob([id], { type: 'image/png' }))]),
  )
  const loseFile = (id: string) => URL.revokeObjectURL(urls.get(`${id}-hash`)!)
  if (isUnreadable) ids.forEach(loseFile)
  const fileOf = (hash: string) => ({ url: urls.get(hash), name: 'logo.png', sizeBytes: 4 })
  const library = {
    locate: async (hash: string) => (isOnDisk ? fileOf(hash) : null),
  } as unknown as DesktopMediaBridge
  const nameStoredMedia = vi.fn(async () => 2)
  const complete = (signal = new AbortController().signal) =>
    completeRevision({
      domain,
      cache,
      library,
      nameStoredMedia,
      signal,
      projectId: 'clip',
      revision: 1,
      onProgress() {},
    })
  return { complete, createUploads, loseFile, nameStoredMedia }
}

const STORED = new Map([
  ['logo-hash', { type: 'media-storage', contentHash: 'logo-hash', url: 'gs://bucket/logo.png' }],
])

test('what a clip shows is uploaded, and the new revision is made by whoever edits the clip', async () => {
  const { complete, createUploads, nameStoredMedia } = setUp()
  expect(await complete()).toEqual({ revision: 2 })
  expect(createUploads.mock.lastCall?.[0].files).toMatchObject([{ fileName: 'logo.png' }])
  expect(nameStoredMedia.mock.lastCall).toEqual([
    expect.objectContaining({ projectId: 'clip' }),
    STORED,
  ])

  const editor = vi.fn(async () => 3)
  const letGo = holdDocument('clip', editor)
  expect(await complete()).toEqual({ revision: 3 })
  letGo()
  expect(await complete()).toEqual({ revision: 2 })
  expect(editor).toHaveBeenCalledExactlyOnceWith(STORED)
})

test.each([
  ['a file that has gone', { isOnDisk: false }, 'media-unreadable'],
  ['a file that has gone when it is read', { isUnreadable: true }, 'media-unreadable'],
  ['a refused upload', { isRefused: true }, 'upload-failed'],
])('%s leaves the document as it was', async (_, fault, failure) => {
  const { complete, nameStoredMedia } = setUp(fault)
  expect(await complete()).toEqual({ failure })
  expect(nameStoredMedia).not.toHaveBeenCalled()
})

test('so does an upload that is stopped', async () => {
  const { complete, nameStoredMedia } = setUp()
  const stopping = new AbortController()
  const completed = complete(stopping.signal)
  stopping.abort()
  await expect(completed).rejects.toThrow('aborted')
  expect(nameStoredMedia).not.toHaveBeenCalled()
})

test('a project that does not take the place of its files is not rendered as it was', async () => {
  const { complete, nameStoredMedia } = setUp()
  nameStoredMedia.mockRejectedValueOnce(new Error('refused'))
  expect(await complete()).toEqual({ failure: 'not-saved' })
})

test('a file is read only when the one before has been sent', async () => {
  const { complete, createUploads, loseFile, nameStoredMedia } = setUp({ ids: ['logo', 'sign'] })
  createUploads.mockImplementationOnce(async () => {
    loseFile('sign')
    return [{ alreadyUploaded: true, media: { mediaId: 'm', url: 'gs://bucket/logo.png' } }]
  })
  expect(await complete()).toEqual({ failure: 'media-unreadable' })
  expect(createUploads).toHaveBeenCalledOnce()
  expect(nameStoredMedia).not.toHaveBeenCalled()
})
