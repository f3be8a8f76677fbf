/*
 * Holds the state that the session, its takes and the views share, in a small store with
 * synchronous listeners. Each change replaces the state object instead of altering it, so a reader
 * can tell by identity that something changed. Settings are read from storage once, when the store
 * is created, and written back on each update.
 */
import {
  readSettings,
  type TakeSource,
  type VoiceOverSettings,
  writeSettings,
} from './stored-settings.ts'

export type VoiceOverPhase = 'idle' | 'requesting' | 'countdown' | 'recording' | 'processing'

export type VoiceOverAccessIssue = `${'mic' | 'camera'}_${'denied' | 'unavailable'}`

export type VoiceOverErrorCode = VoiceOverAccessIssue | 'too_short' | 'failed'

export type VoiceOverReporter = (code: VoiceOverErrorCode) => void

export type VoiceOverState = {
  /** The panel is open. */
  armed: boolean
  phase: VoiceOverPhase
  countdown: number
  /** Of the playhead when the take began, in seconds. */
  startTime: number
  settings: VoiceOverSettings
  /** Raised when access was granted anew, so that devices are listed and opened again. */
  devicesRevision: number
  prompterOpen: boolean
  prompterScrolling: boolean
  script: string
  liveWave: readonly number[]
  cameraStream?: MediaStream
  accessIssue?: VoiceOverAccessIssue
  takeSource?: TakeSource
  /** The row that a stopped take is being placed on. */
  pinnedLaneLayerId?: string
}

/**
 * Set when a take ends. Its undefined fields are listed on purpose, so that spreading it clears
 * them; accessIssue is left out, so a refusal stays visible after the take.
 */
export const IDLE = {
  phase: 'idle',
  countdown: 0,
  startTime: 0,
  liveWave: [],
  prompterScrolling: false,
  takeSource: undefined,
  pinnedLaneLayerId: undefined,
} satisfies Partial<VoiceOverState>

export type VoiceOverStore = ReturnType<typeof createVoiceOverStore>

export function createVoiceOverStore() {
  const listeners = new Set<() => void>()
  let state: VoiceOverState = {
    ...IDLE,
    armed: false,
    settings: readSettings(),
    devicesRevision: 0,
    prompterOpen: false,
    script: '',
  }

  function set(fields: Partial<VoiceOverState>): void {
    const names = Object.keys(fields) as (keyof VoiceOverState)[]
    // Compares by identity, so an array such as liveWave has to be replaced to count as changed.
    // Setting IDLE twice wakes nobody the second time.
    if (names.every((name) => fields[name] === state[name])) return
    // Replaced before the listeners run, so one that calls get or set sees the new state.
    state = { ...state, ...fields }
    for (const listener of listeners) listener()
  }

  return {
    get: () => state,
    set,
    subscribe(listener: () => void): () => void {
      listeners.add(listener)
      return () => void listeners.delete(listener)
    },
    updateSettings(patch: Partial<VoiceOverSettings>): void {
      set({ settings: { ...state.settings, ...patch } })
      writeSettings(state.settings)
    },
  }
}
