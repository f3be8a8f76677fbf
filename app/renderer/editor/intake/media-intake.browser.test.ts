/*
 * Tests the media intake from outside, through its list, its results and what gets imported, with
 * both local and cloud storage. A shared helper builds it around a fake domain and a fake import
 * that can be made to fail. The tests then steer the timing by hand, with promises they resolve
 * themselves and events they send, to catch the states in between.
 */
import type { DesktopMediaBridge, DesktopMediaFile } from '@kavrix/desktop-bridge'
import type { MediaReference } from '@kavrix/editor-document'
import { expect, onTestFinished, test, vi } from 'vitest'

import type { Domain, StockAsset, UserEventsSubscription } from '../../foundation/api/index.ts'
import type { MediaStorage } from '../../foundation/desktop-app/index.ts'
import { createMediaIntake } from './media-intake.ts'

const fileOf = (name: string, type: string) => new File(['x'], name, { type })
/**
 * The hash is enough, because name and kind come from the file that was handed in.
 */
const REGISTERED = { hash: 'abc' } as DesktopMediaFile
const STOCK_VIDEO = { id: '7', provider: 'PEXELS', type: 'VIDEO', title: ' ' } as StockAsset

/**
 * Each entry in `unreadable` makes one import fail and is used up by it, so its length is the
 * number of failures. The entries must not be empty strings, as those would not count.
 */
function openIntake(storage: MediaStorage, unreadable: string[] = []) {
  const imported: MediaReference[] = []
  const streams: UserEventsSubscription[] = []
  // Not yet playable, so a stock video has to wait for an update from the stream.
  const waiting = { mediaId: 'm', name: null, status: 'READY', playable: false, url: 'gs://b/m' }
  const domain = {
    // The promise never resolves, which keeps the stream open, and the subscription is kept so
    // that a test can send events through it.
    getUsersContext: () => ({ events: (stream: never) => new Promise(() => streams.push(stream)) }),
    getStockContext: () => ({ importAsset: async () => waiting }),
    getMediaContext: () => ({ get: async () => waiting }),
  } as unknown as Domain
  const importMedia = async (reference: MediaReference) => {
    if (unreadable.pop()) throw new Error('unreadable')
    // `push` returns the new length, so the first import results in "media 1".
    return `media ${imported.push(reference)}`
  }
  const intake = createMediaIntake({ storage, domain, projectId: 'p', importMedia })
  const logged = vi.spyOn(console, 'error').mockImplementation(() => undefined)
  // Registered as a hook and not written at the end of each test, so it also runs when a test
  // fails.
  onTestFinished(() => {
    intake.dispose()
    logged.mockRestore()
  })
  const statuses = () => intake.getSnapshot().map(({ status }) => status)
  return { intake, imported, streams, logged, statuses }
}

/**
 * `others` is spread last and can replace the silent `onProcessing`, which never sends an event.
 */
function localStorageWith(
  register: DesktopMediaBridge['register'],
  others: Partial<DesktopMediaBridge> = {},
): MediaStorage {
  const library = { register, onProcessing: () => () => undefined, ...others }
  return { kind: 'local', library: library as DesktopMediaBridge }
}

test('one unsupported file refuses the whole batch', () => {
  const { intake } = openIntake(localStorageWith(async () => [REGISTERED]))
  const files = [fileOf('a.mp4', 'video/mp4'), fileOf('b.pdf', 'application/pdf')]
  expect(() => intake.upload(files)).toThrow('Unsupported media type: application/pdf')
  // The first file alone would be accepted; the empty list shows that it was not started before
  // the second was refused.
  expect(intake.getSnapshot()).toEqual([])
})

test('a failed file stays listed until its retry brings it in', async () => {
  // The first answer is an empty list, which fails the file, and the second brings it in on the
  // retry.
  const answers = [[], [REGISTERED]]
  const { intake, imported, logged, statuses } = openIntake(
    localStorageWith(async () => answers.shift()!),
  )
  intake.upload([fileOf('a.gif', 'image/gif')])
  await expect.poll(statuses).toEqual(['failed'])
  expect(String(logged.mock.lastCall?.[1])).toContain('a.gif was not added')

  intake.retry(intake.getSnapshot()[0]!.id)
  await expect.poll(statuses).toEqual([])
  expect(imported).toMatchObject([{ kind: 'gif', source: { type: 'local', contentHash: 'abc' } }])
})

test('a take that did not open is saved once, however often it is tried again', async () => {
  const saveRecording = vi.fn<DesktopMediaBridge['saveRecording']>(async () => REGISTERED)
  const storage = localStorageWith(async () => [], { saveRecording })
  // Two failures are used up by the first attempt and the first retry, so the second retry
  // succeeds. The loop below expects just that: failed, then an empty list.
  const { intake, imported, statuses } = openIntake(storage, ['once', 'twice'])
  const take = fileOf('voice-over-2026.webm', 'video/webm')
  const cut = fileOf('voice-over-2026.webm', 'video/webm')
  await expect(intake.record(take, Promise.resolve(cut))).rejects.toThrow('unreadable')
  for (const expected of [['failed'], []]) {
    // Whoever leaves now is asked first.
    expect(intake.getSnapshot()).toMatchObject([{ isRecording: true }])
    intake.retry(intake.getSnapshot()[0]!.id)
    await expect.poll(statuses).toEqual(expected)
  }
  expect(imported).toMatchObject([{ name: 'voice-over-2026.webm', kind: 'video' }])
  // A single call after three attempts shows that the retries went on from the saved file.
  expect(saveRecording.mock.calls).toEqual([[cut]])
})

test('a picked file that must be converted is listed meanwhile, and keeps its name', async () => {
  // Held open so that the conversion events arrive while the pick is still unanswered.
  const picking = Promise.withResolvers<DesktopMediaFile[]>()
  const listeners = new Set<Parameters<DesktopMediaBridge['onProcessing']>[0]>()
  const library: Partial<DesktopMediaBridge> = {
    pick: () => picking.promise,
    onProcessing(listener) {
      listeners.add(listener)
      return () => listeners.delete(listener)
    },
  }
  const { intake, imported, statuses } = openIntake({
    kind: 'local',
    library: library as DesktopMediaBridge,
  })
  const { computerFiles } = intake
  if (computerFiles.kind === 'available') void computerFiles.pick(['video', 'image'])
  // The second event for phone.mov must update its entry to 40 and not add another, so two entries
  // are expected from three events.
  for (const [name, fraction] of [
    ['phone.mov', 0.1],
    ['phone.mov', 0.4],
    ['damaged.mov', 0.2],
  ] as const) {
    listeners.forEach((tell) => tell({ stage: 'registering', path: `/${name}`, name, fraction }))
  }
  expect(intake.getSnapshot()).toMatchObject([
    { name: 'phone.mov', kind: 'video', status: 'processing', progress: 40 },
    { name: 'damaged.mov', progress: 20 },
  ])
  // The answer covers three cases: phone.mov comes back under a converted name, b.png was never
  // announced by an event, and damaged.mov is absent, so its entry has to vanish.
  picking.resolve([
    { hash: 'a', kind: 'video', name: 'phone-c8c3fb94f5.mp4', sourceName: 'phone.mov' },
    { hash: 'b', kind: 'image', name: 'b.png' },
  ] as DesktopMediaFile[])
  await expect.poll(statuses).toEqual([])
  // Sorted, because the order in which the imports finish is not part of what is tested.
  expect(imported.map(({ name }) => name).toSorted()).toEqual(['b.png', 'phone.mov'])
})

test('a cancelled file is neither imported nor reported', async () => {
  const registration = Promise.withResolvers<DesktopMediaFile>()
  const { intake, imported, logged } = openIntake(
    localStorageWith(async () => [], { saveRecording: () => registration.promise }),
  )
  const recorded = intake.record(fileOf('a.mp3', 'audio/mpeg'))
  await intake.cancel(intake.getSnapshot()[0]!.id)
  // The registration succeeds only after the cancel, so the import must be held back at that late
  // point.
  registration.resolve(REGISTERED)
  await expect(recorded).rejects.toMatchObject({ name: 'AbortError' })
  expect([imported, intake.getSnapshot(), logged.mock.calls]).toEqual([[], [], []])
})

test('a picture that the upload queue refuses fails with its code', async () => {
  const { intake, statuses } = openIntake({ kind: 'cloud' })
  // The message joins the file's name to the code given by the queue.
  await expect(intake.record(fileOf('a.bmp', 'image/bmp'))).rejects.toThrow(
    'a.bmp: unsupported_type',
  )
  expect(statuses()).toEqual(['failed'])
})

// Each row holds the update sent, the expected result or error message, and the names imported.
// The blank title of the stock video is why its name is made of provider and id, "PEXELS 7".
test.each([
  [{ status: 'READY', playable: true }, 'media 1', ['PEXELS 7']],
  [{ status: 'DELETED', playable: false }, 'm cannot be played', []],
])('a stock video waits for the service: %j', async (update, outcome, names) => {
  const { intake, imported, streams } = openIntake({ kind: 'cloud' })
  // The catch turns a failure into its message, so that both rows can be compared as one string.
  const result = intake.importStock(STOCK_VIDEO).catch((error: Error) => error.message)
  // The update can be sent only once the intake has opened the stream; until then nothing may be
  // imported.
  await expect.poll(() => streams.length).toBe(1)
  expect(imported).toEqual([])
  streams[0]!.onEvent({ type: 'media.updated', data: { mediaId: 'm', ...update } } as never)
  expect(await result).toBe(outcome)
  expect(imported.map(({ name }) => name)).toEqual(names)
})
