/*
 * Builds the editor's handlers for zooming, scrolling, typed cuts, reset and playback. Those that
 * move the view or a cut read state and limits when called, let trim-geometry keep the result in
 * range and hand a patch to update.
 */
import {
  limitedEndOf,
  limitedStartOf,
  openingZoomOf,
  scrolledTo,
  timeAt,
  zoomOf,
} from './trim-geometry.ts'
import type { TrimSession } from './trim-session.ts'

/**
 * A 20 second window becomes 15, and zooming out divides by the same number, which leads back to
 * 20.
 */
const ZOOM_STEP = 0.75

/** What the dialog's buttons, fields and wheel do. */
export function createTrimControls({ state, limits, update }: TrimSession) {
  const handleZoom = (window: number) =>
    update(zoomOf(limits(), window, (state().trimStart + state().trimEnd) / 2))
  // The time beneath the given point stays there, unless the media's start or end gets in the way.
  const handleZoomAtPoint = (window: number, fraction: number) =>
    update(zoomOf(limits(), window, timeAt(state(), fraction), fraction))
  const handleSetZoomOffset = (offset: number) => update(scrolledTo(limits(), state(), offset))

  function zoomOnPlayhead(factor: number): void {
    const { zoomWindowDuration, trimStart, previewTime } = state()
    // previewTime counts from the start of the cut, so the sum is the playhead's place in the
    // media.
    update(zoomOf(limits(), zoomWindowDuration * factor, trimStart + previewTime))
  }

  return {
    handleZoomAtPoint,
    handleSetZoomOffset,
    handleZoomBy: (factor: number, fraction: number) =>
      handleZoomAtPoint(state().zoomWindowDuration * factor, fraction),
    handleZoomIn: () => zoomOnPlayhead(ZOOM_STEP),
    handleZoomOut: () => zoomOnPlayhead(1 / ZOOM_STEP),
    handlePan: (seconds: number) => handleSetZoomOffset(state().zoomOffset + seconds),
    handleZoomSliderChange(value: number): void {
      const { mediaDuration, minZoomWindow } = limits()
      // Equal slider steps change the window by equal ratios. With 1000 seconds of media and a
      // minimum of 10, the values 0, 50 and 100 give 1000, 100 and 10.
      handleZoom(mediaDuration * (minZoomWindow / mediaDuration) ** (value / 100))
    },
    handleStartEdit: (time: number) =>
      update({ trimStart: limitedStartOf(limits(), state(), time), previewTime: 0 }),
    handleEndEdit: (time: number) =>
      update({ trimEnd: limitedEndOf(limits(), state(), time), previewTime: 0 }),
    handleReset: () =>
      update({ ...limits().initial, ...openingZoomOf(limits()), previewTime: 0, isPlaying: false }),
    setIsPlaying: (isPlaying: boolean) => update({ isPlaying }),
    handlePlayToggle(): void {
      const { previewTime, trimStart, trimEnd, isPlaying } = state()
      // A playhead at the end of the cut has nothing left to play, so it starts over.
      if (previewTime >= trimEnd - trimStart) update({ previewTime: 0, isPlaying: true })
      else update({ isPlaying: !isPlaying })
    },
  }
}
