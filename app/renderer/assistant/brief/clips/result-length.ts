import { type ForeseenResult, partsKeyOf, type Project } from '../../../foundation/api/index.ts'

export const lengthMsOf = (shown: { startMs: number; endMs: number }[]): number =>
  shown.reduce((sum, { startMs, endMs }) => sum + endMs - startMs, 0)

/** Less than anybody sees: a clip ends with its last whole frame. */
const SAME_MS = 100

/** Whether the clips that one was put together of follow one another as in the finished one */
const isInOldOrder = ({ parts, story }: ForeseenResult): boolean =>
  !story?.shown || partsKeyOf(parts) === partsKeyOf(story.shown)

/** Whether a clip says just what the finished one says that it shows anew, and as fast */
export const isSaidAgain = (made: ForeseenResult, { durationMs }: Project): boolean =>
  made.story?.sentences.every(({ isSaid, wasSaid = false }) => isSaid === wasSaid) === true &&
  isInOldOrder(made) &&
  Math.abs(lengthMsOf(made.parts) - (durationMs ?? Infinity)) < SAME_MS

/** "32 s", "1 min 5 s": whole seconds, as players and lists show them */
export function durationTextOf(ms: number): string {
  const seconds = Math.max(1, Math.floor(ms / 1000))
  const rest = seconds % 60
  if (seconds < 60) return `${seconds} s`
  return [`${Math.floor(seconds / 60)} min`, rest > 0 && `${rest} s`].filter(Boolean).join(' ')
}

export const lengthTextOf = (result: Pick<ForeseenResult, 'parts'>): string =>
  durationTextOf(lengthMsOf(result.parts))
