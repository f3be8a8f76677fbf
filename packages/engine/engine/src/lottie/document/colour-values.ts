/*
 * Reads solid colours and gradients out of loosely typed shape records, and writes channel lists
 * as hex text. Both readers share one routine, which yields a single entry with empty suffixes for
 * a static value, or an entry for each usable keyframe end. Gradient entries are then split from
 * their flat number list into stops. Unusable input gives an empty list, whereas the hex writer
 * throws.
 */
import { fieldOf, isNumberList } from './loose-json.ts'
import type { LottieGradient } from './lottie-property.ts'

/** The suffixes are empty for a value without keyframes. */
export type LottieValueEntry<Value> = { idSuffix: string; pathSuffix: string; value: Value }

const lottieChannelList = (value: unknown): number[] | undefined => {
  let inner = value
  // Unwraps lists that hold nothing but another list, so `[[1, 0, 0]]` reads as `[1, 0, 0]`.
  while (Array.isArray(inner) && inner.length === 1 && Array.isArray(inner[0])) inner = inner[0]
  return isNumberList(inner) ? [...inner] : undefined
}

const lottieColorEntries = (stored: unknown): LottieValueEntry<number[]>[] => {
  const channels = lottieChannelList(stored)
  if (channels) return [{ idSuffix: '', pathSuffix: '', value: channels }]
  if (!Array.isArray(stored)) return []
  return stored.flatMap((keyframe, index) =>
    ['s', 'e'].flatMap((end) => {
      const value = lottieChannelList(fieldOf(keyframe, end))
      return value ? [{ idSuffix: `-${index}-${end}`, pathSuffix: `/${index}/${end}`, value }] : []
    }),
  )
}

const decodeLottieGradient = (numbers: number[], stops: number): LottieGradient | undefined => {
  // A colour stop takes four numbers, an offset and three channels, so 2 stops need at least 8.
  // The check also keeps a huge stop count from driving the loop below.
  if (numbers.length < stops * 4) return undefined
  const gradient: LottieGradient = {
    alphaStops: [],
    alphaValues: [],
    colorStops: [],
    colorValues: [],
  }
  for (let at = 0; at < stops * 4; at += 4) {
    gradient.colorStops.push(numbers[at]!)
    gradient.colorValues.push(numbers.slice(at + 1, at + 4))
  }
  // What follows the colour stops is read as offset and alpha pairs; an odd number left at the end
  // is dropped.
  for (let at = stops * 4; at + 1 < numbers.length; at += 2) {
    gradient.alphaStops.push(numbers[at]!)
    gradient.alphaValues.push(numbers[at + 1]!)
  }
  return gradient
}

export const lottieColorValues = (shape: unknown): LottieValueEntry<number[]>[] =>
  lottieColorEntries(fieldOf(shape, 'c', 'k'))

export const lottieGradientValues = (shape: unknown): LottieValueEntry<LottieGradient>[] => {
  const stops = fieldOf(shape, 'g', 'p')
  if (typeof stops !== 'number' || !Number.isInteger(stops) || stops <= 0) return []
  return lottieColorEntries(fieldOf(shape, 'g', 'k', 'k')).flatMap((entry) => {
    const value = decodeLottieGradient(entry.value, stops)
    return value ? [{ ...entry, value }] : []
  })
}

export const colourChannelsToHex = (channels: readonly unknown[]): string => {
  if (channels.length !== 3 && channels.length !== 4) {
    throw new Error(`A colour has 3 or 4 channels: ${JSON.stringify(channels)}`)
  }
  if (!isNumberList(channels) || channels.some(Number.isNaN)) {
    throw new Error('Colour channels must be numbers')
  }
  const bytes = channels.map((channel) => Math.round(Math.min(1, Math.max(0, channel)) * 255))
  // Full opacity is left out, so `[1, 0, 0, 1]` and `[1, 0, 0]` both give `#ff0000` and compare
  // equal.
  if (bytes[3] === 255) bytes.pop()
  return `#${bytes.map((byte) => byte.toString(16).padStart(2, '0')).join('')}`
}
