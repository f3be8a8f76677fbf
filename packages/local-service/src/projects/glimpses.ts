import type { FramedShot } from '../faces/framing.ts'
import type { SpokenWord } from '../media/speech.ts'
import { FRAME_TICKS, TICKS_PER_MS } from './document-time.ts'

type Shown = {
  cut: { startMs: number; endMs: number }
  shots: FramedShot[]
  words: readonly SpokenWord[]
}
type Piece = {
  id: string
  startTicks: number
  durationTicks: number
  contentInTicks: number
  video: object
  layout?: { cells: object[] }
  backdrop?: object
}

/** Longer than the breath that a clip takes before its first word and after its last one. */
const GLIMPSE_MS = 400
/** Cameras follow a voice this late, and hardly anybody sees that a picture stands still so long. */
export const LONGEST_STILL_MS = 600
/** Words are heard a little before they are said. */
const HEARD_EARLY_MS = 50
const PAUSE_MS = 400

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

/** Whether whoever speaks before a cut speaks on behind it. */
function isSpokenOver(words: readonly SpokenWord[], cutMs: number): boolean {
  const next = words.findIndex(({ start, end }) => (start + end) / 2 > cutMs)
  const [before, after] = [words[next - 1], words[next]]
  if (!before || !after) return false
  return !/[.!?…]$/.test(before.text) && after.start - before.end < PAUSE_MS
}

/**
 * A camera that came late, or left early, shows the wrong person at one end of a clip. Whoever is
 * heard is shown over them, standing still; to the clip tools it is another cell of the same scene.
 */
export function stillOver<Clip extends Piece>(
  covered: Clip | undefined,
  shown: Clip | undefined,
  words: readonly SpokenWord[],
): object[] {
  if (!covered || !shown || covered.durationTicks > LONGEST_STILL_MS * TICKS_PER_MS) return []
  const { layout, backdrop, ...picture } = shown
  // Other rows have neither cells nor backdrops.
  if (backdrop || layout?.cells.length) return []
  const isLate = covered.startTicks < shown.startTicks
  const cutTicks = (isLate ? shown : covered).contentInTicks
  if (!isSpokenOver(words, cutTicks / TICKS_PER_MS)) return []
  const { startTicks, durationTicks, contentInTicks } = covered
  const video = { ...shown.video, freezeTicks: isLate ? cutTicks : cutTicks - FRAME_TICKS }
  const own = { id: `still-${covered.id}`, startTicks, durationTicks, contentInTicks, video }
  return [{ ...picture, ...own, audio: undefined, captioned: undefined }]
}
