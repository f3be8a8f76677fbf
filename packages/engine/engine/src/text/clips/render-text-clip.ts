/*
 * Draws a text clip into a compositor texture and returns it with its bounds. The track state is
 * computed first, since its key and the scale together identify the composite. Layout and unit
 * animations run inside the callback, which hands the bounds back as metadata.
 */
import {
  type Compositor,
  type CompositorTexture,
  requestComposite,
} from '../../compositor/index.ts'
import type { TextBounds } from '../raster/index.ts'
import { layoutTextClip, type TextClipLayout } from './layout-text-clip.ts'
import type { TextClipRequest } from './text-clip-request.ts'
import { textTrackState } from './track-state.ts'
import { applyTextUnitAnimations } from './unit-animations.ts'

export type RenderedTextClip = {
  /** Lives until the end of the visual pass; drawn upright with `flipY`. */
  handle: CompositorTexture
  layoutBounds: TextBounds
  contentBounds: TextBounds
  /** What the texture covers. */
  renderedBounds: TextBounds
}

/** The scale is in output pixels for each layout unit. */
export function renderTextClip(
  compositor: Compositor,
  request: TextClipRequest,
  prepared?: TextClipLayout,
  scale = 1,
): RenderedTextClip {
  const track = textTrackState(request)
  const { handle, metadata } = requestComposite(
    compositor,
    JSON.stringify([track.key, scale]),
    () => {
      // A prepared layout may belong to another moment, or its sprite may be gone by now. In
      // either case the text is laid out again from the track state already at hand.
      const isUsable = prepared?.key === track.key && !prepared.layout.sprite.destroyed
      const layout = isUsable ? prepared : layoutTextClip(compositor, request, track)
      const { width, height, render, ...bounds } = applyTextUnitAnimations(
        compositor,
        request,
        track.state,
        layout,
        scale,
      )
      return { width, height, render, metadata: bounds }
    },
  )
  return { handle, ...metadata }
}
