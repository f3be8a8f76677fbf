/*
 * Runs the real yt-dlp, which must be on the PATH, against a local server that hands out files
 * from a temporary folder. One test downloads a DASH stream while a settings file of the user asks
 * for something else, and follows the reports up to the merge. The other gives a feed with two
 * videos and expects only the first on disk.
 */
import { execFileSync } from 'node:child_process'
import { once } from 'node:events'
import { createReadStream, existsSync } from 'node:fs'
import { copyFile, mkdir, readdir, writeFile } from 'node:fs/promises'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { join } from 'node:path'

import { expect, onTestFinished, test, vi } from 'vitest'

import { probeMedia } from '../probing/probe-media.ts'
import { resolveFfmpeg, resolveFfprobe } from '../resolve-binaries.ts'
import { videoFixture } from '../testing/media-fixtures.ts'
import { temporaryFolder } from '../testing/temporary-folder.ts'
import { downloadLinkedVideo } from './download-linked-video.ts'

const serveFolder = async (folder: string): Promise<string> => {
  // Files are streamed as they are, without a content type; anything not in the folder is a 404.
  const server = createServer((request, response) => {
    const path = join(folder, request.url ?? '')
    if (existsSync(path)) createReadStream(path).pipe(response)
    else response.writeHead(404).end()
  })
  // The address can be read only after 'listening', since port 0 leaves the choice of port to the
  // system.
  server.listen(0, '127.0.0.1')
  await once(server, 'listening')
  // Registered inside the helper, so it must be called while a test runs.
  onTestFinished(() => {
    server.closeAllConnections()
    server.close()
  })
  return `http://127.0.0.1:${(server.address() as AddressInfo).port}`
}

/**
 * yt-dlp looks for yt-dlp/config under XDG_CONFIG_HOME, and a child process sees the changed
 * environment. The stub ends with the test, so later tests do not inherit the settings.
 */
const withOwnSettings = async (settings: string): Promise<void> => {
  const folder = await temporaryFolder()
  await mkdir(join(folder, 'yt-dlp'))
  await writeFile(join(folder, 'yt-dlp', 'config'), settings)
  vi.stubEnv('XDG_CONFIG_HOME', folder)
  onTestFinished(() => void vi.unstubAllEnvs())
}

test('the real yt-dlp downloads, merges and reports as it is asked to, whatever its settings', async () => {
  // If this setting were obeyed, the result would be a sound file; the Trip.mp4 with H.264 video
  // expected below shows that it is not.
  await withOwnSettings('--extract-audio')
  const site = await temporaryFolder()
  // yt-dlp makes the folder itself.
  const outputFolder = join(await temporaryFolder(), 'Trip.download')
  // Video and sound come as two streams, as the large sites send them.
  const streams = ['-i', await videoFixture(), '-c', 'copy', '-f', 'dash']
  // The fixture's streams are copied, not encoded, so the codecs checked at the end are those of
  // the fixture.
  execFileSync(resolveFfmpeg(), ['-v', 'error', ...streams, join(site, 'Trip.mpd')])

  const steps: string[] = []
  const { path, info } = await downloadLinkedVideo({
    url: `${await serveFolder(site)}/Trip.mpd`,
    outputFolder,
    binaries: { ytDlp: 'yt-dlp', ffmpeg: resolveFfmpeg() },
    onTitle: (title) => steps.push(title),
    onProgress: ({ phase }) => {
      // Collapses repeated reports, so the list holds each phase once as long as the phases do not
      // alternate.
      if (steps.at(-1) !== phase) steps.push(phase)
    },
  })

  expect(steps).toEqual(['Trip', 'video', 'audio', 'merge'])
  expect(path).toBe(join(outputFolder, 'Trip.mp4'))
  expect(info).toMatchObject({ id: 'Trip', title: 'Trip' })
  const probe = await probeMedia({ path, binaries: { ffprobe: resolveFfprobe() } })
  expect(probe).toMatchObject({ video: { codec: 'h264' }, audio: { codec: 'aac' } })
})

test('a link to a list brings its first video alone', async () => {
  const site = await temporaryFolder()
  const outputFolder = await temporaryFolder()
  const address = await serveFolder(site)
  const names = ['first.mp4', 'second.mp4']
  for (const name of names) await copyFile(await videoFixture(), join(site, name))
  // The enclosure carries the address of the video; the link is mere filler.
  const items = names.map(
    (name) => `<item><link>x</link><enclosure url="${address}/${name}"/></item>`,
  )
  const feed = `<rss version="2.0"><channel><title>List</title>${items.join('')}</channel></rss>`
  await writeFile(join(site, 'list.rss'), `<?xml version="1.0"?>${feed}`)

  const { path } = await downloadLinkedVideo({
    url: `${address}/list.rss`,
    outputFolder,
    binaries: { ytDlp: 'yt-dlp', ffmpeg: resolveFfmpeg() },
  })
  expect(path).toBe(join(outputFolder, 'first.mp4'))
  // The folder listing proves that the second video was not fetched, which the returned path alone
  // would not show.
  expect(await readdir(outputFolder)).toEqual(['first.mp4'])
})
