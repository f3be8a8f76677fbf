import { ALL_FORMATS, CustomSource, Input, WEBM } from 'mediabunny'
import type { InputFormat } from 'mediabunny'

import { readRange } from '../bytes/index.ts'
import type { ByteSource, RangeRuntime } from '../bytes/index.ts'

/** The media toolkit over one of our sources. */

const WINDOW_BYTES = 1_048_576

export type ReadBytes = (start: number, end: number) => Promise<Uint8Array>

/** The toolkit reads a few bytes at a time; all of them come out of a window. */
export const createWindowedReader = (
  runtime: RangeRuntime,
  source: ByteSource,
  size: number,
): ReadBytes => {
  let window = new Uint8Array(0)
  let windowStart = 0
  return async (start, end) => {
    const isInside = start >= windowStart && end <= windowStart + window.length
    if (!isInside) {
      const length = Math.min(size - start, Math.max(end - start, WINDOW_BYTES))
      window = new Uint8Array(await readRange(runtime, source, { offset: start, length }))
      windowStart = start
    }
    return window.subarray(start - windowStart, end - windowStart)
  }
}

export const openDemuxer = (
  size: number,
  read: ReadBytes,
  formats: InputFormat[] = ALL_FORMATS,
): Input =>
  new Input({
    formats,
    source: new CustomSource({
      getSize: () => size,
      read,
      maxCacheSize: 0,
      prefetchProfile: 'none',
    }),
  })

export const WEBM_FORMATS = [WEBM]
