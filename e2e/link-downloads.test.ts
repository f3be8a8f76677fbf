import { mkdtemp, readdir, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'

import type { DesktopLinkDownloadOutcome } from '@kavrix/desktop-bridge'
import { standInYtDlp, startYtDlpReleaseHost, videoFixture } from '@kavrix/desktop-media/testing'
import type { YtDlpReleaseHost } from '@kavrix/desktop-media/testing'
import { afterAll, beforeAll, expect, test } from 'vitest'

import { startBareApplication } from './bare-application.ts'
import type { BareApplication } from './bare-application.ts'

let folder: string
let application: BareApplication
let releaseHost: YtDlpReleaseHost

beforeAll(async () => {
  folder = await mkdtemp(join(tmpdir(), 'kavrix-links-'))
  const program = standInYtDlp({ mediaPath: await videoFixture(), title: 'A linked video' })
  releaseHost = await startYtDlpReleaseHost({ tag: '2026.12.01', program })
  application = await startBareApplication(folder, { CODE_HOST_URL: releaseHost.url })
})

afterAll(async () => {
  // The application stops before its folder is deleted, so that it cannot write there any more.
  // The retries are for files that stay busy for a moment.
  await application[Symbol.asyncDispose]()
  releaseHost.close()
  await rm(folder, { recursive: true, force: true, maxRetries: 10 })
})

const libraryFolder = () => join(application.surroundings.home, 'Videos/Kavrix/YouTube')

type Download = { outcome: DesktopLinkDownloadOutcome; phases: string[] }

/**
 * The set keeps each phase once, in the order of first appearance. Cancelling happens inside the
 * progress listener while the download is pending, so its outcome still arrives through the same
 * promise. The id goes into the script as it is and must contain no quotes.
 */
const download = async (videoId: string, cancelPhase = ''): Promise<Download> =>
  (await application.page.evaluate(`(async () => {
    const jobId = crypto.randomUUID()
    const phases = new Set()
    const stop = kavrixDesktop.youtube.onProgress(({ phase }) => {
      phases.add(phase)
      if (phase === '${cancelPhase}') kavrixDesktop.youtube.cancel(jobId)
    })
    const url = 'https://youtu.be/${videoId}'
    const outcome = await kavrixDesktop.youtube.download({ jobId, url })
    stop()
    return { outcome, phases: [...phases] }
  })()`)) as Download

/**
 * `loadeddata` comes only when the first frame can be shown, so an answer proves more than
 * readable metadata.
 */
const durationOf = (url: string) =>
  application.page.evaluate(`new Promise((resolve, reject) => {
    const video = document.createElement('video')
    video.onerror = () => reject(new Error(video.error.message))
    video.onloadeddata = () => resolve(video.duration)
    video.src = ${JSON.stringify(url)}
  })`)

test('a linked video arrives with progress in the library and plays', async () => {
  const { outcome, phases } = await download('abc')
  expect(phases).toEqual(['preparing', 'video', 'audio', 'merge', 'registering'])
  if (outcome.kind === 'failed') throw new Error(outcome.failure.message)
  expect(outcome.media.path).toBe(join(libraryFolder(), 'A linked video [abc].mp4'))
  expect(await durationOf(outcome.media.url)).toBe(1)
})

test('a download ends without a trace when the page cancels it', async () => {
  const before = await readdir(libraryFolder())
  // Cancels once the video phase has begun, when partial files could already exist; the listing
  // afterwards must be the same as before.
  const { outcome } = await download('endless', 'video')
  expect(outcome).toMatchObject({ kind: 'failed', failure: { code: 'cancelled' } })
  expect(await readdir(libraryFolder())).toEqual(before)
})
