/*
 * Turns the peaks of a whole sound into the bars for one clip on the timeline. It cuts out the
 * part the clip plays, stretches the levels, smooths them when zoomed out, applies gain and fades,
 * and hands the result to WaveformCanvas with only the stretch of pixels near the viewport. The
 * levels are memoized apart from that window, so scrolling does not compute them again.
 */
import { type AudioClip, ticksToSeconds, type VideoClip } from '@kavrix/editor-document'
import { useMemo } from 'react'

import { MOUNT_OVERSCAN, timelineVisibleRange, useTimeline, useViewport } from '../state/index.ts'
import { normalizePeaks, smoothPeaks, volumeEnvelope, type Wave } from './peaks.ts'
import { WaveformCanvas } from './waveform-canvas.tsx'

const SMOOTH_BELOW_ZOOM = 0.5

export type ClipWaveformProps = Wave & {
  clip: AudioClip | VideoClip
  /** Where the clip is drawn, which during a drag is not where it starts. */
  leftSeconds: number
  height: number
  opacity: number
}

export function ClipWaveform(props: ClipWaveformProps) {
  const { clip, leftSeconds, peaks, peaksPerSecond, height, opacity } = props
  const { pixelsPerSecond, zoom } = useTimeline()
  const range = timelineVisibleRange(useViewport(), leftSeconds, pixelsPerSecond, MOUNT_OVERSCAN)
  const { audio, speed = 1 } = clip
  const duration = ticksToSeconds(clip.durationTicks)
  const contentStart = ticksToSeconds(clip.contentInTicks)
  const isSmooth = zoom < SMOOTH_BELOW_ZOOM

  const values = useMemo(() => {
    if (!audio) return []
    // The range is in source time, so speed widens it: from 2 s, a 3 s clip at speed 2 uses 6 s of
    // sound, which at 100 peaks per second is peaks 200 to 800.
    const played = peaks.slice(
      Math.max(0, Math.floor(contentStart * peaksPerSecond)),
      Math.ceil((contentStart + duration * speed) * peaksPerSecond),
    )
    // Must come before the envelope; stretching afterwards would undo the effect of the gain.
    const levels = normalizePeaks(played)
    return volumeEnvelope(isSmooth ? smoothPeaks(levels) : levels, {
      volume: audio.gain ?? 1,
      duration,
      fadeInDuration: ticksToSeconds(audio.fadeIn?.durationTicks ?? 0),
      fadeOutDuration: ticksToSeconds(audio.fadeOut?.durationTicks ?? 0),
    })
  }, [audio, peaks, peaksPerSecond, contentStart, duration, speed, isSmooth])

  if (!range || values.length === 0) return null
  const totalWidth = Math.max(8, duration * pixelsPerSecond)
  const windowLeft = Math.max(0, Math.floor(range.minLeft))
  // Both edges round outwards, so no partly visible pixel is lost.
  const windowWidth = Math.ceil(Math.min(totalWidth, range.maxLeft)) - windowLeft
  if (windowWidth <= 0) return null
  return <WaveformCanvas {...{ values, totalWidth, windowLeft, windowWidth, height, opacity }} />
}
