/*
 * Lays the runs over one another in their given order, then stretches them until they cover the
 * text from 0 to its length.
 */
import { mergeEqualRuns, type TextRun } from '@kavrix/editor-document'

/** Runs that cover a text exactly. Later runs win an overlap; a gap goes to the run before it. */
export function normalizeRuns(runs: readonly TextRun[], length: number): TextRun[] {
  if (length === 0) return []
  let placed: TextRun[] = []
  for (const run of runs) {
    const start = Math.max(0, run.start)
    const end = Math.min(length, run.end)
    if (end > start) placed = laidOver(placed, { ...run, start, end })
  }
  if (placed.length === 0) {
    throw new Error(
      `normalizeRuns: cannot cover text of length ${length} with zero runs — provide at least one run`,
    )
  }
  // Each run ends where the next one starts, so `0:4A 6:7B` over 8 letters becomes `0:6A 6:8B`.
  return mergeEqualRuns(
    placed.map(({ start, style }, index) => ({
      start: index === 0 ? 0 : start,
      end: placed[index + 1]?.start ?? length,
      style,
    })),
  )
}

/**
 * A run that reaches past both ends of `top` is in both lists and so is split in two.
 */
function laidOver(placed: readonly TextRun[], top: TextRun): TextRun[] {
  const before = placed
    .filter(({ start }) => start < top.start)
    .map((run) => (run.end > top.start ? { ...run, end: top.start } : run))
  const after = placed
    .filter(({ end }) => end > top.end)
    .map((run) => (run.start < top.end ? { ...run, start: top.end } : run))
  return [...before, top, ...after]
}
