/*
 * Judges the light on a face by comparing its average brightness with that of the whole picture.
 * The meter shrinks a video frame onto one reused canvas, averages the same pixels over both
 * areas, and thresholds turn the two numbers into a verdict. The face must be in fractions of the
 * whole frame, not of the portrait crop.
 */
import { type FaceRect, WHOLE_FRAME } from './framing.ts'

export type LightVerdict = 'backlit' | 'dark' | 'overexposed' | 'good'

const THUMBNAIL_WIDTH = 64

export function averageLuma(
  pixels: ArrayLike<number>,
  width: number,
  height: number,
  region = WHOLE_FRAME,
): number {
  const left = Math.max(0, Math.floor(region.x * width))
  // Rounding outwards keeps a face thinner than one thumbnail pixel from vanishing, and the clamp
  // keeps the loops inside the picture.
  const right = Math.min(width, Math.ceil((region.x + region.width) * width))
  const top = Math.max(0, Math.floor(region.y * height))
  const bottom = Math.min(height, Math.ceil((region.y + region.height) * height))
  // A region outside the picture counts as black instead of dividing by zero.
  if (right <= left || bottom <= top) return 0
  let sum = 0
  for (let y = top; y < bottom; y++) {
    for (let x = left; x < right; x++) {
      const red = 4 * (y * width + x)
      sum += 0.2126 * pixels[red]! + 0.7152 * pixels[red + 1]! + 0.0722 * pixels[red + 2]!
    }
  }
  return sum / ((right - left) * (bottom - top))
}

export function lightVerdict(faceLuma: number, frameLuma: number): LightVerdict {
  // This goes first because a face at 50 in a frame at 130 would otherwise be called merely dark.
  if (frameLuma > 120 && frameLuma - faceLuma > 45) return 'backlit'
  if (faceLuma < 60) return 'dark'
  return faceLuma > 225 ? 'overexposed' : 'good'
}

export function createLightMeter(): (video: HTMLVideoElement, face: FaceRect) => LightVerdict {
  const canvas = new OffscreenCanvas(THUMBNAIL_WIDTH, 1)
  const context = canvas.getContext('2d', { willReadFrequently: true })!
  return (video, face) => {
    const { width } = canvas
    const height = Math.max(1, Math.round((width * video.videoHeight) / video.videoWidth))
    canvas.height = height
    context.drawImage(video, 0, 0, width, height)
    const { data } = context.getImageData(0, 0, width, height)
    return lightVerdict(averageLuma(data, width, height, face), averageLuma(data, width, height))
  }
}
