/*
 * Stands in for an export's output, both as an encoder sink and as a desktop file. Both write to
 * the same bytes and note their endings in the same list, so a test can check what was written and
 * how it ended.
 */
import { fixtures, type Picture } from '@kavrix/engine/testing'

/** A file in memory that notes how it ended. */
export function createMemoryFile() {
  let bytes = new Uint8Array()
  const endings: string[] = []
  const write = async (chunk: Uint8Array, position: number): Promise<void> => {
    // With 4 bytes held, 3 bytes at position 6 give a length of 9, and the gap between stays zero.
    // Writing over earlier bytes keeps the length.
    const grown = new Uint8Array(Math.max(bytes.length, position + chunk.length))
    grown.set(bytes)
    grown.set(chunk, position)
    bytes = grown
  }
  return {
    endings,
    size: () => bytes.length,
    sink: {
      write,
      close: async () => ({ closed: endings.push('closed') > 0 }),
      abort: (reason: string) => void endings.push(reason),
    },
    target: {
      path: '/videos/unfinished.mp4',
      write,
      close: async () => {
        endings.push('closed')
        return { path: '/videos/film.mp4' }
      },
      abort: async () => void endings.push('deleted'),
    },
    async judge() {
      const verdict = await fixtures.judgeVideo(bytes.toBase64())
      const [width, height] = ['width', 'height'].map((side) => Number(verdict.streams[0]![side]))
      const pixels = Uint8Array.fromBase64(verdict.pixels)
      const length = width! * height! * 4
      // Each RGBA picture is a view into the shared pixels: at 2 by 2 it takes 16 bytes, so 48
      // bytes make 3 frames.
      const frames = Array.from({ length: pixels.length / length }, (_, index): Picture => {
        const data = new Uint8ClampedArray(pixels.buffer, index * length, length)
        return { width: width!, height: height!, data }
      })
      return { ...verdict, frames }
    },
  }
}
