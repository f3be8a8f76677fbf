/*
 * Drives the prompter with a repeating timer during a take and collects the numbers stored with
 * it. Each tick passes loudness to the follower, advances it, notes newly reached beats and
 * reports the elapsed time; the returned function ends all this and yields the result.
 */
import { type SetupChecks, VOICE_DB } from '../checks/index.ts'
import type { TakeRaw } from '../report/index.ts'
import type { ScriptWord } from '../script/index.ts'
import type { FollowMode, WordFollower } from '../voice/index.ts'
import { LEAD_IN_MS } from './finished-recording.ts'

export type TakeCoach = Pick<SetupChecks, 'levelDb' | 'startSampling' | 'stopSampling'>

type Measuring = {
  coach: TakeCoach
  follower: WordFollower
  wordsOf: () => readonly ScriptWord[]
  modeOf: () => FollowMode
  onElapsed: (elapsedMs: number) => void
  now: () => number
}

// A timer, since animation frames stop while another window covers this one.
const STEP_MS = 50

/** Moves the prompter and measures a take while it runs. Returns how to end that. */
export function measureTake({ coach, follower, wordsOf, modeOf, onElapsed, now }: Measuring) {
  const startedAt = now()
  const startWord = follower.index.get()
  const beatStartsMs: TakeRaw['beatStartsMs'] = []
  coach.startSampling()

  const timer = setInterval(() => {
    const elapsedMs = now() - startedAt
    const isPastLeadIn = elapsedMs >= LEAD_IN_MS
    if (coach.levelDb.get() > VOICE_DB) follower.noteVoice(now())
    // In pace mode the mark waits for the lead-in to pass. The follower's first `advance` only
    // starts its clock, so the wait causes no jump.
    if (isPastLeadIn || modeOf() === 'voice') follower.advance(now(), modeOf())
    const beat = wordsOf()[follower.index.get()]?.beatIndex
    // The first tick on a beat wins: reached at 4012.6 ms, it stays 4013 even if later ticks see
    // the same beat.
    if (isPastLeadIn && beat !== undefined) beatStartsMs[beat] ??= Math.round(elapsedMs)
    onElapsed(elapsedMs)
  }, STEP_MS)

  return (heardWordTimesMs: number[]): TakeRaw => {
    clearInterval(timer)
    follower.rest()
    return {
      ...coach.stopSampling(),
      durationMs: Math.round(now() - startedAt),
      leadInMs: LEAD_IN_MS,
      startWord,
      endWord: follower.index.get(),
      heardWordTimesMs,
      beatStartsMs,
    }
  }
}
