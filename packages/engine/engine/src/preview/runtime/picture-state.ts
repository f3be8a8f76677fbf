import type { Tick } from '@kavrix/editor-document'

import type { Compositor, CompositorTexture, Size } from '../../compositor/index.ts'
import type { CompositionSnapshot, FramePlan, SourceAhead } from '../../planning/index.ts'
import type { IssueMemo } from './issue-memo.ts'

export type PictureOutput = HTMLCanvasElement | OffscreenCanvas

/** Whatever can be presented. */
export type ShownImage = {
  readonly compositionTimeTicks: Tick
  readonly texture: CompositorTexture
}

/** A frame at the composition's size times the render scale. */
export type PreviewImage = ShownImage & {
  readonly snapshot: CompositionSnapshot
  readonly visual: Compositor
  readonly plan: FramePlan
}

/** A frame at the size of its output. */
export type StillEntry = ShownImage & {
  readonly key: string
  readonly content: number
  readonly media: ReadonlySet<string>
  /** The generation of font faces, for a still with text. */
  readonly fonts?: number
  readonly bytes: number
  lastDrawnPassNumber: number
  picture: string
}

export type StillCache = {
  /** From the least to the most recently used. */
  readonly entries: Map<string, StillEntry>
  bytes: number
  readonly maxBytes: number
  /** The numbers that stand for the texts of recent contents. */
  readonly contents: Map<string, number>
}

export type PictureRequest = { id: string; snapshot: CompositionSnapshot; size: Size; ticks: Tick }

export type PlanningBasis = {
  snapshot: CompositionSnapshot
  screenScale: number
  visual: Compositor
}

export type DrawTimings = {
  targetTicks: Tick
  exact: 0 | 1
  planMs: number
  sourcesMs: number
  uploadMs: number
  compositeMs: number
}

export type PreviewPicture = {
  readonly id: string
  output: PictureOutput
  context: ImageBitmapRenderingContext
  readonly errors: IssueMemo
  lastDrawnPassNumber: number
  latestImage?: PreviewImage
  /** In device pixels. Without an image, what is shown was drawn by lost graphics. */
  shown?: Size & { image?: ShownImage }
  planned?: PlanningBasis & { ticks: Tick; plan: FramePlan }
  ahead?: PlanningBasis & { sources: SourceAhead }
  missingSince?: number
  stallReported: boolean
  draw?: DrawTimings & { pass: number }
}

export type QueuedPresent = Size & {
  picture: PreviewPicture
  image: ShownImage
  /** In no cache: its texture goes back to the pool once it is shown. */
  isTemporary?: boolean
}
