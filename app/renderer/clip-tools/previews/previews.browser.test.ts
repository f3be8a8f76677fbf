/*
 * Tests the previews in a real browser, since fonts, canvas pixels and `document.fonts` are part
 * of what is checked. The canvas tests go through `inkOf`, which paints a preview and reports
 * where red pixels land, so they compare positions rather than whole images. The others call the
 * style, font, motion and wrapping functions directly.
 */
import { configureEngine, engineConfiguration } from '@kavrix/engine/configuration'
import { expect, onTestFinished, test } from 'vitest'

import { wrapCanvasWords } from './canvas-text.ts'
import { captionFontWeight, loadCaptionFont } from './captions/caption-fonts.ts'
import { popInCurve } from './captions/caption-motion.ts'
import { captionStylePreview } from './captions/caption-style-preview.ts'
import { captionStyleRecordOf, type CaptionStyleRecord, createClipPreviewPainter } from './index.ts'

/** Where the captions' red lands on a 270 by 480 preview of a black picture. */
function inkOf(style: CaptionStyleRecord, time: number, texts = ['MMM', 'MMM']) {
  const context = Object.assign(document.createElement('canvas'), {
    width: 270,
    height: 480,
  }).getContext('2d')!
  // Each word lasts one second from its index, so 0.5 falls in the first and 1.5 in the second.
  const words = texts.map((text, start) => ({ text, start, end: start + 1 }))
  // 100 design pixels come to 25 on this canvas. Fields of the test's own base style win over
  // these two.
  const styleData = { ...style, baseStyle: { fill: '#ff0000', fontSize: 100, ...style.baseStyle } }
  const image = new OffscreenCanvas(16, 9)
  image.getContext('2d')!.fillRect(0, 0, 16, 9)
  createClipPreviewPainter(context, { framing: null, captions: { words, styleData } })(
    { image, width: 16, height: 9 },
    time,
  )
  const { data } = context.getImageData(0, 0, 270, 480)
  // On black, the red channel alone tells the ink, and the threshold leaves out faint edges.
  // Pixels run row by row, so the first one found is also the topmost.
  const inked = Array.from({ length: 270 * 480 }, (_, pixel) => pixel).filter(
    (pixel) => data[pixel * 4]! > 128,
  )
  // Without ink there are no bounds to take: `Math.min` of nothing would be Infinity.
  if (inked.length === 0) return null
  const columns = inked.map((pixel) => pixel % 270)
  return {
    left: Math.min(...columns),
    right: Math.max(...columns),
    top: Math.floor(inked[0]! / 270),
  }
}

test('captions stand centred, reveal in place, and shrink to the frame', () => {
  const whole = inkOf({}, 0.5)!
  // A precision of -1 allows a difference of less than 5, which leaves room for the fonts of
  // different machines.
  expect(whole.left + whole.right).toBeCloseTo(270, -1)
  // The centre is at 0.85 * 480 = 408, and capitals of a 25 pixel font begin some ten pixels above
  // it.
  expect(whole.top).toBeCloseTo(398, -1)
  const revealed = inkOf({ wordAnimation: 'reveal' }, 0.5)!
  // The second word is hidden but keeps its room, so the left edge stays and the ink ends before
  // the middle of 135.
  expect(revealed.left).toBe(whole.left)
  expect(revealed.right).toBeLessThan(135)
  // One word of 25 letters is far wider than the frame and has to shrink to 92% of it, about 248
  // pixels.
  const long = inkOf({}, 0.5, ['M'.repeat(25)])!
  expect(long.right - long.left).toBeCloseTo(0.92 * 270, -1)
  expect(inkOf({}, 2.5)).toBeNull()
})

test('the wave lifts letters, and a shadow keeps its share of the frame', () => {
  const plain = inkOf({}, 0.5)!
  // At 0.8 s, half of the default period of 1.6, the first letter is at its full lift: 80 design
  // pixels, or 20 here.
  expect(inkOf({ loopAnimation: 'wave', loopAnimationAmplitude: 80 }, 0.8)!.top).toBeLessThan(
    plain.top - 10,
  )
  // Angle 0 throws the shadow straight to the right, and the distance alone switches it on. 40
  // design pixels must come to 10 on this canvas; unscaled they would be 40.
  const baseStyle = { dropShadowDistance: 40, dropShadowAngle: 0, dropShadowColor: '#ff0000' }
  expect(inkOf({ baseStyle }, 0.5)!.right - plain.right).toBeCloseTo(10, -0.5)
})

test('a style of the service becomes page styles, whatever odd values it holds', () => {
  // Holds a text as scale, a number as fill, an unknown animation and no lines at all; none of
  // them may cost the other fields.
  const record = captionStyleRecordOf({
    maxLines: 0,
    scale: 'large',
    lineAnimation: 'pop',
    wordAnimation: 'spin',
    baseStyle: {
      fontFamily: 'Lato',
      fontWeight: 'semibold',
      fontSize: 54,
      fill: 7,
      strokeThickness: 216,
      dropShadow: true,
      dropShadowAlpha: 0.5,
    },
    activeWordStyle: { backgroundColor: '#000000', boxPadding: [0, 108] },
  })!
  // The font size is 54 / 1080, or 5cqw. Half of the 216 stroke adds 108, or 10cqw, to each side
  // of the active box, and the right side has 108 of its own. The alpha of 0.5 ends the colour
  // with '80'.
  expect(captionStylePreview(record)).toMatchObject({
    wordsPerPage: 1,
    revealsLines: true,
    revealsWords: false,
    base: { fontWeight: 700, fontSize: '5cqw', textShadow: expect.stringMatching(/#00000080$/) },
    activeWord: { padding: '10cqw 20cqw 10cqw 10cqw' },
  })
  expect(captionStyleRecordOf(null)).toBeNull()
  // 550 lies between two weights and takes the lighter, bold falls back to the one weight near it,
  // and 'heavy' is no known name.
  expect([
    captionFontWeight('Inter', 550),
    captionFontWeight("'Komika Axis'", 'bold'),
    captionFontWeight('Unlisted', 'heavy'),
  ]).toEqual([500, 400, 400])
})

test('a caption style may use a family that the editor does not offer', async () => {
  const configuration = { ...engineConfiguration }
  // Registered before the change, so the configuration is put back even if the test fails.
  onTestFinished(() => configureEngine(configuration))
  const file = `${location.origin}/kavrix-static/fonts/komika-axis.ttf`
  // Whatever is appended to the base lands behind the `#` as a fragment, so any family gets this
  // same stylesheet.
  const fontStylesheetBase = `data:text/css,@font-face { src: url(${file}) }#`
  configureEngine({ ...configuration, fontStylesheetBase })
  // Two spellings of one family, asked for at the same time, must end in a single face.
  await Promise.all([loadCaptionFont('Far Away'), loadCaptionFont("'Far Away'")])
  const families = [...document.fonts].map(({ family }) => family.replaceAll('"', ''))
  expect(families.filter((family) => family === 'Far Away')).toHaveLength(1)
})

test('a pop overshoots and settles', () => {
  const near = (values: number[]) => values.map((value) => expect.closeTo(value, 2))
  // With a duration of 1, growth ends at 0.55 with 1.1. The peak of the bump comes earlier, so 0.5
  // is already higher, and 0.775 is halfway through the settling: 1 + 0.1 * 0.25.
  expect([0, 0.5, 0.55, 0.775, 1].map((time) => popInCurve(time, 1).scale)).toEqual(
    near([0.6, 1.122, 1.1, 1.025, 1]),
  )
})

test('text wraps at words', () => {
  // Length stands in for width: 'a b' is exactly 3 and still fits, 'enormous' exceeds it and
  // stands alone, and extra spaces vanish.
  const lines = wrapCanvasWords(({ length }) => length, ' a b  enormous c', 3)
  expect(lines).toEqual(['a b', 'enormous', 'c'])
})
