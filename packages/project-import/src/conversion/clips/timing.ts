/*
 * Works out in ticks where a clip lies on the timeline and where its content begins. One step
 * trims the saved span and cuts it at 0; the other moves a video to whole frames, changing the
 * given clip in place. A start that moves takes the content along by the same distance times the
 * speed, except that a video at speed 1 has its content start snapped by itself.
 */
import { isOnFrameGrid, type Tick, type VideoClip } from '@kavrix/editor-document'

import {
  expectSavedNumber,
  ImportReadError,
  type SavedRecord,
  toTicks,
} from '../../saved-values.ts'
import { retime } from '../retime-item.ts'
import type { ClipSource } from './clip-source.ts'

export type ClipTiming = { startTicks: Tick; durationTicks: Tick; contentInTicks: Tick }

/** What lies before 0 is cut off; nothing comes back for a clip that lies there wholly. */
export function readClipTiming(
  clip: SavedRecord,
  savedDuration: unknown,
  speed: number,
  noun: 'clip' | 'effect',
): ClipTiming | undefined {
  const trimLead = noun === 'effect' ? 'effect ' : ''
  const leftTrim = expectSavedNumber(clip.leftTrim ?? 0, `${trimLead}left trim`)
  const rightTrim = expectSavedNumber(clip.rightTrim ?? 0, `${trimLead}right trim`)
  const start = expectSavedNumber(clip.startTime, `${noun} start`)
  const duration = expectSavedNumber(savedDuration, `${noun} duration`)
  const from = toTicks(start + leftTrim, true)
  const to = toTicks(start + duration - rightTrim, true)
  if (to < from) throw new ImportReadError('Invalid saved trimmed clip span')
  const startTicks = Math.max(0, from)
  if (to <= startTicks) return undefined
  // At speed 2, a start of -1, a duration of 4 and trims of 0.5 span -0.5 to 2.5 seconds. The clip
  // then starts at 0 and lasts 2.5, with its content starting at 0.5 * 2 + 0.5 * 2 = 2 seconds.
  const contentInTicks = toTicks(leftTrim * speed, true) + Math.round((startTicks - from) * speed)
  return { startTicks, durationTicks: to - startTicks, contentInTicks }
}

/** A video shows whole frames; one shorter than half a frame shows none. */
export function snapToFrameGrid(
  { state, note }: ClipSource,
  video: VideoClip,
): VideoClip | undefined {
  const { fps, frameTicks } = state
  if (isOnFrameGrid(video, video.startTicks, fps)) return video
  const snap = (ticks: Tick) => Math.round(ticks / frameTicks) * frameTicks
  const { speed = 1 } = video
  const savedEnd = video.startTicks + video.durationTicks
  // The ends are snapped instead of the length, so two videos that share a cut still meet. With
  // frames of 100 ticks, 130 to 330 becomes 100 to 300, and at speed 2 the content moves by -60.
  const [startTicks, endTicks] = [snap(video.startTicks), snap(savedEnd)]
  const startOffsetTicks = startTicks - video.startTicks
  const contentInTicks =
    speed === 1
      ? snap(video.contentInTicks)
      : video.contentInTicks + Math.round(startOffsetTicks * speed)
  const endOffsetTicks = endTicks - savedEnd
  const contentInOffsetTicks = contentInTicks - video.contentInTicks
  const details = { startOffsetTicks, endOffsetTicks, contentInOffsetTicks, speed, fps }

  // With frames of 100 ticks, 110 to 140 lands on 100 twice and is omitted, but 140 to 160 becomes
  // 100 to 200.
  if (endTicks <= startTicks) {
    const message =
      'Saved video is shorter than half a frame off the project frame grid; clip omitted'
    note('off-frame-grid', '', message, details)
    return undefined
  }
  const message = `Saved video timing is not on the project frame grid; snapped to the nearest frames (start ${startOffsetTicks}, end ${endOffsetTicks}, content ${contentInOffsetTicks} ticks)`
  note('off-frame-grid', '', message, details)
  retime(video, startTicks, endTicks, contentInTicks)
  return video
}
