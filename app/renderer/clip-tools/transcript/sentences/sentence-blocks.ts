import type { KeptRange } from '../../hook/index.ts'
import { type ClipSpan, isPieceKept, type SourceRange } from '../../kept-time.ts'
import { captionRowText, endsSentence, type SpokenWord } from '../../words/index.ts'

export const SENTENCE_GAP_SECS = 2
export const PAUSE_GAP_SECS = 3
/** A seek lands on a frame, which may lie just before the sentence. */
const PLAYING_LEAD_SECS = 0.05

export type WordPiece = SpokenWord & { kind: 'word' }
export type SentencePiece = WordPiece | (SourceRange & { kind: 'silence' })
export type SentenceBlock = SourceRange & { id: string; pieces: readonly SentencePiece[] }
export type KeptState = 'kept' | 'cut' | 'mixed'

/** Starts of words at which a block must begin, and must not. */
export type Regrouping = { splitStarts: ReadonlySet<number>; joinStarts: ReadonlySet<number> }

export const NO_REGROUPING: Regrouping = { splitStarts: new Set(), joinStarts: new Set() }

export function buildSentenceBlocks(
  words: readonly SpokenWord[],
  marks: Regrouping,
): SentenceBlock[] {
  const groups: SentencePiece[][] = []
  let previous: SpokenWord | undefined
  for (const word of words) {
    if (previous && word.start - previous.end >= PAUSE_GAP_SECS) {
      groups.push([{ kind: 'silence', start: previous.end, end: word.start }], [])
    } else if (startsSentence(word, previous, marks)) groups.push([])
    groups.at(-1)!.push({ kind: 'word', text: word.text, start: word.start, end: word.end })
    previous = word
  }
  return groups.map((pieces) => {
    const { kind, start } = pieces[0]!
    return { id: `${kind}-${start}`, start, end: pieces.at(-1)!.end, pieces }
  })
}

function startsSentence(word: SpokenWord, previous: SpokenWord | undefined, marks: Regrouping) {
  if (!previous) return true
  // Words that start together cannot be told apart by a mark, nor their blocks by id.
  if (word.start === previous.start) return false
  if (marks.splitStarts.has(word.start)) return true
  const isBreak = word.start - previous.end >= SENTENCE_GAP_SECS || endsSentence(previous)
  return isBreak && !marks.joinStarts.has(word.start)
}

/** `over` wins wherever the two disagree. */
export function overlayRegrouping(under: Regrouping, over: Regrouping): Regrouping {
  const combine = (
    given: ReadonlySet<number>,
    added: ReadonlySet<number>,
    dropped: ReadonlySet<number>,
  ) => new Set([...[...given].filter((start) => !dropped.has(start)), ...added])
  return {
    splitStarts: combine(under.splitStarts, over.splitStarts, over.joinStarts),
    joinStarts: combine(under.joinStarts, over.joinStarts, over.splitStarts),
  }
}

/** The starts of the words at which the clip goes in or out. */
export function keptStateSplits(
  words: readonly SpokenWord[],
  kept: readonly KeptRange[],
): number[] {
  const states = words.map((word) => isPieceKept(kept, word))
  return words
    .filter((_, index) => index > 0 && states[index] !== states[index - 1])
    .map(({ start }) => start)
}

export function keptStateOfBlock({ pieces }: SentenceBlock, kept: readonly KeptRange[]): KeptState {
  const count = pieces.reduce((sum, piece) => sum + Number(isPieceKept(kept, piece)), 0)
  if (count === pieces.length) return 'kept'
  return count === 0 ? 'cut' : 'mixed'
}

/**
 * The block with the silences beside it that have no row of their own and that `isTaken` along,
 * given the words on both sides of each.
 */
export function withBreaths(
  block: SentenceBlock,
  words: readonly SpokenWord[],
  isTaken: (breath: SourceRange, neighbour: SourceRange, own: SourceRange) => boolean,
): SourceRange {
  const [first, last] = [block.pieces[0]!, block.pieces.at(-1)!]
  const before = words.findLast(({ start }) => start < first.start)
  const after = words.find(({ start }) => start > last.start)
  const isJoined = (start: number, end: number, neighbour: SourceRange, own: SourceRange) =>
    start < end && end - start < PAUSE_GAP_SECS && isTaken({ start, end }, neighbour, own)
  return {
    start: before && isJoined(before.end, block.start, before, first) ? before.end : block.start,
    end: after && isJoined(block.end, after.start, after, last) ? after.start : block.end,
  }
}

/** The range with the silence that the clip began or ended with, if that was cut along with it. */
export function withOuterSilence(
  range: SourceRange,
  words: readonly SpokenWord[],
  cut: readonly KeptRange[],
  isIn: (word: SourceRange) => boolean,
): SourceRange {
  const middleOf = ({ start, end }: SourceRange) => (start + end) / 2
  const before = words.findLast((word) => middleOf(word) < range.start)
  const after = words.find((word) => middleOf(word) > range.end)
  const first = cut.find((each) => each.startTime <= range.start && range.start < each.endTime)
  const last = cut.find((each) => each.startTime < range.end && range.end <= each.endTime)
  const opens = first && !(before && (isIn(before) || middleOf(before) > first.startTime))
  const closes = last && !(after && (isIn(after) || middleOf(after) < last.endTime))
  return {
    start: opens ? first.startTime : range.start,
    end: closes ? last.endTime : range.end,
  }
}

export const isPauseBlock = ({ pieces }: SentenceBlock): boolean =>
  pieces.every(({ kind }) => kind === 'silence')

export const wordsOfBlock = ({ pieces }: SentenceBlock): WordPiece[] =>
  pieces.filter((piece) => piece.kind === 'word')

export const blockQuote = (block: SentenceBlock): string => captionRowText(wordsOfBlock(block))

export function continuesSentence(
  block: SentenceBlock,
  previous: SentenceBlock | undefined,
): boolean {
  const lastWord = previous && wordsOfBlock(previous).at(-1)
  return lastWord !== undefined && !isPauseBlock(block) && !endsSentence(lastWord)
}

export function playingBlockId(
  spans: readonly (ClipSpan & { id: string })[],
  time: number,
): string | null {
  const playing = spans.findLast(
    ({ startSecs, endSecs }) => startSecs <= time + PLAYING_LEAD_SECS && time < endSecs,
  )
  return playing?.id ?? null
}

export type SentenceSummary = ReturnType<typeof summaryOf>

export function summaryOf(
  blocks: readonly SentenceBlock[],
  stateOf: (block: SentenceBlock) => KeptState,
) {
  const counts = { kept: 0, total: 0, pausesCut: 0 }
  const seconds = { kept: 0, cut: 0, mixed: 0 }
  for (const block of blocks) {
    const state = stateOf(block)
    seconds[state] += block.end - block.start
    if (isPauseBlock(block)) counts.pausesCut += Number(state === 'cut')
    else {
      counts.total += 1
      counts.kept += Number(state !== 'cut')
    }
  }
  return { ...counts, secondsKept: Math.round(seconds.kept), secondsCut: Math.round(seconds.cut) }
}
