/*
 * Runs the upload queue against a test service, with real registration and transfers over fetch.
 * openQueue wraps the calls that matter in spies, so that a test can count them or make one fail.
 * Handing the store of a disposed queue to a new one plays the part of a page reload. The service
 * and the first account are shared by the tests, so what one test uploads is still there for the
 * next.
 */
import { afterAll, beforeAll, expect, onTestFinished, test, vi } from 'vitest'

import { ApiError, type Domain, ResumableUploadError } from '../../../foundation/api/index.ts'
import {
  startTestService,
  type TestService,
} from '../../../foundation/api/testing/signed-in-domain.ts'
import { exchangeOverFetch } from '../../../foundation/api/testing/storage-over-fetch.ts'
import { createResumableUploads } from '../../../foundation/api/uploads/resumable-uploads.ts'
import { createMediaUploadQueue } from './media-upload-queue.ts'
import { openPendingUploadStore } from './pending-upload-store.ts'

let service: TestService
let domain: Domain

beforeAll(async () => {
  service = await startTestService()
  domain = await service.signIn('uploads@example.com')
})
afterAll(() => service.stop())

const storage = createResumableUploads({ exchange: exchangeOverFetch })
/**
 * Random bytes give each file its own content, so the service knows a file only if a test queues
 * the same one again.
 */
const newFile = (name = 'take.mp3', type = 'audio/mpeg') =>
  new File([crypto.getRandomValues(new Uint8Array(4000))], name, { type })

function openQueue(store = openPendingUploadStore(), account = domain) {
  const real = account.getMediaContext()
  const media = {
    get: real.get,
    createUploads: vi.fn(real.createUploads),
    completeUpload: vi.fn(real.completeUpload),
  }
  const send = vi.fn(storage.uploadResumable)
  const queue = createMediaUploadQueue(
    { media },
    { store, transport: { ...storage, uploadResumable: send } },
  )
  onTestFinished(queue.dispose)
  // A failed item shows its code and the others their status, so one array tells how each entry
  // ended.
  const states = () =>
    queue.getItems().map(({ state }) => (state.status === 'failed' ? state.code : state.status))
  /** The next transfer stores 1000 bytes and then loses the network for good. */
  const cutNextTransfer = () =>
    send.mockImplementationOnce(async (file, sessionUri) => {
      // For a file of 4000 bytes this reads "bytes 0-999/4000": a first part, which leaves the
      // session open for the rest.
      const headers = { 'content-range': `bytes 0-999/${file.size}` }
      await fetch(sessionUri, { method: 'PUT', headers, body: file.slice(0, 1000) })
      throw new ResumableUploadError('network', 0)
    })
  return { queue, media, send, store, states, cutNextTransfer }
}

test('a batch is registered once and sent three at a time; a refused file never leaves', async () => {
  const { queue, media, send, states } = openQueue()
  // Holds the transfers back, so that all five sessions are still pending when they are counted.
  const gate = Promise.withResolvers<void>()
  send.mockImplementation((...given) => gate.promise.then(() => storage.uploadResumable(...given)))
  const [refused] = queue.enqueue([
    newFile('a.txt', 'text/plain'),
    ...Array.from({ length: 5 }, () => newFile()),
  ])
  await expect.poll(() => send.mock.calls.length).toBeGreaterThanOrEqual(3)
  expect(await queue.pendingUploads()).toHaveLength(5)
  gate.resolve()
  // Must do nothing: a refused type cannot be retried, and the next check still expects its
  // failure.
  queue.retry(refused!.id)
  await expect.poll(states).toEqual(['unsupported_type', ...Array(5).fill('uploaded')])
  // One call with five files: the batch was not split, and the text file was not in it.
  expect(media.createUploads.mock.calls.map(([{ files }]) => files.length)).toEqual([5])
  expect(await queue.pendingUploads()).toEqual([])
})

test('a cut upload goes on from the stored byte in the next page, and a known file sends nothing', async () => {
  const file = newFile()
  const before = openQueue()
  before.cutNextTransfer()
  before.queue.enqueue([file])
  await expect.poll(before.states).toEqual(['network'])
  // Disposing keeps the started session in the store, which the next queue opens.
  before.queue.dispose()

  const { queue, media, send, states } = openQueue(before.store)
  queue.enqueue([file])
  await expect.poll(states).toEqual(['uploaded'])
  expect(media.createUploads).not.toHaveBeenCalled()
  queue.enqueue([file])
  await expect.poll(states).toEqual(['uploaded', 'uploaded'])
  // One transfer in all, from byte 1000: the first enqueue resumed, the second found the media
  // already uploaded.
  expect(send.mock.calls.map(([, , options]) => options?.offset)).toEqual([1000])

  // Three items over two queues must come down to a single media id.
  const [mediaId, ...others] = new Set(
    [before.queue, queue].flatMap((one) => one.getItems().map((item) => item.mediaId!)),
  )
  const { url } = await domain.getMediaContext().get(mediaId!)
  const signed = await domain.getMediaContext().resolve([`gs:/${new URL(url!).pathname}`])
  expect(others).toEqual([])
  // Comparing the stored bytes shows that the two parts were joined at the right place.
  expect(await (await fetch(Object.values(signed)[0]!.url)).bytes()).toEqual(await file.bytes())
})

test('what another account was sending on this computer is sent anew', async () => {
  const file = newFile()
  const before = openQueue()
  before.cutNextTransfer()
  before.queue.enqueue([file])
  await expect.poll(before.states).toEqual(['network'])
  before.queue.dispose()

  const next = openQueue(before.store, await service.signIn('next@example.com'))
  const [item] = next.queue.enqueue([file])
  await expect.poll(next.states).toEqual(['uploaded'])
  expect(item!.mediaId).not.toBe(before.queue.getItems()[0]!.mediaId)
})

test('the same bytes queued several times are sent by one entry, the next taking over if it fails', async () => {
  const { queue, send, states, cutNextTransfer } = openQueue()
  const file = newFile()
  cutNextTransfer()
  queue.enqueue([file, file, file])
  await expect.poll(states).toEqual(['network', 'uploaded', 'uploaded'])
  // The first entry's cut transfer and the second's full one; the third takes over the second's
  // result.
  expect(send).toHaveBeenCalledTimes(2)
})

type Rig = ReturnType<typeof openQueue>

// Each row holds the code the first attempt must fail with, the way to make it fail, and, if
// needed, what happens between the failure and the retry.
test.each<[string, (rig: Rig) => unknown, (() => unknown)?]>([
  ['network', (rig) => rig.cutNextTransfer(), () => service.control('expire-upload-sessions')],
  [
    'session_expired',
    ({ send }) =>
      send.mockImplementationOnce(async (...given) => {
        // Expires the session once it has been registered but before a byte is sent.
        await service.control('expire-upload-sessions')
        return storage.uploadResumable(...given)
      }),
  ],
  [
    'MediaUploadMismatchException',
    ({ media }) =>
      media.completeUpload.mockRejectedValueOnce(
        new ApiError({ status: 422, code: 'MediaUploadMismatchException' }),
      ),
  ],
])('a retry after %s does not cling to a dead session', async (code, sabotage, meanwhile) => {
  const rig = openQueue()
  sabotage(rig)
  const [item] = rig.queue.enqueue([newFile()])
  await expect.poll(rig.states).toEqual([code])
  await meanwhile?.()
  rig.queue.retry(item!.id)
  await expect.poll(rig.states).toEqual(['uploaded'])
  // The second registration proves that the retry got a new session instead of using the old one.
  expect(rig.media.createUploads).toHaveBeenCalledTimes(2)
})

test('one file over the limit does not take its neighbour with it', async () => {
  const { queue, states } = openQueue()
  // Only the reported size is changed, to 11,811,160,064 bytes; the content stays at 4000, so
  // hashing is still quick.
  queue.enqueue([Object.defineProperty(newFile(), 'size', { value: 11 * 2 ** 30 }), newFile()])
  await expect.poll(states).toEqual(['MediaSizeOutOfRangeException', 'uploaded'])
})

test('cancelling forgets the session, and a file cancelled while hashing is never registered', async () => {
  const { queue, media, states, cutNextTransfer } = openQueue()
  cutNextTransfer()
  const [early, late] = queue.enqueue([newFile('early.mp3'), newFile('late.mp3')])
  // Runs in the same turn as the enqueue, before any hash can have come back.
  queue.cancel(early!.id)
  await expect.poll(states).toEqual(['network'])
  queue.cancel(late!.id)
  // Polled because cancel does not wait for the session to be forgotten.
  await expect.poll(queue.pendingUploads).toEqual([])
  expect(queue.getItems()).toEqual([])
  expect(media.createUploads.mock.calls[0]![0].files).toMatchObject([{ fileName: 'late.mp3' }])
})
