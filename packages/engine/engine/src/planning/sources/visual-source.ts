import type { CornerBox } from '@kavrix/editor-document'

import type { FrameTexture, Size } from '../../compositor/index.ts'
import type { TextClipLayout } from '../../text/clips/index.ts'

/** Pixels that the compositor uploads once for each key. */
type KeyedPixels = {
  key: string
  /** False for tables, whose values are no colours. */
  premultiply: boolean
  pixels: () => TexImageSource
  frames?: undefined
}

/** A frame of a video, which is a texture already. */
type VideoCopy = {
  copy: FrameTexture
  /** They differ where a frame nearby stands in. */
  frames: { demanded: number; delivered: number }
}

export type PictureSource = Size &
  (KeyedPixels | VideoCopy) & {
    kind: 'picture'
    /** The part of the source that the picture holds, in fractions; absent when it holds all. */
    window?: CornerBox
    /** Its scale relative to the source. */
    step: number
    /** One for each layout cell. */
    cells?: PictureSource[]
  }

export type TextSource = { kind: 'text'; layout?: TextClipLayout }

export type VisualSource = PictureSource | TextSource

/** By the key of the demand. */
export type SourceMap = ReadonlyMap<string, VisualSource>

/** Of queued sources, those with the smaller place come first. */
export type SourceDue = { due: 'now' } | { due: 'queued'; place: number }

export type SourceIssue = {
  /** From here: "decode", "source-read", "font-unknown" and "font-load". */
  code: string
  message: string
  cause: Error
  retryable: boolean
}

/** Neither of the two while the source is on its way. */
export type SourceAnswer = { source?: VisualSource; error?: SourceIssue }

export const decodeIssue = (message: string, cause = new Error(message)): SourceIssue => ({
  code: 'decode',
  message,
  cause,
  retryable: false,
})
