import type {
  ColorAdjustments,
  CornerBox,
  LottieOverride,
  PaletteSlots,
} from '@kavrix/editor-document'

import type { VideoAsset } from '../../containers/index.ts'
import type { LottieFrame } from '../../lottie/index.ts'
import type { LottieAsset } from '../../opening/index.ts'
import type { PictureAsset } from '../../pictures/index.ts'
import type { TextClipRequest } from '../../text/clips/index.ts'

/** How much of a source one placement shows, and how large. */
export type SourceView = {
  /** The fraction of the source's size at which it is drawn; at most 1. */
  scale: number
  /** In fractions of the source; absent when all of it may show. */
  window?: CornerBox
}

type FrameDemand = SourceView & {
  key: string
  sourceFrameNumber: number
  /** One for each layout cell. */
  cells?: SourceView[]
}

export type VideoDemand = FrameDemand & {
  kind: 'video'
  asset: VideoAsset
  loop?: { repetition: number }
}

export type ImageDemand = FrameDemand & { kind: 'image'; asset: PictureAsset }

export type LottieDemand = {
  kind: 'lottie'
  key: string
  asset: LottieAsset
  frame: LottieFrame
  overrides: readonly LottieOverride[]
  palette?: PaletteSlots
  scale: number
}

/** Without a layout only the fonts are needed. */
export type TextDemand = {
  kind: 'text'
  key: string
  families: readonly string[]
  layout?: TextClipRequest
}

export type TableDemand = { kind: 'table'; key: string; asset: PictureAsset }

export type ColourTableDemand = { kind: 'color-table'; key: string; adjustments: ColorAdjustments }

export type PictureDemand = VideoDemand | ImageDemand | LottieDemand

export type SourceDemand = PictureDemand | TextDemand | TableDemand | ColourTableDemand
