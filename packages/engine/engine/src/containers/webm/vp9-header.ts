/** The colour-space code in the header of a VP9 keyframe. */

const SYNC_CODE = 0x498342
const FRAME_MARKER = 2

const createBitReader = (bytes: Uint8Array) => {
  let position = 0
  // Takes bits from the highest of each byte down, and throws before reading past the end.
  return (count: number): number => {
    if (position + count > bytes.length * 8) throw new Error('Truncated VP9 keyframe header')
    let value = 0
    for (let bit = 0; bit < count; bit += 1) {
      // At position 10 this reads byte 1 and shifts it by 5, which gives its third bit.
      value = value * 2 + ((bytes[position >> 3]! >> (7 - (position & 7))) & 1)
      position += 1
    }
    return value
  }
}

export const vp9ColorSpaceCode = (frame: Uint8Array): number => {
  const read = createBitReader(frame)
  if (read(2) !== FRAME_MARKER) throw new Error('Invalid VP9 frame marker')
  const lowBit = read(1)
  // The low bit comes first, so the bits 1 and 0 mean profile 1.
  const profile = lowBit + 2 * read(1)
  if (profile === 3) read(1)
  const isRepeated = read(1) === 1
  const isDeltaFrame = read(1) === 1
  if (isRepeated || isDeltaFrame) throw new Error('WebM must begin at a VP9 keyframe')
  read(2)
  if (read(24) !== SYNC_CODE) throw new Error('Invalid VP9 keyframe sync code')
  // Profiles 2 and 3 have a bit for the colour depth ahead of the colour space.
  if (profile >= 2) read(1)
  return read(3)
}
