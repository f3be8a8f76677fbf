/*
 * Runs sendUsedFiles against a query cache, a media service and a desktop library that are all
 * made up here, with the file contents behind blob URLs. setUp builds these from a Case and hands
 * back a function that sends, the upload mock and a way to make a file unreadable. The tests check
 * which files are offered for upload, which failure reason comes back, that an abort rejects
 * instead, and that files are read one at a time.
 */
import type { DesktopMediaBridge } from '@kavrix/desktop-bridge'
import type { EditorDocument, MediaSource } from '@kavrix/editor-document'
import { image, project } from '@kavrix/editor-document/testing'
import { QueryClient } from '@tanstack/react-query'
import { expect, test, vi } from 'vitest'

import type { Domain } from '../../foundation/api/index.ts'
import { hashFileContent } from '../../foundation/file-hashing/index.ts'
import { clipQueryKeys } from '../clip-documents/index.ts'
import { sendUsedFiles } from './index.ts'

/**
 * A file's content is its own id as text unless a case gives other content, so its hash can be
 * worked out from the id alone.
 */
const hashOf = (id: string) => hashFileContent(new Blob([id]))

const showing = (assetId: string) => image(`sign-${assetId}`, 0, 1, { image: { assetId } })

/** A clip with pictures on it, one that was taken off again and one that a cut took out. */
async function clipWith(ids: string[]) {
  const shown = project(Object.fromEntries(ids.map((id) => [id, [showing(id)]])))
  const layers = [{ id: 'cut', clips: [showing('cut')] }]
  // The id 'cut' stands in the project only here. usedFilesOf leaves cutMaterial out before it
  // searches for ids, so this picture must not be sent.
  const cutMaterial = { scenes: [], layers, ends: [], moments: [] }
  // All media are local and have a hash, 'gone' and 'cut' included, so nothing but the search for
  // their ids keeps those two from being sent.
  const mediumOf = async (id: string) => {
    const source: MediaSource = { type: 'local', contentHash: await hashOf(id) }
    return { id, kind: 'image', source }
  }
  return {
    format: 'kavrix-editor',
    version: 1,
    project: { ...shown, timeline: { ...shown.timeline, cutMaterial } },
    media: await Promise.all([...ids, 'gone', 'cut'].map(mediumOf)),
  } as EditorDocument
}

type Case = {
  ids?: string[]
  isOnDisk?: boolean
  isUnreadable?: boolean
  /** The file is another one by now. */
  content?: string
  isRefused?: boolean
  /** In what state the service has it. */
  held?: string
}

async function setUp({ ids = ['logo'], isOnDisk = true, ...given }: Case = {}) {
  const cache = new QueryClient()
  // The head is at revision 2, while send asks for revision 1, whose document is the one in the
  // cache.
  cache.setQueryData(clipQueryKeys.project('clip'), { projectId: 'clip', headRevision: 2 })
  cache.setQueryData(clipQueryKeys.document('clip', 1), await clipWith(ids))
  const createUploads = vi.fn(async ({ files }: { files: unknown[] }) => {
    if (given.isRefused) throw new Error('offline')
    return files.map(() => ({ alreadyUploaded: true, media: { mediaId: 'm' } }))
  })
  const contentHash = await hashOf('logo')
  // Stands in the library in each case: a finished file with other content, which must not pass
  // for the logo because a search by name brought it up.
  const namesake = { status: 'READY', contentHash: await hashOf('another') }
  const media = [namesake, ...(given.held ? [{ status: given.held, contentHash }] : [])]
  // Takes no notice of the search, so only status and hash can decide whether a file counts as
  // sent.
  const listLibrary = async () => ({ media, nextCursor: null })
  const domain = {
    getProjectsContext: () => ({}),
    getMediaContext: () => ({ createUploads, listLibrary }),
  } as unknown as Domain
  const urls = new Map<string, string>()
  for (const id of ids) {
    // The URL is filed under the hash of the id even if the content differs. With content 'sign',
    // the hash of 'logo' leads to other bytes, as when a file was changed on the disk.
    const blob = new Blob([given.content ?? id], { type: 'image/png' })
    urls.set(await hashOf(id), URL.createObjectURL(blob))
  }
  // The library still locates the file after this; only reading its URL fails.
  const loseFile = async (id: string) => URL.revokeObjectURL(urls.get(await hashOf(id))!)
  if (given.isUnreadable) await loseFile('logo')
  const fileOf = (hash: string) => ({ url: urls.get(hash), name: 'logo.png', sizeBytes: 4 })
  const library = {
    locate: async (hash: string) => (isOnDisk ? fileOf(hash) : null),
  } as unknown as DesktopMediaBridge
  const send = (signal = new AbortController().signal) => {
    const revision = { projectId: 'clip', revision: 1 }
    return sendUsedFiles({ ...revision, domain, cache, library, signal, onProgress() {} })
  }
  return { send, createUploads, loseFile }
}

test.each([
  ['which the service lacks', {}],
  ['whose upload was never finished', { held: 'PENDING_UPLOAD' }],
])('of all files of this computer, those that a revision shows are sent, %s', async (_, given) => {
  const { send, createUploads } = await setUp(given)
  expect(await send()).toBeUndefined()
  // Arrays must match in length too, so this allows one call with one file, and neither 'gone' nor
  // 'cut' may be in it.
  expect(createUploads.mock.calls).toMatchObject([
    [
      {
        projectId: undefined,
        files: [{ fileName: 'logo.png', contentHash: await hashOf('logo') }],
      },
    ],
  ])
})

test('a file that the service has is sent no second time, and may have gone from here', async () => {
  const { send, createUploads } = await setUp({ held: 'READY', isOnDisk: false })
  // If the file were looked for on the disk, the result would be 'media-unreadable'; undefined
  // shows that it was left out before that.
  expect(await send()).toBeUndefined()
  expect(createUploads).not.toHaveBeenCalled()
})

test.each([
  ['a file that has gone', { isOnDisk: false }, 'media-unreadable'],
  ['a file that has gone when it is read', { isUnreadable: true }, 'media-unreadable'],
  ['a file that is another one by now', { content: 'sign' }, 'media-unreadable'],
  ['a refused upload', { isRefused: true }, 'upload-failed'],
])('%s is told of', async (_, given, failure) => {
  const { send } = await setUp(given)
  expect(await send()).toBe(failure)
})

test('an upload can be stopped', async () => {
  const { send } = await setUp()
  const stopping = new AbortController()
  // Not awaited yet, so that the abort comes while the sending is under way.
  const sent = send(stopping.signal)
  stopping.abort()
  await expect(sent).rejects.toThrow('aborted')
})

test('a file is read only when the one before has been sent', async () => {
  const { send, createUploads, loseFile } = await setUp({ ids: ['logo', 'sign'] })
  // The second file is lost while the first is being sent. Had both been read beforehand, the
  // second would be sent as well and there would be two calls.
  createUploads.mockImplementationOnce(async () => {
    await loseFile('sign')
    return [{ alreadyUploaded: true, media: { mediaId: 'm' } }]
  })
  expect(await send()).toBe('media-unreadable')
  expect(createUploads).toHaveBeenCalledOnce()
})
