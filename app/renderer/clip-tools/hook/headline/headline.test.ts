import {
  type EditorDocument,
  hookTextDefaultY,
  mainRowOf,
  readEditorDocument,
  type VideoClip,
} from '@kavrix/editor-document'
import { seconds, text } from '@kavrix/editor-document/testing'
import { expect, test } from 'vitest'

import { clipDocument, FULL_FRAME, shot } from '../../testing/hook-clips.ts'
import {
  hookLookOf,
  hookPresetIds,
  hookPresetText,
  hookTextFor,
  type HookTextLook,
  hookTextRef,
  moveClipToStart,
  removeClipByRef,
  replaceHookTextIfHigh,
  textClipByRef,
  writeHookText,
} from './index.ts'

const OVEN = { fontFamily: 'Anton', fontSize: 98, lineHeight: 1.7, wrap: { width: 907 } }
const REF = { layerId: 'texts', clipId: 'title' }
const band = (top: number, bottom: number, width = 1080) => ({
  x: 540,
  y: (top + bottom) / 2,
  width,
  height: bottom - top,
})

function framed([transform, ...others]: VideoClip['transform'][], headlineY?: number) {
  const copies = others.map((box, index) => shot(`cell-${index}`, 0, [0, 9], { transform: box }))
  const texts = headlineY
    ? [text('title', 0, 3, { transform: band(headlineY - 50, headlineY + 50) })]
    : []
  return clipDocument({ main: [shot('a', 0, [0, 9], { transform })], copies, texts })
}

test.each([
  ['a full frame', [FULL_FRAME], 345.6],
  ['two stacked cells', [band(0, 960), band(960, 1920)], 960],
  [
    'three, of which the middle one hides the outer gap',
    [band(0, 500), band(500, 1300), band(1300, 1920)],
    1300,
  ],
  ['a letterboxed video', [band(656, 1264)], 328],
  ['a small picture at the top', [FULL_FRAME, band(100, 600, 500)], 715.2],
])('the headline keeps clear of %s', (_, boxes, y) => {
  const span = { startTicks: 0, durationTicks: seconds(3) }
  expect(hookTextDefaultY(framed(boxes), span)).toBeCloseTo(y)
})

test.each([
  [384, 960],
  [1152, 1152],
])('after a new layout a headline at %d stands at %d', (from, to) => {
  const after = framed([band(0, 960), band(960, 1920)], from)
  const placed = replaceHookTextIfHigh(framed([FULL_FRAME], from), after, REF)
  expect(textClipByRef(placed, REF)?.transform.y).toBe(to)
})

test.each(hookPresetIds)('the look %s is valid, known again, and keeps a bounded box', (style) => {
  const look = { kind: 'preset', style } as const
  const write = (headlineY?: number) => {
    const written = writeHookText(framed([FULL_FRAME], headlineY), REF, look, null, 'Why I sold it')
    return textClipByRef(readEditorDocument(written), REF)!
  }
  expect(hookLookOf(write())).toEqual(look)
  expect(write().animations).toHaveLength(2)
  expect(write(700)).toMatchObject({ sizing: { mode: 'bounds' }, transform: band(650, 750) })
})

test('a long text has smaller letters, in the look of the assistant, too', () => {
  const long = 'What nobody tells you about old ovens. '.repeat(5)
  const styled = textClipByRef(framed([FULL_FRAME], 345), REF)!
  const original = {
    clip: { ...styled, text: { ...styled.text, style: OVEN } },
    displayWidth: 1080,
  }
  const scaleOf = (look: HookTextLook, value: string) =>
    hookTextFor(look, original, value, { width: 1080, height: 1920 }).style.renderScale ?? 1
  for (const look of [{ kind: 'preset', style: 'viral' }, { kind: 'original' }] as const) {
    expect([scaleOf(look, 'Old ovens'), scaleOf(look, long) < 0.8]).toEqual([1, true])
  }
})

test.each([
  { preset: 'box', firstLineEms: 13.18, leastScale: 0.9 },
  { preset: 'highlight', firstLineEms: 13.45, leastScale: 0.8 },
  { preset: 'viral', firstLineEms: 8.72, leastScale: 1 },
  { preset: 'editorial', firstLineEms: 9.59, leastScale: 0.75 },
] as const)('a line keeps its last word in the look "$preset"', (look) => {
  const value = 'Never pay less than 90 €\nfor a used bike'
  const { style } = hookPresetText(look.preset, value, { width: 1080, height: 1920 })
  expect(look.firstLineEms * style.fontSize!).toBeLessThan(style.wrap!.width)
  expect(style.renderScale ?? 1).toBeGreaterThanOrEqual(look.leastScale)
})

test('the keyword is the first longest word of four letters or more', () => {
  const runsOf = (value: string) =>
    hookPresetText('highlight', value, { width: 1080, height: 1920 }).runs.map(({ start, end }) =>
      value.slice(start, end),
    )
  expect(runsOf('a café near here')).toEqual(['a ', 'café', ' near here'])
  expect(runsOf('why not me')).toEqual(['why not me'])
  expect(runsOf('')).toEqual([])
})

test('a headline that was dragged to another row is still the headline', () => {
  const named = { layerId: 'hook-title', clipId: 'title' }
  const shots = [shot('a', 0, [0, 4]), shot('b', 7, [4, 9])]
  const headline = text('title', 4, 3)
  const onTexts = clipDocument({ main: [shot('a', 0, [0, 9])], texts: [headline] })
  const onMain = clipDocument({ main: [shots[0]!, headline, shots[1]!] })
  const write = (document: EditorDocument) => {
    const ref = hookTextRef(document, named)
    const written = writeHookText(document, ref, { kind: 'preset', style: 'box' }, null, 'Why?')
    return readEditorDocument(moveClipToStart(written, ref))
  }
  const startsOf = (document: EditorDocument) =>
    mainRowOf(document)!.clips.map(({ startTicks }) => startTicks / seconds(1))

  expect(textClipByRef(write(onTexts), REF)).toMatchObject({
    startTicks: 0,
    text: { value: 'Why?' },
  })
  expect(startsOf(write(onMain))).toEqual([0, 4, 7])
  const without = removeClipByRef(onMain, hookTextRef(onMain, named))
  expect(startsOf(readEditorDocument(without))).toEqual([0, 4])
})
