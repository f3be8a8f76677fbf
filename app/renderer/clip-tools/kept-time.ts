import type { KeptRange } from './hook/index.ts'

/** In seconds of the source. */
export type SourceRange = { start: number; end: number }

/** In seconds of the clip. */
export type ClipSpan = { startSecs: number; endSecs: number }

type Kept = readonly KeptRange[]

/** What a cut leaves of a range is dropped when it is shorter than this. */
const SHORTEST_REMAINDER_SECS = 0.3

export function isPieceKept(kept: Kept, { start, end }: SourceRange): boolean {
  const middle = (start + end) / 2
  return kept.some(({ startTime, endTime }) => startTime <= middle && middle < endTime)
}

export function keptSecondsBefore(kept: Kept, time: number): number {
  return kept.reduce(
    (sum, { startTime, endTime }) => sum + Math.max(0, Math.min(time, endTime) - startTime),
    0,
  )
}

export function sourceTimeAtKept(kept: Kept, offset: number): number {
  let before = 0
  for (const { startTime, endTime } of kept) {
    if (before + endTime - startTime > offset) return startTime + offset - before
    before += endTime - startTime
  }
  return kept.at(-1)?.endTime ?? offset
}

/** `offset` is where the main video starts in the clip: after a teaser, not at 0. */
export function sentenceClipSpan(
  kept: Kept,
  offset: number,
  sentence: SourceRange,
): ClipSpan | null {
  if (!isPieceKept(kept, sentence)) return null
  return {
    startSecs: offset + keptSecondsBefore(kept, sentence.start),
    endSecs: offset + keptSecondsBefore(kept, sentence.end),
  }
}

/** A document's ranges are snapped to frames, so those within a frame of each other touch. */
export function addKeptRange(
  kept: Kept,
  { start, end }: SourceRange,
  frameSecs: number,
): KeptRange[] {
  const sorted = [...kept, { startTime: start, endTime: end }].sort(
    (a, b) => a.startTime - b.startTime,
  )
  const merged: KeptRange[] = []
  for (const range of sorted) {
    const last = merged.at(-1)
    if (last && range.startTime - last.endTime < frameSecs) {
      merged[merged.length - 1] = { ...last, endTime: Math.max(last.endTime, range.endTime) }
    } else merged.push(range)
  }
  return merged
}

export function cutFromRanges(kept: Kept, cut: SourceRange): KeptRange[] {
  return kept.flatMap((range) => {
    if (cut.end <= range.startTime || cut.start >= range.endTime) return range
    return [
      { startTime: range.startTime, endTime: cut.start },
      { startTime: cut.end, endTime: range.endTime },
    ].filter(({ startTime, endTime }) => endTime - startTime >= SHORTEST_REMAINDER_SECS)
  })
}

export const isWithin = (range: SourceRange, outer: SourceRange): boolean =>
  range.start >= outer.start && range.end <= outer.end
