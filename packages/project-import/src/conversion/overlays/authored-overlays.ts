import {
  customDataValue,
  isFilledText,
  lowerCaseOr,
  numberOr,
  recordOrEmpty,
  recordsOf,
  type SavedRecord,
} from '../../saved-values.ts'
import type { SavedSpan } from '../saved-rows.ts'
import { strictSpanOf } from './companion-timing.ts'

/** The overlay of an effect as its owner describes it, whatever clips were made to draw it. */
export type AuthoredOverlay = { blend: string; fit: string; window: SavedSpan }

/** By URL: the overlay of an effect clip itself, then those of a clip's effects. */
export function authoredOverlaysOf(owner: SavedRecord): Map<string, AuthoredOverlay> {
  const own = {
    overlayUrl: owner.overlayUrl,
    overlayBlendMode: customDataValue(owner, 'effectOverlayBlendMode'),
    overlayFit: customDataValue(owner, 'effectOverlayPresetFit'),
  }
  const effects = Object.values(recordOrEmpty(customDataValue(owner, 'sceneClipEffects')))
  const overlays = new Map<string, AuthoredOverlay>()
  for (const effect of recordsOf([own, ...effects])) {
    if (!isFilledText(effect.overlayUrl) || overlays.has(effect.overlayUrl)) continue
    overlays.set(effect.overlayUrl, {
      blend: lowerCaseOr(effect.overlayBlendMode, 'normal'),
      fit: lowerCaseOr(effect.overlayFit, 'loop'),
      window: windowOf(strictSpanOf(owner), effect),
    })
  }
  return overlays
}

function windowOf(owner: SavedSpan, { startOffset, endOffset }: SavedRecord): SavedSpan {
  const length = owner.to - owner.from
  const start = Math.min(Math.max(numberOr(startOffset, 0), 0), length)
  const end = Math.max(start, Math.min(numberOr(endOffset, length), length))
  return { from: owner.from + start, to: owner.from + end }
}
