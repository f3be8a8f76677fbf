/*
 * Replaces the words of a phrase with typed text and gives every new word a time. The text is cut
 * into tokens, these are matched with the old words into stretches, and each stretch divides the
 * time of the words it replaces. A last pass removes overlaps before the result goes back into the
 * full list, whose other words stay as they are.
 */
import type { CaptionWord, TextStyle, Tick } from '@kavrix/editor-document'

import { minWordSpan, phraseIndexOf, removeWordRange, runOf } from './phrase-words.ts'

type Token = { text: string; lineBreak: boolean }

/** Tokens, and the old words whose time they take over. */
type Stretch = { tokens: Token[]; replaced: CaptionWord[] }

/** Puts typed text in place of a phrase; the words that stayed keep their times. */
export function alignTypedCaptionText(
  words: readonly CaptionWord[],
  first: number,
  count: number,
  typed: string,
  textTransform?: TextStyle['textTransform'],
): CaptionWord[] {
  const run = runOf(words, first, count)
  const tokens = tokensOf(typed)
  // Blank text deletes the phrase, since no word would be left to carry its time.
  if (tokens.length === 0) return removeWordRange(words, first, count)
  // Words are matched one by one only if their number is unchanged. Otherwise the phrase is one
  // stretch, and even words that stayed may move.
  const stretches =
    tokens.length === run.length
      ? withTimeForAll(stretchesOf(run, tokens, textTransform))
      : [{ tokens, replaced: run }]
  const phrase = phraseIndexOf(words, first, count)
  const aligned = stretches.flatMap(timedWordsOf).map((word) => ({ ...word, phrase }))
  return words.toSpliced(first, count, ...withoutOverlaps(aligned))
}

function tokensOf(typed: string): Token[] {
  // Lines without words are dropped, so several returns in a row make one break, and `\S+` also
  // discards a carriage return.
  const lines = typed.split('\n').flatMap((line) => {
    const texts = line.match(/\S+/g)
    return texts ? [texts] : []
  })
  return lines.flatMap((texts, line) =>
    texts.map((text, index) => ({
      text,
      lineBreak: line < lines.length - 1 && index === texts.length - 1,
    })),
  )
}

/** Follows the longest common subsequence: each kept word is a stretch, and so is each gap. */
function stretchesOf(
  run: readonly CaptionWord[],
  tokens: readonly Token[],
  textTransform: TextStyle['textTransform'],
): Stretch[] {
  const compared = ({ text }: { text: string }) => {
    if (textTransform === 'uppercase') return text.toUpperCase()
    return textTransform === 'lowercase' ? text.toLowerCase() : text
  }
  const before = run.map(compared)
  const after = tokens.map(compared)
  const common = commonLengths(before, after)
  const stretches: Stretch[] = [{ tokens: [], replaced: [] }]
  for (let i = 0, j = 0; i < run.length || j < tokens.length;) {
    const gap = stretches.at(-1)!
    // Past the end of one side the entry is undefined and equals no string, and the loop ends
    // before both sides are.
    if (before[i] === after[j]) {
      stretches.push(
        { tokens: [tokens[j++]!], replaced: [run[i++]!] },
        { tokens: [], replaced: [] },
      )
    } else if (
      i < run.length &&
      (j === tokens.length || common[i + 1]![j]! >= common[i]![j + 1]!)
    ) {
      // On a tie the old word is taken first; the order within a gap does not matter, as both
      // lists are kept apart.
      gap.replaced.push(run[i++]!)
    } else {
      gap.tokens.push(tokens[j++]!)
    }
  }
  // A stretch without tokens held deleted words, whose time stays empty.
  return stretches.filter((stretch) => stretch.tokens.length > 0)
}

/**
 * Cell `[i][j]` is the length of the longest common subsequence of both tails from there on. The
 * extra row and column stay zero, so `i + 1` and `j + 1` can be read at the edges, and filling
 * runs from the end because each cell needs those behind it.
 */
function commonLengths(before: readonly string[], after: readonly string[]): Uint32Array[] {
  const table = Array.from({ length: before.length + 1 }, () => new Uint32Array(after.length + 1))
  for (let i = before.length - 1; i >= 0; i--) {
    const row = table[i]!
    const below = table[i + 1]!
    for (let j = after.length - 1; j >= 0; j--) {
      row[j] = before[i] === after[j] ? below[j + 1]! + 1 : Math.max(below[j]!, row[j + 1]!)
    }
  }
  return table
}

/** Words that replace nothing share the time of their neighbour, so they stay inside the phrase. */
function withTimeForAll(stretches: readonly Stretch[]): Stretch[] {
  const joined: Stretch[] = []
  for (const { tokens, replaced } of stretches) {
    const last = joined.at(-1)
    // Joining also when the previous stretch replaced nothing gives new words at the very start
    // the time of the word after them. `timedWordsOf` relies on this, as it reads the first
    // replaced word.
    if (last && (replaced.length === 0 || last.replaced.length === 0)) {
      last.tokens.push(...tokens)
      last.replaced.push(...replaced)
    } else joined.push({ tokens: [...tokens], replaced: [...replaced] })
  }
  return joined
}

/** Longer words get more of the time. */
function timedWordsOf({ tokens, replaced }: Stretch): CaptionWord[] {
  const start = replaced[0]!.startTicks
  const span = Math.max(replaced.at(-1)!.endTicks - start, tokens.length * minWordSpan)
  const total = tokens.reduce((sum, { text }) => sum + text.length, 0)
  let weight = 0
  let end = start
  return tokens.map((token, index) => {
    const startTicks = end
    weight += token.text.length
    // With 3 seconds for `a bb c dd` the running weights 1, 3 and 4 of 6 give ends at 0.5, 1.5 and
    // 2 seconds. The last word takes the exact end, so rounding leaves no gap.
    const share = Math.max(end + minWordSpan, Math.round(start + (span * weight) / total))
    end = index === tokens.length - 1 ? start + span : share
    return { ...token, startTicks, endTicks: end }
  })
}

/**
 * A stretch widened to its minimum can run into the next one, whose start is then moved back to
 * that end.
 */
function withoutOverlaps(words: readonly CaptionWord[]): CaptionWord[] {
  let end: Tick = -Infinity
  return words.map((word) => {
    const startTicks = Math.max(word.startTicks, end)
    end = word.endTicks > startTicks ? word.endTicks : startTicks + minWordSpan
    return { ...word, startTicks, endTicks: end }
  })
}
