import type { ScriptWord } from '../script/index.ts'

/** The words from `startWord` up to `endWord`, which was due when the part stopped. */
type WordRange = { startWord: number; endWord: number }

export type PartOutline = WordRange & {
  id: string
  /** A redo inherits it, so that the part can be redone again while the first redo is closing. */
  slot: string
  durationMs: number
}

export type RecordedPart = PartOutline & { url: string }

/** Where the next take goes; `endWord` is where the speaker should pause. */
export type RetakeTarget = { endWord: number } & (
  | { kind: 'replace'; slot: string }
  /** Before the part in the slot: places shift while earlier takes are closing. */
  | { kind: 'insert'; slot: string | undefined; at: number }
)

export type TrackGap = WordRange & { kind: 'gap'; insertAt: number }

export type TrackItem = TrackGap | { kind: 'segment'; segment: RecordedPart; position: number }

const EXCERPT_WORDS = 6

export const totalDurationMs = (parts: readonly { durationMs: number }[]): number =>
  parts.reduce((sum, { durationMs }) => sum + durationMs, 0)

export function placeTake<Part extends PartOutline>(
  parts: readonly Part[],
  take: Part,
  target: RetakeTarget | undefined,
): Part[] {
  const place = parts.findIndex(({ slot }) => slot === target?.slot)
  if (target?.kind === 'insert') return parts.toSpliced(place < 0 ? target.at : place, 0, take)
  return place < 0 ? [...parts, take] : parts.with(place, take)
}

/** A part that is being redone does not count. */
export function keptDurationMs(parts: readonly PartOutline[], target?: RetakeTarget): number {
  return totalDurationMs(
    parts.filter(({ slot }) => target?.kind !== 'replace' || slot !== target.slot),
  )
}

/** The parts in playing order, with a gap wherever script words are missing before one. */
export function partsTrack(parts: readonly RecordedPart[], wordCount: number): TrackItem[] {
  const track: TrackItem[] = []
  let covered = 0
  for (const [position, segment] of parts.entries()) {
    if (wordCount > 0 && segment.startWord > covered) {
      track.push({
        kind: 'gap',
        startWord: covered,
        endWord: segment.startWord,
        insertAt: position,
      })
    }
    track.push({ kind: 'segment', segment, position })
    covered = Math.max(covered, segment.endWord)
  }
  return track
}

export const hasScriptGaps = (parts: readonly RecordedPart[], wordCount: number): boolean =>
  partsTrack(parts, wordCount).some(({ kind }) => kind === 'gap')

export function wordsExcerpt(words: readonly ScriptWord[], start: number, end: number): string {
  const texts = words.slice(start, Math.max(end, start + 1)).map(({ text }) => text)
  return texts.slice(0, EXCERPT_WORDS).join(' ') + (texts.length > EXCERPT_WORDS ? '…' : '')
}
