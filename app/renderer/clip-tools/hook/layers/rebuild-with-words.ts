import type { EditorDocument } from '@kavrix/editor-document'

import type { TimedWord } from '../../words/index.ts'
import { type KeptRange, keptRanges, rebuildWithHook } from '../ranges/index.ts'
import { refitTranscript, withWordsNear } from './transcript-edits.ts'

function spanOf(ranges: readonly KeptRange[]): KeptRange | null {
  // In the editor the scenes may have been put in another order.
  const startTime = Math.min(...ranges.map((range) => range.startTime))
  const endTime = Math.max(...ranges.map((range) => range.endTime))
  return ranges.length > 0 ? { startTime, endTime } : null
}

export function keptSpan(document: EditorDocument): KeptRange | null {
  return spanOf(keptRanges(document))
}

/** Also stores the words of what the ranges take in. */
export function rebuildToRanges(
  document: EditorDocument,
  ranges: readonly KeptRange[],
  words: readonly TimedWord[],
): EditorDocument {
  const span = spanOf(ranges)
  return rebuildWithHook(span ? withWordsNear(document, span, words) : document, ranges)
}

/** Covers the window, but for the cuts that lie inside it. */
export function fitRangesToWindow(ranges: readonly KeptRange[], window: KeptRange): KeptRange[] {
  const span = spanOf(ranges)
  if (!span) return [window]
  return [
    { startTime: window.startTime, endTime: span.startTime },
    ...ranges,
    { startTime: span.endTime, endTime: window.endTime },
  ]
    .map(({ startTime, endTime }) => ({
      startTime: Math.max(startTime, window.startTime),
      endTime: Math.min(endTime, window.endTime),
    }))
    .filter(({ startTime, endTime }) => endTime > startTime)
}

export function rebuildWithRange(
  document: EditorDocument,
  window: KeptRange,
  words?: readonly TimedWord[] | null,
): EditorDocument {
  const ranges = fitRangesToWindow(keptRanges(document), window)
  if (!words) return rebuildWithHook(document, ranges)
  const rebuilt = rebuildWithHook(withWordsNear(document, window, words), ranges)
  return refitTranscript(rebuilt, window, words)
}
