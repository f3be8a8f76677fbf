import { openingZoomOf, type TrimLimits, type TrimRange, type TrimZoom } from './trim-geometry.ts'

export type TrimState = TrimRange &
  TrimZoom & {
    /** The playhead, measured from the start of the trim. */
    previewTime: number
    isPlaying: boolean
    isDraggingTrim: boolean
    isPrecisionZooming: boolean
    isSaving: boolean
  }

/** What frame and timer callbacks work on: every member answers with the newest values. */
export type TrimSession = {
  state: () => TrimState
  limits: () => TrimLimits
  update: (patch: Partial<TrimState>) => void
  seekTo: (seconds: number) => void
  bar: () => Element | null
}

export function openingStateOf(limits: TrimLimits): TrimState {
  return {
    ...limits.initial,
    ...openingZoomOf(limits),
    previewTime: 0,
    isPlaying: false,
    isDraggingTrim: false,
    isPrecisionZooming: false,
    isSaving: false,
  }
}

/** Where a pointer is along the bar: below 0 and above 1 outside it. */
export function barFractionOf(bar: Element | null, clientX: number): number {
  const box = bar?.getBoundingClientRect()
  return box?.width ? (clientX - box.left) / box.width : 0.5
}
