import { mkdtemp, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'

import { judgeVideo, type VideoVerdict } from './judge-video.ts'
import {
  editedFixture,
  ffmpegFixture,
  pictureFixture,
  soundFixture,
  truncatedFixture,
  videoFixture,
} from './media-fixtures.ts'

/** The fixtures for tests that run in a browser: each gives the address of the file. */

type Served<Make> = Make extends (...args: infer Args) => Promise<string>
  ? (context: unknown, ...args: Args) => Promise<string>
  : never

const served = <Args extends unknown[]>(make: (...args: Args) => Promise<string>) =>
  (async (_context: unknown, ...args: Args) => `/@fs${await make(...args)}`) as Served<typeof make>

/** For a file that the browser made, handed over in base64. */
const judgeMadeVideo = async (_context: unknown, base64: string): Promise<VideoVerdict> => {
  const folder = await mkdtemp(join(tmpdir(), 'kavrix-judged-'))
  try {
    const path = join(folder, 'video.mp4')
    await writeFile(path, base64, 'base64')
    return await judgeVideo(path)
  } finally {
    await rm(folder, { recursive: true })
  }
}

export const mediaCommands = {
  judgeVideo: judgeMadeVideo,
  ffmpegFixture: served(ffmpegFixture),
  videoFixture: served(videoFixture),
  soundFixture: served(soundFixture),
  pictureFixture: served(pictureFixture),
  truncatedFixture: served((url: string, size: number) =>
    truncatedFixture(url.replace('/@fs', ''), size),
  ),
  editedFixture: served((url: string, ...rest: [Parameters<typeof editedFixture>[1]]) =>
    editedFixture(url.replace('/@fs', ''), ...rest),
  ),
}
