/*
 * Keeps the prompter's position as a time on the script's timeline and derives the due word from
 * it. `advance` moves that time with the clock, in voice mode only while sound was noted recently,
 * and `noteWords` jumps ahead when recognised words match a later place. `read` must supply the
 * script first, and `rest` closes a take so that the pause after it is not counted.
 */
import { createLive } from '../../../foundation/live-value/index.ts'
import { type ScriptWord, startTimesOf, wordIndexAt } from '../script/index.ts'
import type { HeardWords } from './heard-words.ts'
import { matchScriptPosition } from './script-position.ts'

export type FollowMode = 'pace' | 'voice'

/** Why following the voice is not holding. */
export type VoiceFallback = 'silent' | 'lost' | 'failed'

type Hearing = { hasFailed: boolean; startedAt: number; heardAt?: number; matchedAt?: number }

const VOICE_LINGERS_MS = 250
const SILENT_AFTER_MS = 3500
const LOST_AFTER_MS = 3000

/**
 * With the last match at 10000 and a newer word at 12500, the result is 'lost' from 13000 on. A
 * speaker who falls silent right after a match is not lost, because `heardAt` and `matchedAt` are
 * then equal.
 */
function voiceFallbackOf(hearing: Hearing, now: number): VoiceFallback | undefined {
  const { hasFailed, startedAt, heardAt, matchedAt = startedAt } = hearing
  if (hasFailed) return 'failed'
  if (heardAt === undefined) return now - startedAt >= SILENT_AFTER_MS ? 'silent' : undefined
  return heardAt > matchedAt && now - matchedAt >= LOST_AFTER_MS ? 'lost' : undefined
}

/** Owns the word that is due. It moves only when it is told the time, and never back by voice. */
export function createWordFollower() {
  const index = createLive(0)
  /** Where a speaker at the set pace would be, while the mark follows the voice. */
  const guideIndex = createLive<number | undefined>(undefined)
  const voiceFallback = createLive<VoiceFallback | undefined>(undefined)
  let texts: string[] = []
  let startTimes: number[] = []
  let positionMs = 0
  let advancedAt: number | undefined
  let voiceAt = -Infinity
  let guideBase: number | undefined
  let hearing: Hearing = { hasFailed: false, startedAt: 0 }
  let lastSettled = ''

  function jumpTo(word: number): void {
    // Clamps to the script; an empty one gives 0.
    const existing = Math.max(0, Math.min(word, texts.length - 1))
    positionMs = startTimes[existing] ?? 0
    index.set(existing)
  }

  function guide(now: number, mode: FollowMode): void {
    voiceFallback.set(mode === 'voice' ? voiceFallbackOf(hearing, now) : undefined)
    const isGuiding = mode === 'voice' && !voiceFallback.get() && texts.length > 0
    // The base is fixed when guiding starts and kept until it stops. If the current word starts at
    // 4000 and the time is 10000, the base is 6000, so at 11000 the guide stands at the word due
    // at 5000.
    guideBase = isGuiding ? (guideBase ?? now - startTimes[index.get()]!) : undefined
    guideIndex.set(guideBase === undefined ? undefined : wordIndexAt(startTimes, now - guideBase))
  }

  return {
    index,
    guideIndex,
    voiceFallback,
    jumpTo,
    read(words: readonly ScriptWord[], wpm: number): void {
      texts = words.map(({ text }) => text)
      startTimes = startTimesOf(words, wpm)
      guideBase = undefined
      // The same word has another start time at a new pace, so the position is set again from the
      // index.
      jumpTo(index.get())
    },
    advance(now: number, mode: FollowMode): void {
      // The first call of a take only starts the clock. A failure from the countdown is kept,
      // since the recogniser may have given up before the take began.
      if (advancedAt === undefined) hearing = { hasFailed: hearing.hasFailed, startedAt: now }
      else if (mode === 'pace' || now - voiceAt <= VOICE_LINGERS_MS) positionMs += now - advancedAt
      advancedAt = now
      index.set(wordIndexAt(startTimes, positionMs))
      guide(now, mode)
    },
    rest(): void {
      advancedAt = guideBase = undefined
      hearing.hasFailed = false
      lastSettled = ''
      jumpTo(index.get())
      guideIndex.set(undefined)
      voiceFallback.set(undefined)
    },
    noteVoice(now: number): void {
      voiceAt = now
    },
    noteFailure(): void {
      hearing.hasFailed = true
    },
    noteWords({ heard, settled }: HeardWords, now: number): void {
      hearing.hasFailed = false
      if (heard.length > 0) hearing.heardAt = now
      // Interim results arrive often with the settled words unchanged, and matching those again
      // would bring nothing new.
      if (settled.join(' ') === lastSettled) return
      lastSettled = settled.join(' ')
      const match = matchScriptPosition(texts, settled, index.get())
      if (match === undefined || match <= index.get()) return
      hearing.matchedAt = now
      jumpTo(match)
    },
  }
}

export type WordFollower = ReturnType<typeof createWordFollower>
