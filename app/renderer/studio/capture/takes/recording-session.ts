/*
 * Runs takes one at a time and turns each into an entry of the part list. A request passes the
 * guard in `record`, counts down, then `begin` starts the recorder, the speech listener and the
 * measuring timer together. Whatever ends the take, be it the user, the duration limit or the
 * recorder itself, goes through `pause`, which gathers the results and frees the session for the
 * next take. The live state, the clock and the word follower are shared by these steps, so their
 * order inside `begin` and `pause` matters.
 */
import type { RecogniserConstructor } from '../../../features/speech/index.ts'
import { reportError } from '../../../foundation/error-reporting/index.ts'
import { createLive } from '../../../foundation/live-value/index.ts'
import type { ScriptWord } from '../script/index.ts'
import { createWordFollower, type FollowMode, listenForWords } from '../voice/index.ts'
import { createPartList } from './part-list.ts'
import { keptDurationMs, type RetakeTarget } from './parts.ts'
import { measureTake, type TakeCoach } from './running-take.ts'
import { startTake, type StopTake } from './take-recorder.ts'

export type SessionSetting = {
  words: readonly ScriptWord[]
  wpm: number
  stream: MediaStream | undefined
  coach: TakeCoach
  mode: FollowMode
  language: string
  Recognition: RecogniserConstructor | undefined
  maxDurationMs: number
  /** Before every take that is not asked for with a countdown of its own. */
  countdownSeconds?: number
  onFailure: (failure: 'start_failed' | 'nothing_recorded') => void
}

/**
 * `countdown` is present only while counting down, and `retakeTarget` from the accepted request
 * until `pause` replaces the state.
 */
type SessionState = { isRecording: boolean; countdown?: number; retakeTarget?: RetakeTarget }

const COUNTDOWN_STEP_MS = 1000
const CLOCK_STEP_MS = 100

/** Records takes one after the other and keeps them as the parts of one video. */
export function createRecordingSession(
  setting: SessionSetting,
  { start = startTake, now = () => performance.now() } = {},
) {
  const state = createLive<SessionState>({ isRecording: false })
  const elapsedMs = createLive(0)
  const list = createPartList(onEmptyTake)
  const follower = createWordFollower()
  let running: { stop: StopTake; measure: ReturnType<typeof measureTake> } | undefined
  let speech: ReturnType<typeof listenForWords> | undefined
  let countdownTimer: ReturnType<typeof setTimeout> | undefined
  let isDisposed = false

  const keptMs = () => keptDurationMs(list.expected(), state.get().retakeTarget)
  const isRolling = () => running !== undefined || state.get().countdown !== undefined
  // While a take runs, its own timer writes the clock, so a change of the list or the state must
  // not overwrite that value with the kept duration alone.
  const showClock = () => running || elapsedMs.set(keptMs())
  follower.read(setting.words, setting.wpm)
  list.state.subscribe(showClock)
  state.subscribe(showClock)

  const goOnAfterLastPart = () => follower.jumpTo(list.expected().at(-1)?.endWord ?? 0)

  function onEmptyTake(): void {
    if (isDisposed) return
    // The next take may already be rolling when an empty one is noticed. The prompter then stays
    // where that take has put it.
    if (!isRolling()) goOnAfterLastPart()
    setting.onFailure('nothing_recorded')
  }

  function listen(): void {
    const { Recognition, language } = setting
    // A listener warmed up in the countdown is kept for the take. Without a recogniser `speech`
    // stays undefined and the take simply has no word times.
    speech ??=
      Recognition &&
      listenForWords({
        Recognition,
        language,
        now,
        onFailure: follower.noteFailure,
        // The mode is looked up for each result, so switching it during a take works at once.
        // Listening goes on in pace mode too, since the word times are still collected.
        onWords: (words) => setting.mode === 'voice' && follower.noteWords(words, now()),
      })
  }

  function startRecorder(): StopTake | undefined {
    try {
      return setting.stream && start(setting.stream, pause)
    } catch (error) {
      reportError({ error, tags: { recorder: 'start' } })
      setting.onFailure('start_failed')
      return undefined
    }
  }

  function begin(): void {
    const stop = startRecorder()
    // With no stream or a failed start, `pause` still has to end the countdown state and the
    // listener that was warmed up.
    if (!stop) return pause()
    listen()
    speech?.beginCapture()
    const measure = measureTake({
      coach: setting.coach,
      follower,
      now,
      wordsOf: () => setting.words,
      modeOf: () => setting.mode,
      onElapsed(takeMs) {
        // Only the running take is cut to tenths of a second: 5000 ms kept and 1234 ms running
        // show 6200. The limit below is tested with the uncut time.
        elapsedMs.set(keptMs() + takeMs - (takeMs % CLOCK_STEP_MS))
        if (keptMs() + takeMs >= setting.maxDurationMs) pause()
      },
    })
    running = { stop, measure }
    state.set({ isRecording: true, retakeTarget: state.get().retakeTarget })
  }

  function countDown(seconds: number): void {
    if (seconds <= 0) return begin()
    listen()
    // Starting at 3, the state shows 3, 2 and 1 for a second each, and the call with 0 begins the
    // take.
    state.set({ ...state.get(), countdown: seconds })
    countdownTimer = setTimeout(() => countDown(seconds - 1), COUNTDOWN_STEP_MS)
  }

  /** Ends whatever rolls. The next take may start at once, while this one is still closing. */
  function pause(): void {
    // The target is read first because the state set at the end no longer holds it. Called when
    // nothing rolls, this adds no part.
    const { retakeTarget } = state.get()
    const take = running
    const wordTimesMs = speech?.stop() ?? []
    clearTimeout(countdownTimer)
    running = speech = undefined
    if (take) list.add(take.stop(), take.measure(wordTimesMs), retakeTarget)
    // Must follow `take.measure`, which reads the follower's position as the take's end word. A
    // retake cancelled during its countdown also returns the prompter to the end of the last part.
    if (retakeTarget) goOnAfterLastPart()
    state.set({ isRecording: false })
  }

  function record(
    target?: RetakeTarget,
    startWord?: number,
    seconds = setting.countdownSeconds ?? 0,
  ): void {
    const isAtLimit = keptDurationMs(list.expected(), target) >= setting.maxDurationMs
    if (isDisposed || isRolling() || isAtLimit) return
    // Moved before the countdown, so the prompter already shows where the take will start.
    if (startWord !== undefined) follower.jumpTo(startWord)
    state.set({ isRecording: false, retakeTarget: target })
    countDown(seconds)
  }

  /** Returns the undo. */
  function removeSegment(id: string): () => void {
    const { parts } = list.state.get()
    const position = parts.findIndex((part) => part.id === id)
    const part = parts[position]
    if (!part) return () => {}
    // Works only while the part is in the list, hence the call before the removal and, for the
    // undo, after the insertion. Removing a part from the middle leaves the prompter alone.
    const moveIfLast = (word: number) => {
      if (list.expected().at(-1) === part && !isRolling()) follower.jumpTo(word)
    }
    moveIfLast(part.startWord)
    list.removeAt(position)
    return () => {
      if (list.state.get().parts.includes(part)) return
      list.insertAt(position, part)
      moveIfLast(part.endWord)
    }
  }

  return {
    state,
    parts: list.state,
    elapsedMs,
    follower,
    pause,
    removeSegment,
    settledParts: list.settled,
    configure(next: SessionSetting): void {
      const previous = setting
      setting = next
      // Words are compared by reference, so a caller that builds a new array for each call makes
      // the follower read the script again each time.
      if (next.words !== previous.words || next.wpm !== previous.wpm) {
        follower.read(next.words, next.wpm)
      }
      // The old picture has ended, but its recorder would go on with the sound alone.
      if (next.stream !== previous.stream && running) pause()
    },
    record: () => record(),
    recordWithCountdown: (seconds: number) => record(undefined, undefined, seconds),
    retakeSegment(id: string): void {
      const part = list.state.get().parts.find((other) => other.id === id)
      if (!part) return
      const { slot, startWord, endWord } = part
      record({ kind: 'replace', slot, endWord }, startWord)
    },
    recordGap(at: number, startWord: number, endWord: number): void {
      const slot = list.state.get().parts[at]?.slot
      record({ kind: 'insert', slot, at, endWord }, startWord)
    },
    retakeLast(): void {
      const part = list.state.get().parts.at(-1)
      // `record` would refuse while something rolls, and by then the part would already be
      // removed.
      if (!part || isRolling()) return
      removeSegment(part.id)
      record()
    },
    reset(): void {
      pause()
      list.clear()
      follower.jumpTo(0)
    },
    /** Saves the running take, and waits for every part that is still closing. */
    async stop() {
      // The running take has to enter the list before `settled` is asked for, or it would be left
      // out.
      pause()
      const parts = await list.settled()
      // A notice's "Finish anyway" outlives the studio, and must not hand the parts on again.
      return isDisposed ? [] : parts
    },
    dispose(): void {
      // Set before `pause`, so that an empty last take reports no failure and no new take can
      // start.
      isDisposed = true
      pause()
      list.dispose()
    },
  }
}
