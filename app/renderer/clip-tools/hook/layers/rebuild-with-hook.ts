import { allLayers, type EditorDocument } from '@kavrix/editor-document'

import type { TimedWord } from '../../words/index.ts'
import {
  type KeptRange,
  keptRanges,
  mainRowOf,
  mapRows,
  rebuildAroundRanges,
  withFittingTransitions,
} from '../ranges/index.ts'
import { readCollectionHook } from './collection-hook.ts'
import { applyHookLayers, stripHookLayers } from './hook-layers.ts'
import { refitTranscript } from './transcript-edits.ts'

/** Every cut, restore and trim goes through here, so that the hook survives it. */
export function rebuildWithHook(
  document: EditorDocument,
  ranges: readonly KeptRange[],
): EditorDocument {
  const hook = readCollectionHook(document)
  const rebuilt = rebuildAroundRanges(stripHookLayers(document), ranges)
  if (Object.values(hook).every((part) => part === null)) return rebuilt
  return withOpeningTextsOf(document, applyHookLayers(rebuilt, hook))
}

/** A headline that showed from the first frame, over the teaser, goes on doing so. */
function withOpeningTextsOf(before: EditorDocument, after: EditorDocument): EditorDocument {
  const opening = allLayers(before.project)
    .filter((row) => row !== mainRowOf(before))
    .flatMap(({ clips }) => clips)
    .filter(({ kind, startTicks }) => kind === 'text' && startTicks === 0)
  const ids = new Set(opening.map(({ id }) => id))
  return withFittingTransitions(
    mapRows(after, (row) => ({
      ...row,
      clips: row.clips.map((clip) => (ids.has(clip.id) ? { ...clip, startTicks: 0 } : clip)),
    })),
  )
}

function spanOf(ranges: readonly KeptRange[]): KeptRange | null {
  return ranges[0] ? { startTime: ranges[0].startTime, endTime: ranges.at(-1)!.endTime } : null
}

export function keptSpan(document: EditorDocument): KeptRange | null {
  return spanOf(keptRanges(document))
}

export function rebuildToRanges(
  document: EditorDocument,
  ranges: readonly KeptRange[],
  words: readonly TimedWord[],
): EditorDocument {
  const rebuilt = rebuildWithHook(document, ranges)
  const span = spanOf(ranges)
  return span ? refitTranscript(rebuilt, span, words) : rebuilt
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
  const rebuilt = rebuildWithHook(document, fitRangesToWindow(keptRanges(document), window))
  return words ? refitTranscript(rebuilt, window, words) : rebuilt
}
