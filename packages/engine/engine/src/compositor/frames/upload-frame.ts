import { withPooledTexture } from '../caches/texture-pool.ts'
import type { Compositor } from '../compositor.ts'
import { drawQuad } from '../drawing/draw-quad.ts'
import { createTexture } from '../gl/textures.ts'
import type { CompositorTexture, Size } from '../gl/textures.ts'
import { uploadImage } from '../gl/upload.ts'

/** A decoded frame read into memory as it was coded, with what it takes to show it upright. */
export type FramePixels = {
  image: ImageData
  displayWidth: number
  displayHeight: number
  /** Degrees, clockwise, in quarter turns. */
  rotation: number
  /** Mirrored left to right after the turn. */
  flip: boolean
}

export type FramePicture = VideoFrame | FramePixels

const IDENTITY = [1, 0, 0, 0, 1, 0, 0, 0, 1]

/** Clockwise from the first pixel of a texture that holds its top row first. */
const OUTPUT_CORNERS = [
  [-1, -1],
  [1, -1],
  [1, 1],
  [-1, 1],
] as const

/** Corners rather than an angle: a shader's sine is not exact enough to keep every pixel. */
const turnedCorners = ({ rotation, flip }: FramePixels): number[] =>
  OUTPUT_CORNERS.flatMap((_, corner) => {
    const [x, y] = OUTPUT_CORNERS[(corner + rotation / 90) % 4]!
    return [flip ? -x : x, y]
  })

/** False for a video whose pixels are not square. */
const fills = (target: Size, { width, height }: Size, rotation: number): boolean =>
  rotation % 180 === 0
    ? width === target.width && height === target.height
    : height === target.width && width === target.height

const uploadPixels = (
  compositor: Compositor,
  target: CompositorTexture,
  pixels: FramePixels,
): void => {
  const { image, rotation, flip } = pixels
  const { width, height } = image
  const isStretched = !fills(target, image, rotation)
  if (rotation === 0 && !flip && !isStretched) {
    uploadImage(compositor, target, image, width, height, false, false)
    return
  }
  withPooledTexture(compositor.texturePool, width, height, (coded) => {
    uploadImage(compositor, coded, image, width, height, false, false)
    drawQuad(compositor, coded, {
      target,
      blend: false,
      sceneQuad: { corners: turnedCorners(pixels), projection: IDENTITY },
      sourceSampling: isStretched ? 'linear' : 'nearest',
    })
  })
}

const uploadVideoFrame = (
  compositor: Compositor,
  target: CompositorTexture,
  frame: VideoFrame & { rotation?: number },
): void => {
  const { width, height } = target
  if (fills(target, frame.visibleRect ?? target, frame.rotation ?? 0)) {
    uploadImage(compositor, target, frame, width, height, false, false)
    return
  }
  // The platform turns a frame but does not stretch it. Not pooled: its real size is unknown.
  const coded = createTexture(compositor.gl, 1, 1)
  try {
    uploadImage(compositor, coded, frame, width, height, false, false)
    drawQuad(compositor, coded, { target, blend: false, flipY: true, sourceSampling: 'linear' })
  } finally {
    compositor.gl.deleteTexture(coded.texture)
  }
}

/** Fills a texture of the frame's display size with it, upright and top row first. */
export const uploadFrame = (
  compositor: Compositor,
  target: CompositorTexture,
  frame: FramePicture,
): void => {
  if ('image' in frame) uploadPixels(compositor, target, frame)
  else uploadVideoFrame(compositor, target, frame)
}
