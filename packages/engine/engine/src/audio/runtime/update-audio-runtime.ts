/*
 * Moves the audio runtime toward one demand in a single synchronous pass and reports how far it
 * got. The demand is taken in first, then what plays is interrupted if needed, voices are
 * prepared, and their coverage decides whether playback holds, goes on or starts. Later steps read
 * what earlier ones left in the state, the initialized flag and the paused position, so their
 * order matters. What cannot be done yet leaves the runtime buffering or held, and a later call
 * continues from there.
 */
import type { Tick } from '@kavrix/editor-document'

import { beginRangeDemandPass, endRangeDemandPass } from '../../bytes/index.ts'
import { plannedSoundsOf } from '../plan/planned-sounds.ts'
import { coversLead, voiceCovers } from '../voices/voice-coverage.ts'
import { isFinalReadError, removeAudioVoice } from '../voices/voice-life-cycle.ts'
import { anchorRuntime, catchUpAnchor } from './anchor-voices.ts'
import {
  audibleTicksAt,
  audioRuntimePosition,
  RAMP_SECONDS,
  ticksOfFrame,
} from './audio-runtime.ts'
import type { AudioDemand, AudioRuntime, AudioRuntimeState } from './audio-runtime.ts'
import { audioTrace } from './audio-trace.ts'
import { steerContext } from './context-state.ts'
import { feedVoices, prefetchVoices } from './feed-voices.ts'
import { reconcileAudioVoices } from './reconcile-voices.ts'
import { keepPlaying, startPlayback } from './start-playback.ts'
import { dropHeardTail, pauseAudioAtFrame, stopAudioNow } from './stop-playback.ts'
import { ensureAudioWorklet } from './worklet-loading.ts'

export type AudioRuntimeStatus = {
  state: AudioRuntimeState
  playheadTicks: Tick
  /** The sound is where the demand wants it. */
  ready: boolean
  /** Every voice has enough scheduled to go on for a while. */
  continuous: boolean
  error?: Error
  retryable?: boolean
}

const CONTINUITY_SECONDS = 0.25

type Intake = {
  mode: AudioDemand['mode']
  isSeek: boolean
  position: Tick
  /** The state that ends playback, if this demand does. */
  terminal: 'paused' | 'ended' | undefined
}

/**
 * The generation number marks a seek. Other ticks under the same generation would be ignored later
 * on, so they throw here. This runs before the runtime stores the demand, so a rejected one leaves
 * the earlier demand in place.
 */
const checkDemand = (runtime: AudioRuntime, { plan, position }: AudioDemand): void => {
  if (runtime.disposed) throw new Error('Audio runtime is disposed')
  const earlier = runtime.demand?.position
  if (earlier?.generation === position.generation && earlier.ticks !== position.ticks) {
    throw new Error('Audio position ticks changed without incrementing its generation')
  }
  plannedSoundsOf(plan)
}

const takeDemand = (runtime: AudioRuntime, demand: AudioDemand): Intake => {
  checkDemand(runtime, demand)
  const { plan, position: wanted } = demand
  // The first demand has no predecessor to match, so it counts as a seek.
  const isSeek = runtime.demand?.position.generation !== wanted.generation
  runtime.demand = demand
  runtime.plan = plan
  // A hidden page is not drawn, so nothing there waits for the picture.
  const mode = demand.mode === 'held' && runtime.output.hidden ? 'playing' : demand.mode
  // Without a seek the runtime's own position counts, and the ticks of the demand are not used.
  const current = isSeek ? wanted.ticks : audioRuntimePosition(runtime)
  const position = Math.min(current, plan.durationTicks)
  const heard = isSeek ? position : audibleTicksAt(runtime, runtime.output.now())
  // The clock may pass the end between the two, and sound that ran out before it is still to come: a
  // playback that ended short of its end would start again there.
  const hasEnded = heard !== undefined && Math.min(heard, position) >= plan.durationTicks
  return {
    mode,
    isSeek,
    position,
    terminal: mode === 'paused' ? 'paused' : hasEnded ? 'ended' : undefined,
  }
}

/** Stops what plays for a seek, a pause or the end; gives the position at which it stops. */
const applyInterruption = (runtime: AudioRuntime, intake: Intake): Tick => {
  const { isSeek, terminal, position } = intake
  // A demand that repeats the present terminal state interrupts nothing, so a paused runtime can
  // be updated again and again.
  const isStopping = terminal !== undefined && terminal !== runtime.state
  if (!isSeek && !isStopping) return position
  // A seek to the very tick where a pause fades out keeps that fade; a seek elsewhere forgets it.
  if (isSeek && runtime.tail?.endTicks !== position) runtime.tail = undefined
  const isPausing = !isSeek && terminal === 'paused'
  const canFade = runtime.state === 'playing' && runtime.output.state === 'running'
  // A pause of running sound ends slightly later than the present position, where the fade ends.
  // That tick is returned and becomes the paused position, so playback resumes where the sound
  // stopped.
  const stoppedAt = isPausing && canFade ? pauseAudioAtFrame(runtime) : position
  if (!(isPausing && canFade)) stopAudioNow(runtime)
  runtime.generation += 1
  runtime.state = terminal ?? 'buffering'
  // Makes the next preparation anchor again before voices are fed.
  runtime.initialized = false
  runtime.starved = undefined
  // A pause or a seek leaves the voices in the map; the end of the plan removes them.
  if (terminal === 'ended') {
    for (const voice of runtime.voices.values()) removeAudioVoice(runtime, voice)
  }
  return stoppedAt
}

/**
 * Both the prefetch and the feed run inside one demand pass on the reads. The finally block closes
 * the pass on the early return and on a throw as well.
 */
const prepareVoices = (runtime: AudioRuntime, terminal: Intake['terminal'], ticks: Tick): void => {
  beginRangeDemandPass(runtime.reads)
  try {
    if (terminal === 'paused') prefetchVoices(runtime, ticks)
    // A closed context takes no voices; that it cannot be resumed is told as its error.
    const isClosed = runtime.output.state === 'closed'
    // The worklet check stands last because it may start loading, which a paused, ended or closed
    // runtime does not need.
    if (terminal || isClosed || !ensureAudioWorklet(runtime)) return
    runtime.output.keepAlive()
    // The caller has set this position just before, so the anchor starts from where the
    // interruption stopped.
    if (!runtime.initialized) anchorRuntime(runtime, runtime.pausedAtMediaTicks)
    reconcileAudioVoices(runtime, ticks)
    feedVoices(runtime, ticks)
  } finally {
    endRangeDemandPass(runtime.reads)
  }
}

/**
 * Starting asks more than going on. Before playback the runtime must be anchored and every voice
 * must cover the lead; during playback a voice passes if it has something scheduled, is owed in
 * this playback, or covers a short margin. With no voices both checks on them hold, so silence is
 * playable.
 */
const isCovered = (runtime: AudioRuntime, ticks: Tick): boolean => {
  const voices = [...runtime.voices.values()]
  if (runtime.state !== 'playing') {
    const isAnchored = runtime.worklet.ready && runtime.initialized
    return isAnchored && voices.every((voice) => coversLead(runtime, voice, ticks))
  }
  const margin = RAMP_SECONDS + runtime.output.baseLatency
  return (
    !runtime.starved &&
    voices.every(
      (voice) =>
        voice.firstScheduledFrame !== undefined ||
        voice.owedSequence === runtime.playSequence ||
        voiceCovers(runtime, voice, ticks, margin),
    )
  )
}

const enter = (
  runtime: AudioRuntime,
  to: AudioRuntimeState,
  facts: { covered: boolean; continuous: boolean },
): void => {
  // Traced before the assignment below, while the runtime still has the state it leaves.
  audioTrace.STATE({ playback: runtime.id, from: runtime.state, to, ...facts })
  runtime.state = to
}

/** Stops a playback that cannot go on; where a voice ran out, nothing of it is skipped later. */
const hold = (runtime: AudioRuntime, ticks: Tick): Tick => {
  const { starved } = runtime
  if (!starved) {
    stopAudioNow(runtime)
    return ticks
  }
  // The position goes back to the frame where the voice ran out. If it ran out at 5.0 s and the
  // clock already says 5.1 s, playback resumes at 5.0 s.
  const timelineTicks = ticksOfFrame(runtime, starved.frame)
  const { frame: atFrame, voiceIndex } = starved
  audioTrace.UNDERRUN({ playback: runtime.id, voiceIndex, timelineTicks, atFrame })
  return timelineTicks
}

/**
 * One failure is reported at a time: the worklet's before the context's, and those before the
 * voices' in map order. A worklet whose retry time is Infinity has given up, so its error is
 * final.
 */
const failureOf = (runtime: AudioRuntime): Pick<AudioRuntimeStatus, 'error' | 'retryable'> => {
  const { worklet, contextError, voices } = runtime
  if (worklet.error) return { error: worklet.error, retryable: worklet.retryAt !== Infinity }
  if (contextError) return { error: contextError, retryable: true }
  for (const { readError, decodeError, envelopeError } of voices.values()) {
    if (readError) return { error: readError, retryable: !isFinalReadError(readError) }
    if (decodeError) return { error: decodeError, retryable: false }
    if (envelopeError) return { error: envelopeError, retryable: true }
  }
  return {}
}

const isAsDemanded = (
  { state, contextTask, output }: AudioRuntime,
  mode: Intake['mode'],
): boolean =>
  mode === 'held'
    ? (state === 'held' || state === 'buffering') && !contextTask
    : state === 'playing' && output.state === 'running'

/** Brings the sound as near to the demand as it can get now; what is still missing asks again. */
export const updateAudioRuntime = (
  runtime: AudioRuntime,
  demand: AudioDemand,
): AudioRuntimeStatus => {
  const intake = takeDemand(runtime, demand)
  const { mode, terminal } = intake
  dropHeardTail(runtime)
  let position = applyInterruption(runtime, intake)
  runtime.pausedAtMediaTicks = position
  // A seek has already changed the state. This serves a plain resume, where nothing was
  // interrupted and the runtime is still uninitialized from the pause.
  if (!terminal && (runtime.state === 'paused' || runtime.state === 'ended')) {
    runtime.state = 'buffering'
  }
  prepareVoices(runtime, terminal, position)

  const covered = !terminal && isCovered(runtime, position)
  const continuous =
    terminal !== undefined ||
    [...runtime.voices.values()].every((voice) =>
      voiceCovers(runtime, voice, position, CONTINUITY_SECONDS),
    )
  const canPlay = mode === 'playing' && covered
  // Playing gives way when the mode is no longer playing or a voice lacks sound. The position may
  // move back, so the paused position is stored anew.
  if (runtime.state === 'playing' && !canPlay) {
    position = hold(runtime, position)
    runtime.pausedAtMediaTicks = position
    enter(runtime, 'held', { covered, continuous })
  }

  const isAboutToPlay = canPlay && runtime.state !== 'playing'
  // A pause in a visible page leaves the context running; in a hidden page it is suspended.
  const isSilent =
    mode === 'held' || runtime.state === 'held' || (terminal !== undefined && runtime.output.hidden)
  // A runtime about to leave the held state still says held here. Without the exception it would
  // be suspended and could not start.
  steerContext(runtime, isSilent && !isAboutToPlay ? 'suspended' : 'running')

  const isRunning = runtime.output.state === 'running' && !runtime.contextTask
  // Starting needs a context that runs and has no change under way. Otherwise the state stays as
  // it is and a later update tries again.
  if (runtime.state !== 'playing' && !terminal && runtime.initialized && isRunning) {
    // Must come before the start, which reads its frame from the anchor.
    catchUpAnchor(runtime, position, isAboutToPlay)
    if (isAboutToPlay) {
      startPlayback(runtime)
      enter(runtime, 'playing', { covered, continuous })
    }
  }
  if (runtime.state === 'playing' && runtime.worklet.ready) keepPlaying(runtime, position)
  const { state } = runtime
  // A paused or ended runtime counts as ready whatever its voices still lack, and its failures are
  // not reported.
  if (terminal) return { state, playheadTicks: position, ready: true, continuous: true }
  const playheadTicks = audioRuntimePosition(runtime)
  return {
    state,
    playheadTicks,
    ready: isAsDemanded(runtime, mode),
    continuous,
    ...failureOf(runtime),
  }
}

/** Whether all sound is ready for so long from the present position on. */
export const audioCoversPosition = (runtime: AudioRuntime, seconds: number): boolean => {
  const position = audioRuntimePosition(runtime)
  return (
    runtime.worklet.ready &&
    runtime.initialized &&
    [...runtime.voices.values()].every((voice) => voiceCovers(runtime, voice, position, seconds))
  )
}
