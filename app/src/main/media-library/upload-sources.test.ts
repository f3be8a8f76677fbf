/*
 * Runs the whole media library on generated pictures, sound and videos. A file is registered
 * first, and its hash is then given to `uploadSource`, which answers with a copy, the original or
 * a failure. The tests follow one copy through sharing, reuse, cancelling and repair, often by
 * calling back into the library from a progress report, when the work is surely under way. A new
 * library on the same folder acts as a restart.
 */
import { copyFile, mkdir, readdir, stat, truncate, writeFile } from 'node:fs/promises'
import { join } from 'node:path'

import type { DesktopMediaProcessing } from '@kavrix/desktop-bridge'
import {
  pictureFixture,
  soundFixture,
  temporaryFolder,
  videoFixture,
} from '@kavrix/desktop-media/testing'
import { expect, test, vi } from 'vitest'

import { hashFile } from './file-hash.ts'
import { createMediaLibrary } from './media-library.ts'

const silent = (): void => {}

test('a video is uploaded as a light copy that is made once', async () => {
  const folder = await temporaryFolder()
  const { registry, uploadSources, uploadCopies } = createMediaLibrary(folder)
  // Stored as 1920 by 1080 but shown upright because of the rotation, so the original counts as
  // 1080 by 1920. The copy's short side goes from 1080 to 720 and its long side from 1920 to 1280.
  const source = await videoFixture({ width: 1920, height: 1080, rotation: 90, seconds: 0.5 })
  const [file] = await registry.register([source])
  const { hash, name, sizeBytes } = file!
  // Throws when called, so it proves that a request caused no progress reports of its own.
  const noReport = () => expect.unreachable()
  let shared: ReturnType<typeof uploadSources.uploadSource> | undefined
  const report = vi.fn<(processing: DesktopMediaProcessing) => void>(() => {
    // Asks for the same file while its copy is being made. `??=` does this on the first report
    // only, and the request must join the running work instead of starting a second copy.
    shared ??= uploadSources.uploadSource(hash, noReport)
  })

  const first = await uploadSources.uploadSource(hash, report)
  expect(await shared).toEqual(first)
  const copyPath = join(folder, 'upload-copies', `${hash}.mp4`)
  const copyHash = await hashFile(copyPath)
  expect(first).toEqual({
    kind: 'copy',
    copy: {
      hash: copyHash,
      url: `kvmedia://upload-copy/${copyHash}`,
      sizeBytes: expect.any(Number),
      mimeType: 'video/mp4',
      width: 720,
      height: 1280,
      original: { hash, width: 1080, height: 1920, fps: 30, sizeBytes },
    },
  })
  const progress = { hash, name, stage: 'upload-copy' }
  expect(report).toHaveBeenCalledWith({ ...progress, fraction: 0 })
  expect(report).toHaveBeenLastCalledWith({ ...progress, fraction: 1 })

  const restarted = createMediaLibrary(folder).uploadSources
  // The copy is found through the index on disk; making it anew would call `noReport`.
  expect(await restarted.uploadSource(hash, noReport)).toEqual(first)
  // The copy's own hash leads to the same copy, so a copy is not copied again.
  expect(await restarted.uploadSource(copyHash, noReport)).toEqual(first)

  // The copy no longer has its recorded size, so it counts as missing and is made again. Equality
  // with `first` includes the hash, so the new copy must match the old one byte for byte.
  await truncate(copyPath, 10)
  expect(await uploadCopies.copyOf(hash)).toBeNull()
  expect(await uploadSources.uploadSource(hash, silent)).toEqual(first)
})

test('other users of this computer see neither the copies nor the names of a person’s files', async () => {
  const folder = await temporaryFolder()
  const { registry, markedFiles, uploadSources } = createMediaLibrary(folder)
  const [file] = await registry.register([await videoFixture()])
  await uploadSources.uploadSource(file!.hash, silent)
  await markedFiles.mark([file!.path])
  const names = await readdir(folder)
  // Guards the loop below, which would pass without checking anything if the folder were empty.
  expect(names).toHaveLength(4)
  // 0o077 picks the permission bits of group and others: mode 0o600 gives 0, while 0o644 would
  // give 0o044 and fail.
  for (const name of names) expect((await stat(join(folder, name))).mode & 0o077).toBe(0)
})

test('pictures and sound are uploaded as they are', async () => {
  const { registry, uploadSources } = createMediaLibrary(await temporaryFolder())
  const paths = [await pictureFixture(), await pictureFixture('.gif'), await soundFixture()]
  for (const file of await registry.register(paths)) {
    // The answer holds the registered file itself, so no copy comes into play.
    expect(await uploadSources.uploadSource(file.hash, silent)).toEqual({ kind: 'original', file })
  }
})

test('a copy asked for again right after a cancel is made', async () => {
  const { registry, uploadSources } = createMediaLibrary(await temporaryFolder())
  const [file] = await registry.register([await videoFixture()])
  let again: ReturnType<typeof uploadSources.uploadSource> | undefined
  const cancelled = await uploadSources.uploadSource(file!.hash, () => {
    // The cancel and the new request follow each other without a pause, while the first request is
    // still unanswered. The new one must not be handed the cancelled result.
    uploadSources.cancel(file!.hash)
    again ??= uploadSources.uploadSource(file!.hash, silent)
  })
  expect(cancelled).toMatchObject({ failure: { code: 'cancelled' } })
  expect(await again).toMatchObject({ kind: 'copy' })
})

test('a cancelled copy answers everyone who waits and leaves no file', async () => {
  const folder = await temporaryFolder()
  const { registry, uploadSources } = createMediaLibrary(folder)
  const [file] = await registry.register([await videoFixture()])
  const cancel = () => uploadSources.cancel(file!.hash)
  const answers = await Promise.all([
    // Whichever is faster at the disk starts the copy, and hears of its progress.
    uploadSources.uploadSource(file!.hash, cancel),
    uploadSources.uploadSource(file!.hash, cancel),
  ])
  for (const answer of answers) {
    // The message depends on the moment at which the cancel takes effect, but the code is the same
    // in both cases.
    const message = expect.stringMatching(/^(cancelled|process-aborted): /)
    expect(answer).toEqual({ kind: 'failed', failure: { code: 'cancelled', message } })
  }
  expect(await readdir(join(folder, 'upload-copies'))).toEqual([])
  // The cancel must not stick to the hash: a later request makes the copy as usual.
  expect(await uploadSources.uploadSource(file!.hash, silent)).toMatchObject({ kind: 'copy' })
})

test('a copy that a crash cut off is gone after the next start, whole ones stay', async () => {
  const folder = await temporaryFolder()
  const copies = join(folder, 'upload-copies')
  await mkdir(copies)
  // The second name is that of an unfinished copy. It also ends in .mp4, so the extension alone
  // does not tell the two apart.
  for (const name of ['a.mp4', 'b.mp4.partial.mp4']) await writeFile(join(copies, name), '')
  createMediaLibrary(folder)
  // Polls because the clean-up is still running when `createMediaLibrary` returns.
  await expect.poll(() => readdir(copies)).toEqual(['a.mp4'])
  // The test made this folder with default permissions, so the library has to narrow those of an
  // existing folder too.
  expect((await stat(copies)).mode & 0o077).toBe(0)
})

test('what cannot be uploaded says why', async () => {
  const folder = await temporaryFolder()
  const { registry, uploadSources } = createMediaLibrary(folder)
  const sound = join(folder, 'sound.mp4')
  // An .mp4 without a video track passes registration, which goes by the extension. That it has no
  // video shows only when a copy is asked for.
  await copyFile(await videoFixture({ videoTracks: 0 }), sound)
  const [file] = await registry.register([sound])
  const failureOf = async (hash: string) => {
    const source = await uploadSources.uploadSource(hash, silent)
    // Gives false when nothing failed, which matches none of the failures expected below.
    return source.kind === 'failed' && source.failure
  }
  const noVideo = { code: 'not-a-video', message: 'sound.mp4 has no video stream' }
  expect(await failureOf(file!.hash)).toEqual(noVideo)
  // The file stays registered but has lost its size, so it is reported just like an unknown hash.
  await truncate(sound, 1)
  const message = `No media with hash ${file!.hash} is on this computer`
  expect(await failureOf(file!.hash)).toEqual({ code: 'not-registered', message })
})
