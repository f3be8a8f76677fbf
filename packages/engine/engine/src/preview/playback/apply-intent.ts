/*
 * Brings a playback in line with the wanted position and playing state. `takeCommand` compares the
 * intent with the one applied before: a new position generation is a seek, a changed playing flag
 * a play or pause, and anything else at most pulls the playhead back inside the project.
 * `applyIntent` then records the intent, lets a running playback follow its clock and detects the
 * end.
 */
import type { Tick } from '@kavrix/editor-document'

import { forgetFailedSound } from '../../audio/index.ts'
import { forgetSourceFailures } from '../../planning/index.ts'
import type { PlaybackIntent } from '../intent/index.ts'
import { transportTrace } from '../runtime/index.ts'
import type { PreviewPlayback } from '../runtime/index.ts'
import { clampTicks, frameStartOf } from './cadence.ts'
import { moveAudioPosition, playbackClockTicks, stopClock } from './clock.ts'
import { clearGrace, followClock, forgetOutputWait } from './playback-update.ts'
import type { PlaybackUpdate } from './playback-update.ts'

export const traceTransport = ({ id }: PreviewPlayback, state: string, playing: boolean): void =>
  transportTrace.TRANSPORT({ playback: id, state, playing: Number(playing) })

/**
 * Forgetting earlier failures gives sources and sound another try after a seek, play or pause.
 * Playing begins as 'buffering', not as 'playing'.
 */
const startOver = ({ runtime, playback, grid }: PlaybackUpdate, ticks: Tick, playing: boolean) => {
  runtime.intentGeneration += 1
  forgetSourceFailures(runtime.sources)
  if (playback.audio) forgetFailedSound(playback.audio)
  forgetOutputWait(playback)
  clearGrace(playback)
  stopClock(playback)
  playback.playheadTicks = clampTicks(grid, ticks)
  playback.ended = false
  playback.status = playing ? 'buffering' : 'paused'
  playback.continuityGeneration += 1
}

const takeCommand = (update: PlaybackUpdate, { playing, position }: PlaybackIntent): void => {
  const { playback, grid, now } = update
  const { appliedIntent: applied, cadence } = playback
  // Read before `startOver` stops the clock and moves the playhead.
  const clockTicks = playbackClockTicks(playback, now)
  // The first intent has nothing applied before it and so counts as a seek.
  if (applied?.position.generation !== position.generation) {
    startOver(update, position.ticks, playing)
    moveAudioPosition(playback)
    traceTransport(playback, 'seek', playing)
  } else if (applied.position.ticks !== position.ticks) {
    throw new Error('Playback position ticks changed without incrementing its generation')
  } else if (applied.playing !== playing) {
    // A hold leaves the playhead wherever the clock stood; a pause must still rest on a frame.
    const wasUnderWay = playback.status !== 'paused'
    // Whatever was already shown wins over an earlier frame, so pausing does not step back. With
    // 100-tick frames, a clock at 1234 and 1300 shown, it rests on 1300, not 1200.
    const shown = Math.max(frameStartOf(grid, clockTicks), cadence?.shownTicks ?? 0)
    startOver(update, wasUnderWay ? shown : clockTicks, playing)
    traceTransport(playback, playing ? 'play' : 'pause', playing)
  } else if ((playing ? clockTicks : playback.playheadTicks) > grid.durationTicks) {
    // Reached when the position lies past the end, as after an edit that shortens the project.
    playback.playheadTicks = grid.durationTicks
    moveAudioPosition(playback)
  }
}

export const applyIntent = (update: PlaybackUpdate, intent: PlaybackIntent): void => {
  const { playback, grid } = update
  takeCommand(update, intent)
  if (playback.playheadTicks < grid.durationTicks) playback.ended = false
  playback.appliedIntent = intent
  if (playback.status === 'playing') followClock(update)
  // `ended` makes this happen once. It is cleared when the playhead is before the end again,
  // through a seek or a longer project.
  if (intent.playing && !playback.ended && playback.playheadTicks >= grid.durationTicks) {
    playback.ended = true
    playback.status = 'paused'
    stopClock(playback)
    traceTransport(playback, 'end', false)
  }
}
