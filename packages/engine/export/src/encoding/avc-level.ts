const MACROBLOCK_SIDE = 16
/** No side may be longer than that of a square this many times the level's largest frame. */
const SIDE_LIMIT_FACTOR = 8
const BITS_PER_PIXEL = 0.1
const LEAST_BITRATE = 500_000

/** The limits of H.264's Baseline profile; sizes and rates are counted in macroblocks. */
const AVC_LEVEL_LIMITS = [
  { level: 31, size: 3600, rate: 108_000, bitrate: 14_000_000 },
  { level: 32, size: 5120, rate: 216_000, bitrate: 20_000_000 },
  { level: 40, size: 8192, rate: 245_760, bitrate: 20_000_000 },
  { level: 41, size: 8192, rate: 245_760, bitrate: 50_000_000 },
  { level: 42, size: 8704, rate: 522_240, bitrate: 50_000_000 },
  { level: 50, size: 22_080, rate: 589_824, bitrate: 135_000_000 },
  { level: 51, size: 36_864, rate: 983_040, bitrate: 240_000_000 },
  { level: 52, size: 36_864, rate: 2_073_600, bitrate: 240_000_000 },
]

export const exportBitrate = (width: number, height: number, frameRate: number): number =>
  Math.max(LEAST_BITRATE, Math.round(width * height * frameRate * BITS_PER_PIXEL))

/** The codec string of the lowest level that holds the video: more devices play a lower one. */
export function avcCodecForExport(
  width: number,
  height: number,
  frameRate: number,
  bitrate: number,
): string {
  const isValid =
    [width, height].every((side) => Number.isSafeInteger(side) && side > 0) &&
    [frameRate, bitrate].every((rate) => Number.isFinite(rate) && rate > 0)
  if (!isValid) throw new Error('Invalid AVC encoder geometry/rate')
  const across = Math.ceil(width / MACROBLOCK_SIDE)
  const down = Math.ceil(height / MACROBLOCK_SIDE)
  const fitting = AVC_LEVEL_LIMITS.find(
    (limit) =>
      across * down <= limit.size &&
      across * down * frameRate <= limit.rate &&
      bitrate <= limit.bitrate &&
      Math.max(across, down) <= Math.sqrt(limit.size * SIDE_LIMIT_FACTOR),
  )
  if (!fitting) throw new Error('Requested export exceeds supported AVC level 5.2 limits')
  return `avc1.4200${fitting.level.toString(16)}`
}
