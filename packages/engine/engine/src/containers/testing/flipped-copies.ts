import { createRandom } from './random.ts'

/** Copies of a file, each with a few bytes after `start` changed and some cut short. */
export function* flippedCopies(
  original: Uint8Array,
  options: { count: number; start?: number },
): Generator<Uint8Array> {
  const { count, start = 0 } = options
  const random = createRandom(7)
  for (let copy = 0; copy < count; copy += 1) {
    const bytes = original.slice(0, copy % 10 === 9 ? random(original.length) : undefined)
    for (let flip = 0; flip < 3; flip += 1) {
      bytes[start + random(original.length - start)] = random(256)
    }
    yield bytes
  }
}
