import { ALL_FORMATS, CustomSource, Input, WEBM } from 'mediabunny'
import type { InputFormat } from 'mediabunny'

import type { ByteSource, RangeRuntime } from '../bytes/index.ts'
import { createByteWindow } from './byte-window.ts'

/** The media toolkit over one of our sources. */

export type ReadBytes = (start: number, end: number) => Promise<Uint8Array>

/** The toolkit reads a few bytes at a time; all of them come out of a window. */
export const createWindowedReader = (
  runtime: RangeRuntime,
  source: ByteSource,
  size: number,
): ReadBytes => {
  const window = createByteWindow(runtime, source, size)
  return (start, end) => window.read(start, end - start)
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
