import type { KeptRange } from '../../hook/index.ts'
import { isWithin, type SourceRange } from '../../kept-time.ts'
import { endsSentence, type SpokenWord } from '../../words/index.ts'
import {
  keptStateOfBlock,
  type KeptState,
  PAUSE_GAP_SECS,
  SENTENCE_GAP_SECS,
  type SentenceBlock,
  type SentencePiece,
} from './sentence-blocks.ts'

const FULL_PARAGRAPH_WORDS = 40

/** Whole paragraphs: a correction may reach over several sentences. */
export function paragraphFixBlocks(words: readonly SpokenWord[]): SentenceBlock[] {
  const paragraphs: SentencePiece[][] = []
  let isOpen = false
  let wordCount = 0
  let previousEnd = words[0]?.start ?? 0
  for (const word of words) {
    const gap = word.start - previousEnd
    if (!isOpen || gap >= SENTENCE_GAP_SECS) {
      paragraphs.push([])
      wordCount = 0
    }
    const paragraph = paragraphs.at(-1)!
    if (gap >= PAUSE_GAP_SECS)
      paragraph.push({ kind: 'silence', start: previousEnd, end: word.start })
    paragraph.push({ kind: 'word', ...word })
    wordCount += 1
    isOpen = wordCount < FULL_PARAGRAPH_WORDS || !endsSentence(word)
    previousEnd = word.end
  }
  return paragraphs.map((pieces) => {
    const { start } = pieces[0]!
    return { id: `block-${start}`, start, end: pieces.at(-1)!.end, pieces }
  })
}

/** Of all that lies wholly in the range, whatever blocks it belongs to. */
export function keptStateOfRange(
  blocks: readonly SentenceBlock[],
  kept: readonly KeptRange[],
  range: SourceRange,
): KeptState {
  const pieces = blocks.flatMap((block) => block.pieces.filter((piece) => isWithin(piece, range)))
  return keptStateOfBlock({ ...range, id: '', pieces }, kept)
}
