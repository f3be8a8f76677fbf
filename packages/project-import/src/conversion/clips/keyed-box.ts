/*
 * Finds the size and corner radii of a clip where its content starts, and rewrites its tracks when
 * the box changes size over time. Crop tracks are first folded into the size tracks, and the
 * corners are then worked out against those sizes, so the two steps cannot be swapped. The saved
 * tracks are copied before any change.
 */
import {
  type CornerRadii,
  KeyframeTrack,
  mergeKeyframeTracks,
  type Tick,
  trackSampler,
} from '@kavrix/editor-document'

import type { ClipSource } from './clip-source.ts'
import type { ClipGeometry } from './geometry.ts'
import type { ClipTracks } from './property-tracks.ts'

const TOLERANCE_PIXELS = 0.5

const AXES = [
  { side: 'width', near: 'left', far: 'right', source: 'sourceWidth', scaled: 'scaledWidth' },
  { side: 'height', near: 'top', far: 'bottom', source: 'sourceHeight', scaled: 'scaledHeight' },
] as const

const CORNERS = [
  'cornerRadius.tl',
  'cornerRadius.tr',
  'cornerRadius.br',
  'cornerRadius.bl',
] as const

/** A clip's box and corners where its content starts, with the tracks that move them. */
export type KeyedBox = {
  width: number
  height: number
  cornerRadius: CornerRadii
  tracks: ClipTracks
}

/**
 * In the older editor a crop shrank the box and a radius was in pixels; natively the box has tracks
 * of its own and a radius is a fraction of it.
 */
export function keyedBoxOf(
  { note }: ClipSource,
  geometry: ClipGeometry,
  savedTracks: ClipTracks,
  contentInTicks: Tick,
): KeyedBox {
  const tracks = withCropsResizingBox(savedTracks, geometry)
  const { transform, cornerRadius, shortSide } = geometry.reading
  // Read after the folding, because a crop track alone is enough to create a size track.
  const sizeTracks = [tracks['transform.width'], tracks['transform.height']]
  const { width: savedWidth, height: savedHeight } = transform
  if (!sizeTracks.some(Boolean))
    return { width: savedWidth, height: savedHeight, cornerRadius, tracks }

  const widthAt = trackSampler(sizeTracks[0], savedWidth)
  const heightAt = trackSampler(sizeTracks[1], savedHeight)
  // A mirrored clip has a negative keyed width, but a box's size carries no sign.
  const [width, height] = [Math.abs(widthAt(contentInTicks)), Math.abs(heightAt(contentInTicks))]
  if (Math.max(Math.abs(width - savedWidth), Math.abs(height - savedHeight)) > TOLERANCE_PIXELS) {
    const message =
      "Saved size is another phase of the clip's keyframes; the box starts from the keyframes"
    note('keyframed-size-phase', '.style', message, { savedWidth, savedHeight, width, height })
  }

  const corners = CORNERS.map((name, corner) => {
    const savedFraction = cornerRadius[corner]!
    // A short side of zero would make the tolerance below infinite, and a corner with neither
    // radius nor track needs no new track.
    if (shortSide === 0 || (!tracks[name] && savedFraction === 0)) return savedFraction
    // Samples the saved track, which is replaced a few lines below.
    const savedAt = trackSampler(tracks[name], savedFraction)
    const fractionAt = (ticks: Tick) => {
      const side = Math.min(Math.abs(widthAt(ticks)), Math.abs(heightAt(ticks)))
      // The saved fraction times the saved short side gives pixels: 0.2 of 500 is 100, which is
      // 0.1 once the short side has grown to 1000.
      return side > 0 ? Math.min(1, Math.max(0, (savedAt(ticks) * shortSide) / side)) : 0
    }
    const tolerance = TOLERANCE_PIXELS / shortSide
    // The size tracks take part even where the corner itself is not keyed, as a changing box
    // changes the fraction.
    tracks[name] = mergeKeyframeTracks([tracks[name], ...sizeTracks], fractionAt, tolerance)
    return fractionAt(contentInTicks)
  })
  return { width, height, cornerRadius: corners as CornerRadii, tracks }
}

function withCropsResizingBox(saved: ClipTracks, { style, reading }: ClipGeometry): ClipTracks {
  const tracks = { ...saved }
  for (const { side, near, far, source, scaled } of AXES) {
    const sources = [saved[`crop.${near}`], saved[`crop.${far}`], saved[`transform.${side}`]]
    if (!sources[0] && !sources[1]) continue
    const nearAt = trackSampler(sources[0], reading.crop[near])
    const farAt = trackSampler(sources[1], reading.crop[far])
    const sizeAt = trackSampler(sources[2], reading[scaled])
    // The share of the saved box that is still shown. Cropping 0.25 of a 1000 pixel source with a
    // saved side of 1000 gives 0.75, which takes a scaled size of 1000 to 750. A saved side of
    // zero counts as 1 to avoid dividing by it.
    const shownAt = (ticks: Tick) =>
      style[side] === 0 ? 1 : (reading[source] * (1 - nearAt(ticks) - farAt(ticks))) / style[side]
    // The sign stays: while a size is keyframed, it alone says whether the clip is mirrored.
    const croppedAt = (ticks: Tick) => sizeAt(ticks) * Math.abs(shownAt(ticks))
    const merged = mergeKeyframeTracks(sources, croppedAt, TOLERANCE_PIXELS)
    tracks[`transform.${side}`] = KeyframeTrack.parse(merged)
  }
  return tracks
}
