/*
 * Runs presets through the real importer, with an empty project as the target, and checks both the
 * converted settings and the error text.
 */
import { project } from '@kavrix/editor-document/testing'
import { expect, test } from 'vitest'

import { captionStyleFromPreset } from './index.ts'

const convert = (data: unknown) => captionStyleFromPreset({ id: 7, data }, project({ main: [] }))

test('a style gives the sections it has, its id and its scale', () => {
  const style = convert({ maxWidth: 80, scale: 1.25, baseStyle: { fontSize: 60 } })
  // The preset's 80 is a percentage and becomes the fraction 0.8; the numeric id becomes a string.
  expect(style).toMatchObject({ presetId: '7', scale: 1.25, layout: { maxWidth: 0.8 } })
  expect(Object.keys(style)).not.toContain('placement')
})

test('a style that does not convert says why', () => {
  expect(() => convert({ baseStyle: { fill: 'no colour' } })).toThrow(
    /^Caption style cannot be applied: [a-z-]+: /,
  )
})
