import type { SpokenWord } from '../media/speech.ts'
import type { Stretch } from './film.ts'

/** Shorter ones are part of how somebody talks. */
export const SPEAKING_PAUSE_MS = 700
/** So long nobody pauses who has not stopped. */
export const SILENCE_MS = 1_500
const AFTER_WORD_MS = 250
const BEFORE_WORD_MS = 150

/** What is left of a stretch with only these of its words, and no longer pause between them. */
export function withoutPauses(
  { startMs, endMs }: Stretch,
  words: SpokenWord[],
  kept: ReadonlySet<SpokenWord>,
  pauseMs: number,
): Stretch[] {
  const said = words.filter(({ start, end }) => end > startMs && start < endMs)
  const ranges: Stretch[] = []
  for (const [index, word] of said.entries()) {
    if (!kept.has(word)) continue
    const [before, next] = [said[index - 1], said[index + 1]]
    const goesOn = before && kept.has(before) && word.start - before.end < pauseMs
    const from = Math.max(before?.end ?? startMs, word.start - BEFORE_WORD_MS)
    const to = Math.min(next?.start ?? endMs, word.end + AFTER_WORD_MS)
    if (goesOn) ranges.at(-1)!.endMs = to
    else ranges.push({ startMs: from, endMs: to })
  }
  return ranges.length > 0 ? ranges : [{ startMs, endMs }]
}
