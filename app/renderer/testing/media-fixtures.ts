import type { soundFixture, videoFixture } from '@kavrix/desktop-media/testing'
import { commands } from 'vitest/browser'

/** Media made by ffmpeg beside the browser; each call gives the address of a file. */
export const fixtures = commands as unknown as {
  soundFixture: typeof soundFixture
  videoFixture: typeof videoFixture
}
