/*
 * Lays the words of a script on a time line for a given pace. Words come first, each with the
 * pause that follows it; start times are summed from these, and the duration, the beat starts and
 * the word due at a moment are read from the start times.
 */
import { pointsOf, type ProposalScript } from './beats.ts'
import { wordDurationMs } from './pace.ts'
import { spokenWords, writtenWords } from './spoken-words.ts'

export type ScriptWord = { text: string; beatIndex: number; pauseAfterMs: number }

const BEAT_PAUSE_MS = 250
const DIRECTION_PAUSE_MS = { pause: 700, lean_in: 400, count_fingers: 0, point_up: 0 }
const LONGEST_SHORT_HOOK = 16

export function scriptWords({ beats }: ProposalScript): ScriptWord[] {
  return beats.flatMap(({ text, direction }, beatIndex) => {
    const pause = BEAT_PAUSE_MS + (direction ? DIRECTION_PAUSE_MS[direction] : 0)
    // Only the last word of a beat carries its pause, so a beat with nothing to say adds neither a
    // word nor a pause.
    return writtenWords(text).map((word, index, words) => ({
      text: word,
      beatIndex,
      pauseAfterMs: index === words.length - 1 ? pause : 0,
    }))
  })
}

export const scriptWordCount = (script: ProposalScript): number => scriptWords(script).length

function wordStartTimesMs(pausesMs: readonly number[], wpm: number): number[] {
  let next = 0
  return pausesMs.map((pause) => {
    const start = next
    next += wordDurationMs(wpm) + pause
    return start
  })
}

export const startTimesOf = (words: readonly ScriptWord[], wpm: number): number[] =>
  wordStartTimesMs(
    words.map(({ pauseAfterMs }) => pauseAfterMs),
    wpm,
  )

export function wordIndexAt(startTimesMs: readonly number[], elapsedMs: number): number {
  let low = 0
  let high = startTimesMs.length - 1
  while (low < high) {
    // Rounding up is needed for the loop to end: with low 2 and high 3, rounding down would try 2
    // again and `low = middle` would change nothing. An empty list skips the loop and gives 0.
    const middle = Math.ceil((low + high) / 2)
    if (startTimesMs[middle]! <= elapsedMs) low = middle
    else high = middle - 1
  }
  return low
}

export function scriptDurationMs(script: ProposalScript, wpm: number): number {
  const lastStart = startTimesOf(scriptWords(script), wpm).at(-1)
  // The pause after the last word is left out.
  return lastStart === undefined ? 0 : Math.round(lastStart + wordDurationMs(wpm))
}

export function beatStartTimesMs(script: ProposalScript, wpm: number): number[] {
  const words = scriptWords(script)
  const starts = startTimesOf(words, wpm)
  // A beat without words is not found, and its start falls back to 0.
  return script.beats.map((_, beat) =>
    Math.round(starts[words.findIndex(({ beatIndex }) => beatIndex === beat)] ?? 0),
  )
}

export function scriptStats(script: ProposalScript, wpm: number) {
  const hookWords = spokenWords(script.beats.find(({ kind }) => kind === 'hook')?.text ?? '').length
  return {
    hookWords,
    isHookShort: hookWords > 0 && hookWords <= LONGEST_SHORT_HOOK,
    durationMs: scriptDurationMs(script, wpm),
    pointCount: pointsOf(script).length,
  }
}
