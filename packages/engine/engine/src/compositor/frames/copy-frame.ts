import {
  acquireTexture,
  generateMipmaps,
  handOverTexture,
  releaseTexture,
  withdrawTexture,
  withPooledTexture,
} from '../caches/texture-pool.ts'
import type { TexturePool } from '../caches/texture-pool.ts'
import type { Compositor } from '../compositor.ts'
import { drawQuad, drawWithProgram } from '../drawing/draw-quad.ts'
import { bindCanvas } from '../drawing/targets.ts'
import type { CompositorTexture, Rectangle, Size } from '../gl/textures.ts'
import { buildPassProgram } from '../shaders/pass-program.ts'
import { ALPHA_MERGE_FRAGMENT } from '../shaders/video-sources.ts'
import { uploadFrame } from './upload-frame.ts'
import type { FramePicture } from './upload-frame.ts'

/** A size at which a frame is wanted; with a region, of that part of the picture alone. */
export type FrameCopy = Size & { region?: Rectangle }

/** Top row first. It belongs to its holder and outlives the compositor's caches. */
export type FrameTexture = Size & { handle: CompositorTexture; close(): void }

/**
 * The red channel of `alpha` is the transparency of `colour`. Copies are measured in the size of the
 * video, which single frames may not have: a recording goes on in another one when its screen does.
 */
export type FrameSource =
  | { copy: FrameTexture }
  | { colour: FramePicture; alpha?: FramePicture; video?: Size }

type PlannedCopy = Size & { region: Rectangle; lod: number }

/** Keeps the order of the rows. */
const PLAIN_COPY = { blend: false, flipY: true, sourceSampling: 'nearest' } as const

/** Half a level finer than the ratio asks for: the exact level looks soft. */
const LOD_SHARPENING = 0.5

const isSameSize = (a: Size, b: Size): boolean => a.width === b.width && a.height === b.height

const sizeOf = (source: FrameSource): Size => {
  if ('copy' in source) return source.copy.handle
  const { displayWidth: width, displayHeight: height } = source.colour
  const { alpha } = source
  if (alpha && (alpha.displayWidth !== width || alpha.displayHeight !== height)) {
    throw new Error(
      `WebM alpha frame ${alpha.displayWidth}x${alpha.displayHeight} differs from its colour frame ${width}x${height}`,
    )
  }
  return { width, height }
}

const planCopy = (frame: Size, video: Size, copy: FrameCopy): PlannedCopy => {
  const { width, height, region = { x: 0, y: 0, width: video.width, height: video.height } } = copy
  if (width > region.width || height > region.height) {
    throw new Error('A frame copy is never larger than its region')
  }
  const isWhole = region.x === 0 && region.y === 0 && isSameSize(region, video)
  const [across, down] = [frame.width / video.width, frame.height / video.height]
  const inFrame = {
    x: region.x * across,
    y: region.y * down,
    width: region.width * across,
    height: region.height * down,
  }
  const ratio = Math.max(inFrame.width / width, inFrame.height / height)
  const lod = isWhole ? Math.max(0, Math.log2(ratio) - LOD_SHARPENING) : 0
  return { width, height, region: inFrame, lod }
}

const mergeAlpha = (
  compositor: Compositor,
  target: CompositorTexture,
  colourFrame: FramePicture,
  alphaFrame: FramePicture,
): void => {
  const { texturePool } = compositor
  const program = (compositor.alphaMergePass ??= buildPassProgram(compositor, ALPHA_MERGE_FRAGMENT))
  withPooledTexture(texturePool, target.width, target.height, (colour) =>
    withPooledTexture(texturePool, target.width, target.height, (alpha) => {
      uploadFrame(compositor, colour, colourFrame)
      uploadFrame(compositor, alpha, alphaFrame)
      drawWithProgram(compositor, program, colour, {
        ...PLAIN_COPY,
        target,
        textures: { u_alpha: alpha },
        sampling: { u_alpha: 'nearest' },
      })
    }),
  )
}

const fill = (compositor: Compositor, target: CompositorTexture, source: FrameSource): void => {
  if ('copy' in source) drawQuad(compositor, source.copy.handle, { ...PLAIN_COPY, target })
  else if (source.alpha) mergeAlpha(compositor, target, source.colour, source.alpha)
  else uploadFrame(compositor, target, source.colour)
}

const drawCopy = (
  compositor: Compositor,
  frame: CompositorTexture,
  target: CompositorTexture,
  { region, lod }: PlannedCopy,
): void =>
  drawQuad(compositor, frame, {
    ...PLAIN_COPY,
    target,
    sourceWindow: {
      x: region.x / frame.width,
      y: region.y / frame.height,
      width: region.width / frame.width,
      height: region.height / frame.height,
    },
    sourceSampling: isSameSize(target, region) ? 'nearest' : lod > 0 ? { lod } : 'linear',
  })

const frameTextureOf = (pool: TexturePool, handle: CompositorTexture): FrameTexture => {
  const { width, height } = handle
  let isClosed = false
  return {
    width,
    height,
    handle,
    close() {
      if (!isClosed) handOverTexture(pool, handle)
      isClosed = true
    },
  }
}

/** One texture for each copy, from a single upload. Needs no visual pass; leaves the source open. */
export const copyFrame = (
  compositor: Compositor,
  source: FrameSource,
  copies: readonly FrameCopy[],
): FrameTexture[] => {
  const { gl, texturePool } = compositor
  const size = sizeOf(source)
  const { video = size } = 'copy' in source ? {} : source
  const plans = copies.map((copy) => planCopy(size, video, copy))
  const needsMipmaps = plans.some(({ lod }) => lod > 0)
  const handles: CompositorTexture[] = []
  let pooled: CompositorTexture | undefined
  try {
    for (const { width, height } of plans) handles.push(withdrawTexture(texturePool, width, height))
    // Without a mip chain, a held copy or a result of the full size serves as the frame itself.
    const held = !needsMipmaps && 'copy' in source ? source.copy.handle : undefined
    const direct = handles.find(
      (handle, index) => !needsMipmaps && !copies[index]!.region && isSameSize(handle, size),
    )
    const frame = held ?? direct ?? (pooled = acquireTexture(texturePool, size.width, size.height))
    if (!held) fill(compositor, frame, source)
    if (needsMipmaps) generateMipmaps(compositor, frame)
    handles.forEach((handle, index) => {
      if (handle !== frame) drawCopy(compositor, frame, handle, plans[index]!)
    })
  } catch (error) {
    for (const handle of handles) handOverTexture(texturePool, handle)
    throw error
  } finally {
    if (pooled) releaseTexture(texturePool, pooled)
    bindCanvas(gl)
  }
  // The caller closes the decoded frame next.
  gl.finish()
  return handles.map((handle) => frameTextureOf(texturePool, handle))
}
