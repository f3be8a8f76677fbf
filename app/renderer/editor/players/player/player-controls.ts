import {
  IDLE_PLAYBACK_STATE,
  isPreviewInterruption,
  type PlaybackState,
  type PreviewIntentStore,
} from '@kavrix/engine/playback'
import type { NativePreview } from '@kavrix/engine/preview'
import { useState, useSyncExternalStore } from 'react'

import { reportError } from '../../../foundation/error-reporting/index.ts'

/** The very end of a project is no place to seek to. */
const SEEK_TOLERANCE_SECONDS = 0.001

export type PlayerStatus = 'loading' | 'ready' | 'playing' | 'buffering' | 'failed'

export type PlayerControls = {
  status: PlayerStatus
  error: string | undefined
  durationSeconds: number
  playback: PreviewIntentStore | undefined
  play: () => void
  pause: () => void
  /** Pauses. */
  seek: (seconds: number) => void
  /** Goes on playing from there, if it plays. */
  jump: (seconds: number) => void
}

type PlayingSession = Pick<NativePreview, 'play' | 'pause' | 'seek' | 'jump'> & {
  playback: PreviewIntentStore
}

type StatusFacts = { error: string | undefined; isLoaded: boolean; state: PlaybackState }

function documentPlayerStatus({ error, isLoaded, state }: StatusFacts): PlayerStatus {
  if (error !== undefined) return 'failed'
  if (!isLoaded) return 'loading'
  if (state.isBuffering) return 'buffering'
  return state.playing ? 'playing' : 'ready'
}

export const isPlayingStatus = (status: PlayerStatus): boolean =>
  status === 'playing' || status === 'buffering'

export const isLoadedStatus = (status: PlayerStatus): boolean =>
  status !== 'loading' && status !== 'failed'

export function reportPlayerFailure(pending: Promise<unknown> | undefined): void {
  pending?.catch((error: unknown) => {
    if (!isPreviewInterruption(error)) reportError({ error, tags: { surface: 'document-player' } })
  })
}

const neverChanges = () => () => {}

function useDocumentPlayerState(playback: PreviewIntentStore | undefined): PlaybackState {
  return useSyncExternalStore(
    playback?.subscribe ?? neverChanges,
    () => playback?.getState() ?? IDLE_PLAYBACK_STATE,
  )
}

export function useDocumentPlayerTime(playback: PreviewIntentStore | undefined): number {
  return useSyncExternalStore(
    playback?.subscribe ?? neverChanges,
    () => playback?.getObservation().time ?? 0,
  )
}

/** `session` is absent while there is nothing to show. */
export function usePlayerControls(
  session: PlayingSession | undefined,
  durationSeconds: number,
  failure: string | undefined,
): PlayerControls {
  const playback = session?.playback
  const state = useDocumentPlayerState(playback)
  // Only the first picture counts as loading: every seek would disable the slider in mid-drag.
  const [pictured, setPictured] = useState<PreviewIntentStore>()
  if (pictured !== playback && (state.ready || !playback)) setPictured(playback)
  const error = failure ?? (state.retrying ? undefined : state.error)
  const isLoaded = playback !== undefined && pictured === playback
  const lastSeconds = durationSeconds - SEEK_TOLERANCE_SECONDS
  const inReach = (seconds: number) => Math.max(0, Math.min(seconds, lastSeconds))
  return {
    status: documentPlayerStatus({ error, isLoaded, state }),
    error,
    durationSeconds,
    playback,
    play: () => reportPlayerFailure(session?.play()),
    pause: () => reportPlayerFailure(session?.pause()),
    seek: (seconds) => reportPlayerFailure(session?.seek(inReach(seconds))),
    jump: (seconds) => session?.jump(inReach(seconds)),
  }
}
