import type { EditorDocument } from '@kavrix/editor-document'

import { type KeptRange, keptRanges, mainTranscript } from '../hook/index.ts'
import {
  type CaptionRow,
  captionRowKey,
  captionRowsOf,
  captionRowText,
  endsSentence,
  type SpokenWord,
  toSpokenWords,
} from '../words/index.ts'

type CaptionClipRow = { key: string; text: string; row: CaptionRow }

/** The first styles; a selected one from further on takes the last place. */
export function visibleStyles<Style extends { id: number }>(
  styles: readonly Style[],
  selectedId: number | null,
  count: number,
): Style[] {
  const selected = styles.slice(count).find(({ id }) => id === selectedId)
  return selected ? [...styles.slice(0, count - 1), selected] : styles.slice(0, count)
}

/** What is spoken in the clip; empty where nobody speaks. */
export function captionClipRows(document: EditorDocument): CaptionClipRow[] {
  const ranges = keptRanges(document)
  const isKept = ({ start }: SpokenWord) =>
    ranges.some(({ startTime, endTime }) => startTime <= start && start < endTime)
  return captionRowsOf(toSpokenWords(mainTranscript(document)))
    .filter((row) => row.some(isKept))
    .map((row) => ({ key: captionRowKey(row), text: captionRowText(row), row }))
}

/** The end of the clip's first sentence: a style that reveals its words shows them all by then. */
export function captionStillTime(
  ranges: readonly KeptRange[],
  words: readonly SpokenWord[],
): number {
  const inClip = words.filter(({ start, end }) =>
    ranges.some(({ startTime, endTime }) => startTime <= start && end <= endTime),
  )
  return (inClip.find(endsSentence) ?? inClip[0])?.end ?? ranges[0]?.startTime ?? 0
}

/** The nearest time at which there is a caption to show. */
export function captionPreviewTime(words: readonly SpokenWord[], time: number): number {
  if (words.length === 0 || words.some(({ start, end }) => start <= time && time <= end))
    return time
  const distanceOf = ({ start, end }: SpokenWord) =>
    Math.min(Math.abs(start - time), Math.abs(end - time))
  return words.reduce((nearest, word) => (distanceOf(word) < distanceOf(nearest) ? word : nearest))
    .end
}
