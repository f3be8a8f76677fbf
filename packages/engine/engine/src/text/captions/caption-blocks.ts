/*
 * Groups timed words into lines and blocks, and finds the block for a given time. Words are first
 * cut into spans at phrase changes, sentence ends and long silences, then spans into lines and
 * lines into blocks. Since no block crosses a span, the lookup measures text just for spans that
 * hold the time. It finds these through an index that is kept per list of words.
 */
import type { CaptionLayout, CaptionWord, Tick } from '@kavrix/editor-document'

import { transformCase } from '../rich-text/index.ts'

export type TickSpan = { startTicks: Tick; endTicks: Tick }
/** The words carry their text as it is drawn. */
export type CaptionLine = TickSpan & { words: CaptionWord[] }
/** Lines that are shown together. */
export type CaptionBlock = TickSpan & { lines: CaptionLine[]; textWidth: number }

export type MeasureLine = (texts: readonly string[]) => number
/**
 * Must break the given words by the same layout as the lookup. The set names phrases that have an
 * explicit break anywhere in the caption, which the words of one span cannot tell.
 */
export type BlocksOfSpan = (words: CaptionWord[], phrasesWithBreaks: Set<number>) => CaptionBlock[]

/** Words that no block reaches beyond, whatever the width. */
type WordSpan = TickSpan & { words: CaptionWord[]; phrasesWithBreaks: Set<number> }

export function breakCaptionIntoLines(
  words: readonly CaptionWord[],
  layout: CaptionLayout,
  maxTextWidth: number,
  measureLine: MeasureLine,
  textTransform?: string,
  phrasesWithBreaks: ReadonlySet<number> = phrasesWithBreaksOf(words),
): CaptionBlock[] {
  const widthOf = (line: CaptionWord[]) => measureLine(line.map(({ text }) => text))
  // Transcripts may keep the blank between two words with one of them.
  const shown = words.map((word) => ({
    ...word,
    text: transformCase(word.text.trim(), textTransform),
  }))
  // The first word speaks for its span, as a span never mixes phrases.
  return cutIntoSpans(shown, layout).flatMap((span) => {
    const { phrase } = span[0]!
    const hasBreaks = phrase !== undefined && phrasesWithBreaks.has(phrase)
    const lines = cutBefore(span, (word, line) => {
      // In a phrase with explicit breaks these replace the word count. The width limit holds in
      // both cases.
      const isFull = hasBreaks ? line.at(-1)!.lineBreak : line.length >= layout.maxWordsPerLine
      return isFull || widthOf([...line, word]) > maxTextWidth
    })
    // Lines of a phrase stay together however many there are; maxLines applies to words without a
    // phrase.
    const blocks = cutBefore(
      lines,
      (_, block) => phrase === undefined && block.length >= layout.maxLines,
    )
    return blocks.map((block) => ({
      lines: block.map((line) => ({ words: line, ...tickSpanOf(line) })),
      ...tickSpanOf(block.flat()),
      textWidth: Math.max(0, ...block.map(widthOf)),
    }))
  })
}

/** Breaks only the span on screen into lines. Where two blocks touch, the earlier is shown. */
export function findActiveCaptionBlock(
  words: readonly CaptionWord[],
  time: Tick,
  layout: CaptionLayout,
  blocksOf: BlocksOfSpan,
): CaptionBlock | undefined {
  const { spans, latestEnds, earliestStarts } = spanIndexOf(words, layout)
  // The search skips spans that cannot reach the time. For spans 0 to 50, 10 to 20 and 60 to 70,
  // the ends are 50, 50, 70 and the starts 0, 10, 60: time 55 begins at the third and stops at
  // once. Past the last span the start is undefined, the comparison false and the loop over.
  for (let index = firstAtLeast(latestEnds, time); earliestStarts[index]! <= time; index++) {
    const span = spans[index]!
    if (!holds(span, time)) continue
    const block = blocksOf(span.words, span.phrasesWithBreaks).find((one) => holds(one, time))
    // A span may hold the time in a pause between its blocks, so the search goes on to spans that
    // overlap it.
    if (block) return block
  }
  return undefined
}

/**
 * Both ends are included, so blocks that touch share a tick.
 */
export const holds = ({ startTicks, endTicks }: TickSpan, time: Tick): boolean =>
  startTicks <= time && time <= endTicks

type SpanIndex = {
  breakOnSilenceTicks: Tick
  spans: WordSpan[]
  /** The latest end up to each span, and the earliest start from each on: words may overlap. */
  latestEnds: Tick[]
  earliestStarts: Tick[]
}

/** A document never changes a list of words in place, and every frame asks about the same one. */
const spanIndexes = new WeakMap<readonly CaptionWord[], SpanIndex>()

function spanIndexOf(words: readonly CaptionWord[], layout: CaptionLayout): SpanIndex {
  const { breakOnSilenceTicks } = layout
  const known = spanIndexes.get(words)
  // Of the layout just the silence limit affects spans, so a change of width or counts keeps the
  // index. One index is kept per list, and another limit replaces it.
  if (known?.breakOnSilenceTicks === breakOnSilenceTicks) return known

  // Collected before the cut, because a phrase may be spread over several spans.
  const withBreaks = phrasesWithBreaksOf(words)
  const spans = cutIntoSpans(words, layout).map((span) => ({
    words: span,
    phrasesWithBreaks: new Set(
      span.flatMap(({ phrase }) => (withBreaks.has(phrase!) ? [phrase!] : [])),
    ),
    startTicks: span.reduce((earliest, word) => Math.min(earliest, word.startTicks), Infinity),
    endTicks: span.reduce((latest, word) => Math.max(latest, word.endTicks), -Infinity),
  }))
  let [latest, earliest] = [-Infinity, Infinity]
  // The running maximum never falls, which the binary search relies on even when words overlap.
  const latestEnds = spans.map(({ endTicks }) => (latest = Math.max(latest, endTicks)))
  const earliestStarts = spans
    .toReversed()
    .map(({ startTicks }) => (earliest = Math.min(earliest, startTicks)))
    .toReversed()
  const index = { breakOnSilenceTicks, spans, latestEnds, earliestStarts }
  spanIndexes.set(words, index)
  return index
}

/**
 * Returns the length of the list if every value is smaller.
 */
function firstAtLeast(ascending: readonly number[], value: number): number {
  let [low, high] = [0, ascending.length]
  while (low < high) {
    const middle = (low + high) >> 1
    if (ascending[middle]! < value) low = middle + 1
    else high = middle
  }
  return low
}

function cutIntoSpans(
  words: readonly CaptionWord[],
  { breakOnSilenceTicks }: CaptionLayout,
): CaptionWord[][] {
  return cutBefore(words, (word, span) => {
    const previous = span.at(-1)!
    if (word.phrase !== previous.phrase) return true
    // Inside a phrase neither silence nor punctuation cuts. The phrase change has to be tested
    // before this.
    if (word.phrase !== undefined) return false
    const isSilence =
      breakOnSilenceTicks > 0 &&
      previous.endTicks >= 0 &&
      word.startTicks - previous.endTicks > breakOnSilenceTicks
    return isSilence || /[.!?]$/.test(previous.text)
  })
}

/**
 * The first item opens a group without a question, so the callback can rely on a group that is not
 * empty. That is also how a word wider than the limit gets a line of its own.
 */
function cutBefore<Item>(
  items: readonly Item[],
  startsGroup: (item: Item, group: Item[]) => boolean,
): Item[][] {
  const groups: Item[][] = []
  for (const item of items) {
    const group = groups.at(-1)
    if (group && !startsGroup(item, group)) group.push(item)
    else groups.push([item])
  }
  return groups
}

const phrasesWithBreaksOf = (words: readonly CaptionWord[]): Set<number> =>
  new Set(
    words.flatMap(({ phrase, lineBreak }) =>
      phrase !== undefined && lineBreak !== undefined ? [phrase] : [],
    ),
  )

/**
 * Needs at least one word and takes them in list order: an earlier word that ends later than the
 * last does not extend the span.
 */
const tickSpanOf = (words: CaptionWord[]): TickSpan => ({
  startTicks: words[0]!.startTicks,
  endTicks: words.at(-1)!.endTicks,
})
