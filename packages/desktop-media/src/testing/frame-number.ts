/** Test videos show their frame number as 16 squares along the lower edge, lowest bit on the left. */
export const FRAME_NUMBER_BITS = 16

type Pixels = { data: ArrayLike<number>; width: number; height: number }

/** The frame number burnt into a picture of RGBA pixels, at whatever size it is shown. */
export const frameNumberOf = ({ data, width, height }: Pixels): number => {
  const square = width / FRAME_NUMBER_BITS
  const row = Math.floor(height - square / 2)
  let frameNumber = 0
  for (let bit = 0; bit < FRAME_NUMBER_BITS; bit += 1) {
    const column = Math.floor((bit + 0.5) * square)
    const green = data[(row * width + column) * 4 + 1] ?? 0
    if (green > 127) frameNumber |= 1 << bit
  }
  return frameNumber
}
