/*
 * Draws small projects through the planner, the source store and the compositor, and checks the
 * pixels that come back. Every test goes through one helper, which plans the frame at half a
 * second, waits for its sources, draws into a pooled texture of 160 by 90 and fails if a texture
 * stays on loan. Layout cases are compared as sketches of 24 letters, while blending cases are
 * compared with other drawings, some with the mean of two. The opened media sit in one shared map,
 * and two tests add pictures of their own to it before they draw.
 */
import type { BlendMode, Composition, ImageClip, TimelineItem } from '@kavrix/editor-document'
import {
  crossFade,
  group,
  image,
  rowEffect,
  seconds,
  text,
  video,
} from '@kavrix/editor-document/testing'
import { expect, test } from 'vitest'

import { beginVisualPass, endVisualPass, withPooledTexture } from '../../compositor/index.ts'
import {
  createTestCompositor,
  expectSamePicture,
  type Picture,
  pixelAt,
  readTexture,
  texturesOnLoan,
} from '../../compositor/testing/index.ts'
import { textContentBounds } from '../../text/clips/index.ts'
import { planFrame } from '../plans/index.ts'
import * as store from '../sources/index.ts'
import {
  configureTestFonts,
  fixtures,
  openCanvas,
  openFile,
  paintQuarters,
  smallProject,
} from '../testing/index.ts'
import { drawFramePlan } from './index.ts'

configureTestFonts()

const DARK_FILM = ['-f', 'lavfi', '-i', 'color=black:size=160x90:duration=1', '-c:v', 'libx264']

const media = new Map([
  await openCanvas('picture', 512, 512, paintQuarters),
  await openCanvas('white', 512, 512, (context) => {
    context.fillStyle = '#fff'
    context.fillRect(0, 0, 512, 512)
  }),
  await openCanvas('grey', 16, 16, (context) => {
    // No channel is empty or full, so the blends part ways over pure colours: where red is full
    // below, normal gives 160 and screen 255; where it is empty, screen gives 160 and multiply 0.
    context.fillStyle = 'rgb(160 96 200)'
    context.fillRect(0, 0, 16, 16)
  }),
  await openFile('film', 'video', await fixtures.videoFixture({ width: 640, height: 360 })),
  await openFile('dark', 'video', await fixtures.ffmpegFixture('.mp4', DARK_FILM)),
])

async function draw(project: Composition, copy = store.DEFAULT_COPY_SETTING): Promise<Picture> {
  const runtime = createTestCompositor()
  const held = store.createSourceStore(() => runtime, copy)
  // At half a second, clips that start at 0 and last 1 are in their middle, and a dissolve around
  // a cut at 0.5 is halfway.
  const plan = planFrame(project, media, seconds(0.5), (input) => textContentBounds(runtime, input))
  store.beginSourcesPass(held, 0)
  beginVisualPass(runtime, 160, 90)
  try {
    const options = { keyPrefix: '', now: () => performance.now() }
    const { sources, error } = await store.waitForSources(held, plan.demands, options)
    if (!sources) throw error
    return withPooledTexture(runtime.texturePool, 160, 90, (output) => {
      drawFramePlan({ project, runtime, plan, sources, output })
      return readTexture(runtime, output, 'drawn')
    })
  } finally {
    // This runs after a failure too. The count comes last, when the pass has ended and the store
    // is disposed, so a texture still on loan is one that nobody gave back.
    endVisualPass(runtime)
    store.disposeSources(held)
    expect(texturesOnLoan(runtime)).toBe(0)
  }
}

const LETTERS = '.BGCRMYW'

/** A letter for the colour in the middle of each cell of an 8 x 3 grid; small at half strength. */
function sketchOf(picture: Picture): string {
  const letterAt = (x: number, y: number): string => {
    const channels = pixelAt(picture, x, y).slice(0, 3)
    // Each channel above 90 sets a bit, red first, and the bits index LETTERS: yellow is 110, or
    // 6, and reads Y. A full channel at half strength is about 128, above 90 but below 170, so its
    // letter turns small; at a quarter, 64, it reads as a dot.
    const letter = LETTERS[channels.reduce((bits, value) => bits * 2 + Number(value > 90), 0)]!
    return Math.max(...channels) < 170 ? letter.toLowerCase() : letter
  }
  // The picture's middle is at 45, so the first two rows sample its upper half and the third its
  // lower half.
  return [10, 36, 80]
    .map((y) => Array.from({ length: 8 }, (_, cell) => letterAt(cell * 20 + 10, y)).join(''))
    .join(' ')
}

const FULL = { x: 80, y: 45, width: 160, height: 90 }
const quarters = (fields: Partial<ImageClip> = {}, id = 'a', start = 0, length = 1): ImageClip =>
  image(id, start, length, { transform: FULL, ...fields })
const white = (fields: Partial<ImageClip> = {}, start = 0) =>
  quarters({ image: { assetId: 'white' }, ...fields }, 'white', start)

const INVERT = { shader: { type: 'invert_colors' as const, amount: 1 } }
const inverted = [{ effect: INVERT, fromTicks: 0, toTicks: seconds(1) }]
/**
 * The fields say how much is cut from each side, so this keeps green above yellow, which then
 * fills the whole box.
 */
const RIGHT_HALF = { left: 0.5, top: 0, right: 0, bottom: 0 }
const NEUTRAL = {
  exposure: 0,
  temperature: 0,
  tint: 0,
  contrast: 0,
  saturation: 0,
  blackPoint: 0,
  whitePoint: 1,
}
/**
 * Both steps hold the same blur, so it is 2 at whatever time the frame is drawn.
 */
const blurring: ImageClip['animations'] = [
  {
    phase: 'loop',
    periodTicks: seconds(1),
    mirror: false,
    steps: [
      { atTicks: 0, pose: { blur: 2 }, easing: 'linear' },
      { atTicks: seconds(1), pose: { blur: 2 }, easing: 'linear' },
    ],
  },
]
/**
 * Centred at 45, the box runs from -35 to 125 and the shape widens downwards. At 10 pixels down it
 * is 45 of 160 from the tip, so 45 wide, and fills just the two middle cells.
 */
const TRIANGLE = { mask: { shape: 'triangle' as const }, transform: { ...FULL, height: 160 } }
const NARROW = { ...FULL, width: 40 }

// Each case has a name, its rows of items from the bottom up, and the expected sketch. A clip at
// 0.5 under an effect reads as small letters; fading it twice would leave 64 and a dot. In the
// faded group, fading each child by itself would let the white through at 110, 36 and raise red to
// about 191, a capital R. Where the multiplying clip covers its sibling, red times green is black,
// so the half of the red that remains reads r.
test.for<[string, TimelineItem[][], string]>([
  ['a picture', [[quarters()]], 'RRRRGGGG RRRRGGGG BBBBYYYY'],
  [
    'mirrored and half seen',
    [[quarters({ transform: { ...FULL, reflectX: true }, opacity: 0.5 })]],
    'ggggrrrr ggggrrrr yyyybbbb',
  ],
  [
    'turned',
    [[quarters({ transform: { ...FULL, width: 90, height: 80, rotation: Math.PI / 2 } })]],
    '..BBRR.. ..BBRR.. ..YYGG..',
  ],
  ['cropped', [[quarters({ crop: RIGHT_HALF })]], 'GGGGGGGG GGGGGGGG YYYYYYYY'],
  [
    'cropped while it blurs',
    [[quarters({ crop: RIGHT_HALF, animations: blurring })]],
    'GGGGGGGG GGGGGGGG YYYYYYYY',
  ],
  [
    'with a layout cell',
    [
      [
        quarters({
          transform: { ...NARROW, x: 20 },
          layout: { cells: [{ transform: { ...NARROW, x: 140 }, crop: RIGHT_HALF }] },
        }),
      ],
    ],
    'RG....GG RG....GG BY....YY',
  ],
  [
    'under an effect, faded once',
    [[quarters({ effects: inverted, opacity: 0.5, crop: RIGHT_HALF })]],
    'mmmmmmmm mmmmmmmm bbbbbbbb',
  ],
  [
    'with a stroke as wide under an effect as without',
    [[quarters({ effects: inverted, stroke: { width: 20, paint: '#000000', style: 'solid' } })]],
    'WWWWWWWW WCCCMMMW WWWWWWWW',
  ],
  [
    'graded',
    [[quarters({ colorAdjustments: { ...NEUTRAL, exposure: -1, contrast: -1 } })]],
    'rrrrgggg rrrrgggg bbbbyyyy',
  ],
  [
    'graded and enlarged beyond any texture',
    [
      [
        quarters({
          colorAdjustments: { ...NEUTRAL, exposure: -1, contrast: -1 },
          transform: { ...FULL, width: 16_000 },
        }),
      ],
    ],
    'rrrrgggg rrrrgggg bbbbyyyy',
  ],
  [
    'cut to a shape and enlarged beyond any texture',
    [[quarters({ mask: { shape: 'circle' }, transform: { ...FULL, width: 16_000 } })]],
    '...RG... ..RRGG.. ...BY...',
  ],
  [
    'through a look-up table',
    [[quarters({ lut: { assetId: 'white', intensity: 1 }, transform: NARROW })]],
    '...WW... ...WW... ...WW...',
  ],
  ['cut to a shape', [[quarters({ ...TRIANGLE })]], '...RG... ..RRGG.. .BBBYYY.'],
  [
    'cut to a shape under an effect',
    [[quarters({ ...TRIANGLE, effects: inverted })]],
    '...CM... ..CCMM.. .YYYBBB.',
  ],
  [
    'cropped and cut to a letter',
    [[quarters({ mask: { shape: 'glyph', char: 'M' }, crop: RIGHT_HALF })]],
    '.GG..GG. .GGGGGG. .YYYYYY.',
  ],
  [
    'before its blurred self',
    [
      [
        quarters({
          transform: NARROW,
          crop: RIGHT_HALF,
          backdrop: { kind: 'blurredSelf', radius: 2 },
        }),
      ],
    ],
    'RRRGGGGG RRRGGGGG BBBYYYYY',
  ],
  [
    'before a picture',
    [[white({ transform: NARROW, backdrop: { kind: 'media', assetId: 'picture' } })]],
    'RRRWWGGG RRRWWGGG BBBWWYYY',
  ],
  [
    'before a colour',
    [[white({ transform: NARROW, backdrop: { kind: 'paint', paint: '#00ffff' } })]],
    'CCCWWCCC CCCWWCCC CCCWWCCC',
  ],
  [
    'a row effect on what lies below it',
    [
      [quarters()],
      [
        {
          kind: 'effect',
          id: 'e',
          startTicks: 0,
          durationTicks: seconds(1),
          contentInTicks: 0,
          effect: INVERT,
        },
      ],
      [white({ transform: NARROW })],
    ],
    'CCCWWMMM CCCWWMMM YYYWWBBB',
  ],
  [
    'a faded group, whose children do not show through each other',
    [
      [
        group(
          'g',
          0,
          [
            white({ transform: { ...NARROW, x: 0, y: 0 } }),
            quarters({ transform: { ...FULL, x: 0, y: 0, height: 180 } }),
          ],
          { transform: { x: 120, y: 45, scale: 0.5 }, opacity: 0.5 },
        ),
      ],
    ],
    '....rrgg ....rrgg ....bbyy',
  ],
  [
    'a group that reaches far beyond the picture',
    [
      [
        group('g', 0, [quarters({ transform: { ...FULL, x: 0, y: 0, width: 16_000 } })], {
          transform: { x: 80, y: 45 },
        }),
      ],
    ],
    'RRRRGGGG RRRRGGGG BBBBYYYY',
  ],
  [
    'groups in groups, with a layout cell',
    [
      [
        group(
          'outer',
          0,
          [
            group(
              'inner',
              0,
              [
                quarters({
                  transform: { ...NARROW, x: -20, y: 0 },
                  layout: { cells: [{ transform: { ...NARROW, x: 60, y: 0 } }] },
                }),
              ],
              { transform: { x: 0, y: 0, rotation: Math.PI } },
            ),
          ],
          { transform: { x: 80, y: 45 } },
        ),
      ],
    ],
    'YB..YB.. YB..YB.. GR..GR..',
  ],
  [
    'a clip that multiplies what its group has below',
    [
      [
        group(
          'g',
          0,
          [
            quarters({ transform: { ...NARROW, x: 0, y: 0 } }),
            quarters({
              transform: { ...FULL, x: 0, y: 0, reflectX: true },
              opacity: 0.5,
              blend: 'multiply',
            }),
          ],
          { transform: { x: 80, y: 45 } },
        ),
      ],
    ],
    'gggrgrrr gggrgrrr yyybybbb',
  ],
  [
    'a group shrunk to nothing',
    [
      [
        group('g', 0, [quarters()], {
          animation: { 'transform.scale': [{ atTicks: 0, value: 0, easing: 'linear' }] },
        }),
      ],
    ],
    '........ ........ ........',
  ],
  [
    'the middle of a dissolve',
    [
      [
        quarters({ transitionOut: crossFade(0.2) }, 'a', 0, 0.5),
        quarters({ opacity: 0 }, 'b', 0.5),
      ],
    ],
    'rrrrgggg rrrrgggg bbbbyyyy',
  ],
  [
    'the first half of a transition without a shader',
    [
      [
        quarters(
          { transitionOut: { beforeTicks: seconds(0.1), afterTicks: seconds(0.2) } },
          'a',
          0,
          0.5,
        ),
        white({}, 0.5),
      ],
    ],
    'RRRRGGGG RRRRGGGG BBBBYYYY',
  ],
])('%s', async ([, rows, sketch]) => {
  // A row's index becomes its key, and later rows lie above earlier ones. The last case has 0.1
  // seconds before the cut and 0.2 after it, so the progress is a third and the first clip shows
  // alone. The circle in a box 16000 wide is still 90 across: 35 above its centre it reaches about
  // 28 to each side, which fills only the cells at 70 and 90.
  const project = smallProject(Object.fromEntries(rows.entries()))
  expect(sketchOf(await draw(project))).toBe(sketch)
})

const overQuarters = (...items: TimelineItem[]): Promise<Picture> =>
  draw(smallProject({ main: [quarters()], above: items }))

test.for([
  ['normal', 'normal'],
  ['screen', 'screen'],
  ['multiply', 'multiply'],
  ['add', 'add'],
  ['multiply', 'screen'],
  ['screen', 'normal'],
] as const)('clips that dissolve from %s to %s blend as they do alone', async ([from, to]) => {
  const clip = (blend: BlendMode, id: string, start: number, length: number): ImageClip =>
    quarters(
      { image: { assetId: 'grey' }, transform: NARROW, opacity: 0.8, blend },
      id,
      start,
      length,
    )
  const outgoing = { ...clip(from, 'from', 0, 0.5), transitionOut: crossFade(0.2) }
  const halfway = await overQuarters(outgoing, clip(to, 'to', 0.5, 0.5))
  // Drawn alone, each clip lasts the whole second, so no transition touches it. The mean of the
  // two matches the halfway frame even for unequal blends, because layDown mixes two finished
  // blends instead of blending one mixed picture.
  const [first, second] = [
    await overQuarters(clip(from, 'from', 0, 1)),
    await overQuarters(clip(to, 'to', 0, 1)),
  ]
  const mean = first.data.map((value, at) => (value + second.data[at]!) / 2)
  expectSamePicture(halfway, { ...halfway, data: mean })
})

/** Laid over the clip by an effect that changes nothing else. */
const lit = (assetId: string, blend: BlendMode): Partial<ImageClip> => {
  const shader = { type: 'invert_colors' as const, amount: 0 }
  const effect = { shader, overlay: { assetId, blend, fit: 'stretch' as const } }
  return { effects: [{ effect, fromTicks: 0, toTicks: seconds(100) }] }
}

test.for(['screen', 'add', 'multiply'] as const)(
  'the light of an effect (%s) dissolves with its clip',
  async (blend) => {
    // The white clip covers only the two middle cells. Elsewhere the lit clip fades out to the
    // quarters below, and an overlay that did not fade along with it would move the result away
    // from the mean.
    const [first, second] = [quarters(lit('film', blend)), white({ transform: NARROW })]
    const cut = { durationTicks: seconds(0.5), transitionOut: crossFade(0.2) }
    const halfway = await overQuarters(
      { ...first, ...cut },
      { ...second, startTicks: seconds(0.5) },
    )
    const [before, after] = [await overQuarters(first), await overQuarters(second)]
    const mean = before.data.map((value, at) => (value + after.data[at]!) / 2)
    expectSamePicture(halfway, { ...halfway, data: mean })
  },
)

test.for(['screen', 'add'] as const)(
  'where a dissolving clip is clear, the dark of an effect (%s) covers nothing',
  async (blend) => {
    // The two drawings compared differ only in the black overlay. Screen and add with black change
    // no colour, so a difference in the corners that the triangle leaves clear would mean that the
    // overlay had hidden the quarters below.
    const dissolve = (fields: Partial<ImageClip>): Promise<Picture> => {
      const cut = { transitionOut: crossFade(0.2), mask: { shape: 'triangle' as const } }
      const after = white({ transform: NARROW }, 0.5)
      return overQuarters(quarters({ ...cut, ...fields }, 'a', 0, 0.5), after)
    }
    expectSamePicture(await dissolve(lit('dark', blend)), await dissolve({}))
  },
)

test('a clip that multiplies is drawn as it is where its group has nothing below', async () => {
  const centred = { ...NARROW, x: 0, y: 0 }
  const clip = quarters({ image: { assetId: 'grey' }, transform: centred, opacity: 0.5 }, 'grey')
  const place = { transform: { x: 80, y: 45 } }
  // The clip blends inside its group, which starts out clear, so multiply has to act as normal
  // there although the quarters lie below the group.
  const multiplied = await overQuarters(group('g', 0, [{ ...clip, blend: 'multiply' }], place))
  expectSamePicture(multiplied, await overQuarters(group('g', 0, [clip], place)))
})

test('a zoomed video looks the same from the part that a preview copies as from all of it', async () => {
  // A quarter of 640 by 360 each way is 160 by 90, one film pixel for each pixel drawn, so a part
  // copied with too little detail would show.
  const zoom = { factor: 4, centerX: 0.7, centerY: 0.6 }
  const project = smallProject({ main: [video('a', 0, 1, { transform: FULL, zoom })] })
  const [part, whole] = [await draw(project), await draw(project, { size: 'source' })]
  // Without this, two blank pictures would pass as equal.
  expect(new Set(whole.data).size).toBeGreaterThan(50)
  expect(Math.max(...part.data.map((value, at) => Math.abs(value - whole.data[at]!)))).toBeLessThan(
    3,
  )
})

test.for([
  ['plain', {}],
  ['inverted', { effects: inverted }],
  ['cut to a shape', { mask: { shape: 'circle' as const } }],
] as const)('a large picture drawn small does not flicker: %s', async ([, fields]) => {
  const [, lines] = await openCanvas('lines', 2000, 1125, (context) => {
    context.fillStyle = '#fff'
    for (let x = 0; x < 2000; x += 4) context.fillRect(x, 0, 2, 1125)
  })
  media.set('lines', lines)
  const clip = quarters({ ...fields, image: { assetId: 'lines' } })
  const picture = await draw(smallProject({ main: [clip] }), { size: 'source' })
  // The samples run from 60 to 99 in the middle row, well inside the circle of 90 around 80, so
  // its edge cannot count as flicker.
  const middle = Array.from({ length: 40 }, (_, x) => pixelAt(picture, 60 + x, 45)[0]!)
  expect(Math.max(...middle) - Math.min(...middle)).toBeLessThan(12)
})

// The first source is itself wider than the 8192 pixels that affordableUnits allows for a side.
// The second is 3000, but for a letter effectAreaOf divides that by the visible part, which a zoom
// of 4 makes small.
test.for([
  ['of a panorama', 9000, {}],
  ['around a letter', 3000, { mask: { shape: 'glyph', char: 'I' } }],
] as const)('an effect has room beside a zoomed picture: %s', async ([, width, fields]) => {
  const [, panorama] = await openCanvas('panorama', width, 100, (context) => {
    context.fillStyle = 'rgb(200 100 0)'
    context.fillRect(0, 0, width, 100)
  })
  media.set('panorama', panorama)
  const clip = quarters({
    ...fields,
    image: { assetId: 'panorama' },
    transform: { ...FULL, width: 1600, height: 900 },
    zoom: { factor: 4, centerX: 0.5, centerY: 0.5 },
    effects: inverted,
  })
  const picture = await draw(smallProject({ main: [clip] }))
  expect(pixelAt(picture, 80, 60)).toEqual([55, 155, 255, 255])
})

test.for([[[]], [inverted]])('a text stands upright at its anchor', async ([effects]) => {
  // The effect inverts the black fill to white, so ink is bright in both runs and one threshold
  // serves.
  const fill = effects!.length > 0 ? '#000000' : '#ffffff'
  const style = { fontFamily: 'Arimo', fontSize: 60, fill }
  const title = text('t', 0, 1, {
    text: { value: 'L', style, runs: [{ start: 0, end: 1, style: {} }] },
    sizing: { mode: 'intrinsic', anchorX: 0, anchorY: 0 },
    transform: { x: 100, y: 10, width: 1, height: 1 },
    effects,
  })
  const picture = await draw(smallProject({ main: [title] }))
  const isInk = (x: number, y: number): boolean => pixelAt(picture, x, y)[0]! > 200
  // The anchor is the text's top left corner, at 100, 10. An upside-down L would have its foot at
  // the top, and so ink at 125, 24 and none at 125, 62.
  const [stem, foot, besideStem, beforeAnchor] = [
    isInk(107, 30),
    isInk(125, 62),
    isInk(125, 24),
    isInk(98, 30),
  ]
  expect({ stem, foot, besideStem, beforeAnchor }).toEqual({
    stem: true,
    foot: true,
    besideStem: false,
    beforeAnchor: false,
  })
})

test('a blur on an effect row leaves no dark rim around the picture', async () => {
  const picture = await draw(smallProject({ main: [white()], effects: [rowEffect('blur', 0, 1)] }))
  // White fills the frame, so every channel, alpha included, has to stay at 255. A blur that took
  // in clear pixels from beyond the edge would lower some of them.
  expect(Math.min(...picture.data)).toBe(255)
})

test('a picture before its blurred self has no dark rim either', async () => {
  const backdrop = { kind: 'blurredSelf', radius: 30 } as const
  // The clip itself covers only the middle, so the blurred copy alone has to keep the sides and
  // the frame's edges at full white.
  const picture = await draw(smallProject({ main: [white({ transform: NARROW, backdrop })] }))
  expect(Math.min(...picture.data)).toBe(255)
})
