import {
  type Composition,
  type Crop,
  type FramedClip,
  type LayoutCell,
  setClipFraming,
  setLayoutCell,
} from '@kavrix/editor-document'

import { type FramingLayout, framingLayoutById } from '../layouts/index.ts'

const TOUCHING_WITHIN = 1e-6

/** Where a clip shows its picture: its own box first, then its layout cells. */
export function placementsOf(clip: FramedClip): LayoutCell[] {
  return [clip, ...(clip.layout?.cells ?? [])]
}

export function setPlacementCrop(
  project: Composition,
  clipId: string,
  placement: number,
  crop: Crop,
): Composition {
  return placement === 0
    ? setClipFraming(project, clipId, { crop })
    : setLayoutCell(project, clipId, placement - 1, { crop })
}

/** The clip itself takes the largest shot, its cells the others. */
export function orderShotsByArea({ shots }: FramingLayout): number[] {
  const areas = shots.map(({ box: [, , width, height] }) => width * height)
  const largest = areas.indexOf(Math.max(...areas))
  return [largest, ...[...shots.keys()].filter((index) => index !== largest)]
}

/** The layout that a clip was framed with, as long as the clip still has its shots. */
export function layoutOfClip(clip: FramedClip): FramingLayout | undefined {
  const layout = framingLayoutById(clip.layout?.presetId)
  return layout?.shots.length === placementsOf(clip).length ? layout : undefined
}

export type Band = { placement: number; top: number; bottom: number; isRotated: boolean }

/** The placements from top to bottom. */
export function bandsOf(clip: FramedClip): Band[] {
  return placementsOf(clip)
    .map(({ transform: { y, height, rotation } }, placement) => ({
      placement,
      top: y - height / 2,
      bottom: y + height / 2,
      isRotated: Boolean(rotation),
    }))
    .sort((a, b) => a.top - b.top)
}

export function areStacked(bands: readonly Band[]): boolean {
  return bands.every(
    ({ top, isRotated }, index) =>
      !isRotated && (index === 0 || Math.abs(top - bands[index - 1]!.bottom) <= TOUCHING_WITHIN),
  )
}

/** The shot of each placement. Bands go by position: a moved boundary changes which is largest. */
export function placementShotOrder(clip: FramedClip): number[] {
  const layout = layoutOfClip(clip)
  const placements = [...placementsOf(clip).keys()]
  if (!layout) return placements
  if (!layout.stacked) return orderShotsByArea(layout)
  const fromTop = bandsOf(clip).map(({ placement }) => placement)
  return placements.map((placement) => fromTop.indexOf(placement))
}
