import { expect, test } from 'vitest'

import { setItemText, setTextStyle, textClipById } from '../edits/index.ts'
import { project, text } from '../test-projects.ts'
import { headlineScaleOf, withEvenLines } from './headline-letters.ts'

const LONG = 'What nobody tells you about old ovens. '.repeat(6)
const HEADLINE = 'g_txt_hook'

const style = { fontSize: 90, lineHeight: 1.2, wrap: { width: 1_600 } }
const film = project({
  texts: [HEADLINE, 'note'].map((id) =>
    text(id, 0, 3, { text: { value: 'Ovens', style, runs: [{ start: 0, end: 5, style: {} }] } }),
  ),
})
const lettersIn = (from: typeof film, id = HEADLINE) => {
  const { renderScale = 1, wrap } = textClipById(from, id).text.style
  return { scale: renderScale, lineWidth: Math.round(wrap!.width * renderScale) }
}

test('a headline that is typed too long shrinks, and grows again with what is deleted', () => {
  const long = setItemText(film, HEADLINE, LONG)
  const { scale, lineWidth } = lettersIn(long)
  expect(scale).toBeLessThan(0.9)
  expect(lineWidth).toBe(1_600)
  const longer = lettersIn(setItemText(long, HEADLINE, LONG + LONG))
  expect(longer.scale).toBeLessThan(scale)
  expect(lettersIn(setItemText(long, HEADLINE, 'Old ovens'))).toEqual({ scale: 1, lineWidth })
  expect(lettersIn(setItemText(film, HEADLINE, 'One\n'.repeat(9))).scale).toBeLessThan(0.5)
  expect(lettersIn(setItemText(film, 'note', LONG), 'note').scale).toBe(1)
})

test('a headline keeps the size that its owner gave it while all of it finds room', () => {
  const small = setTextStyle(film, HEADLINE, { style: { renderScale: 0.5 } })
  expect(lettersIn(setItemText(small, HEADLINE, 'Old ovens')).scale).toBe(0.5)
  const large = setTextStyle(film, HEADLINE, { style: { renderScale: 2 } })
  expect(lettersIn(setItemText(large, HEADLINE, 'Old ovens')).scale).toBe(2)
  expect(lettersIn(setItemText(large, HEADLINE, LONG)).scale).toBeLessThan(1)
})

test('a headline of wide letters gets no line more than there is room for', () => {
  const letters = { fontFamily: 'Archivo Black', fontSize: 86, lineHeight: 1.347 }
  const wrap = { width: 907 }
  const value = "What's the strangest thing anybody brought in?"
  const scale = headlineScaleOf(
    { value, style: { ...letters, wrap } },
    { width: 1_080, height: 1_920 },
  )
  // Of four lines the last would stand between the speaker's eyes.
  const lastLineEms = 11.07
  expect(lastLineEms * letters.fontSize * scale).toBeLessThan(wrap.width)
})

test.each([
  [
    "What's the strangest thing anybody brought in?",
    "What's the strangest\nthing anybody\nbrought in?",
  ],
  ['What does a good used bicycle cost?', 'What does a good\nused bicycle cost?'],
  ['Old ovens', 'Old ovens'],
])('no line of "%s" holds a lone word', (value, lines) => {
  const narrow = { fontFamily: 'Archivo Black', fontSize: 86, wrap: { width: 1_050 } }
  expect(withEvenLines({ value, style: narrow, runs: [] }).value).toBe(lines)
})
