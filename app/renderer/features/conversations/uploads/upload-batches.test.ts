/*
 * Tests the batch queue against a mocked `post`, and the progress worked out from upload items.
 * `setUp` adds one batch per group of ids to the same conversation; the tests then hand `postNext`
 * the items in a later state, since the queue looks them up by id in what it is given.
 */
import { expect, test, vi } from 'vitest'

import type { UploadItem, UploadState } from '../../uploads/index.ts'
import type { MediaMessage } from '../media-messages.ts'
import { createUploadBatches, isBatchSettled } from './upload-batches.ts'
import { uploadBatchProgress } from './upload-status.ts'

const item = (
  id: string,
  mediaId: string | null,
  state: UploadState = { status: 'registering' },
): UploadItem => ({
  id,
  mediaId,
  state,
  contentHash: null,
  file: new File(['0123456789'], `${id}.mp4`),
})
const FAILED: UploadState = { status: 'failed', code: 'network', stage: 'upload' }

function setUp(...groups: string[][]) {
  const post = vi.fn(async (_message: MediaMessage) => {})
  const batches = createUploadBatches(post)
  for (const ids of groups)
    batches.add(
      'c',
      ids.map((id) => item(id, null)),
      { shouldReply: true },
    )
  return { batches, post, posted: () => post.mock.calls.map(([message]) => message) }
}

test('batches are posted once each and in their order, whichever is ready first', async () => {
  const { batches, posted } = setUp(['a'], ['b'])
  // `b` has its media id, but `a` stands before it with neither an id nor a failure, so nothing
  // goes out.
  await batches.postNext([item('a', null), item('b', 'B')])
  expect(posted()).toEqual([])
  const ready = [item('a', 'A'), item('b', 'B')]
  // The first call marks its batch before it waits, so the second one returns without posting.
  await Promise.all([batches.postNext(ready), batches.postNext(ready)])
  expect(posted()).toHaveLength(1)
  await batches.postNext(ready)
  await batches.postNext(ready)
  expect(posted().map(({ fileNames }) => fileNames)).toEqual([{ A: 'a.mp4' }, { B: 'b.mp4' }])
})

test('a file that succeeds on a retry follows in a quiet message of its own', async () => {
  const { batches, posted } = setUp(['a', 'b'])
  // The failed `b` does not hold `a` back; once it has an id, it is the only file left to post.
  await batches.postNext([item('a', 'A'), item('b', null, FAILED)])
  await batches.postNext([item('a', 'A'), item('b', 'B')])
  expect(posted()).toMatchObject([
    { mediaIds: ['A'], shouldReply: true },
    { mediaIds: ['B'], shouldReply: false },
  ])
  expect(posted()[1]!.clientMessageId).not.toBe(posted()[0]!.clientMessageId)
})

test('a failed post holds the text back until it is retried under the same id, or its files are removed', async () => {
  const { batches, post, posted } = setUp(['a'])
  const items = [item('a', 'A')]
  // Only the first post fails. The second `postNext` passes over the failed batch, hence one post
  // so far.
  post.mockRejectedValueOnce(new Error('offline'))
  await batches.postNext(items)
  await batches.postNext(items)
  const failed = batches.list()[0]!
  expect([posted().length, isBatchSettled(failed, items), isBatchSettled(failed, [])]).toEqual([
    1,
    false,
    true,
  ])
  batches.retry(failed.id)
  await batches.postNext(items)
  // The failed post left `mediaIds` empty, so the retry still counts as the first message and
  // keeps its client id.
  expect(posted()[1]).toEqual(posted()[0])
  expect(isBatchSettled(batches.list()[0]!, items)).toBe(true)
})

test('progress counts a completing file whole', () => {
  const half: UploadState = {
    status: 'uploading',
    progress: 0.5,
    sentBytes: 5,
    bytesPerSecond: 2,
    isReconnecting: false,
  }
  // 5 bytes of the first file and all 10 of the second make 15 of 20.
  expect(
    uploadBatchProgress([item('a', 'A', half), item('b', 'B', { status: 'completing' })]).percent,
  ).toBe(75)
  expect(uploadBatchProgress([]).percent).toBe(0)
})
