/*
 * Checks the download channels of both services on one fake platform. They share a fake downloader
 * that records each request it is given, reports progress once and resolves as cancelled. The
 * recorded requests thus show what validation let through, and `sent` of the fake window shows
 * what reached the page.
 */
import { expect, test } from 'vitest'

import { createFakePlatform } from '../testing/fake-platform.ts'
import type { VideoLinkDownloads } from '../video-links/index.ts'
import { createIpcContext } from './ipc-context.ts'
import { registerTwitchIpc, registerYoutubeIpc } from './video-link-ipc.ts'

const jobId = '6f0c2f3e-1df1-4c52-9d6b-0a4fb0a0f001'
const YOUTUBE_LINK = 'https://www.youtube.com/watch?v=abc'
const TWITCH_LINK = 'https://www.twitch.tv/videos/123'

const startChannels = () => {
  const fake = createFakePlatform()
  const requests: unknown[] = []
  const downloads: VideoLinkDownloads = {
    download(request, onProgress) {
      requests.push(request)
      // Progress is reported before the promise is returned, so a test that awaits the request
      // finds it already sent or dropped.
      onProgress({ jobId, phase: 'preparing' })
      const failure = { code: 'cancelled', message: 'cancelled' } as const
      return Promise.resolve({ kind: 'failed', jobId, failure })
    },
    cancel: () => {},
    cancelAll: () => {},
  }
  const context = createIpcContext(fake.platform)
  registerYoutubeIpc(context, downloads)
  registerTwitchIpc(context, downloads)
  return { ...fake, requests }
}

test('each service takes only its own links', async () => {
  const { request, requests } = startChannels()
  await expect(request('youtube:download', [{ jobId, url: TWITCH_LINK }])).rejects.toThrow(
    'Only YouTube links can be downloaded',
  )
  await expect(request('twitch:download', [{ jobId, url: YOUTUBE_LINK }])).rejects.toThrow(
    'Only Twitch videos and clips can be downloaded',
  )
  // The link is fine here; the job id is refused because it is no UUID.
  await expect(request('youtube:download', [{ jobId: '1', url: YOUTUBE_LINK }])).rejects.toThrow()
  // None of the three refused requests reached the downloader.
  expect(requests).toEqual([])
})

test('uses only cookies files that were picked in this run, and for YouTube only', async () => {
  const { request, replies, requests } = startChannels()
  const cookiesFile = '/home/person/cookies.txt'
  const withCookies = { jobId, url: YOUTUBE_LINK, cookiesFile }
  await expect(request('youtube:download', [withCookies])).rejects.toThrow(
    'The cookies file was not picked in this session',
  )
  // No reply is queued yet, so nothing is picked, which answers null and is no error.
  await expect(request('youtube:pick-cookies-file')).resolves.toBeNull()
  replies.files.push([cookiesFile])
  await expect(request('youtube:pick-cookies-file')).resolves.toBe(cookiesFile)
  await request('youtube:download', [withCookies])
  await request('twitch:download', [{ jobId, url: TWITCH_LINK, cookiesFile }])
  // The Twitch schema doesn't know `cookiesFile`, and zod drops unknown keys, so that request
  // arrives without it and is not refused.
  expect(requests).toEqual([withCookies, { jobId, url: TWITCH_LINK }])
})

test('sends progress to the asking window while it is open', async () => {
  const fake = startChannels()
  await fake.platform.openWindow({} as never)
  const [window] = fake.windows
  await fake.request('twitch:download', [{ jobId, url: TWITCH_LINK }])
  window?.destroy()
  // The second download still runs to its end; only its progress is dropped, which leaves one
  // message.
  await fake.request('twitch:download', [{ jobId, url: TWITCH_LINK }])
  const payload = { jobId, phase: 'preparing' }
  expect(window?.sent).toEqual([{ channel: 'twitch:progress', payload }])
})
