/*
 * Keeps the latest command, pass result and failure, and derives from them the state that
 * listeners read. Commands come in through `setPosition` and `setPlaying`, results and failures
 * through `update` and `fail`; each ends in one refresh, which calls the listeners synchronously
 * if the state or the time changed. Whether it plays is read from the passes, whether it should
 * play from the intent, and buffering is the gap between the two.
 */
import { TICKS_PER_SECOND } from '@kavrix/editor-document'
import type { Tick } from '@kavrix/editor-document'

import { describeIssues } from './playback-intent.ts'
import type { PlaybackIntent, PreviewPassResult } from './playback-intent.ts'

export type PlaybackState = {
  readonly playing: boolean
  readonly isPlayRequested: boolean
  readonly isBuffering: boolean
  readonly ready: boolean
  readonly error?: string
  /** The error is only that media of this frame could not be opened. */
  readonly isMediaMissing?: boolean
  readonly retrying: boolean
}

/** `time` is in seconds, and changes with every frame while playing. */
export type PlaybackObservation = { readonly time: number } & PlaybackState

export type PreviewIntentStore = {
  getIntent: () => PlaybackIntent
  getResult: () => PreviewPassResult | undefined
  getError: () => Error | undefined
  getObservation: () => PlaybackObservation
  /** The same object for as long as only the time moves. */
  getState: () => PlaybackState
  /** Counts commands, so that one who waits can tell that a newer one came. */
  getCommand: () => number
  subscribe: (listener: () => void) => () => void
  setPosition: (ticks: Tick, playing: boolean) => void
  setPlaying: (playing: boolean) => void
  update: (result: PreviewPassResult) => void
  fail: (error: unknown) => void
  clearListeners: () => void
}

export const IDLE_PLAYBACK_STATE: PlaybackState = {
  playing: false,
  isPlayRequested: false,
  isBuffering: false,
  ready: false,
  retrying: false,
}

/**
 * Compared one by one to decide whether the state is a new one. A field of `PlaybackState` left
 * out here could change without listeners being told.
 */
const STATE_FIELDS = [
  'playing',
  'isPlayRequested',
  'isBuffering',
  'ready',
  'error',
  'isMediaMissing',
  'retrying',
] as const

const stateOf = (
  intent: PlaybackIntent,
  result: PreviewPassResult | undefined,
  failure: Error | undefined,
): PlaybackState => {
  const playback = result?.playback
  const issues = result?.errors ?? []
  const playing = playback?.status === 'playing'
  const isPlayRequested = intent.playing && !playback?.ended
  // Without a result `playing` is false, so a play that was just requested counts as buffering
  // before any pass has run.
  const isBehind = !playing || playback.waitingForOutput || playback.catchingUp
  const error = failure ? failure.message : describeIssues(issues)
  // `every` holds for an empty list too; the check on `error` below keeps the flag off when there
  // is no issue.
  const isMediaMissing = !failure && issues.every(({ code }) => code === 'media-missing')
  return {
    playing,
    isPlayRequested,
    isBuffering: isPlayRequested && !failure && isBehind,
    ready: result?.picture?.ready ?? false,
    ...(error && { error }),
    ...(error && isMediaMissing && { isMediaMissing }),
    retrying: !failure && issues.length > 0 && issues.every(({ retryable }) => retryable),
  }
}

export const createPreviewIntentStore = (): PreviewIntentStore => {
  const listeners = new Set<() => void>()
  let intent: PlaybackIntent = { playing: false, position: { ticks: 0, generation: 0 } }
  let command = 0
  let result: PreviewPassResult | undefined
  let failure: Error | undefined
  let state = IDLE_PLAYBACK_STATE
  let observation: PlaybackObservation = { time: 0, ...state }

  const refresh = (): void => {
    const time = (result?.playback.playheadTicks ?? intent.position.ticks) / TICKS_PER_SECOND
    const next = stateOf(intent, result, failure)
    // The old object stays while all fields match, so readers can compare by identity; a time that
    // moved still gets a new observation.
    if (STATE_FIELDS.some((field) => next[field] !== state[field])) state = next
    else if (time === observation.time) return
    observation = { time, ...state }
    for (const listener of listeners) listener()
  }

  // Clears the failure but keeps the last result, so a pause still shows the time and issues of
  // the last pass. The counter goes up even if the intent is the same as before, which ends an
  // earlier wait as superseded.
  const takeCommand = (next: PlaybackIntent): void => {
    intent = next
    command += 1
    failure = undefined
    refresh()
  }

  return {
    getIntent: () => intent,
    getResult: () => result,
    getError: () => failure,
    getObservation: () => observation,
    getState: () => state,
    getCommand: () => command,
    subscribe(listener) {
      listeners.add(listener)
      return () => void listeners.delete(listener)
    },
    setPosition(ticks, playing) {
      // The old result tells of another position; left in place, it could pass for the outcome of
      // this seek.
      result = undefined
      takeCommand({ playing, position: { ticks, generation: intent.position.generation + 1 } })
    },
    setPlaying: (playing) => takeCommand({ playing, position: intent.position }),
    update(next) {
      result = next
      refresh()
    },
    fail(error) {
      failure = error instanceof Error ? error : new Error(String(error))
      refresh()
    },
    clearListeners: () => listeners.clear(),
  }
}
