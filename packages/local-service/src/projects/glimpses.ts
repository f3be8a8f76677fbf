import type { FramedShot } from '../faces/framing.ts'
import type { SpokenWord } from '../media/speech.ts'

type Shown = {
  cut: { startMs: number; endMs: number }
  shots: FramedShot[]
  words: readonly SpokenWord[]
}

/** Longer than the breath that a clip takes before its first word and after its last one. */
const GLIMPSE_MS = 400
/** Words are heard a little before they are said. */
const HEARD_EARLY_MS = 50

/** Films are cut as somebody begins to speak: a breath of the shot before would only flash by. */
export function withoutGlimpses({ cut: { startMs, endMs }, shots, words }: Shown): FramedShot[] {
  const isGlimpse = (shot: FramedShot | undefined): boolean => {
    if (!shot) return false
    const [from, until] = [Math.max(shot.startMs, startMs), Math.min(shot.endMs, endMs)]
    const isSpokenIn = words.some(
      ({ start, end }) => start < until - HEARD_EARLY_MS && end > from + HEARD_EARLY_MS,
    )
    return !isSpokenIn && until - from < GLIMPSE_MS
  }
  const kept = shots.slice(isGlimpse(shots[0]) ? 1 : 0, isGlimpse(shots.at(-1)) ? -1 : undefined)
  return kept.length > 0 ? kept : shots
}
