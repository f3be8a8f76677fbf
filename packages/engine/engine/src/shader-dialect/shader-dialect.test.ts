/*
 * Pins down the uniform name mapping in both directions and the rewriting of old shader text.
 */
import { expect, test } from 'vitest'

import { fromUniformName, toGlslEs3, toUniformName } from './index.ts'

test.each([
  ['blur_radius', 'uBlurRadius'],
  ['x', 'uX'],
  ['corner_radius_t_l', 'uCornerRadiusTL'],
])('%s and %s name the same property', (key, name) => {
  expect(toUniformName(key)).toBe(name)
  expect(fromUniformName(name)).toBe(key)
})

// Each name breaks the pattern differently: no capital after the `u`, an underscore, a digit, or
// nothing after the `u`.
test.each(['ux', 'u_blur', 'uBlur2', 'u'])('%s has no stored key', (name) => {
  expect(() => fromUniformName(name)).toThrow(`Not a shader uniform name: ${name}`)
})

// The untouched tail holds near misses such as `uSampler2` and `is_active`, which a plain
// substring replacement would damage.
test('only whole words of the older dialect are replaced', () => {
  const source = 'varying vec2 vTextureCoord; gl_FragColor = texture2D(uSampler, active)'
  const untouched = ' * uSampler2 * activeness * is_active;'
  expect(toGlslEs3(source + untouched, 'mediump').split('\n')).toEqual([
    '#version 300 es',
    'precision mediump float;',
    'out vec4 outColor;',
    `in vec2 v_uv; outColor = texture(u_texture, effectActive)${untouched}`,
  ])
})
