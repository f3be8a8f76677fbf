import type { KeptRange } from '../hook/index.ts'
import { endsSentence, type SpokenWord } from '../words/index.ts'

/** The first styles; a selected one from further on takes the last place. */
export function visibleStyles<Style extends { id: number }>(
  styles: readonly Style[],
  selectedId: number | null,
  count: number,
): Style[] {
  const selected = styles.slice(count).find(({ id }) => id === selectedId)
  return selected ? [...styles.slice(0, count - 1), selected] : styles.slice(0, count)
}

export function hasSpeechIn(ranges: readonly KeptRange[], words: readonly SpokenWord[]): boolean {
  return words.some(({ start }) =>
    ranges.some(({ startTime, endTime }) => startTime <= start && start < endTime),
  )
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
