/*
 * Checks that saved colours equal to a palette slot become references to that slot wherever the
 * project can hold one. `bind` builds a saved document and its converted project side by side,
 * converts the captions, binds the palette and returns the project together with the paths left
 * unmapped. `bindText` narrows this to a single text clip. The cases go through texts and their
 * runs, captions, frames and backdrops, and end with colours that have nowhere to be bound.
 */
import {
  type Composition,
  parseComposition,
  type TextClip,
  TICKS_PER_SECOND,
  type TimelineBackdrop,
  type TimelineItem,
  type VideoClip,
} from '@kavrix/editor-document'
import { describe, expect, it } from 'vitest'

import { convertCaptions } from '../captions/index.ts'
import { convertTextClip } from '../text/index.ts'
import { bindPaletteTargets } from './index.ts'

const RED = '#ff0000'
const BLUE = '#0000ff'
/**
 * Red fills slots 1 and 3, so the expected `slot: 1` also shows that the first of two equal slots
 * is taken.
 */
const palette = {
  colors: [
    [1, RED],
    [2, BLUE],
    [3, RED],
  ],
}
const ignore = () => undefined

type Scene = { background?: object; backdrop?: TimelineBackdrop; refusedPalette?: true }

function bind(
  clips: object[],
  items: TimelineItem[],
  { background, backdrop, refusedPalette }: Scene = {},
) {
  // A refused palette is still in the saved document, with a colour name in slot 4, but the
  // project has none.
  const document = {
    customData: [
      ['palette', refusedPalette ? { colors: [...palette.colors, [4, 'salmon']] } : palette],
      ['sceneBackgroundProject', background],
    ],
    timeline: { layers: [{ id: 'row', clips }] },
  }
  const project: Composition = {
    display: { width: 1080, height: 1920, backgroundColor: '#000000' },
    palette: refusedPalette ? undefined : { slots: Object.fromEntries(palette.colors) },
    timeline: { fps: 30, mainLayerId: 'row', backdrop, layers: [{ id: 'row', clips: items }] },
  }
  // Captions are converted first, because their styles must already be in the project when the
  // colours are bound. Both calls work on `project` in place.
  convertCaptions(document, project, ignore)
  const unmapped = bindPaletteTargets(document, project).map(({ path }) => path)
  // Parsing last makes each case also prove that the bound project is still a valid composition.
  return { project: parseComposition(project), unmapped }
}

function bindText(style: object, fields: object = {}, scene?: Scene) {
  // The text has six characters, so a run over all of it goes from 0 to 6.
  const clip = {
    id: 't',
    type: 'CustomTextClip',
    text: 'abcdef',
    duration: 1,
    style: { position: [0, 0], ...style },
    ...fields,
  }
  // The item is converted from the same clip that stands in the saved document, so both sides
  // describe one text.
  const { project, unmapped } = bind([clip], [convertTextClip(clip, ignore, '', ignore)!], scene)
  return { ...(project.timeline.layers[0]!.clips[0] as TextClip).text, unmapped }
}

const run = (start: number, end: number, style: object) => ({ start, end, style })

/**
 * Each clip lasts one second, so clips placed at seconds 0 and 1 follow each other without
 * overlap.
 */
function video(id: string, second: number, fields: Partial<VideoClip> = {}): VideoClip {
  const timing = {
    startTicks: second * TICKS_PER_SECOND,
    durationTicks: TICKS_PER_SECOND,
    contentInTicks: 0,
  }
  const transform = { x: 0, y: 0, width: 1, height: 1 }
  return {
    kind: 'video',
    id,
    ...timing,
    transform,
    wrap: 'clamp',
    video: { assetId: 'talk' },
    ...fields,
  }
}

describe('a saved colour that equals a slot', () => {
  it('is bound wherever a text draws it', () => {
    const gradient = {
      angle: 0,
      stops: [
        { offset: 0, color: '#123456' },
        { offset: 1, color: BLUE },
      ],
    }
    // Blue and red appear in several notations here: `#00F`, the number 0xff0000 and six-digit
    // hex.
    const { style, runs, unmapped } = bindText({
      fill: ['#00F', '#123456'],
      stroke: 0xff0000,
      strokeThickness: 2,
      backgroundColor: RED,
      background: [{ kind: 'shape', fill: { gradient }, shadows: [{ color: RED }] }],
    })
    const drawn = {
      look: {
        fill: { stops: [{ color: '#123456' }, { color: { slot: 2 } }] },
        shadows: [{ color: { slot: 1 } }],
      },
    }
    const paints = {
      fill: { stops: [{ color: { slot: 2 } }, { color: '#123456' }] },
      stroke: { color: { slot: 1 } },
    }
    expect(style).toMatchObject({
      ...paints,
      backgrounds: [{ look: { fill: { slot: 1 } } }, drawn],
    })
    // Arrays must match in length, so the run holds the drawn background alone; the plain
    // background colour belongs to the block.
    expect(runs[0]!.style).toMatchObject({ ...paints, backgrounds: [drawn] })
    expect(unmapped).toEqual([])
  })

  // Upper case makes no difference, a short `#f00` as the single fill stays as written, and
  // without a palette in the project nothing is bound or reported.
  it.each([
    ['#FF0000', {}, { slot: 1 }],
    ['#f00', {}, '#f00'],
    [RED, { refusedPalette: true } as const, RED],
  ])('as the fill %s of a text, in the scene %j, becomes %j', (fill, scene, expected) => {
    expect(bindText({ fill }, {}, scene)).toMatchObject({
      style: { fill: expected },
      runs: [{ style: { fill: expected } }],
      unmapped: [],
    })
  })

  it('is bound in the whole text when its runs are left over from a longer one', () => {
    // The run from 6 to 9 lies wholly behind the six characters, so one run with the block's style
    // covers the text.
    const { runs } = bindText({ fill: RED }, { styleRuns: [run(6, 9, {})] })
    expect(runs).toEqual([run(0, 6, { fill: { slot: 1 } })])
  })

  it('joins runs that now look alike, and spares the colour of a run laid over them', () => {
    // The first two runs differ only in the case of their hex digits, and both become slot 1. The
    // third covers 4 to 6, which leaves 0 to 4 as one joined run and keeps its own colour.
    const styleRuns = [
      run(0, 2, { fill: '#FF0000' }),
      run(2, 6, { fill: RED }),
      run(4, 6, { fill: '#123456' }),
    ]
    expect(bindText({}, { styleRuns }).runs).toEqual([
      run(0, 4, { fill: { slot: 1 } }),
      run(4, 6, { fill: '#123456' }),
    ])
  })

  it.each([0, 3])(
    'follows into the runs that inherit it from a block with a stroke of %i',
    (strokeThickness) => {
      // The first run sets a thickness but no colour and inherits the block's blue, even when the
      // block's own stroke is 0 thick. The second brings its own colour, which is no slot.
      const styleRuns = [
        run(0, 3, { strokeThickness: 2 }),
        run(3, 6, { strokeThickness: 2, stroke: '#123456' }),
      ]
      const { runs, unmapped } = bindText({ stroke: BLUE, strokeThickness }, { styleRuns })
      expect(runs.map(({ style }) => style.stroke!.color)).toEqual([{ slot: 2 }, '#123456'])
      expect(unmapped).toEqual([])
    },
  )

  it("is bound in a caption's own video, unless its base style draws another", () => {
    // `videoClipId` ties a caption to the video of that id.
    const caption = (id: string, startTime: number, fields: object) => ({
      id: `caption of ${id}`,
      type: 'CaptionClip',
      startTime,
      duration: 1,
      subtitles: [],
      customData: [['videoClipId', id]],
      ...fields,
    })
    const bound = caption('a', 0, {
      style: { fill: RED },
      config: { activeWordStyle: { fill: BLUE } },
    })
    // Here the base style overrides the red of `style`, so no red is drawn and there is nothing to
    // bind.
    const covered = caption('b', 1, {
      style: { fill: RED },
      config: { baseStyle: { fill: '#123456' } },
    })
    const { project, unmapped } = bind([bound, covered], [video('a', 0), video('b', 1)])
    expect(project.timeline.layers[0]!.clips).toMatchObject([
      { captioned: { style: { fill: { slot: 1 } }, activeWord: { fill: { slot: 2 } } } },
      { captioned: { style: { fill: '#123456' } } },
    ])
    // The project's shared caption style keeps its plain red; the binding shows on the video's own
    // captions, and nothing is reported.
    expect([project.captions!.style.fill, unmapped]).toEqual([RED, []])
  })

  it('is bound in backdrops and frame borders', () => {
    const stops = [
      { offset: 0, color: '#123456' },
      { offset: 1, color: RED },
    ]
    // The number 255 is 0x0000ff, the blue of slot 2, and matches the stroke paint of the item
    // below.
    const frame = {
      id: 'f',
      type: 'FrameClip',
      style: { borderColor: 255, shapeColor: 255 },
      customData: [['sceneBackground', { kind: 'color', color: RED }]],
    }
    const item = video('f', 0, {
      stroke: { width: 1, style: 'solid', paint: BLUE },
      backdrop: { kind: 'paint', paint: RED },
    })
    // The stops are cloned, so that binding the backdrop cannot alter the saved background it is
    // compared with.
    const backdrop: TimelineBackdrop = {
      kind: 'paint',
      paint: { gradient: 'linear', angle: 0, stops: structuredClone(stops) },
    }
    expect(
      bind([frame], [item], { background: { kind: 'gradient', stops }, backdrop }).unmapped,
    ).toEqual([])
    expect(backdrop).toMatchObject({
      paint: { stops: [{ color: '#123456' }, { color: { slot: 1 } }] },
    })
    // Reads the very objects that were passed in, which works because the binding writes into
    // them.
    expect(item).toMatchObject({ stroke: { paint: { slot: 2 } }, backdrop: { paint: { slot: 1 } } })
  })

  it("stays a colour in an animated backdrop's own palette", () => {
    const backdrop: TimelineBackdrop = {
      kind: 'lottie',
      assetId: 'waves',
      palette: { slots: { 1: RED, 2: BLUE } },
    }
    // A clone goes in, so the original can serve as the untouched expectation.
    const { project, unmapped } = bind([], [], {
      background: { kind: 'motion', palette },
      backdrop: structuredClone(backdrop),
    })
    expect(project.timeline.backdrop).toEqual(backdrop)
    // Index 2 is the third pair, the second red. The backdrop's own palette holds slots 1 and 2
    // and has no slot 3.
    expect(unmapped).toEqual(['project.backdrop:$.projectBackground.palette.colors[2][1]'])
  })

  it('is reported where it is drawn without a paint', () => {
    const style = { strokeColor: RED }
    const reference = ['captionReferences', [{ captionStyleConfig: { baseStyle: { fill: RED } } }]]
    // None of these has a place for its red. The first has no item but is linked to a layout cell,
    // the second has neither, and the third has a video but its red sits in a caption reference.
    const clips = [
      { id: 'cell', style, customData: [['layoutLink', { cellId: 'b' }]] },
      { id: 'omitted', style },
      { id: 'kept', customData: [reference] },
    ]
    // Only the clip in a layout cell is reported; the other two pass in silence.
    expect(bind(clips, [video('kept', 0)]).unmapped).toEqual([
      'cell:$.layers[0].clips[0].style.strokeColor',
    ])
  })
})
