/*
 * Edits the trim of one clip: a session kept in a closure holds the true state, and React state
 * mirrors it for rendering. The session is created once, and each commit hands it the newest
 * options, so timer, frame and gesture callbacks read current values instead of those of the first
 * render. Controls and gestures write through session.update; the effects then start or stop
 * playback, or move the preview to the playhead while nothing plays or is dragged.
 */
import { useEffect, useLayoutEffect, useState } from 'react'

import { captureVideoThumbnail } from '../../../features/uploads/index.ts'
import { domainLogger } from '../../../foundation/api/index.ts'
import type { StudioClip } from '../project/index.ts'
import { createTrimControls } from './trim-controls.ts'
import { fractionOf, hasTrimChanged, type TrimLimits, trimLimitsOf } from './trim-geometry.ts'
import { createTrimGestures } from './trim-gestures.ts'
import { playInPlayer, playInVideo, type PreviewPlayer } from './trim-playback.ts'
import { openingStateOf, type TrimSession, type TrimState } from './trim-session.ts'

/**
 * Seconds of slack: with a maximum of 180, a trim of 179.75 already counts as being at the
 * maximum.
 */
const NEAR_MAXIMUM = 0.25
const THUMBNAIL_SIZE = { width: 426, height: 256 }

type TrimEditorOptions = {
  clip: Pick<StudioClip, 'trimStart' | 'duration' | 'mediaDuration' | 'mediaUrl' | 'thumbnailUrl'>
  video: HTMLVideoElement | null
  bar: HTMLElement | null
  barWidth: number
  onSave: (trimStart: number, duration: number, thumbnailUrl: string) => void
  onClose: () => void
  precisionHandleZoom?: boolean
  previewPlayer?: PreviewPlayer
  mediaDurationOverride?: number
  maxTrimDuration?: number
}

export type TrimEditor = ReturnType<typeof useTrimEditor>

export function useTrimEditor(options: TrimEditorOptions) {
  const { clip, video, previewPlayer } = options
  const limits = trimLimitsOf(clip, options.maxTrimDuration, options.mediaDurationOverride)
  // The session builds its own opening state from the same limits, so the first render and the
  // session agree before any update.
  const [state, setState] = useState(() => openingStateOf(limits))
  const [{ session, operations, configure }] = useState(() =>
    createTrimEditor({ ...options, limits }, setState),
  )
  // Runs after each commit, having no dependency list. As a layout effect it comes before the
  // effects below, which therefore find the new player and video in the session.
  useLayoutEffect(() => configure({ ...options, limits }))
  // The function is returned, not called: it is the cleanup, so a gesture still under way ends
  // when the editor unmounts.
  useEffect(() => operations.cancelGesture, [operations])

  const { isPlaying, isDraggingTrim, trimStart, previewTime } = state
  useEffect(() => {
    if (!isPlaying) return
    if (previewPlayer) return playInPlayer(session, previewPlayer)
    if (video) return playInVideo(session, video)
  }, [isPlaying, previewPlayer, video, session])
  useEffect(() => {
    // During playback the player drives previewTime, and seeking to it on each tick would pull the
    // player back to a time it has just passed.
    if (!isPlaying && !isDraggingTrim) session.seekTo(trimStart + previewTime)
  }, [isPlaying, isDraggingTrim, trimStart, previewTime, session])

  return {
    ...state,
    ...limits,
    ...readoutsOf(state, limits),
    ...operations,
    hasTrimChanges: hasTrimChanged(limits, state, options.barWidth),
  }
}

type Setting = TrimEditorOptions & { limits: TrimLimits }

function createTrimEditor(options: Setting, show: (state: TrimState) => void) {
  let state = openingStateOf(options.limits)
  const session: TrimSession = {
    state: () => state,
    limits: () => options.limits,
    bar: () => options.bar,
    update(patch) {
      const keys = Object.keys(patch) as (keyof TrimState)[]
      // A patch that changes nothing stops here and causes no render, which matters for callbacks
      // that report the same time again and again.
      if (keys.every((key) => patch[key] === state[key])) return
      state = { ...state, ...patch }
      show(state)
    },
    seekTo(seconds) {
      const { previewPlayer, video } = options
      if (previewPlayer) previewPlayer.seek(seconds)
      else if (video) video.currentTime = seconds
    },
  }

  // The range is read before the wait for the thumbnail, so what is saved is the trim as it stood
  // at the call.
  async function handleDone(): Promise<void> {
    const { trimStart, trimEnd, isSaving } = state
    if (isSaving) return
    // The closure's state changes at once, before React renders, so a second call during the wait
    // returns at the check above.
    session.update({ isSaving: true, isPlaying: false })
    const { mediaUrl, thumbnailUrl = '' } = options.clip
    // A failed capture doesn't stop the save: the clip's existing thumbnail is passed on instead.
    const thumbnail = await captureVideoThumbnail(mediaUrl, trimStart, THUMBNAIL_SIZE).catch(
      (error: unknown) => {
        domainLogger.debug(`A best-effort trim editor call failed: ${String(error)}`)
        return thumbnailUrl
      },
    )
    options.onSave(trimStart, trimEnd - trimStart, thumbnail)
    options.onClose()
  }

  const operations = {
    ...createTrimControls(session),
    ...createTrimGestures(session, () => options.precisionHandleZoom ?? false),
    handleDone,
    showPlayhead: () => session.seekTo(state.trimStart + state.previewTime),
  }
  // Only the options variable is replaced. The session and operations keep their identity, so
  // effects that depend on them don't restart.
  return { session, operations, configure: (newest: Setting) => void (options = newest) }
}

function readoutsOf(state: TrimState, limits: TrimLimits) {
  const { trimStart, trimEnd, previewTime, zoomOffset, zoomWindowDuration } = state
  const { mediaDuration, minZoomWindow } = limits
  const canZoom = mediaDuration > minZoomWindow
  // Media of no length counts as fully shown, which avoids dividing by zero.
  const shownShare = mediaDuration > 0 ? zoomWindowDuration / mediaDuration : 1
  const zoomVisibleStart = mediaDuration > 0 ? zoomOffset / mediaDuration : 0
  // The slider is logarithmic: 0 shows the whole media and 1 the smallest window. With 100 seconds
  // of media and a smallest window of 1, a window of 10 gives log(0.1) / log(0.01) = 0.5, so the
  // slider stands at 50. Fully zoomed out the quotient is -0, which Math.abs below turns into 0.
  const depth = canZoom ? Math.log(shownShare) / Math.log(minZoomWindow / mediaDuration) : 0
  return {
    trimDuration: trimEnd - trimStart,
    isAtMaxTrimDuration: trimEnd - trimStart >= limits.maxTrimDuration - NEAR_MAXIMUM,
    canZoom,
    isZoomedIn: canZoom && zoomWindowDuration < mediaDuration,
    trimStartPct: fractionOf(state, trimStart) * 100,
    trimEndPct: fractionOf(state, trimEnd) * 100,
    playheadPct: fractionOf(state, trimStart + previewTime) * 100,
    zoomSliderValue: Math.abs(depth) * 100,
    zoomVisibleStart,
    zoomVisibleEnd: zoomVisibleStart + shownShare,
    scrollThumbWidthPct: shownShare * 100,
  }
}
