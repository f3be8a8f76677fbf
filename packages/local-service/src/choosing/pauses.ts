import type { SpokenWord } from '../media/speech.ts'

type Range = { startMs: number; endMs: number }

/** Shorter ones are part of how somebody talks. */
const PAUSE_MS = 700
const AFTER_WORD_MS = 250
const BEFORE_WORD_MS = 150

/** What is left of a stretch when nobody has to wait for the next word. */
export function withoutPauses({ startMs, endMs }: Range, words: SpokenWord[]): Range[] {
  const said = words.filter(({ start, end }) => end > startMs && start < endMs)
  const [first, last] = [said[0], said.at(-1)]
  if (!first || !last) return [{ startMs, endMs }]
  const ranges = [{ startMs: Math.max(startMs, first.start - BEFORE_WORD_MS), endMs }]
  for (const [index, { start }] of said.entries()) {
    const before = said[index - 1]
    if (!before || start - before.end < PAUSE_MS) continue
    ranges.at(-1)!.endMs = before.end + AFTER_WORD_MS
    ranges.push({ startMs: start - BEFORE_WORD_MS, endMs })
  }
  ranges.at(-1)!.endMs = Math.min(endMs, last.end + AFTER_WORD_MS)
  return ranges
}
