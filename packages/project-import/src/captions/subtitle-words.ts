/*
 * Converts stored subtitle words between milliseconds and ticks. Reading validates each word on
 * its own and gathers the issues beside the good words, so the caller decides how to report them.
 * `storedWordOf` goes the other way, for words that have to be put back into a stored document.
 */
import { CaptionWord, type Tick, TICKS_PER_SECOND } from '@kavrix/editor-document'

import { checkKnownFields, errorMessageOf, type ImportIssue } from '../issues/index.ts'
import { isFiniteNumber, isRecord, listOf, type SavedRecord } from '../saved-values.ts'
import { validated } from '../text/index.ts'

const WORD_FIELDS = new Set(['id', 'text', 'start', 'end', 'phrase', 'lineBreak'])
const TICKS_PER_MILLISECOND = TICKS_PER_SECOND / 1000

export type ReadWords = { words: CaptionWord[]; issues: ImportIssue[] }

/** Stored words, timed in milliseconds, as caption words. A bad word costs only itself. */
export function readSubtitleWords(stored: unknown, path: string): ReadWords {
  const words: CaptionWord[] = []
  const issues: ImportIssue[] = []
  const refuse = (at: string, message: string) =>
    issues.push({ code: 'invalid-caption-subtitles', path: at, message })

  if (!Array.isArray(stored)) refuse(path, 'Expected a subtitle words array')
  for (const [index, word] of listOf(stored).entries()) {
    const wordPath = `${path}[${index}]`
    if (!isRecord(word)) {
      refuse(wordPath, 'Invalid subtitle word')
      continue
    }
    try {
      words.push(captionWordOf(word))
    } catch (error) {
      refuse(wordPath, errorMessageOf(error))
    }
    // These checks come after the word was accepted: an unknown field or a bad id is reported
    // without dropping the word.
    for (const issue of checkKnownFields(word, WORD_FIELDS, wordPath)) issues.push(issue)
    if (word.id !== undefined && !isFiniteNumber(word.id)) {
      refuse(`${wordPath}.id`, 'Expected numeric subtitle selection id')
    }
  }
  return { words, issues }
}

function captionWordOf({ text, start, end, phrase, lineBreak }: SavedRecord): CaptionWord {
  const word: SavedRecord = { text, startTicks: ticksOf(start), endTicks: ticksOf(end) }
  if (phrase !== undefined) word.phrase = phrase
  if (lineBreak !== undefined) word.lineBreak = lineBreak
  return validated(CaptionWord, word)
}

/**
 * Text such as "500" is not coerced; it gives no time, and the validation of the word judges that.
 */
function ticksOf(milliseconds: unknown): Tick | undefined {
  return typeof milliseconds === 'number' ? millisecondsToTicks(milliseconds) : undefined
}

export function millisecondsToTicks(milliseconds: number): Tick {
  return Math.round(milliseconds * TICKS_PER_MILLISECOND)
}

/**
 * The division is not rounded, so reading the result again rounds back to the same tick.
 */
export function storedWordOf({ startTicks, endTicks, ...word }: CaptionWord) {
  return {
    ...word,
    start: startTicks / TICKS_PER_MILLISECOND,
    end: endTicks / TICKS_PER_MILLISECOND,
  }
}
