import type { Tick } from '@kavrix/editor-document'

import {
  acquireFilledTexture,
  drawQuad,
  fontFacesGeneration,
  releaseTexture,
} from '../../compositor/index.ts'
import type { Compositor, CompositorTexture, Size } from '../../compositor/index.ts'
import { nearestReadySource, renderScaleOf } from '../../planning/index.ts'
import type { VisualSource } from '../../planning/index.ts'
import type { PictureResult } from '../intent/index.ts'
import { requirePass } from '../runtime/index.ts'
import type {
  PictureOutput,
  PictureRequest,
  PlaybackWait,
  PreviewImage,
  PreviewPass,
  PreviewPicture,
  PreviewRuntime,
  ShownImage,
  StillEntry,
} from '../runtime/index.ts'
import { attachPictureOutput, isShown, releaseLatestImage, scaledSize } from './outputs.ts'
import { callerKeyOf, composeFrame, renderPicture, screenScaleOf } from './render-picture.ts'
import { contentNumberOf, findStill, touchStill, trimStills } from './still-cache.ts'

type StillRequest = PictureRequest & {
  place: number
  /** Only the cache may answer: nothing is decoded or drawn for it in this pass. */
  isPostponed?: boolean
}

type Still = { picture: PreviewPicture; size: Size; content: number; key: string }

const copyAtSize = (visual: Compositor, source: CompositorTexture, { width, height }: Size) =>
  acquireFilledTexture(visual.texturePool, width, height, (target) =>
    drawQuad(visual, source, { target, blend: false, flipY: true }),
  )

/**
 * Touching marks the entry as used by this picture even when the output already shows it and
 * nothing needs to be queued.
 */
const showEntry = (runtime: PreviewRuntime, { picture, size }: Still, image: StillEntry) => {
  touchStill(runtime, image, picture.id)
  if (!isShown(picture, image, size)) runtime.presents.push({ picture, image, ...size })
  return image
}

/**
 * Once a still is in the cache, the picture's own rendering and its waiting state serve no further
 * purpose, and a later request starts afresh.
 */
const forgetRendering = (picture: PreviewPicture): void => {
  releaseLatestImage(picture)
  picture.planned = picture.ahead = picture.missingSince = undefined
  picture.stallReported = false
}

const storeStill = (runtime: PreviewRuntime, still: Still, image: PreviewImage): StillEntry => {
  const { size, key, content, picture } = still
  // Four bytes a pixel: 320 by 180 takes 230,400. The cache is trimmed with that amount in mind
  // before the texture is made.
  const bytes = size.width * size.height * 4
  trimStills(runtime, bytes)
  const texture = copyAtSize(image.visual, image.texture, size)
  // The font generation is recorded for stills with text alone, as others do not depend on which
  // fonts have loaded.
  const hasText = image.plan.demands.some(({ kind }) => kind === 'text')
  runtime.stills.bytes += bytes
  return {
    key,
    content,
    compositionTimeTicks: image.compositionTimeTicks,
    media: new Set(image.snapshot.media.keys()),
    ...(hasText && { fonts: fontFacesGeneration() }),
    texture,
    bytes,
    lastDrawnPassNumber: runtime.passNumber,
    picture: picture.id,
  }
}

/**
 * Undefined for an empty list. The sort is stable, so on a tie the earlier entry wins: for tick
 * 100, with 90 listed before 110, it is 90.
 */
const nearestInTime = (entries: readonly StillEntry[], ticks: Tick): StillEntry | undefined => {
  const distance = (entry: StillEntry) => Math.abs(entry.compositionTimeTicks - ticks)
  return entries.toSorted((a, b) => distance(a) - distance(b))[0]
}

/** The planned frame from the nearest decoded frames, if every source has one. */
const approximate = (runtime: PreviewRuntime, { picture, size }: Still): ShownImage | undefined => {
  const { planned } = picture
  if (!planned) return undefined
  const sources = new Map<string, VisualSource>()
  for (const demand of planned.plan.demands) {
    const source = nearestReadySource(runtime.sources, callerKeyOf(picture, demand.key), demand)
    // One source without a decoded frame gives up the whole attempt, rather than showing a picture
    // with a layer missing.
    if (!source) return undefined
    sources.set(demand.key, source)
  }
  const frame = composeFrame(planned, planned.plan, sources)
  try {
    const texture = copyAtSize(planned.visual, frame, size)
    const image = { compositionTimeTicks: planned.ticks, texture }
    // Queued as temporary and not stored as a still, since its sources may be from other times
    // than the one asked for.
    runtime.presents.push({ picture, image, ...size, isTemporary: true })
    return image
  } finally {
    // The output gets its own copy, so the composed frame goes back to the pool even if copying
    // fails.
    releaseTexture(planned.visual.texturePool, frame)
  }
}

/** Something like the frame is better than an empty tile. */
const showStandIn = (
  runtime: PreviewRuntime,
  still: Still,
  { snapshot, ticks }: StillRequest,
  wait: PlaybackWait | undefined,
): ShownImage | undefined => {
  // Tried from the closest likeness to the loosest: a still of the same content at the nearest
  // time, then a frame composed from decoded neighbours, then the last listed still that has all
  // the media of this snapshot.
  const entries = [...runtime.stills.entries.values()]
  const nearest = nearestInTime(
    entries.filter(({ content }) => content === still.content),
    ticks,
  )
  if (nearest) return showEntry(runtime, still, nearest)
  // False as well when `wait` is undefined, since undefined is not 0; composing is tried when no
  // shader is compiling or has failed.
  const hasShaders = wait?.compiling.length === 0 && wait.failed.length === 0
  const composed = hasShaders ? approximate(runtime, still) : undefined
  if (composed) return composed
  const mediaIds = [...snapshot.media.keys()]
  const related = entries.findLast(({ media }) => mediaIds.every((id) => media.has(id)))
  return related && showEntry(runtime, still, related)
}

const drawThroughCache = (
  runtime: PreviewRuntime,
  pass: PreviewPass,
  picture: PreviewPicture,
  request: StillRequest,
): PictureResult => {
  const { snapshot, ticks, place } = request
  const size = scaledSize(request.size, pass.pixelRatio)
  const content = contentNumberOf(runtime.stills, snapshot)
  const scale = renderScaleOf(snapshot.project.display, screenScaleOf(request, pass.pixelRatio))
  // Content 7 at tick 500, 160 by 90 at scale 0.5, gives `7 500 160 90 0.5`. A change in any part
  // is a miss, so a resized tile is rendered again.
  const key = `${content} ${ticks} ${size.width} ${size.height} ${scale}`
  const still = { picture, size, content, key }
  const cached = pass.visual && findStill(runtime, key)
  if (cached) {
    forgetRendering(picture)
    return { ready: true, image: showEntry(runtime, still, cached), errors: [] }
  }
  // Comes after the cache lookup, so a postponed still can be shown if it is stored, and keeps its
  // present image otherwise.
  if (request.isPostponed) return { ready: false, image: picture.shown?.image, errors: [] }
  const how = { kind: 'still', place } as const
  const { ready, image, errors, wait } = renderPicture(runtime, pass, picture, request, how)
  if (!pass.visual) return { ready, errors }
  if (ready && image) {
    const entry = storeStill(runtime, still, image)
    forgetRendering(picture)
    return { ready, image: showEntry(runtime, still, entry), errors }
  }
  return {
    ready,
    image: picture.shown?.image ?? showStandIn(runtime, still, request, wait),
    errors,
  }
}

/** A frame at a fixed time, cached at its output's size and shown when the pass ends. */
export const drawStill = (
  runtime: PreviewRuntime,
  output: PictureOutput,
  request: StillRequest,
): PictureResult => {
  const startedAt = performance.now()
  const pass = requirePass(runtime, 'drawStill')
  const picture = attachPictureOutput(runtime, pass, output, request)
  const result = drawThroughCache(runtime, pass, picture, request)
  pass.picturesMs += performance.now() - startedAt
  return result
}
