/*
 * Runs the real yt-dlp, which must be on the PATH, against a small local server, and checks the
 * order of its reports, the path of the merged file and the codecs in it. The served folder holds
 * a DASH manifest with separate video and sound, made from a fixture, so that the download has
 * something to merge.
 */
import { execFileSync } from 'node:child_process'
import { once } from 'node:events'
import { createReadStream, existsSync } from 'node:fs'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { join } from 'node:path'

import { expect, onTestFinished, test } from 'vitest'

import { downloadLinkedVideo } from './download-linked-video.ts'
import { probeMedia } from './probe-media.ts'
import { resolveFfmpeg, resolveFfprobe } from './resolve-binaries.ts'
import { videoFixture } from './testing/media-fixtures.ts'
import { temporaryFolder } from './testing/temporary-folder.ts'

const serveFolder = async (folder: string): Promise<string> => {
  // Maps the path of a request straight onto the folder and answers 404 for what is not there.
  const server = createServer((request, response) => {
    const path = join(folder, request.url ?? '')
    if (existsSync(path)) createReadStream(path).pipe(response)
    else response.writeHead(404).end()
  })
  // Port 0 lets the system pick a free one, which is known only once the server listens.
  server.listen(0, '127.0.0.1')
  await once(server, 'listening')
  onTestFinished(() => {
    // Open connections would hold up the close, so they are ended first.
    server.closeAllConnections()
    server.close()
  })
  return `http://127.0.0.1:${(server.address() as AddressInfo).port}`
}

test('the real yt-dlp downloads, merges and reports as it is asked to', async () => {
  const site = await temporaryFolder()
  // yt-dlp makes the folder itself.
  const outputFolder = join(await temporaryFolder(), 'Trip.download')
  // Video and sound come as two streams, as the large sites send them.
  const streams = ['-i', await videoFixture(), '-c', 'copy', '-f', 'dash']
  // Writes the segments next to the manifest, so serving this one folder is enough.
  execFileSync(resolveFfmpeg(), ['-v', 'error', ...streams, join(site, 'Trip.mpd')])

  const steps: string[] = []
  const { path, info } = await downloadLinkedVideo({
    url: `${await serveFolder(site)}/Trip.mpd`,
    outputFolder,
    binaries: { ytDlp: 'yt-dlp', ffmpeg: resolveFfmpeg() },
    onTitle: (title) => steps.push(title),
    onProgress: ({ phase }) => {
      // Progress comes many times in a phase; only a change of phase is noted.
      if (steps.at(-1) !== phase) steps.push(phase)
    },
  })

  expect(steps).toEqual(['Trip', 'video', 'audio', 'merge'])
  expect(path).toBe(join(outputFolder, 'Trip.mp4'))
  expect(info).toMatchObject({ id: 'Trip', title: 'Trip' })
  // Finding both codecs in the one file shows that the two streams were merged.
  const probe = await probeMedia({ path, binaries: { ffprobe: resolveFfprobe() } })
  expect(probe).toMatchObject({ video: { codec: 'h264' }, audio: { codec: 'aac' } })
})
