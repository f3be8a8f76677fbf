import { type EditorDocument, secondsToTicks, setItemText } from '@kavrix/editor-document'

import {
  type ClipRef,
  hookTextRef,
  mainTranscript,
  replaceTranscriptRange,
  textClipByRef,
} from '../../hook/index.ts'
import type { TimedWord } from '../../words/index.ts'

type Span = { startTime: number; endTime: number }

const plainOf = (word: string): string => word.toLowerCase().replace(/[^\p{L}\p{N}]/gu, '')

export const headlineIn = (document: EditorDocument, named?: ClipRef) =>
  textClipByRef(document, hookTextRef(document, named))

/** A line that was heard, with some of its words written anew; any other line stays as it is. */
export function correctedLine(
  line: string,
  heard: readonly string[],
  { from, until }: { from: number; until: number },
  written: readonly string[],
): string {
  // On the picture it may stand in several lines.
  const parts = line.split(/(\s+)/)
  const words = parts.filter((_, index) => index % 2 === 0)
  const quotes = (at: number) =>
    words.every((word, index) => plainOf(word) === plainOf(heard[at + index] ?? ''))
  for (let at = Math.max(0, until - words.length); at <= from; at++) {
    if (!quotes(at)) continue
    const [before, behind] = [parts.slice(0, 2 * (from - at)), parts.slice(2 * (until - at) - 1)]
    const next = [...before, written.join(' '), ...behind].join('')
    // A headline begins with a capital and ends without a full stop.
    return next.charAt(0).toUpperCase() + next.slice(1).replace(/[.,;:]$/, '')
  }
  return line
}

/** What was misheard is wrong in a headline that quotes it, too. */
export function rewriteWords(
  document: EditorDocument,
  span: Span,
  words: readonly TimedWord[],
  named?: ClipRef,
): EditorDocument {
  const rewritten = replaceTranscriptRange(document, span, words)
  const headline = headlineIn(rewritten, named)
  const heard = mainTranscript(document)
  const placeOf = (seconds: number): number => {
    const place = heard.findIndex(
      ({ startTime }) => secondsToTicks(startTime) >= secondsToTicks(seconds),
    )
    return place === -1 ? heard.length : place
  }
  const [from, until] = [placeOf(span.startTime), placeOf(span.endTime)]
  if (!headline || from === until) return rewritten
  const said = heard.map(({ text }) => text)
  const written = words.map(({ text }) => text)
  const line = correctedLine(headline.text.value, said, { from, until }, written)
  if (line === headline.text.value) return rewritten
  return { ...rewritten, project: setItemText(rewritten.project, headline.id, line) }
}
