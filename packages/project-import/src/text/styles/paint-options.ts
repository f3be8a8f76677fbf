import type { TextBackground } from '@kavrix/editor-document'

import type { AddAsset } from '../../asset-request.ts'
import type { SavedRecord } from '../../saved-values.ts'

export type KeptGroups = { stroke?: true; shadow?: true; wrap?: true }

export type Around = TextBackground['around']

export type TextPaintOptions = {
  asset?: AddAsset
  /** Groups that keyframes animate: they are made even where their still values switch them off. */
  keep?: KeptGroups
  /** A stored style whose effect values stand in for missing ones. */
  inherit?: SavedRecord
  /** The style of a spoken word or line, which says only what differs from the caption's. */
  partial?: boolean
  around?: Around
  /** What em lengths are measured against when the style has no size of its own. */
  fontSize?: number
}
