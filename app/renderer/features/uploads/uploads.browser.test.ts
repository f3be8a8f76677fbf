/*
 * Checks the parts of the uploads feature that lean on real browser abilities: reading facts from
 * a video, drawing a thumbnail, hashing in a worker and keeping records in IndexedDB. Video files
 * come from the shared fixtures, chosen by size, length and codec.
 */
import { expect, onTestFinished, test, vi } from 'vitest'

import { hashFileContent, startFileHashWorker } from '../../foundation/file-hashing/index.ts'
import { fixtures } from '../../testing/media-fixtures.ts'
import { captureVideoThumbnail, probeDurationMsOrNull, probeVideoMetadata } from './index.ts'
import { createFileHasher } from './queue/file-hasher.ts'
import { openPendingUploadStore } from './queue/pending-upload-store.ts'

const VIDEO = { width: 160, height: 90, seconds: 2 }

const fileAt = async (url: string, type: string) =>
  new File([await (await fetch(url)).blob()], 'take', { type })

test('a video tells its facts, also a recording without a duration; a damaged one tells none', async () => {
  const file = await fileAt(await fixtures.videoFixture(VIDEO), 'video/mp4')
  expect(await probeVideoMetadata(file)).toMatchObject({
    width: 160,
    height: 90,
    durationSecs: expect.closeTo(2, 0),
  })
  // A live WebM stands for a recording without a duration in its header, so its length has to be
  // found in another way.
  const live = {
    ...VIDEO,
    extension: '.webm',
    videoCodec: 'libvpx',
    audioCodec: 'libopus',
    options: ['-live', '1'],
  }
  // A precision of -3 allows a difference of less than 500 ms, so anything between 1.5 and 2.5
  // seconds passes.
  expect(
    await probeDurationMsOrNull(await fileAt(await fixtures.videoFixture(live), 'video/webm')),
  ).toBeCloseTo(2000, -3)

  const damaged = new File(['not a video'], 'a.mp4', { type: 'video/mp4' })
  expect(await probeVideoMetadata(damaged)).toMatchObject({ width: null, durationSecs: null })
  expect(await probeDurationMsOrNull(damaged)).toBeNull()
})

test('a thumbnail has the size asked for and leaves no element behind', async () => {
  const picture = new Image()
  picture.src = await captureVideoThumbnail(await fixtures.videoFixture(VIDEO), 1, {
    width: 40,
    height: 60,
  })
  await picture.decode()
  expect([picture.width, picture.height]).toEqual([40, 60])
  await expect(captureVideoThumbnail('blob:gone', 0)).rejects.toThrow('Video load error')
  // Runs after one capture that worked and one that failed, so it covers the tidying up on both
  // paths.
  expect(document.querySelector('video')).toBeNull()
})

test('a crashed hash worker fails what it held, and the next file gets a new one', async () => {
  const start = vi.fn(startFileHashWorker)
  const hasher = createFileHasher(start)
  onTestFinished(hasher.dispose)
  const files = [new Blob(['one']), new Blob(['two'])]
  const lost = hasher.hash(files[0]!)
  // The mock wraps the real function, so its first result is the worker in use, and the event
  // plays the part of a crash while a hash is pending.
  start.mock.results[0]!.value.dispatchEvent(new ErrorEvent('error', { message: 'crashed' }))
  await expect(lost).rejects.toMatchObject({ name: 'FileHashError', message: 'crashed' })
  // Both files are hashed again, including the one that was lost, and must match hashes computed
  // without the queue's hasher.
  expect(await Promise.all(files.map((file) => hasher.hash(file)))).toEqual(
    await Promise.all(files.map((file) => hashFileContent(file))),
  )
})

test('a pending upload outlives its page for exactly seven days', async () => {
  const record = {
    contentHash: 'aa',
    mediaId: 'm',
    sessionUri: 's',
    size: 1,
    name: 'a',
    lastModified: 0,
    createdAt: 0,
    handle: null,
  }
  await openPendingUploadStore().save(record)
  expect(await openPendingUploadStore(() => 604_800_000).find('aa')).toEqual(record)
  // The order of these reads matters. At 604,800,000 ms the record is still there; one millisecond
  // later it is found expired and deleted. The last read sets the clock back to 0 and still gets
  // null, which shows that the record was removed and not merely hidden.
  expect(await openPendingUploadStore(() => 604_800_001).find('aa')).toBeNull()
  expect(await openPendingUploadStore(() => 0).find('aa')).toBeNull()
})
