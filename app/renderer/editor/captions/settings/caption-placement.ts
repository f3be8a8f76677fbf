/*
 * Computes caption positions as fractions of the display and replaces their scale.
 */
import type { CaptionPlacement, Composition, VideoClip } from '@kavrix/editor-document'

/** Captions stand this far down their clip's box. */
export const captionAnchorY = 0.85

export function captionPlacementOf(
  { display }: Composition,
  { transform: { x, y, height } }: VideoClip,
): CaptionPlacement {
  // `y` is the box's centre, so half the height leads to its top edge first.
  return { x: x / display.width, y: (y - height / 2 + height * captionAnchorY) / display.height }
}

export function scaledPlacement(placement: CaptionPlacement, scale?: number): CaptionPlacement {
  if (scale === undefined) return placement
  // Drops the old scale; 1 is stored as none.
  const { scaleX: _x, scaleY: _y, ...unscaled } = placement
  return scale === 1 ? unscaled : { ...unscaled, scaleX: scale, scaleY: scale }
}
