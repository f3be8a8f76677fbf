/*
 * Checks which colour texts can be read, the round trip through hue, saturation and value, and the
 * CSS text of a preset.
 */
import { describe, expect, it } from 'vitest'

import { hsvToRgb, parsePickerColor, rgbToHsv, toHexColor } from './colors.ts'
import { GRADIENT_PRESETS, gradientCss } from './presets.ts'

// Channels above 255 are limited and alpha is dropped. A minus sign, short hex or a missing #
// gives undefined.
it.each([
  ['#6a3De8', { r: 106, g: 61, b: 232 }],
  ['rgb(300, 0,10)', { r: 255, g: 0, b: 10 }],
  ['rgba(1, 2, 3, 0.5)', { r: 1, g: 2, b: 3 }],
  ['rgb(-1, 0, 0)', undefined],
  ['#fff', undefined],
  ['6a3de8', undefined],
])('reads %s', (text, color) => {
  expect(parsePickerColor(text)).toEqual(color)
})

describe('hue, saturation and value', () => {
  it.each(['#000AFF', '#FF0000', '#00FF7F', '#C0FFEE', '#123456', '#FFFFFF', '#000000'])(
    '%s comes back as it was',
    (hex) => {
      // The hue 200 is used only for white and black, and must not tint them.
      expect(toHexColor(hsvToRgb(rgbToHsv(parsePickerColor(hex)!, 200)))).toBe(hex)
    },
  )

  it('keeps the given hue for greys', () => {
    expect(rgbToHsv({ r: 128, g: 128, b: 128 }, 200).h).toBe(200)
  })
})

it('writes a preset as the style sheet takes it', () => {
  expect(gradientCss(GRADIENT_PRESETS[0]!)).toBe(
    'linear-gradient(135deg, #f9a8d4 0%, #fbbf24 50%, #f472b6 100%)',
  )
})
