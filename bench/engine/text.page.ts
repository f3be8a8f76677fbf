/*
 * Measures text drawing on a compositor: a stroked title against the same letters painted on plain
 * canvases, and captions of a very long film against short ones. It also checks whether memory
 * grows over ten minutes of captions. All drawing goes through drawFrames, which opens and ends a
 * pass for each frame and waits for the renderer once at the end, so that the times include the
 * work it had queued. Fonts are loaded before anything is timed, and layouts are disposed of
 * before their compositor.
 */
import {
  type CaptionSettings,
  type ResolvedCaptions,
  TICKS_PER_SECOND,
  type TextSplit,
} from '@kavrix/editor-document'

import {
  beginVisualPass,
  type Compositor,
  createCompositor,
  destroyCompositor,
  drawQuad,
  endVisualPass,
  requestComposite,
  requestRaster,
} from '../../packages/engine/engine/src/compositor/index.ts'
import { loadTestFonts } from '../../packages/engine/engine/src/testing/test-fonts.ts'
import { renderCaptionFrame } from '../../packages/engine/engine/src/text/captions/index.ts'
import { renderTextClip } from '../../packages/engine/engine/src/text/clips/index.ts'
import {
  entranceOf,
  requestOf,
  splitBy,
  TEST_STYLE,
  textOf,
} from '../../packages/engine/engine/src/text/clips/testing/requests.ts'
import { hostedFontCatalog } from '../../packages/engine/engine/src/text/fonts/index.ts'
import {
  disposeTextLayouts,
  getTextLayoutCache,
} from '../../packages/engine/engine/src/text/raster/index.ts'
import { compare, ratioLine, secondsOf } from './comparing.page.ts'

const [WIDTH, HEIGHT] = [540, 960]
const TITLE = 'Quick zephyrs blow and vex the daft giant jumping over a lazy brown fox'
/**
 * Spaces need no picture, which leaves 58 letters and thus 174 quads in the three layers of the
 * plain title.
 */
const LETTERS = [...TITLE.replaceAll(' ', '')]
const FRAMES = 60
const WORD_TICKS = TICKS_PER_SECOND / 2

function drawFrames(compositor: Compositor, count: number, draw: (frame: number) => void): void {
  const { gl } = compositor
  for (let frame = 0; frame < count; frame++) {
    beginVisualPass(compositor, WIDTH, HEIGHT)
    draw(frame)
    endVisualPass(compositor)
  }
  // Only a read waits for all that was asked of the renderer.
  gl.readPixels(0, 0, 1, 1, gl.RGBA, gl.UNSIGNED_BYTE, new Uint8Array(4))
}

/** Three layers of each letter, each distinct one painted on a canvas of its own. */
function drawPlainTitle(compositor: Compositor, fontSize: number): void {
  // The canvas is larger than the font size to leave room for the stroke and for strokes below the
  // baseline: size 40 gives 52 by 68 pixels, with the baseline at 48.
  const size = { width: Math.ceil(1.3 * fontSize), height: Math.ceil(1.7 * fontSize) }
  const paint = (letter: string, isStroked: boolean) => {
    const image = Object.assign(document.createElement('canvas'), size)
    const context = Object.assign(image.getContext('2d')!, {
      font: `${fontSize}px "${TEST_STYLE.fontFamily}"`,
      lineWidth: 6,
      lineJoin: 'round',
    })
    // The stroke goes first, so that the fill covers its inner half and the letter keeps its
    // shape.
    if (isStroked) context.strokeText(letter, 8, 1.2 * fontSize)
    context.fillText(letter, 8, 1.2 * fontSize)
    return { ...size, image, metadata: undefined }
  }
  const render: Parameters<typeof requestComposite>[2] = () => ({
    width: WIDTH,
    height: 260,
    metadata: undefined,
    render: (target) => {
      // The layers form the outer loop, so that the fills on top are drawn after the strokes of
      // all letters and no stroke covers a neighbour's fill.
      for (const layer of [0, 1, 2]) {
        LETTERS.forEach((letter, index) => {
          // The key holds what changes the picture and not the position, so a letter that occurs
          // twice is painted once for each layer.
          const { handle } = requestRaster(compositor, [letter, layer, fontSize], () =>
            paint(letter, layer < 2),
          )
          // Fifteen letters go in a row: the one at index 17 is third in the second row, at x 104
          // and y 96.
          drawQuad(compositor, handle, {
            target,
            ...size,
            x: 40 + (index % 15) * 32,
            y: 40 + Math.floor(index / 15) * 56,
          })
        })
      }
    },
  })
  // A key of its own in each pass: an animated title is never the same as in the last.
  const { handle } = requestComposite(compositor, `plain ${compositor.textCache.pass}`, render)
  drawQuad(compositor, handle, { height: 260 })
}

export async function measureTitles(): Promise<string[]> {
  await loadTestFonts(TEST_STYLE.fontFamily)
  const compositor = createCompositor(new OffscreenCanvas(WIDTH, HEIGHT))
  const animations = [entranceOf({ y: 20, rotation: 20 }, splitBy('char', 0.5))]
  const drawTitle = (fontSize: number, frame: number) => {
    const text = textOf(TITLE, {
      fontSize,
      stroke: { color: '#000000', width: 6 },
      wrap: { width: 500 },
    })
    // The 60 frames spread over one second of the animation, so frame 30 shows it at half a
    // second.
    const request = requestOf(text, {
      animations,
      elapsedTicks: (frame * TICKS_PER_SECOND) / FRAMES,
    })
    drawQuad(compositor, renderTextClip(compositor, request).handle, { height: 260 })
  }
  // The size grows before each first picture, because at a size used before the letters could come
  // from a cache. Both contenders share the counter and so do not meet each other's sizes. The
  // animated comparison stays at 40, where reuse is wanted.
  let newSize = 40
  const lines = [
    await compare(
      'First picture of a stroked title, against plain canvases',
      () => drawFrames(compositor, 1, () => drawTitle((newSize += 0.1), 0)),
      () => drawFrames(compositor, 1, () => drawPlainTitle(compositor, (newSize += 0.1))),
    ),
    await compare(
      'Frames of it animated by character, against its quads',
      () => drawFrames(compositor, FRAMES, (frame) => drawTitle(40, frame)),
      () => drawFrames(compositor, FRAMES, () => drawPlainTitle(compositor, 40)),
    ),
  ]
  disposeTextLayouts(compositor)
  destroyCompositor(compositor)
  return lines
}

/**
 * Makes captions without gaps by repeating the title's 14 words, half a second each. The full stop
 * added to the last word ends a sentence after every fourteenth.
 */
function captionsOf(count: number, settings: Partial<CaptionSettings>): ResolvedCaptions {
  const texts = `${TITLE}.`.split(' ')
  return {
    settings: {
      style: TEST_STYLE,
      layout: { maxLines: 2, maxWordsPerLine: 3, maxWidth: 0.9, breakOnSilenceTicks: 0 },
      placement: { x: 0.5, y: 0.5 },
      ...settings,
    },
    words: Array.from({ length: count }, (_, index) => ({
      text: texts[index % texts.length]!,
      startTicks: index * WORD_TICKS,
      endTicks: (index + 1) * WORD_TICKS,
    })),
    fromTicks: 0,
    toTicks: count * WORD_TICKS,
    hidden: false,
  }
}

export async function measureCaptions(): Promise<string[]> {
  await loadTestFonts(TEST_STYLE.fontFamily)
  const compositor = createCompositor(new OffscreenCanvas(WIDTH, HEIGHT))
  const play = (captions: ResolvedCaptions, first: number, count: number, fps = 30) =>
    drawFrames(compositor, count, (frame) => {
      const ticks = ((first + frame) * TICKS_PER_SECOND) / fps
      renderCaptionFrame(compositor, captions, ticks, ticks, 0, 1, WIDTH)
    })
  // The best of four rounds is kept, so that the first one, which fills the caches, does not
  // decide the result.
  const bestOf = async (captions: ResolvedCaptions) => {
    const rounds: number[] = []
    while (rounds.length < 4) rounds.push(await secondsOf(() => play(captions, 0, FRAMES)))
    return Math.min(...rounds)
  }

  const stagger = {
    amount: 0,
    easing: 'linear',
    reverse: false,
    loopOffset: { periods: 0.2, per: 'em' },
  }
  // The split's stagger is replaced by one without any delay of its own but with a loop offset,
  // which sets the characters apart within the repeating wave.
  const split = { ...splitBy('char'), stagger } as TextSplit
  const steps = [{ atTicks: 0, pose: { y: 8 }, easing: 'linear' as const }]
  const waving: Partial<CaptionSettings> = {
    animations: [
      { phase: 'loop', clock: 'span', split, periodTicks: TICKS_PER_SECOND, mirror: true, steps },
    ],
  }
  // The short captions have to be timed before the catalogue's fonts are loaded, since the
  // comparison is between one font and all of them.
  const short = await bestOf(captionsOf(20, waving))
  await loadTestFonts(...hostedFontCatalog.map(({ family }) => family))
  const long = await bestOf(captionsOf(20_000, waving))

  const look = { kind: 'shape', shape: 'pill', fill: '#7c3aed' } as const
  const animation = {
    in: { durationTicks: WORD_TICKS, steps: [{ ...steps[0]!, pose: { scaleX: 0 } }] },
  }
  // At half a second each, 1,200 words last exactly the ten minutes that are played below.
  const marked = captionsOf(1_200, {
    activeWord: { backgrounds: [{ around: 'word', look, animation }] },
  })
  const bytesAfter = (first: number, minutes: number) => {
    // At 10 frames a second, a minute is 600 frames. The second call therefore starts at frame 600
    // and plays 5,400 more, to the end of the captions.
    play(marked, first * 600, minutes * 600, 10)
    // Neither is standard: gc exists only when the engine is started with it exposed, and
    // performance.memory is a feature of Chromium.
    const { gc, performance } = globalThis as unknown as {
      gc: () => void
      performance: { memory: { usedJSHeapSize: number } }
    }
    // Collecting first leaves garbage out of the figure, so that only what is still held counts.
    gc()
    return (
      performance.memory.usedJSHeapSize +
      getTextLayoutCache(compositor).bytes +
      compositor.textCache.bytes
    )
  }
  // The order matters, since the second figure is taken on the same compositor after the first
  // minute has been played.
  const [early, late] = [bytesAfter(0, 1), bytesAfter(1, 9)]
  const { all, free } = compositor.texturePool
  // A composite in the text cache keeps its texture on purpose, so it is not counted as on loan:
  // 12 textures with 7 free and 3 in composites leave 2.
  const onLoan = all.size - free.length - compositor.textCache.composites.size
  const lines = [
    ratioLine(
      'Caption frames with 20,000 words and every font, against 20 words and one',
      long,
      short,
    ),
    `Memory after ten minutes of captions, against one: ${(late / early).toFixed(2)} (${(late / 2 ** 20).toFixed(0)} MiB, ${onLoan} textures on loan)`,
  ]
  disposeTextLayouts(compositor)
  destroyCompositor(compositor)
  return lines
}
