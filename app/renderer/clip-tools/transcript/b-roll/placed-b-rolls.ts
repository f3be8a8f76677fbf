import type { BrollClip } from '../../../editor/media/b-roll-clips.ts'
import type { KeptRange } from '../../hook/index.ts'
import { type SourceRange, sourceTimeAtKept } from '../../kept-time.ts'
import type { SpokenWord } from '../../words/index.ts'
import type { Regrouping } from '../sentences/sentence-blocks.ts'

/** How far a B-roll's edge may lie from a word and still count as on it. */
const EDGE_REACH_SECS = 0.3

/** A B-roll with the part of the source that it covers. */
export type PlacedBroll = BrollClip & SourceRange

export function placedBrollOf(
  clip: BrollClip,
  kept: readonly KeptRange[],
  starts: readonly number[],
): PlacedBroll {
  // Its edges are snapped to frames. Next to a cut they would land on the other side of it.
  const inset = Math.min(EDGE_REACH_SECS, clip.endSecs - clip.startSecs) / 3
  return {
    ...clip,
    start: sourceTimeAtKept(kept, starts, clip.startSecs + inset) - inset,
    end: sourceTimeAtKept(kept, starts, clip.endSecs - inset) + inset,
  }
}

/** Makes the words under each B-roll one block that starts and ends with it. */
export function brollRegroupingOf(
  brolls: readonly SourceRange[],
  words: readonly SpokenWord[],
): Regrouping {
  const splitStarts = new Set<number>()
  const joinStarts = new Set<number>()
  for (const { start, end } of brolls) {
    const near = words.filter(
      (word) => word.start >= start - EDGE_REACH_SECS && word.start <= end + EDGE_REACH_SECS,
    )
    for (const edge of [start, end]) {
      // A short last word starts near the edge too, but is said before it.
      const after = near.filter((word) => (word.start + word.end) / 2 >= edge)
      const wordStart = nearestWordStart(after, edge)
      if (wordStart !== null) splitStarts.add(wordStart)
    }
    for (const word of near) {
      if (word.start > start + EDGE_REACH_SECS && word.start < end - EDGE_REACH_SECS)
        joinStarts.add(word.start)
    }
  }
  return { splitStarts, joinStarts }
}

function nearestWordStart(words: readonly SpokenWord[], time: number): number | null {
  let nearest: number | null = null
  for (const { start } of words) {
    const toBeat = nearest === null ? EDGE_REACH_SECS : Math.abs(nearest - time)
    if (Math.abs(start - time) <= toBeat) nearest = start
  }
  return nearest
}

export function brollOver(brolls: readonly PlacedBroll[], block: SourceRange): PlacedBroll | null {
  const needed = Math.min(EDGE_REACH_SECS, (block.end - block.start) / 2)
  const covers = ({ start, end }: SourceRange) =>
    Math.min(end, block.end) - Math.max(start, block.start) >= needed
  return brolls.find(covers) ?? null
}

export const brollRowKey = ({ start }: SourceRange): number => Math.round(start * 1000)
