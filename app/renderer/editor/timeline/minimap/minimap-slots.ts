/*
 * Samples the clips at the middle of each slot and picks the nearest stepped source time, so that
 * nearby samples can share a frame.
 */
import { type GifClip, ticksToSeconds, type VideoClip } from '@kavrix/editor-document'

import { snapStepForZoom } from '../thumbnails/index.ts'
import { clamp } from '../time/index.ts'

export type MinimapSlot = {
  clip: VideoClip | GifClip
  /** Seconds from its start. */ offset: number
}

/** What each of some equal slots shows of clips in time order; a gap leaves its slots empty. */
export function minimapThumbnailSlots(
  clips: readonly (VideoClip | GifClip)[],
  contentDuration: number,
  slotCount: number,
): (MinimapSlot | undefined)[] {
  const interval = contentDuration / slotCount
  const endOf = (clip: VideoClip | GifClip) => ticksToSeconds(clip.startTicks + clip.durationTicks)
  let passed = 0
  return Array.from({ length: slotCount }, (_, slot) => {
    const time = (slot + 0.5) * interval
    // `passed` never goes back, which is why the clips must be in time order.
    while (clips[passed] && endOf(clips[passed]!) <= time) passed++
    const clip = clips[passed]
    if (!clip || ticksToSeconds(clip.startTicks) > time) return undefined
    const { speed = 1 } = clip
    const contentStart = ticksToSeconds(clip.contentInTicks)
    const step = snapStepForZoom(interval * speed)
    // Example: content from 1 s, speed 2, 2.3 s into the clip gives source 5.6. A step of 2 rounds
    // it to 6, and the offset becomes (6 - 1) / 2 = 2.5 s.
    const source = contentStart + (time - ticksToSeconds(clip.startTicks)) * speed
    const offset = (Math.round(source / step) * step - contentStart) / speed
    return { clip, offset: clamp(offset, 0, ticksToSeconds(clip.durationTicks)) }
  })
}
