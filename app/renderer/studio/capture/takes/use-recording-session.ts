/*
 * Binds one recording session to a React component. Each render builds a fresh setting that a
 * layout effect hands to the long-lived session, while the session's live values flow back and
 * trigger renders. From these the hook derives the phase, the segment count and the limit flag,
 * and passes the session's own methods through for the controls.
 */
import { useLayoutEffect, useMemo, useRef, useState, useSyncExternalStore } from 'react'

import { useLive } from '../../../foundation/live-value/index.ts'
import { useDisposable } from '../../../shell/use-disposable.ts'
import { PACE_RANGE, paceInRange, type ProposalScript, scriptWords } from '../script/index.ts'
import type { FollowMode } from '../voice/index.ts'
import { type FinishedRecording, finishedRecordingOf } from './finished-recording.ts'
import { keptDurationMs } from './parts.ts'
import { createRecordingSession, type SessionSetting } from './recording-session.ts'
import type { startTake } from './take-recorder.ts'

export type RecordingPhase = 'idle' | 'countdown' | 'recording' | 'paused'

type Options = Omit<SessionSetting, 'words' | 'mode' | 'language'> & {
  script: ProposalScript
  locale: string
  /** Holds until the speaker chooses one. */
  defaultMode: FollowMode
  onWpmChange: (wpm: number) => void
  onFinished: (recording: FinishedRecording) => void
}

export type RecordingSession = ReturnType<typeof useRecordingSession>

export function useRecordingSession(options: Options, start?: typeof startTake) {
  const { script, wpm } = options
  // The memo keeps the same array between renders, which `configure` relies on to tell whether the
  // script has changed.
  const words = useMemo(() => scriptWords(script), [script])
  const [chosenMode, setMode] = useState<FollowMode>()
  const mode = chosenMode ?? options.defaultMode
  const setting = { ...options, words, mode, language: script.locale ?? options.locale }
  // The setting given here is only the first one; later ones arrive through `configure`.
  const session = useDisposable(() => createRecordingSession(setting, { start }))
  const latest = useRef(options)
  const isFinishing = useRef(false)
  // Has no dependency list, so it runs after each render and keeps both the session and `latest`
  // current.
  useLayoutEffect(() => {
    latest.current = options
    session.configure(setting)
  })

  const { isRecording, countdown, retakeTarget } = useLive(session.state)
  const { parts, closing } = useLive(session.parts)
  const { index, guideIndex, voiceFallback } = session.follower
  // With an empty script this compares 0 with -1, so the end is not reported.
  const isAtEnd = useSyncExternalStore(index.subscribe, () => index.get() === words.length - 1)

  function phaseOf(): RecordingPhase {
    if (countdown !== undefined) return 'countdown'
    if (isRecording) return 'recording'
    // Parts that are still closing count, so the phase does not fall back to idle between the end
    // of the first take and its arrival in `parts`.
    return parts.length + closing.length > 0 ? 'paused' : 'idle'
  }

  async function finish(): Promise<void> {
    // Closing the parts takes time, and a second press meanwhile would hand over the same
    // recording twice.
    if (isFinishing.current) return
    isFinishing.current = true
    const saved = await session.stop()
    isFinishing.current = false
    // The callback is taken from the latest render, as it may have changed during the wait,
    // whereas `script` and `wpm` are those of the render in which finishing began.
    if (saved.length > 0) latest.current.onFinished(finishedRecordingOf(saved, script, wpm))
  }

  return {
    words,
    phase: phaseOf(),
    countdown,
    segments: parts,
    /** Counts a part that is still closing. */
    segmentCount: parts.length + closing.filter(({ target }) => target?.kind !== 'replace').length,
    retakeTarget,
    elapsedMs: session.elapsedMs,
    isAtLimit: keptDurationMs(parts, retakeTarget) >= options.maxDurationMs,
    wordIndex: index,
    guideIndex,
    isAtEnd,
    mode,
    setMode,
    canFollowVoice: options.Recognition !== undefined,
    voiceFallback,
    record: session.record,
    recordWithCountdown: session.recordWithCountdown,
    pause: session.pause,
    stop: session.stop,
    settledParts: session.settledParts,
    /** Also right between two renders. */
    latestParts: () => session.parts.get().parts,
    removeSegment: session.removeSegment,
    retakeSegment: session.retakeSegment,
    recordGap: session.recordGap,
    retakeLast: session.retakeLast,
    reset: session.reset,
    finish,
    stepWpm: (direction: 1 | -1) =>
      options.onWpmChange(paceInRange(wpm + direction * PACE_RANGE.step)),
  }
}
