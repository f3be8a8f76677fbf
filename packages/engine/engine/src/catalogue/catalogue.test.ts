/*
 * Pins how saved document values are converted: placeholder addresses, colours, font sizes, rest
 * poses, fade curves and shader defaults. Expectations are mostly exact literals, so a changed
 * default or key shows up here. The first test sets the shared static assets base and does not
 * restore it; the others pass their input directly.
 */
import { expect, test } from 'vitest'

import { configureEngine } from '../configuration/index.ts'
import {
  animatorRestPose,
  assertKnownFields,
  convertFadeCurve,
  exactQuotient,
  expandHexColor,
  fontSizeValue,
  HALO_EFFECT_DEFAULTS,
  isPlaceholderImage,
  isVisibleHexColor,
  normalizeTextColor,
  paletteSlotPaths,
  placeholderImageUrl,
  setStaticAssetsBase,
  type StyleColorWalk,
  textTextureKey,
  TRANSITION_DEFAULTS,
  uniformKeyOf,
  writeColor,
} from './index.ts'

test('the placeholder is known under the current base and under its old address', () => {
  const legacyPlaceholderUrl = 'https://old.example/images/placeholder.png'
  configureEngine({
    staticAssetsBase: 'https://a.example///',
    fontStylesheetBase: '',
    legacyPlaceholderUrl,
  })
  // The trailing slashes of the configured base must collapse into the single one before the path.
  const first = placeholderImageUrl()
  expect(first).toBe('https://a.example/images/placeholder.png')
  setStaticAssetsBase('https://b.example')
  // Only the address under the present base and the legacy one count; the one built from the
  // earlier base is no longer recognised.
  expect([first, placeholderImageUrl(), legacyPlaceholderUrl].map(isPlaceholderImage)).toEqual([
    false,
    true,
    true,
  ])
})

test('colours are compared expanded and written back in their stored form', () => {
  expect(['#ABC', '#AbCd', 'Red', 'WHITE'].map(expandHexColor)).toEqual([
    '#aabbcc',
    '#aabbccdd',
    'red',
    'white',
  ])
  // The last 0 of '#fff0' is an alpha of zero, while the final 00 of '#ffff00' is blue. Five
  // digits make no colour, and a number is not accepted.
  expect(['#fff', '#ffff00', '#fff0', '#12345', 255].map(isVisibleHexColor)).toEqual([
    true,
    true,
    false,
    false,
    false,
  ])
  // A vector keeps its length and its stored alpha, here 0.5, and 0x80 becomes 128 / 255. The
  // number form leaves out the alpha digits.
  const [withAlpha, plain, record] = [[0, 0, 0, 0.5], [0, 0, 0], { tint: 0 }]
  writeColor(withAlpha, 0, '#ff8000', 'vector')
  writeColor(plain, 0, '#f00', 'vector')
  writeColor(record, 'tint', '#ff800080', 'number')
  expect([withAlpha, plain, record]).toEqual([
    [1, 128 / 255, 0, 0.5],
    [1, 0, 0],
    { tint: 0xff8000 },
  ])
})

test('a colour that two slots share belongs to the first, and the source stays as it was', () => {
  const walk: StyleColorWalk<Record<string, string>> = (holder, visit) => {
    for (const [key, color] of Object.entries(holder))
      visit({ holder, key, color, path: `$.${key}`, form: 'string' })
  }
  const source = { fill: '#F00', stroke: '#00ff00', tint: '#123456' }
  // Slots 1 and 2 are the same colour once expanded, so slot 1 gets the fill. No slot matches the
  // tint, which is left out.
  const slots = [
    [1, '#ff0000'],
    [2, '#f00'],
    [3, '#0f0'],
  ] as const
  expect(paletteSlotPaths(source, slots, walk)).toEqual([
    { sourcePath: '$.fill', slot: 1 },
    { sourcePath: '$.stroke', slot: 3 },
  ])
  expect(source.fill).toBe('#F00')
})

test('saved text colours become colours of the document, or fail', () => {
  // A number is read as packed RGB, so 255 is pure blue. Spaces around a text are trimmed.
  const saved = [255, 'red', ' #ABC ', 'transparent', 'rgba(0,0,0,0.5)', '#ff000080']
  expect(saved.map(normalizeTextColor)).toEqual([
    '#0000ff',
    '#ff0000',
    '#aabbcc',
    '#00000000',
    'rgba(0,0,0,0.5)',
    '#ff000080',
  ])
  // 'constructor' is a name that plain objects inherit, so a careless lookup among colour names
  // would find it.
  for (const value of [-1, 1.5, 'constructor', null]) {
    expect(() => normalizeTextColor(value)).toThrow(`Invalid text color ${value}`)
  }
})

test('saved values are read as the older editor read them', () => {
  // The text '0' falls back to 26 like a missing value, but the number 0 is kept.
  expect(['32px', '0', undefined, 0].map(fontSizeValue)).toEqual([32, 26, 26, 0])
  expect(textTextureKey('abc')).toBe('text-texture:e71fa2190541574b')
  // The pose depends on which properties are animated, not on their values: opacity rests at 1
  // although 0 is given.
  expect(animatorRestPose({ fillColor: '#fff' })).toEqual({ x: 0 })
  expect(animatorRestPose({ opacity: 0, y: 9 })).toEqual({ opacity: 1, y: 0 })
  expect(() => assertKnownFields({ a: 1, b: 2, c: 3 }, ['b'], 'clip')).toThrow(
    'Unrecognized clip fields: a, c',
  )
})

test('a size in em leaves the plain quotient only to give the saved pixels back', () => {
  const pairs = Array.from(
    { length: 2_000 },
    (_, index) => [index * 0.37, 7 + (index % 90)] as const,
  )
  for (const [pixels, size] of pairs) {
    const em = exactQuotient(pixels, size)
    expect(em).toBeCloseTo(pixels / size, 12)
    // A result that differs from the plain quotient must earn it by multiplying back to exactly
    // the saved pixels.
    if (em !== pixels / size) expect(em * size).toBe(pixels)
  }
})

// An undefined easing alone does not tell of a problem: 'nofade' gives it silently, while
// 'toString', a name that objects inherit, must be reported as unknown.
test.each([
  ['qua', { curve: 'power', power: 1, direction: 'in' }, []],
  ['nofade', undefined, []],
  ['log', 'linear', ['fade-curve-unrepresentable']],
  ['toString', undefined, ['unknown-fade-curve']],
])('the fade curve %s', (name, easing, codes) => {
  const reported: string[] = []
  expect(convertFadeCurve(name, ({ code }) => reported.push(code))).toEqual(easing)
  expect(reported).toEqual(codes)
})

test('shader defaults stand under the keys that documents store', () => {
  expect(HALO_EFFECT_DEFAULTS).toEqual({
    center: [0.5, 0.5],
    radius: 0.25,
    smooth: 0.05,
    darkness: 0.5,
    start_time: 0,
    end_time: 3,
  })
  expect(Object.keys(TRANSITION_DEFAULTS)).toHaveLength(54)
  // The u prefix goes only before a capital letter, so 'u2' stays whole.
  expect(['uBlurRadius', 'u2', 'radius'].map(uniformKeyOf)).toEqual(['blur_radius', 'u2', 'radius'])
})
