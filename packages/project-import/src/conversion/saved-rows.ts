import {
  customDataValue,
  numberOr,
  recordOrEmpty,
  recordsOf,
  type SavedRecord,
} from '../saved-values.ts'

export type SavedRow = {
  id: string
  index: number
  saved: SavedRecord
  hidden: boolean
  muted: boolean
  gain: number
  clips: PlacedClip[]
  transitions: SavedRecord[]
}

/** A saved clip with the place where it was found. */
export type PlacedClip = { id: string; clip: SavedRecord; row: SavedRow; path: string }

export function savedRowOf(saved: SavedRecord, index: number): SavedRow {
  const row: SavedRow = {
    id: String(saved.id),
    index,
    saved,
    hidden: saved.visible === false,
    muted: saved.muted === true,
    gain: numberOr(saved.volume, 1),
    clips: [],
    transitions: recordsOf(saved.transitions),
  }
  row.clips = recordsOf(saved.clips).map((clip, position) => ({
    id: String(clip.id),
    clip,
    row,
    path: clipPathOf(index, position),
  }))
  return row
}

export function rowPathOf(rowIndex: number): string {
  return `timeline.layers[${rowIndex}]`
}

export function clipPathOf(rowIndex: number, position: number): string {
  return `${rowPathOf(rowIndex)}.clips[${position}]`
}

export function hasFlag(owner: SavedRecord, key: string): boolean {
  return customDataValue(owner, key) === true
}

/** A clip that the older editor stretched to fit a transition or an effect. */
export function isCompanionClip(clip: SavedRecord): boolean {
  return (
    hasFlag(clip, 'isEffectOverlayClip') ||
    hasFlag(clip, 'isTransitionOverlayClip') ||
    hasFlag(clip, 'isTransitionClip')
  )
}

export function isLottieClip({ type }: SavedRecord): boolean {
  return type === 'lottie' || type === 'CustomLottieClip'
}

export function layoutLinkOf(clip: SavedRecord): SavedRecord {
  return recordOrEmpty(customDataValue(clip, 'layoutLink'))
}

/** In seconds of the saved timeline. */
export type SavedSpan = { from: number; to: number }

/** Where a clip shows. A missing start or duration counts as `missing`. */
export function savedSpanOf(clip: SavedRecord, duration = clip.duration, missing = 0): SavedSpan {
  const start = numberOr(clip.startTime, missing)
  return {
    from: start + numberOr(clip.leftTrim, 0),
    to: start + numberOr(duration, missing) - numberOr(clip.rightTrim, 0),
  }
}
