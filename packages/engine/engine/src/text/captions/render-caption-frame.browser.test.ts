/*
 * Draws caption frames with a test compositor and checks where ink of a given colour begins and
 * ends. The expected places come from `measureCaptionStyle`, so the tests hold measuring and
 * drawing to each other instead of to stored pictures. `captionsOf` makes the timed words,
 * `frameAt` renders one moment and reads its pixels, and `inkRangeAt` reduces them to a left and a
 * right edge.
 */
import type {
  CaptionAnimation,
  CaptionSettings,
  ResolvedCaptions,
  TextSplit,
} from '@kavrix/editor-document'
import { beforeAll, expect, test } from 'vitest'

import type { Compositor } from '../../compositor/index.ts'
import {
  createTestCompositor,
  expectSamePicture,
  inVisualPass,
  readTexture,
  texturesOnLoan,
} from '../../compositor/testing/index.ts'
import { loadTestFonts } from '../../testing/test-fonts.ts'
import { inkOf, isRed, SECOND, splitBy, TEST_STYLE } from '../clips/testing/index.ts'
import { getTextLayoutCache } from '../raster/index.ts'
import { captionContainerWidth, measureCaptionStyle, renderCaptionFrame } from './index.ts'

const STYLE = { ...TEST_STYLE, fontSize: 20, align: 'center' } as const

// Measuring and drawing must both find the real font, or the widths compared below would be those
// of a fallback.
beforeAll(() => loadTestFonts(STYLE.fontFamily))

/** A word a second, each spoken for most of it. */
function captionsOf(texts: string[], settings: Partial<CaptionSettings> = {}): ResolvedCaptions {
  // Word 1 runs from 1 s to 1.8 s, which leaves a pause of 0.2 s before word 2. The given settings
  // replace whole entries: an `activeWord` passed in drops the red fill. Every call makes a new
  // list of words, so a test may change their times without touching what is cached for another
  // list.
  return {
    settings: {
      style: STYLE,
      activeWord: { fill: '#ff0000' },
      layout: { maxLines: 2, maxWordsPerLine: 3, maxWidth: 1, breakOnSilenceTicks: 0 },
      placement: { x: 0.5, y: 0.5 },
      ...settings,
    },
    words: texts.map((text, index) => ({
      text,
      startTicks: index * SECOND,
      endTicks: (index + 0.8) * SECOND,
    })),
    fromTicks: 0,
    toTicks: texts.length * SECOND,
    hidden: false,
  }
}

const frameAt = (compositor: Compositor, captions: ResolvedCaptions, seconds: number) =>
  inVisualPass(compositor, () => {
    // Content time and time since the span began are the same here, as the clip starts at 0 and
    // runs at speed 1. The pixels are read within the pass, because the handle does not outlive
    // it.
    const ticks = seconds * SECOND
    const frame = renderCaptionFrame(compositor, captions, ticks, ticks, 0, 1, 400)
    return frame && { ...frame, picture: readTexture(compositor, frame.handle, 'drawn') }
  })

/** From where to where there is ink, in the caption's own box. */
function inkRangeAt(
  compositor: Compositor,
  captions: ResolvedCaptions,
  seconds: number,
  isInk?: typeof isRed,
) {
  // The picture begins at the left of the rendered bounds, which may lie outside the caption's
  // box. Adding that x makes ranges from different frames comparable.
  const { picture, renderedBounds } = frameAt(compositor, captions, seconds)!
  const ink = inkOf(picture, isInk)
  return ink && [ink.x + renderedBounds.x, ink.x + ink.width + renderedBounds.x]
}

/**
 * The ink of a glyph does not fill its measured width exactly, hence the 3 pixels of slack.
 */
const near = (value: number) =>
  expect.toSatisfy((found: number) => Math.abs(found - value) <= 3, `near ${value}`)
/**
 * Each unit starts invisible and 8 lower, and is in place after half a second.
 */
const entryOf = (split: TextSplit): CaptionAnimation => ({
  phase: 'in',
  trigger: 'word',
  split,
  durationTicks: SECOND / 2,
  steps: [{ atTicks: 0, pose: { opacity: 0, y: 8 }, easing: 'linear' }],
})

test.each([
  ['words', undefined],
  ['glyphs', [entryOf(splitBy('char'))]],
])(
  'the highlight stands where the measure says, in %s, also past a word with a blank',
  (_, animations) => {
    const compositor = createTestCompositor()
    const texts = ['New York', 'is', 'HUGE']
    const { measureLine } = measureCaptionStyle(STYLE)
    const captions = captionsOf(texts, { animations })
    for (const [index, text] of texts.entries()) {
      // The right edge is the width of the line up to this word, and the left edge is that less
      // the word's own width. At 0.6 s into a word its entry of 0.5 s is over, and it is spoken
      // until 0.8 s.
      const end = measureLine(texts.slice(0, index + 1))
      expect(inkRangeAt(compositor, captions, index + 0.6, isRed)).toEqual([
        near(end - measureLine([text])),
        near(end),
      ])
    }
    // 0.9 s lies in the pause after the first word, where none is active.
    expect(inkRangeAt(compositor, captions, 0.9, isRed)).toBeUndefined()
    // At 1.6 s the first word has ended and the second is active; with the style kept, the red
    // spans both.
    const kept = captionsOf(texts, { animations, keepWordStyle: true })
    expect(inkRangeAt(compositor, kept, 1.6, isRed)).toEqual([
      near(0),
      near(measureLine(texts.slice(0, 2))),
    ])
    // Where one word ends as the next starts, the first keeps its colour without a gap.
    const touching = captionsOf(texts, { animations, keepWordStyle: true })
    touching.words[0]!.endTicks = touching.words[1]!.startTicks
    // Only the left edge is checked: in the case with glyphs the second word is just starting its
    // entry, at opacity 0.
    expect(inkRangeAt(compositor, touching, 1, isRed)?.[0]).toEqual(near(0))
  },
)

test('nothing is drawn between blocks, outside the span or while hidden; empty words are', () => {
  const compositor = createTestCompositor()
  const captions = captionsOf(['One.', '', 'two'])
  // A word without duration still has to show at its own start tick.
  captions.words[2]!.endTicks = captions.words[2]!.startTicks
  const isDrawn = (shown: ResolvedCaptions, seconds: number) =>
    frameAt(compositor, shown, seconds) !== undefined
  // In turn: the first word, the gap before the next block, the empty word, and the word without
  // duration.
  expect([0.5, 0.9, 1.5, 2].map((seconds) => isDrawn(captions, seconds))).toEqual([
    true,
    false,
    true,
    true,
  ])
  // The end of the span is exclusive, so with `toTicks` at half a second that very moment is
  // already outside.
  expect(
    [{ hidden: true }, { toTicks: SECOND / 2 }].map((change) =>
      isDrawn({ ...captions, ...change }, 0.5),
    ),
  ).toEqual([false, false])
})

test('an entry hides the words to come, and scrubbing back leaves no pose behind', () => {
  const compositor = createTestCompositor()
  const captions = captionsOf(['AA', 'BB', 'CC'], { animations: [entryOf(splitBy('whole'))] })
  const spoken = measureCaptionStyle(STYLE).measureLine(['AA', 'BB'])
  const early = frameAt(compositor, captions, 1.2)!.picture
  // Counted after the first frame, so that the frames below show whether moving through one block
  // builds a layout anew.
  const { misses } = getTextLayoutCache(compositor).stats
  expect(inkRangeAt(compositor, captions, 1.7)).toEqual([near(0), near(spoken)])
  // The pose must differ between the two moments, or the exact comparison that follows would prove
  // nothing.
  expect(frameAt(compositor, captions, 1.7)!.picture.data).not.toEqual(early.data)
  expectSamePicture(frameAt(compositor, captions, 1.2)!.picture, early, { tolerance: 0 })
  expect([getTextLayoutCache(compositor).stats.misses, texturesOnLoan(compositor)]).toEqual([
    misses,
    0,
  ])
})

test('glyphs that pivot on all grow away from the middle of the caption', () => {
  const compositor = createTestCompositor()
  const split = { ...splitBy('char'), pivot: 'all' } as TextSplit
  const steps = [{ atTicks: 0, pose: { scaleX: 2 }, easing: 'linear' as const }]
  const loop: CaptionAnimation = {
    phase: 'loop',
    clock: 'span',
    split,
    periodTicks: SECOND,
    mirror: false,
    steps,
  }
  // Doubling about the middle, at half the width, puts the edges at `width / 2 - width` and `width
  // / 2 + width`.
  const width = measureCaptionStyle(STYLE).measureLine(['OO', 'OO'])
  expect(inkRangeAt(compositor, captionsOf(['OO', 'OO'], { animations: [loop] }), 0.5)).toEqual([
    near(-width / 2),
    near(1.5 * width),
  ])
})

// Each case has a name, its settings and the range expected in red at 1.5 s, while `BB` is spoken.
// `widthOf('AA', '')` includes the blank after `AA`, and so is where `BB` begins. Around the
// block, the padding of 1 em on either side adds 2 × 20 = 40 at this font size.
test.each<
  [string, Partial<CaptionSettings>, (widthOf: (...texts: string[]) => number) => number[]]
>([
  [
    'the block',
    {
      style: {
        ...STYLE,
        backgrounds: [
          { around: 'block', look: { kind: 'box', fill: '#ff0000', padding: [0, 1, 0, 1] } },
        ],
      },
    },
    (widthOf) => [0, widthOf('AA', 'BB') + 40],
  ],
  [
    'a word',
    { activeWord: { backgrounds: [{ around: 'word', look: { kind: 'box', fill: '#ff0000' } }] } },
    (widthOf) => [widthOf('AA', ''), widthOf('AA', 'BB')],
  ],
  [
    'a word, drawn',
    {
      activeWord: {
        backgrounds: [{ around: 'word', look: { kind: 'shape', shape: 'rect', fill: '#ff0000' } }],
      },
    },
    (widthOf) => [widthOf('AA', ''), widthOf('AA', 'BB')],
  ],
  [
    'a word, drawn above the box of the block',
    {
      style: {
        ...STYLE,
        backgrounds: [{ around: 'block', look: { kind: 'box', fill: '#0000ff' } }],
      },
      activeWord: {
        backgrounds: [{ around: 'word', look: { kind: 'shape', shape: 'rect', fill: '#ff0000' } }],
      },
    },
    (widthOf) => [widthOf('AA', ''), widthOf('AA', 'BB')],
  ],
  [
    'a line of glyphs',
    {
      animations: [entryOf(splitBy('char'))],
      style: { ...STYLE, stroke: { color: '#000', width: 2 } },
      activeLine: { backgrounds: [{ around: 'line', look: { kind: 'box', fill: '#ff0000' } }] },
    },
    (widthOf) => [0, widthOf('AA', 'BB')],
  ],
])('a box surrounds %s', (_, settings, rangeOf) => {
  const { measureLine } = measureCaptionStyle(STYLE)
  // Without the default red fill of the active word, red can come only from the box under test.
  const captions = captionsOf(['AA', 'BB'], { activeWord: undefined, ...settings })
  expect(inkRangeAt(createTestCompositor(), captions, 1.5, isRed)).toEqual(
    rangeOf((...texts) => measureLine(texts)).map(near),
  )
})

test('the spoken word keeps the outline of its line', () => {
  const captions = captionsOf(['OO', 'OO'], {
    activeLine: { stroke: { color: '#0000ff', width: 6 } },
  })
  // Leaves out the red fill of the active word, which is drawn inside the same outline.
  const isBlue = ([red, , blue]: number[]) => blue! > 200 && red! < 60
  const width = measureCaptionStyle(STYLE).measureLine(['OO', 'OO'])
  expect(inkRangeAt(createTestCompositor(), captions, 1.5, isBlue)).toEqual([
    near(-2),
    near(width + 2),
  ])
})

test('the gradient of a word runs the way that its style says', () => {
  // The two stops close to the middle make a nearly hard edge there. At 270 degrees the red first
  // half of the gradient lies on the right.
  const stops = [0, 0.49, 0.51, 1].map((offset) => ({
    offset,
    color: offset < 0.5 ? '#ff0000' : '#0000ff',
  }))
  // `applyLayoutTo` takes a letter spacing of 0 as a value, so the word is restyled for it and
  // must still keep the direction of its gradient.
  const captions = captionsOf(['HHHH'], {
    activeWord: { fill: { gradient: 'linear', angle: 270, stops }, letterSpacing: 0 },
  })
  const width = measureCaptionStyle(STYLE).measureLine(['HHHH'])
  expect(inkRangeAt(createTestCompositor(), captions, 0.5, isRed)).toEqual([
    near(width / 2),
    near(width),
  ])
})

test('the container has room for the stroke and for a word that grows', () => {
  const style = { ...STYLE, stroke: { color: '#000', width: 4 } }
  const measure = measureCaptionStyle(style)
  const span = { startTicks: 0, endTicks: 1 }
  const block = {
    ...span,
    textWidth: 100,
    lines: [{ ...span, words: [{ ...span, text: 'wide' }] }],
  }
  expect(measure.placementOffset).toEqual({ x: -2, y: -2 })
  // At a size of 30 instead of 20 a word is half as wide again, which is the half width added
  // here.
  expect(
    captionContainerWidth([block], style, { fontSize: 30 }, undefined, [], {}, measure),
  ).toBeCloseTo(108 + measure.measureLine(['wide']) / 2)
})
