import type { FoundFace, Pixels } from '@kavrix/face-detector/node'

import { medianOf } from './median.ts'

/** How bright a picture is: means from 0 to 1, and the share of it that is burnt out. */
export type Light = { picture: number; face: number | null; burnt: number }

const BURNT = 250 / 255
/** Every third pixel each way is enough for a mean. */
const STEP = 3

/** Faces are told in fractions of the picture. */
export function lightOf({ width, height, data }: Pixels, [face]: FoundFace[]): Light {
  const sums = { picture: 0, face: 0, burnt: 0 }
  let [count, faceCount] = [0, 0]
  for (let y = 0; y < height; y += STEP) {
    for (let x = 0; x < width; x += STEP) {
      const at = (y * width + x) * 4
      const level = (0.2126 * data[at]! + 0.7152 * data[at + 1]! + 0.0722 * data[at + 2]!) / 255
      const [across, down] = [x / width - (face?.x ?? 2), y / height - (face?.y ?? 2)]
      sums.picture += level
      sums.burnt += level >= BURNT ? 1 : 0
      count++
      if (across < 0 || down < 0 || across > face!.width || down > face!.height) continue
      sums.face += level
      faceCount++
    }
  }
  return {
    picture: sums.picture / count,
    face: faceCount > 0 ? sums.face / faceCount : null,
    burnt: sums.burnt / count,
  }
}

/** The usual light of many pictures. */
export function usualLightOf(lights: Light[]): Light | undefined {
  if (lights.length === 0) return undefined
  const faces = lights.flatMap(({ face }) => face ?? [])
  return {
    picture: medianOf(lights.map(({ picture }) => picture)),
    face: faces.length > lights.length / 2 ? medianOf(faces) : null,
    burnt: medianOf(lights.map(({ burnt }) => burnt)),
  }
}
