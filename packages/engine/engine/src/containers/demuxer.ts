import { ALL_FORMATS, CustomSource, Input, WEBM } from 'mediabunny'
import type { InputFormat } from 'mediabunny'

import type { ByteSource, RangeRuntime } from '../bytes/index.ts'
import { createByteWindow } from './byte-window.ts'

/** The media toolkit over one of our sources. */

export type ReadBytes = (start: number, end: number) => Promise<Uint8Array>

/** The toolkit reads a little at a time; all of it comes out of a window. */
export const createWindowedReader = (
  runtime: RangeRuntime,
  source: ByteSource,
  size: number,
): ReadBytes => {
  const window = createByteWindow(runtime, source, size)
  return (start, end) => window.read(start, end - start)
}

/**
 * Without a cache of its own, the toolkit waits for a promise for every few bytes, several times for
 * each packet.
 */
const CACHE_BYTES = 1_048_576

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
      maxCacheSize: CACHE_BYTES,
      prefetchProfile: 'fileSystem',
      // A failure matters to whoever needs the bytes, not before.
      handleUnhandledError: () => undefined,
    }),
  })

export const WEBM_FORMATS = [WEBM]
