import { compositionDurationTicks, frameDurationTicks } from '@kavrix/editor-document'
import type { Tick } from '@kavrix/editor-document'

import { audioCoversPosition } from '../../audio/index.ts'
import type { Compositor } from '../../compositor/index.ts'
import { planFrame, prepareSource } from '../../planning/index.ts'
import type { CompositionSnapshot, FramePlan } from '../../planning/index.ts'
import { textContentBounds } from '../../text/clips/index.ts'
import type { PlaybackIntent, PlaybackResult } from '../intent/index.ts'
import {
  audioPlanOf,
  frameWaitOf,
  isFrameReady,
  missingMediaUsesOf,
  requirePass,
  transportTrace,
} from '../runtime/index.ts'
import type { PlaybackWait, PreviewPlayback, PreviewRuntime } from '../runtime/index.ts'
import { applyIntent } from './apply-intent.ts'
import { stepAudio } from './audio-step.ts'
import { frameStartOf, paceTarget } from './cadence.ts'
import { moveAudioPosition, startPerformanceClock, stopClock } from './clock.ts'
import { detectStall, isGraceOver, markPlaying, reportBufferHold } from './holds.ts'
import { checkPlayback } from './playback-life.ts'
import { clearGrace, followClock } from './playback-update.ts'
import type { PlaybackUpdate } from './playback-update.ts'
import { notePresent } from './presents.ts'

const CATCH_UP_COVER_SECONDS = 0.35

type Flags = Pick<PlaybackResult, 'catchingUp' | 'waitingForOutput'>

const ON_TIME: Flags = { catchingUp: false, waitingForOutput: false }

const prepareFrame = (update: PlaybackUpdate, visual: Compositor, plan: FramePlan) => {
  const { runtime, playback, snapshot } = update
  const waiting = plan.demands.flatMap((demand) => {
    const caller = JSON.stringify([playback.id, demand.key, 'playback'])
    const { ready, error } = prepareSource(runtime.sources, caller, demand)
    return ready ? [] : [{ demand, caller, error }]
  })
  return frameWaitOf(runtime, { visual, snapshot }, plan, waiting)
}

/** Answers whether the project has sound. Its first sound takes the clock over. */
const takeAudioPlan = (update: PlaybackUpdate, wantsToPlay: boolean): boolean => {
  const { playback } = update
  const hadSound = Boolean(playback.audioPlan?.items.length)
  playback.audioPlan = audioPlanOf(update.snapshot)
  const hasSound = playback.audioPlan.items.length > 0
  if (hasSound && !hadSound) {
    followClock(update)
    moveAudioPosition(playback)
    if (wantsToPlay) playback.status = 'buffering'
    stopClock(playback)
  }
  return hasSound
}

const followFrame = (update: PlaybackUpdate, wait: PlaybackWait, hasSound: boolean): void => {
  const { playback, now } = update
  if (!isFrameReady(wait)) {
    playback.graceStartedAt ??= now
    if (playback.status !== 'playing') playback.status = 'buffering'
    if (isGraceOver(update)) reportBufferHold(update, wait)
  } else if (!hasSound) {
    playback.graceStartedAt = undefined
    if (playback.clock !== 'performance') startPerformanceClock(playback, now)
    markPlaying(update)
  } else if (!playback.audio) {
    playback.graceStartedAt = undefined
    playback.status = 'buffering'
  }
}

const isCatchingUp = ({ status, graceStartedAt, clock, audio }: PreviewPlayback): boolean => {
  if (status !== 'playing') return false
  if (graceStartedAt !== undefined) return true
  return clock === 'audio' && !!audio && !audioCoversPosition(audio, CATCH_UP_COVER_SECONDS)
}

const rest = (update: PlaybackUpdate): Flags => {
  const { playback } = update
  takeAudioPlan(update, false)
  clearGrace(playback)
  stopClock(playback)
  playback.status = 'paused'
  playback.stall = undefined
  stepAudio(update, undefined)
  return ON_TIME
}

const play = (update: PlaybackUpdate, visual: Compositor, targetTicks: Tick): Flags => {
  const { playback, grid } = update
  const { project, media } = update.snapshot
  const run = playback.status === 'playing' ? playback.continuityGeneration : undefined
  const planAt = (ticks: Tick) =>
    planFrame(project, media, ticks, (layout) => textContentBounds(visual, layout))
  const plan = planAt(targetTicks)
  const wait = prepareFrame(update, visual, plan)
  followFrame(update, wait, takeAudioPlan(update, true))
  const waitingForOutput = stepAudio(update, wait)

  const isPlaying = playback.status === 'playing'
  if (isPlaying) followClock(update)
  // A playback that has just started may already be past the frame that it waited for.
  const isTargetCurrent =
    !isPlaying ||
    run === playback.continuityGeneration ||
    frameStartOf(grid, playback.playheadTicks) === targetTicks
  if (isFrameReady(wait) && isTargetCurrent) notePresent(update, plan, planAt)
  if (isPlaying) playback.stall = undefined
  else detectStall(update, wait)
  return { catchingUp: isCatchingUp(playback), waitingForOutput }
}

/** Decides which time the pictures of the open pass show. It draws nothing. */
export const updatePlayback = (
  runtime: PreviewRuntime,
  playback: PreviewPlayback,
  { snapshot, intent }: { snapshot: CompositionSnapshot; intent: PlaybackIntent },
): PlaybackResult => {
  const startedAt = performance.now()
  const pass = requirePass(runtime, 'updatePlayback')
  checkPlayback(runtime, playback)
  missingMediaUsesOf(snapshot)
  if (playback.lastUpdatedPassNumber === pass.number) {
    throw new Error(`Playback ${playback.id} was updated twice in one pass`)
  }
  playback.active = true
  playback.lastUpdatedPassNumber = pass.number

  const { now, visual, sinceLastPassMs } = pass
  const grid = {
    durationTicks: compositionDurationTicks(snapshot.project),
    frameTicks: frameDurationTicks(snapshot.project.timeline.fps),
  }
  const update: PlaybackUpdate = { runtime, playback, snapshot, grid, now, errors: [] }
  applyIntent(update, intent)
  const wantsToPlay = intent.playing && !playback.ended
  const ticks = paceTarget(playback, grid, now)
  let flags = ON_TIME
  if (!wantsToPlay) flags = rest(update)
  else if (visual) flags = play(update, visual, ticks)

  const { id, playheadTicks, status, ended } = playback
  if (wantsToPlay) {
    transportTrace.TICK({ playback: id, targetTicks: ticks, playheadTicks, sinceLastPassMs })
  }
  pass.playbackMs += performance.now() - startedAt
  return { ticks, playheadTicks, status, ended, ...flags, errors: update.errors }
}
