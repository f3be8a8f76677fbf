/*
 * Checks the grapheme and word layouts against the browser's own text layout and against each
 * other. browserLayoutOf sets the same text in a DOM element and reads each letter's place from a
 * range, while linesOf reduces a built text to its strings. The fonts must be loaded before the
 * first test, since every measure depends on them.
 */
import { beforeAll, expect, onTestFinished, test } from 'vitest'

import type { RichTextObject } from '../object/rich-text-object.ts'
import { createTestText, loadTestFamilies } from '../testing/test-text.ts'
import { buildGlyphColumns } from '../units/glyph-columns.ts'
import { piecesOf, TextPiece } from '../units/text-piece.ts'
import { glyphBoxIn, metricBoxOf } from '../units/unit-boxes.ts'

const FAMILIES = ['Poppins', 'Pacifico', 'Jersey 10', 'Montserrat']

beforeAll(() => loadTestFamilies(...FAMILIES))

const linesOf = ({ lines }: RichTextObject) =>
  lines.map((line) =>
    piecesOf(line)
      .map(({ text }) => text)
      .join(''),
  )

/** Where the browser's own layout ends each letter, and on which line. */
function browserLayoutOf(text: string, css: string) {
  const element = document.body.appendChild(document.createElement('div'))
  onTestFinished(() => element.remove())
  // The element sits in the corner, so client coordinates are offsets within the text. The line
  // height and ligature settings follow the caller's css because the font shorthand resets both.
  element.style.cssText = `position: fixed; left: 0; top: 0; ${css}; line-height: 200px; font-variant-ligatures: none; text-rendering: geometricPrecision`
  element.textContent = text
  // One entry for each code unit that is not white space, so for plain letters the index matches
  // that of sprite.chars.
  return [...text.matchAll(/\S/g)].map(({ index }) => {
    const range = new Range()
    range.setStart(element.firstChild!, index)
    range.setEnd(element.firstChild!, index + 1)
    const { left, top, bottom } = range.getBoundingClientRect()
    return { left, line: Math.floor((top + bottom) / 400) }
  })
}

test.each(FAMILIES)(
  'graphemes and columns in %s are kerned as the browser kerns them',
  (fontFamily) => {
    const text = 'AVATAR.To,office'
    // Letter spacing is in em here, so 0.03 at size 100 equals the 3px asked of the browser.
    const style = { fontFamily, fontSize: 100, letterSpacing: 0.03 }
    const expected = browserLayoutOf(
      text,
      `font: 100px "${fontFamily}"; letter-spacing: 3px; white-space: pre`,
    )
    const sprite = createTestText(text, style)
    const word = new TextPiece('', { ...style, letterSpacing: 3 })
    const columns = buildGlyphColumns(word, text).columns.map(([part]) => metricBoxOf(part!).x)
    expected.forEach(({ left }, index) => {
      expect(Math.abs(glyphBoxIn(sprite, sprite.chars[index]!).x - left)).toBeLessThan(0.2)
      // Columns have an origin of their own, so each is compared by its distance from the first;
      // the browser's first letter starts at 0.
      expect(Math.abs(columns[index]! - columns[0]! - left)).toBeLessThan(0.2)
    })
  },
)

test.each(['char', 'word'] as const)(
  'lines break and centre as in the browser in %s mode',
  (renderMode) => {
    const text = 'one more line of incomprehensibilities then some'
    const expected = browserLayoutOf(text, 'font: 40px Poppins; width: 300px; text-align: center')
    const style = { wordWrap: true, wordWrapWidth: 300, align: 'center' } as const
    const sprite = createTestText(text, style, { renderMode })
    // Without the spaces, letter and expected entry share an index, and grouping by line rebuilds
    // the browser's lines.
    const letters = text.replaceAll(' ', '').split('')
    const browserLines = Object.values(Object.groupBy(letters, (_, index) => expected[index]!.line))
    expect(linesOf(sprite)).toEqual(browserLines.map((line) => line!.join('')))

    const short = createTestText('one more line of', style, { renderMode })
    expect(glyphBoxIn(short, piecesOf(short)[0]!).x).toBeCloseTo(expected[0]!.left, 0)
    // With wrapping on, the block is as wide as the wrap width, even where its lines are shorter.
    expect(short.getLocalBounds()).toMatchObject({ x: 0, width: 300 })
  },
)

test('whole words and their letters break into lines alike', () => {
  // Widths from 150 to 395 move the breaks through the text, so spacing that one mode counted
  // differently would show.
  for (let wordWrapWidth = 150; wordWrapWidth < 400; wordWrapWidth += 7) {
    const style = { wordWrap: true, wordWrapWidth, letterSpacing: 0.3, wordSpacing: 0.2 }
    const [letters, words] = (['char', 'word'] as const).map((renderMode) =>
      linesOf(createTestText('one more line of spaced out letters', style, { renderMode })),
    )
    expect(words).toEqual(letters)
  }
})

test.each(['char', 'word'] as const)(
  'spaced lines all end at the right edge in %s mode',
  (renderMode) => {
    const style = { align: 'right', letterSpacing: 0.3, wordSpacing: 0.5 } as const
    // Neither the space before the line break nor the letter spacing after the last letter may
    // keep the first line away from the edge.
    const sprite = createTestText('a b c d \nincomprehensible', style, { renderMode })
    const [first, second] = sprite.lines.map((line) => {
      const { x, width } = glyphBoxIn(sprite, piecesOf(line).at(-1)!)
      return x + width
    })
    expect(first).toBeCloseTo(second!)
  },
)

test.each([
  ['', []],
  ['\n', ['']],
  ['a\n', ['a', '']],
  ['a\r\n\nb', ['a', '', 'b']],
  ['  ', ['']],
  ['\ud83d x', ['\ud83dx']],
])('%j gives the lines %j', (text, lines) => {
  const sprite = createTestText(text, { strokeThickness: 2 })
  expect(linesOf(sprite)).toEqual(lines)
  // Lines without a glyph, and a text without lines, still take a pitch from a run.
  expect(sprite.linePitchPx).toBeGreaterThan(40)
  expect(Object.values(sprite.getLocalBounds()).every(Number.isFinite)).toBe(true)
})

test('a grapheme takes the run of its first code unit, in capitals too', () => {
  // The emoji covers code units 2 to 6, so the border at 3 falls inside it and its start decides
  // for the first run. Offsets counted after "ß" had become "SS" would put it at 3, in the second
  // run.
  const styleRuns = [
    { start: 0, end: 3, style: { fill: '#ff0000' } },
    { start: 3, end: 8, style: { fill: '#0000ff' } },
  ]
  const { chars } = createTestText('ßa👩‍🚀b', { textTransform: 'uppercase' }, { styleRuns })
  expect(chars.map(({ text, style }) => `${text} ${style.fill}`)).toEqual([
    'SS #ff0000',
    'A #ff0000',
    '👩‍🚀 #ff0000',
    'B #0000ff',
  ])
})

test('runs of any size, stroke and shadow stand on the first baseline', () => {
  const styles = [
    {},
    { fontSize: 90 },
    { strokeThickness: 10 },
    { dropShadow: true, dropShadowDistance: 20 },
  ]
  const styleRuns = styles.map((style, index) => ({ start: index, end: index + 1, style }))
  const sprite = createTestText('HHHH', { lineHeight: 1.3 }, { styleRuns })
  for (const char of sprite.chars) {
    const fill = char.layers![1]
    fill.updateText(true)
    const { width, height } = fill.canvas
    // An H stands on the baseline, so its lowest inked row marks it. Every fourth byte is alpha,
    // and the threshold leaves out faint edges. Rounding up gives the bottom edge of the row: on a
    // canvas 10 wide, byte 203 belongs to pixel 50 in row 5 and gives 6.
    const lastInk = fill.context
      .getImageData(0, 0, width, height)
      .data.findLastIndex((byte, index) => index % 4 === 3 && byte > 127)
    const box = glyphBoxIn(sprite, char)
    const canvasTop = box.y + box.height / 2 + char.shadowComp - height / 2
    expect(
      Math.abs(canvasTop + Math.ceil(lastInk / 4 / width) - sprite.firstLineBaselinePx),
    ).toBeLessThanOrEqual(1)
  }
})

test('the render scale scales the whole layout alike in both modes', () => {
  for (const renderMode of ['char', 'word'] as const) {
    // Mixes lengths relative to the font size with plain ones, so any that missed the render scale
    // would spoil the ratio.
    const style = {
      lineHeight: 1.2,
      letterSpacing: 0.1,
      strokeThickness: 4,
      wordWrap: true,
      wordWrapWidth: 200,
      boxPadding: [1, 2, 3, 4] as const,
    }
    const sprite = createTestText('three short words', style, { renderMode })
    const before = sprite.getLocalBounds()
    sprite.style.renderScale = 2.5
    sprite.split()
    for (const side of ['x', 'y', 'width', 'height'] as const) {
      expect(sprite.getLocalBounds()[side]).toBeCloseTo(before[side] * 2.5, 3)
    }
  }
})
