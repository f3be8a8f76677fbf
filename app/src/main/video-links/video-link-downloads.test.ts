import { chmod, copyFile, readdir, writeFile } from 'node:fs/promises'
import { join } from 'node:path'

import type { DesktopLinkDownloadProgress } from '@kavrix/desktop-bridge'
import { standInYtDlp, temporaryFolder, videoFixture } from '@kavrix/desktop-media/testing'
import { expect, test } from 'vitest'

import { createMediaLibrary } from '../media-library/index.ts'
import { createVideoLinkDownloads } from './video-link-downloads.ts'

/**
 * Has characters that a file name drops, so the tests can tell the title from the name made of it.
 */
const TITLE = 'What? A/B "test"'

const open = async (mediaPath: string) => {
  const folder = await temporaryFolder()
  const directory = join(folder, 'YouTube')
  const program = join(folder, 'yt-dlp')
  const served = join(folder, `served${mediaPath.slice(mediaPath.lastIndexOf('.'))}`)
  /** What the site sends from now on. */
  const serve = (path: string) => copyFile(path, served)
  await serve(mediaPath)
  await writeFile(program, standInYtDlp({ mediaPath: served, title: TITLE }))
  await chmod(program, 0o755)
  const { registry } = createMediaLibrary(folder)
  const ytDlp = { path: async () => program }
  const downloads = createVideoLinkDownloads({ ytDlp, registry, directory })

  let jobs = 0
  const download = async (
    videoId: string,
    onProgress: (progress: DesktopLinkDownloadProgress) => void = () => {},
  ) => {
    jobs += 1
    const url = `https://www.youtube.com/watch?v=${videoId}`
    return downloads.download({ jobId: `job ${jobs}`, url }, onProgress)
  }
  // Also lists work folders, so an exact match proves that none was left behind. It rejects while
  // the folder doesn't exist.
  const files = async () => (await readdir(directory)).sort()
  return { downloads, download, registry, directory, files, serve }
}

/**
 * Throws the failure's own message, which says more in a test report than a missing `media` would.
 */
const mediaOf = (outcome: Awaited<ReturnType<Awaited<ReturnType<typeof open>>['download']>>) => {
  if (outcome.kind === 'failed') throw new Error(outcome.failure.message)
  return outcome.media
}

test('a linked video is downloaded, named after its title and registered', async () => {
  const { download, directory, files, registry } = await open(await videoFixture())
  const progress: DesktopLinkDownloadProgress[] = []
  const outcome = await download('abc', (step) => progress.push(step))
  const path = join(directory, 'What A B test [abc].mp4')
  // `toEqual` ignores undefined properties, so an uploader or thumbnail that is undefined needs no
  // mention.
  expect(outcome).toEqual({
    kind: 'downloaded',
    jobId: 'job 1',
    media: expect.objectContaining({ path, kind: 'video' }),
    info: { id: 'abc', title: TITLE, durationSeconds: 1 },
  })
  expect(await registry.list()).toEqual([mediaOf(outcome)])
  expect(await files()).toEqual(['What A B test [abc].mp4'])
  const jobId = 'job 1'
  // The fractions are derived: 100 of 1000 bytes is 0.1 and 300 of 400 is 0.75. Merging has no
  // total and so no fraction.
  expect(progress).toEqual([
    { jobId, phase: 'preparing' },
    { jobId, phase: 'preparing', title: TITLE },
    {
      jobId,
      phase: 'video',
      fraction: 0.1,
      downloadedBytes: 100,
      totalBytes: 1000,
      bytesPerSecond: 50.5,
      etaSeconds: 18,
    },
    { jobId, phase: 'audio', fraction: 0.75, downloadedBytes: 300, totalBytes: 400 },
    { jobId, phase: 'merge', downloadedBytes: 300 },
    { jobId, phase: 'registering' },
  ])
})

test('a video that the engine does not decode is converted', async () => {
  const { download, files } = await open(await videoFixture({ extension: '.mkv' }))
  const phases = new Set<string>()
  const outcome = await download('abc', ({ phase }) => phases.add(phase))
  expect(mediaOf(outcome).mimeType).toBe('video/mp4')
  expect(await files()).toEqual(['What A B test [abc].mp4'])
  const expected = ['preparing', 'video', 'audio', 'merge', 'transcoding', 'registering']
  // A set keeps the order of first insertion, so this checks the order of the phases too, however
  // often each was reported.
  expect([...phases]).toEqual(expected)
})

test('a video downloaded again never takes an earlier one from a project', async () => {
  const { download, files, registry, serve } = await open(await videoFixture())
  const first = mediaOf(await download('abc'))
  // Equal content replaces the registered file under its own name, so no numbered copy appears.
  expect(mediaOf(await download('abc'))).toEqual(first)
  expect(await files()).toHaveLength(1)

  // A different length gives different content, and so another hash, under the same title and id.
  await serve(await videoFixture({ seconds: 0.5 }))
  const other = mediaOf(await download('abc'))
  expect(other.name).toBe('What A B test [abc] (1).mp4')
  // The plain name is still taken by other content, but `(1)` now holds equal content and is used
  // again.
  expect(mediaOf(await download('abc'))).toEqual(other)
  expect(await registry.locate(first.hash)).toEqual(first)

  // Nothing rests on a file that is registered no more.
  await registry.forget(first.hash)
  // The old file still lies there, but is no longer registered, so the first name may be
  // overwritten. The copy under `(1)` stays, which makes two files.
  expect(mediaOf(await download('abc')).name).toBe(first.name)
  expect(await files()).toHaveLength(2)
})

// The start of the message tells more than the code: the last two cases share `download-failed`
// but differ in their message.
test.each([
  ['private', 'private-video', /^youtube-private-video: ERROR: /],
  ['robot', 'sign-in-required', /^youtube-sign-in-required: ERROR: /],
  ['gone', 'unavailable', /^youtube-unavailable: ERROR: /],
  ['broken', 'download-failed', /^yt-dlp-failed: yt-dlp exited with 1: $/],
  ['silent', 'download-failed', /^unexpected-tool-output: yt-dlp printed output/],
])('the link to "%s" fails with %s', async (videoId, code, message) => {
  const { download, registry } = await open(await videoFixture())
  const failure = { code, message: expect.stringMatching(message) }
  expect(await download(videoId)).toEqual({ kind: 'failed', jobId: 'job 1', failure })
  expect(await registry.list()).toEqual([])
})

test('a download that is no video fails, and the next attempt fetches it anew', async () => {
  const folder = await temporaryFolder()
  await writeFile(join(folder, 'text.mp4'), 'no video')
  const { download, files } = await open(join(folder, 'text.mp4'))
  expect(await download('abc')).toMatchObject({ failure: { code: 'transcode-failed' } })
  // The work folder is gone as well, because keeping it would hand the same unreadable file to the
  // next attempt.
  expect(await files()).toEqual([])
})

test('what a broken download left waits for the next attempt', async () => {
  const { download, directory, files } = await open(await videoFixture())
  await download('broken')
  expect(await files()).toEqual(['broken.download'])
  expect(await readdir(join(directory, 'broken.download'))).toEqual(['broken.mp4.part'])
})

test.each(['preparing', 'video', 'transcoding'])(
  'a cancel while %s ends the job and leaves no file',
  async (phase) => {
    const { downloads, download, registry, files } = await open(
      await videoFixture({ extension: '.mkv' }),
    )
    // Only a download that finishes gets as far as transcoding, and the .mkv makes that step
    // necessary. The other phases are cancelled in a download that would not end by itself.
    const videoId = phase === 'transcoding' ? 'abc' : 'endless'
    const outcome = await download(videoId, (progress) => {
      // The first `preparing` arrives while `download` is still being called, so this also covers
      // a cancel before the job enters the queue.
      if (progress.phase === phase) downloads.cancel(progress.jobId)
    })
    expect(outcome).toMatchObject({ kind: 'failed', failure: { code: 'cancelled' } })
    expect(await registry.list()).toEqual([])
    // A job cancelled that early never creates the folder, so a failed listing counts as empty.
    expect(await files().catch(() => [])).toEqual([])
  },
)

test('a running job keeps its id, and others of its video wait for it', async () => {
  const { downloads, files } = await open(await videoFixture())
  // Neither link has a `v` parameter, so the last path segment, `endless`, becomes the key of
  // both.
  const links = ['https://youtu.be/endless', 'https://www.youtube.com/shorts/endless?x=1']
  const running = Promise.withResolvers<void>()
  const request = { jobId: 'one', url: links[0]! }
  const first = downloads.download(request, ({ phase }) => phase === 'video' && running.resolve())
  // Without this wait, the steps below could run before the first job has begun to download.
  await running.promise
  const duplicate = downloads.download(request, () => {})
  await expect(duplicate).rejects.toThrow('A download with job id one is already running')

  const phases: string[] = []
  const second = downloads.download({ jobId: 'two', url: links[1]! }, ({ phase }) => {
    phases.push(phase)
  })
  downloads.cancel('two')
  expect(await second).toMatchObject({ failure: { code: 'cancelled' } })
  // The second job gave up in the queue and never began its own work.
  expect(phases).toEqual(['preparing'])
  // The work folder belongs to the first job, which still runs, so cancelling the second must not
  // remove it.
  expect(await files()).toEqual(['endless.download'])

  downloads.cancelAll()
  expect(await first).toMatchObject({ jobId: 'one', failure: { code: 'cancelled' } })
  expect(await files()).toEqual([])
})
