import { TICKS_PER_SECOND } from '@kavrix/editor-document'
import type { Tick } from '@kavrix/editor-document'

/** Decoders do not tell how long the frames of a GIF are shown; the file's own blocks do. */

const HEADER_BYTES = 13
const TRAILER = 0x3b
const EXTENSION = 0x21
const IMAGE = 0x2c
const GRAPHIC_CONTROL = 0xf9
const DEFAULT_DELAY_MS = 100

/** The bytes of the colour table that a field of flags announces. */
const colourTableBytes = (flags: number): number =>
  (flags & 0x80) === 0 ? 0 : 3 * 2 ** ((flags & 7) + 1)

const endOfSubBlocks = (bytes: Uint8Array, start: number): number => {
  let at = start
  while (at < bytes.length && bytes[at] !== 0) at += bytes[at]! + 1
  return at + 1
}

/** Hundredths of a second, of which 0 means that the file does not care. */
const delayAt = (bytes: Uint8Array, at: number): number => {
  const hundredths = (bytes[at] ?? 0) | ((bytes[at + 1] ?? 0) << 8)
  return hundredths === 0 ? DEFAULT_DELAY_MS : hundredths * 10
}

const gifFrameDelays = (bytes: Uint8Array): number[] => {
  const delays: number[] = []
  let pending = DEFAULT_DELAY_MS
  let at = HEADER_BYTES + colourTableBytes(bytes[10] ?? 0)
  while (at < bytes.length) {
    const introducer = bytes[at]!
    if (introducer === TRAILER) break
    if (introducer === EXTENSION) {
      if (bytes[at + 1] === GRAPHIC_CONTROL) pending = delayAt(bytes, at + 4)
      at += 2
    } else if (introducer === IMAGE) {
      delays.push(pending)
      pending = DEFAULT_DELAY_MS
      at += 11 + colourTableBytes(bytes[at + 9] ?? 0)
    } else {
      throw new Error('Invalid GIF block')
    }
    at = endOfSubBlocks(bytes, at)
  }
  return delays
}

/** When each frame ends, counted from the start of the animation. */
export const gifFrameEnds = (bytes: Uint8Array, frameCount: number): Tick[] => {
  const delays = gifFrameDelays(bytes)
  let end = 0
  return Array.from({ length: frameCount }, (_, frame) => {
    end += Math.round(((delays[frame] ?? DEFAULT_DELAY_MS) * TICKS_PER_SECOND) / 1000)
    return end
  })
}
