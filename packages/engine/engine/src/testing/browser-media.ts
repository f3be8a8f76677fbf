import type {
  editedFixture,
  ffmpegFixture,
  pictureFixture,
  soundFixture,
  truncatedFixture,
  videoFixture,
  VideoVerdict,
} from '@kavrix/desktop-media/testing'
import { commands } from 'vitest/browser'

import { createHttpRangeSource } from '../bytes/index.ts'
import type { ByteSource } from '../bytes/index.ts'

/** Media made by ffmpeg beside the browser; each call gives the address of a file. */
export const media = commands as unknown as {
  editedFixture: typeof editedFixture
  ffmpegFixture: typeof ffmpegFixture
  pictureFixture: typeof pictureFixture
  soundFixture: typeof soundFixture
  truncatedFixture: typeof truncatedFixture
  videoFixture: typeof videoFixture
  judgeVideo: (base64: string) => Promise<VideoVerdict>
}

/** Every test reads its own copy, so that no cache of another one answers for it. */
export const sourceOf = (url: string): ByteSource =>
  createHttpRangeSource({ id: `${url}#${crypto.randomUUID()}`, url })
