/*
 * Checks how words are grouped into lines and blocks, and that looking up one moment agrees with
 * breaking the whole list. Captions are written as short scripts and results as strings, with a
 * slash between lines, so each case reads as text in and text out.
 */
import type { CaptionLayout, CaptionWord } from '@kavrix/editor-document'
import { expect, test } from 'vitest'

import {
  breakCaptionIntoLines,
  type CaptionBlock,
  findActiveCaptionBlock,
} from './caption-blocks.ts'

/**
 * Two words a line and two lines a block, with silence ignored. The cases override single fields
 * of this.
 */
const LAYOUT: CaptionLayout = {
  maxLines: 2,
  maxWordsPerLine: 2,
  maxWidth: 1,
  breakOnSilenceTicks: 0,
}
/**
 * One unit per character, blanks included, which lets widths be counted by eye.
 */
const measureLine = (texts: readonly string[]) => texts.join(' ').length

/** Ten ticks a word. "_" is a pause of ten ticks, "a:1" a word of phrase 1, "a:1/" ends its line. */
const wordsOf = (script: string): CaptionWord[] =>
  script.split(' ').flatMap((token, index) => {
    // A phrase is a single digit, and the slash is read after it.
    const [, text = '', phrase, lineBreak] = /^([^:]*):?(\d)?(\/)?/.exec(token)!
    const word = { text, startTicks: index * 10, endTicks: index * 10 + 10 }
    return text === '_'
      ? []
      : [
          {
            ...word,
            phrase: phrase ? Number(phrase) : undefined,
            lineBreak: lineBreak ? true : undefined,
          },
        ]
  })

const textOf = (block?: CaptionBlock) =>
  block?.lines.map(({ words }) => words.map(({ text }) => text).join(' ')).join('/')

// The width limit is 10. In the case of explicit breaks the first line holds three words despite
// the limit of two, yet "d eeeeeeeeee" is 12 wide and still breaks.
test.each<[string, string, Partial<CaptionLayout>, string[]]>([
  ['words and lines are counted', 'a b c d e', {}, ['a b/c d', 'e']],
  ['a sentence ends a block', 'a b c. d? e', { maxWordsPerLine: 9 }, ['a b c.', 'd?', 'e']],
  ['no silence breaks without a limit', 'a _ _ b', {}, ['a b']],
  ['only a longer silence breaks', 'a _ b _ _ c', { breakOnSilenceTicks: 10 }, ['a b', 'c']],
  [
    'a phrase is one block',
    'a:1 b.:1 c:1 d:1 e:1 f:2 g',
    { maxLines: 1 },
    ['a b./c d/e', 'f', 'g'],
  ],
  [
    'explicit breaks replace the count',
    'a:1 b:1 c:1/ d:1 eeeeeeeeee:1',
    {},
    ['a b c/d/eeeeeeeeee'],
  ],
  [
    'a word that is too wide stands alone',
    'a bbbbbbbbbbbb c',
    { maxLines: 3 },
    ['a/bbbbbbbbbbbb/c'],
  ],
])('%s', (_, script, layout, expected) => {
  expect(
    breakCaptionIntoLines(wordsOf(script), { ...LAYOUT, ...layout }, 10, measureLine).map(textOf),
  ).toEqual(expected)
})

// Uppercase turns ß into SS, so "MASS SÜSS" is 9 wide and breaks at a limit of 8, while the
// untransformed text would fit with 7.
test.each(['', ' '])('widths are those of the transformed text, without "%s" around it', (gap) => {
  const words = wordsOf('maß süß').map((word) => ({ ...word, text: gap + word.text + gap }))
  const [block] = breakCaptionIntoLines(words, LAYOUT, 8, measureLine, 'uppercase')
  expect([textOf(block), block!.textWidth]).toEqual(['MASS/SÜSS', 4])
})

test('the block on screen is the one that breaking all words at once gives', () => {
  const layout = { ...LAYOUT, breakOnSilenceTicks: 10 }
  // Phrase 1 occurs twice with other words between, and its one explicit break lies in the first
  // part. The second part must still ignore the word count, which fails if the lookup forgets
  // breaks outside its span.
  const words = wordsOf('a _ b c d e f. g _ _ h:1/ i:1 j:1 k:1 l m:1 n:1 o:1 p. q r')
  // Speakers may talk over one another.
  words.at(-3)!.endTicks += 15
  const all = breakCaptionIntoLines(words, layout, 10, measureLine)
  // Runs from before the first word to after the last, through the pauses, where both sides must
  // give undefined.
  for (let time = -5; time < 230; time += 5) {
    const found = findActiveCaptionBlock(words, time, layout, (span, withBreaks) =>
      breakCaptionIntoLines(span, layout, 10, measureLine, 'none', withBreaks),
    )
    // The first match of find settles ticks that two blocks share, so the earlier block is
    // expected there.
    expect(found, `at ${time}`).toEqual(
      all.find(({ startTicks, endTicks }) => startTicks <= time && time <= endTicks),
    )
  }
})
