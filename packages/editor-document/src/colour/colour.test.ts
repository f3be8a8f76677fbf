/*
 * Checks that colour texts are read into fractions, that malformed ones are refused with a fixed
 * message, and that palette slots and raw channels obey their limits. The tables run each text
 * through the parser and through the schemas, because both must agree on what a colour is.
 */
import { describe, expect, test } from 'vitest'

import { Color, Paint, Palette, parseCssColor, resolvePaletteColor, rgbaColor } from './index.ts'

describe('colour text', () => {
  // Out-of-range values are clamped, not refused: 300 and -5 become 1 and 0, 51 gives 51 / 255 =
  // 0.2, and an alpha of .12345 is cut to 0.123.
  test.each([
    ['#1a2', [0x11 / 255, 0xaa / 255, 0x22 / 255, 1]],
    ['#ABCD', [0xaa / 255, 0xbb / 255, 0xcc / 255, 0xdd / 255]],
    ['#11aa2280', [0x11 / 255, 0xaa / 255, 0x22 / 255, 0x80 / 255]],
    ['rgb(255 0 0 / 50%)', [1, 0, 0, 0.5]],
    ['RGBA(300,-5, 51 , .12345)', [1, 0, 0.2, 0.123]],
    ['rgb(100%, 0%, 40%, 150%)', [1, 0, 102 / 255, 1]],
    ['hsl(-120, 100, 50)', [0, 0, 1, 1]],
    ['hsla(480deg 100% 25%)', [0, 128 / 255, 0, 1]],
    ['rgb(2.55e2,1e0 0)', [1, 1 / 255, 0, 1]],
  ])('%s is read', (text, channels) => {
    expect(parseCssColor(text)).toEqual(channels)
    // The schema hands the text back as it was written, without normalising it.
    expect(Color.parse(text)).toBe(text)
  })

  test.each([
    '#ab',
    '#abcde',
    'red',
    'rgb(1,2)',
    'rgb (1,2,3)',
    'rgb(1,,2,3)',
    ' #abc',
    '#abc\n',
    'rgb(1px,2,3)',
    // Read by trial and error, this would take minutes.
    `rgb(1${' '.repeat(300_000)}x`,
  ])('%.20s is refused', (text) => {
    expect(() => parseCssColor(text)).toThrow(`Invalid CSS color: ${text}`)
    expect(Paint.safeParse(text).error?.issues).toMatchObject([
      { code: 'custom', path: [], message: 'Expected a CSS color' },
    ])
  })
})

test('palette slots resolve to their colours', () => {
  const { slots } = Palette.parse({ slots: { 1: '#fff', 7: 'rgb(0,0,0)' } })
  expect(resolvePaletteColor({ slot: 7 }, slots)).toBe('rgb(0,0,0)')
  expect(resolvePaletteColor('#123', slots)).toBe('#123')
  expect(() => resolvePaletteColor({ slot: 3 }, slots)).toThrow('Unbound palette slot 3')
  // Slot names run from 1 to 7, so a key of 8 fails the whole palette.
  expect(Palette.safeParse({ slots: { 8: '#fff' } }).success).toBe(false)
})

test('channels outside the fractions make no colour', () => {
  expect(rgbaColor([0, 0.5, 1])).toEqual({ rgba: [0, 0.5, 1] })
  expect(() => rgbaColor([0, 0.5, 1.1])).toThrow()
  expect(() => rgbaColor([0, 0.5])).toThrow()
})
