/*
 * Gives the player its position in ticks, which in turn decides the picture to show. With sound,
 * the position follows what the audio runtime reports as audible; without, it adds up the time
 * that passes between two updates. The player calls `update` on each draw with the state it wants,
 * and `seek` sets the position from which the next update goes on.
 */
import { TICKS_PER_SECOND } from '@kavrix/editor-document'
import type { Tick } from '@kavrix/editor-document'

import {
  audibleTicksAt,
  createAudioRuntime,
  createAudioTransport,
  disposeAudioRuntime,
  updateAudioRuntime,
} from '../src/audio/index.ts'
import type { AudioDemand } from '../src/audio/index.ts'
import { addAudioPlanItem, audioSourceOf, emptyAudioPlan, isOpenedVideo } from '../src/index.ts'
import type { AudioSampleSource, OpenedMedia } from '../src/index.ts'

export type ClockState = 'playing' | 'paused' | 'held'

/** Where playback is: at what is heard, or without sound at the time that has passed. */
export type PlaybackClock = {
  update(state: ClockState): { ticks: Tick; hasEnded: boolean }
  seek(ticks: Tick): void
  close(): void
}

const createSilentClock = (durationTicks: Tick): PlaybackClock => {
  let ticks = 0
  let updatedAt = performance.now()
  return {
    update(state) {
      const now = performance.now()
      // Only time spent playing counts, yet `updatedAt` moves on in every state, so a pause is not
      // added once playback resumes. 500 ms of playing add half of `TICKS_PER_SECOND`.
      const passed = state === 'playing' ? ((now - updatedAt) * TICKS_PER_SECOND) / 1000 : 0
      updatedAt = now
      ticks = Math.min(ticks + passed, durationTicks)
      return { ticks, hasEnded: ticks >= durationTicks }
    },
    seek: (to) => {
      ticks = to
    },
    close: () => undefined,
  }
}

const createSoundClock = (
  source: AudioSampleSource,
  sourceStartTicks: Tick,
  durationTicks: Tick,
): PlaybackClock => {
  const output = createAudioTransport({ sampleRate: 48_000 })
  const runtime = createAudioRuntime({ id: 'test page', output })
  const item = { id: 'sound', source, timelineStartTicks: 0, durationTicks, sourceStartTicks }
  const plan = addAudioPlanItem(emptyAudioPlan(), item)
  let position: AudioDemand['position'] = { ticks: 0, generation: 1 }
  let ticks = 0
  return {
    update(state) {
      const { error, playheadTicks } = updateAudioRuntime(runtime, { plan, mode: state, position })
      if (error) throw error
      const heard = audibleTicksAt(runtime, performance.now())
      // When nothing is audible yet outside a pause, neither branch applies and the last position
      // stays.
      if (state === 'paused') ticks = playheadTicks
      // While sound starts, the clock of the output may still be a little behind the position.
      else if (heard !== undefined) ticks = Math.max(heard, position.ticks)
      return { ticks, hasEnded: runtime.state === 'ended' }
    },
    seek(to) {
      // The new generation makes every seek a different position, even one to the same time: two
      // seeks to 0 give generations 2 and 3.
      position = { ticks: to, generation: position.generation + 1 }
      ticks = to
    },
    close: () => disposeAudioRuntime(runtime),
  }
}

export const createPlaybackClock = (media: OpenedMedia, durationTicks: Tick): PlaybackClock => {
  const sound = audioSourceOf(media)
  if (!sound) return createSilentClock(durationTicks)
  // The same offset that the video's picture source takes off, so tick 0 means the same moment for
  // both.
  const start = isOpenedVideo(media) ? media.mediaStartTicks : 0
  return createSoundClock(sound, start, durationTicks)
}
