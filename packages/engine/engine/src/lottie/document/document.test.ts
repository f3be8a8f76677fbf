/*
 * Exercises the document tools through their public index, on small documents put together by
 * shared helpers. The cases run from finding editable properties, through matching colours to
 * palette slots and turning overrides back into document values, to decoding inline documents and
 * auditing sources. Several feed damaged, self-referring or extremely deep input, where the
 * expected outcome is an empty list, a clear error or a single finding.
 */
import { describe, expect, test } from 'vitest'

import {
  BLUE,
  fill,
  gradient,
  GREEN,
  lottieOf,
  moving,
  precomposition,
  RED,
  square,
  still,
  stroke,
  words,
} from '../testing/index.ts'
import {
  auditLottieSource,
  colourChannelsToHex,
  LottieLayerTree,
  lottieOverrideValue,
  matchPaletteSlots,
  paletteBindingsFromMatches,
  parseInlineLottie,
  parsePalette,
  savedLottiePropertyShape,
} from './index.ts'

const propertiesOf = (document: unknown) =>
  LottieLayerTree.generatePropertiesFromLottie(document).properties

/**
 * Two colour stops of four numbers each, red at 0 and blue at 1, then two alpha pairs: opaque at 0
 * and half opaque at 1.
 */
const RED_TO_BLUE = [0, 1, 0, 0, 1, 0, 0, 1, 0, 1, 1, 0.5]

describe('editable properties', () => {
  // Two layers share the name "Box" so that their properties get the same id. One asset is reached
  // through "My Comp" and the other by no layer, which covers both ways an asset can be listed.
  const document = lottieOf(
    [
      words('Big  Title', ['a', 'b']),
      precomposition('My Comp', 'Icon_1'),
      square('Box', fill(still(RED))),
      square('Box', fill(still(BLUE))),
    ],
    {
      assets: [
        { id: 'Icon_1', layers: [square('Ring', { ty: 'gr', it: [stroke(moving(RED, BLUE))] })] },
        { id: 'spare', layers: [square('Sky', gradient(still(RED_TO_BLUE)))] },
      ],
    },
  )

  test('are found in texts, groups, keyframes, precompositions and unused assets', () => {
    const properties = propertiesOf(document)
    // The doubled blank of "Big  Title" shrinks to one hyphen in ids but stays in paths. "Ring"
    // appears only below "My Comp", because an asset that has been walked is not listed again
    // under "Asset".
    expect(properties.map(({ id, label, path }) => `${id} | ${label} | ${path}`)).toEqual([
      'big-title-text | Big  Title Text | Big  Title',
      'big-title-fill-color | Big  Title Color | Big  Title/t/d/k/0/s/fc',
      'big-title-fill-color-1 | Big  Title Color 2 | Big  Title/t/d/k/1/s/fc',
      'my-comp-ring-shape-stroke-stroke-color-0-s | Stroke Stroke Color | My Comp/Ring/Shape/Stroke/c/k/0/s',
      'my-comp-ring-shape-stroke-stroke-color-1-s | Stroke Stroke Color | My Comp/Ring/Shape/Stroke/c/k/1/s',
      'my-comp-ring-shape-stroke-stroke-width | Stroke Stroke Width | My Comp/Ring/Shape/Stroke/w/k',
      'box-fill-fill-color | Fill Fill | Box/Fill/c/k',
      'asset-sky-gradient-gradient-color | Gradient Gradient | Asset/Sky/Gradient/g/k/k',
    ])
    // Of the two "Box" fills the first one wins, hence RED and not BLUE.
    expect(properties.slice(-2).map(({ value }) => value)).toEqual([
      RED,
      {
        colorStops: [0, 1],
        colorValues: [
          [1, 0, 0],
          [0, 0, 1],
        ],
        alphaStops: [0, 1],
        alphaValues: [1, 0.5],
      },
    ])
    // The reference qualifies because it contains "icon" in some letter case.
    expect(LottieLayerTree.extractRefIds(document)).toEqual(new Map([['My Comp', 'Icon_1']]))
  })

  test('of a damaged document are none', () => {
    // Each entry breaks a different assumption: layers and shapes that are no records, a colour
    // that is a bare number, a gradient claiming 1e12 stops with one number stored, and text data
    // that is a list. The gradient must be turned down by its length, not by looping over its
    // stops.
    const layers = [
      null,
      3,
      { ty: 4, shapes: [null, { ty: 'fl', c: 1 }, { ty: 'gf', g: { p: 1e12, k: still([1]) } }] },
      { ty: 5, t: [] },
    ]
    expect(propertiesOf({ layers, assets: 'none' })).toEqual([])
  })

  test('are refused for precompositions that never end or double at every level', () => {
    const looping = [{ id: 'a', layers: [precomposition('Again', 'a')] }]
    expect(() => propertiesOf(lottieOf([], { assets: looping }))).toThrow('a refers to itself')
    // Each level refers to the next one twice, so the deepest would unfold to 2^60 layers. The
    // test can only finish if the document is refused before it is walked.
    const doubling = Array.from({ length: 60 }, (_, level) => ({
      id: `level${level}`,
      layers: ['Left', 'Right'].map((name) => precomposition(name, `level${level + 1}`)),
    }))
    expect(() =>
      propertiesOf(lottieOf([precomposition('Top', 'level0')], { assets: doubling })),
    ).toThrow('too many layers')
  })
})

describe('palettes', () => {
  test('a stored palette keeps its sound entries', () => {
    // The first entry for slot 1 is kept and the second reported, slot 8 lies outside 1 to 7, and
    // a null id turns into the text "null". None of these faults costs the caller the rest of the
    // palette.
    expect(
      parsePalette({
        id: null,
        colors: [
          [1, '#ff0000'],
          [1, '#00ff00'],
          [8, '#000'],
        ],
      }),
    ).toEqual({
      palette: { slots: { 1: '#ff0000' }, presetId: 'null' },
      errors: ['Duplicate palette slot 1', 'Invalid palette entry [8,"#000"]'],
    })
    // This entry has a valid slot and a string, so it passes the entry check and fails in the
    // schema. In that case no palette is returned at all.
    expect(parsePalette({ colors: [[3, 'soot']] })).toEqual({
      errors: ['slots.3: Expected a CSS color'],
    })
    expect(parsePalette([])).toEqual({ errors: ['Invalid serialized palette'] })
  })

  // Half of 255 is 127.5, which rounds to 128 or `80`. The last row shows 2 and -1 clamped to 1
  // and 0, and an alpha of 1 left out.
  test.each([
    [[1, 0.5, 0], '#ff8000'],
    [[0, 0, 0, 0.5], '#00000080'],
    [[2, 1, -1, 1], '#ffff00'],
  ])('%j is written %s', (channels, text) => {
    expect(colourChannelsToHex(channels)).toBe(text)
  })

  test('colours follow the slots they were drawn with, unless a slot is out of place', () => {
    const properties = propertiesOf(
      lottieOf([
        square('Sky', gradient(still(RED_TO_BLUE))),
        square('Leaf', fill(still(GREEN))),
        square('Rim', stroke(still(RED))),
      ]),
    )
    // Green is second in the palette but stored under key 3, so position and slot disagree and it
    // stays unbound. Red is first under key 1 and matches despite the upper-case hex.
    const { bindings, issues } = matchPaletteSlots(
      properties,
      new Map([
        [1, '#FF0000'],
        [3, '#00FF00'],
      ]),
    )
    expect(issues).toEqual([
      {
        code: 'palette-position-slot-mismatch',
        path: '3',
        message: 'Main binds list position 2 as slot; serialized key is 3',
      },
    ])
    // "Leaf" gets no override because its only colour was the mismatched green.
    const overrides = paletteBindingsFromMatches(properties, bindings)
    expect(overrides).toMatchObject([
      { kind: 'fill', path: 'Sky/Gradient/g/k/k' },
      { kind: 'stroke', path: 'Rim/Stroke/c/k', paint: { slot: 1 } },
    ])
    // Only the red stop is bound to slot 1, so it alone turns white; the blue stop and the alpha
    // values come from the document.
    expect(lottieOverrideValue(overrides[0]!, { 1: '#fff' })).toEqual({
      colorStops: [0, 1],
      colorValues: [
        [1, 1, 1],
        [0, 0, 1],
      ],
      alphaStops: [0, 1],
      alphaValues: [1, 0.5],
    })
  })
})

test('line feeds of a text become the line breaks of the format', () => {
  // The lone line feed is converted, while the one that already follows a carriage return stays.
  expect(lottieOverrideValue({ kind: 'text', path: 'Title', value: 'a\nb\r\nc' })).toBe('a\rb\r\nc')
})

test('inline documents are decoded', () => {
  expect(parseInlineLottie('data:application/json;base64,eyJubSI6IsOpIn0=')).toEqual({ nm: 'é' })
  expect(parseInlineLottie('data:application/json,%7B%22a%22:1,%22b%22:2%7D')).toEqual({
    a: 1,
    b: 2,
  })
  // An ordinary address is no inline document and gives undefined, but a data URL without a comma
  // is an error.
  expect(parseInlineLottie('https://example.com/a.json')).toBeUndefined()
  expect(() => parseInlineLottie('data:application/json')).toThrow('Invalid inline Lottie data URL')
})

describe('the audit', () => {
  const findingsOf = (...args: Parameters<typeof auditLottieSource>) =>
    auditLottieSource(...args).map(({ path, message }) => `${path}: ${message}`)

  test('passes a sound document and names each fault of another', () => {
    expect(
      findingsOf(
        lottieOf([
          words('Title', ['a']),
          square('Box', { ty: 'gr', it: [stroke(moving(RED, BLUE))] }),
        ]),
      ),
    ).toEqual([])
    // The point has one number where a pair is expected, and "x" is none of the allowed dash
    // names. Below, `toString` must be reported as unknown although every plain object inherits a
    // member of that name.
    const path = { ty: 'sh', ks: still({ v: [[1]] }), d: [{ n: 'x' }] }
    expect(
      findingsOf({ fr: Infinity, toString: 1, assets: {}, layers: [{ shapes: [path] }] }),
    ).toEqual([
      'lottie.fr: Expected number',
      'lottie.toString: Unknown Lottie source field',
      'lottie.assets: Expected array',
      'lottie.layers[0].shapes[0].ks.k.v[0]: Invalid tuple length',
      'lottie.layers[0].shapes[0].d[0].n: Unknown enum value',
    ])
  })

  test('reports the nearest alternative', () => {
    // Null is accepted as the value of every saved property type. In the next case only the "text"
    // alternative has a matching type, so the finding speaks of its string value and not of the
    // other alternatives.
    expect(findingsOf({ type: 'stroke-width', value: null }, savedLottiePropertyShape)).toEqual([])
    expect(findingsOf({ type: 'text', value: 3 }, savedLottiePropertyShape, 'saved')).toEqual([
      'saved.value: Expected string',
    ])
  })

  test('survives groups nested without end', () => {
    // The shape description refers to itself and so sets no depth limit. The audit has to stop by
    // itself and report one finding instead of overflowing the stack.
    let shapes: unknown[] = []
    for (let depth = 0; depth < 50_000; depth += 1) shapes = [{ it: shapes }]
    expect(auditLottieSource({ layers: [{ shapes }] })).toMatchObject([
      { message: 'Nested too deeply' },
    ])
  })
})
