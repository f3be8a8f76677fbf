import {
  describeMainThreadStall,
  describeWait,
  holdAttribution,
  raiseIssue,
  sourceProgress,
  transportTrace,
} from '../runtime/index.ts'
import type { PlaybackWait } from '../runtime/index.ts'
import { stopClock } from './clock.ts'
import { clearGrace, followClock } from './playback-update.ts'
import type { PlaybackUpdate } from './playback-update.ts'

/** Playing goes on through a wait of up to this length. */
export const BUFFERING_GRACE_MS = 250
const STALL_REPORT_MS = 5000

export const isGraceOver = ({ playback, now }: PlaybackUpdate): boolean =>
  now - (playback.graceStartedAt ?? now) >= BUFFERING_GRACE_MS

export const reportBufferHold = (update: PlaybackUpdate, wait: PlaybackWait): void => {
  const { runtime, playback, now } = update
  const since = playback.graceStartedAt ?? now
  const wasPlaying = playback.status === 'playing' || playback.stoodStillAt !== undefined
  if (wasPlaying) playback.resetContinuityAfterPresent = true
  followClock(update)
  playback.status = 'buffering'
  clearGrace(playback)
  stopClock(playback)
  if (playback.bufferHold) return
  playback.bufferHold = { startedAt: now, atStart: !wasPlaying }
  const stall = describeMainThreadStall(runtime, 'buffer hold after a grace of', since, now)
  transportTrace.BUFFER_HOLD_BEGIN({
    playback: playback.id,
    graceMs: now - since,
    waiting: describeWait(runtime, wait),
    atStart: Number(!wasPlaying),
    ...stall,
    ...holdAttribution(runtime, stall, since, wait),
  })
}

/** Starts or goes on playing, and closes a hold that was open. */
export const markPlaying = ({ runtime, playback, now }: PlaybackUpdate): void => {
  if (playback.status === 'buffering') playback.continuityGeneration += 1
  playback.status = 'playing'
  const hold = playback.bufferHold
  if (!hold) return
  playback.bufferHold = undefined
  transportTrace.BUFFER_HOLD_END({
    playback: playback.id,
    gapMs: now - hold.startedAt,
    atStart: Number(hold.atStart),
    ...describeMainThreadStall(runtime, 'buffer hold', hold.startedAt, now),
  })
}

const renewStall = ({ runtime, playback, now }: PlaybackUpdate) => {
  const { progress, inFlight } = sourceProgress(runtime)
  const { stall, restartingOutput, outputWaitSince } = playback
  // Restarting the output looks like progress, but is none.
  if (restartingOutput !== undefined && outputWaitSince !== undefined) {
    const isOlder = stall !== undefined && stall.since <= outputWaitSince
    return isOlder ? stall : { progress, since: outputWaitSince, reported: false }
  }
  return stall?.progress === progress && !inFlight
    ? stall
    : { progress, since: now, reported: false }
}

/** For a playback that wants to play and does not. */
export const detectStall = (update: PlaybackUpdate, wait: PlaybackWait): void => {
  const { runtime, playback, now, errors } = update
  const stall = (playback.stall = renewStall(update))
  const gapMs = now - stall.since
  if (gapMs < STALL_REPORT_MS) return
  const description = describeMainThreadStall(runtime, 'no progress', stall.since, now)
  const waiting = describeWait(runtime, wait)
  errors.push(
    raiseIssue(playback.errors, 'stall', stall, () => {
      const lead = `Playback made no progress for ${Math.round(gapMs)} ms while ${playback.status}`
      const message = `${lead}: waiting for ${waiting} (${description.cause})`
      return { code: 'playback-stalled', message, cause: new Error(message), retryable: false }
    }),
  )
  if (stall.reported) return
  stall.reported = true
  transportTrace.PLAYBACK_STALLED({
    playback: playback.id,
    gapMs,
    waiting,
    ...description,
    ...holdAttribution(runtime, description, stall.since, wait),
  })
}
