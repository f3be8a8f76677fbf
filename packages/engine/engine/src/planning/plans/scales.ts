/*
 * Works out how much of a source is shown and at what scale it is needed. visiblePartOf gives the
 * part that one placement shows; sourceWindowOfPlacements joins these parts into one rectangle,
 * and drawnScaleOfPlacements finds the largest scale among them. Scales stop at 1, the source's
 * own size.
 */
import { type CornerBox, type Transform, visibleSourceRect } from '@kavrix/editor-document'

import type { Size } from '../../compositor/index.ts'
import type { ClipPose, Placement, PlannedClip } from './frame-plan.ts'

type Fit = PlannedClip['fit']

/** Pictures are made at twice the density of the screen, which keeps them sharp when scaled. */
export const OVERSAMPLING = 2

export const displayBoxOf = ({ width, height }: Size): Transform => ({
  x: width / 2,
  y: height / 2,
  width,
  height,
})

/** Raises a scale until it makes the length a power of two, so that sizes change rarely. */
export function powerOfTwoStep(length: number, scale: number): number {
  // Length 1920 at scale 0.3 needs 576, which steps up to 1024 and returns 0.533; at 0.6 the step
  // of 2048 exceeds the length and gives 1. The small subtraction keeps rounding noise just above
  // a power of two from doubling the size.
  const stepped = 2 ** Math.max(0, Math.ceil(Math.log2(Math.max(1, length * scale)) - 1e-9))
  return stepped < length ? stepped / length : 1
}

export const renderScaleOf = ({ width, height }: Size, screenScale: number): number =>
  powerOfTwoStep(Math.max(width, height), OVERSAMPLING * screenScale)

export const coverScale = (display: Size, source: Size, scale: number): number =>
  Math.min(1, Math.max(display.width / source.width, display.height / source.height) * scale)

function coverRectangleOf(source: Size, box: Size): CornerBox {
  const boxAspect = Math.max(1, Math.round(box.width)) / Math.max(1, Math.round(box.height))
  // Above 1 the source is wider than the box and loses its sides: 1920 x 1080 in a square gives
  // 1.778, so the middle 0.5625 of the width remains.
  const excess = source.width / source.height / boxAspect
  return excess > 1
    ? { x: (1 - 1 / excess) / 2, y: 0, width: 1 / excess, height: 1 }
    : { x: 0, y: (1 - excess) / 2, width: 1, height: excess }
}

/** In fractions of the source; nothing when the placement shows all of it. */
export const visiblePartOf = (
  { transform, framing }: Placement,
  fit: Fit,
  source: Size,
): CornerBox | undefined =>
  fit === 'cover'
    ? coverRectangleOf(source, transform)
    : visibleSourceRect(framing.crop, framing.zoom)

export function sourceWindowOfPlacements(
  placements: readonly Placement[],
  fit: Fit,
  source: Size,
): CornerBox | undefined {
  // Starts inside out so that the first part sets all four edges; without placements it stays so
  // and the result is undefined.
  let [left, top, right, bottom] = [1, 1, 0, 0]
  for (const placement of placements) {
    const part = visiblePartOf(placement, fit, source)
    if (!part) return undefined
    left = Math.min(left, part.x)
    top = Math.min(top, part.y)
    right = Math.max(right, part.x + part.width)
    bottom = Math.max(bottom, part.y + part.height)
  }
  if (right <= left || bottom <= top) return undefined
  return { x: left, y: top, width: right - left, height: bottom - top }
}

export function drawnScaleOfPlacements(
  placements: readonly Placement[],
  pose: ClipPose,
  fit: Fit,
  source: Size,
  factor: number,
): number {
  let largest = 0
  for (const placement of placements) {
    const { width, height } = placement.transform
    if (width === 0 || height === 0) continue
    const part = visiblePartOf(placement, fit, source)
    // Showing less of the source needs more scale: 960 units across half of a 1920-pixel source
    // need 960 / 0.5 / 1920 = 1, with pose and factor at 1.
    largest = Math.max(
      largest,
      (Math.abs(width) * pose.scaleX * factor) / (part?.width ?? 1) / source.width,
      (Math.abs(height) * pose.scaleY * factor) / (part?.height ?? 1) / source.height,
    )
  }
  return Math.min(1, largest)
}
