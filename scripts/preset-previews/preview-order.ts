import type { CatalogItem } from '@kavrix/service-records'

export const PREVIEW_KINDS = [
  'caption-style',
  'text-animation',
  'animated-text',
  'effect',
  'transition',
  'motion-background',
] as const

export type PreviewKind = (typeof PREVIEW_KINDS)[number]

export const PREVIEW_FRAME_RATE = 20

/** What the script asks of its page. */
export type PreviewOrder = {
  kind: PreviewKind
  item: CatalogItem
  /** The local service's root. */
  service: string
  /** Addresses of the pictures and the video that presets are shown on. */
  samples: Record<'day' | 'night' | 'film', string>
}

/** Frames are PNG files in Base64; a preview that does not move has only one. */
export type DrawnPreview = { frames: string[]; stillIndex: number }
