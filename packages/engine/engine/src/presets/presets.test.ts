/*
 * Holds the effect and transition catalogues against the schemas that documents are checked with.
 * The helpers reduce both sides to pairs of an id and its field names, so a preset that is added,
 * renamed or reordered on one side alone fails here.
 */
import { EffectShader, TransitionShader } from '@kavrix/editor-document'
import { expect, test } from 'vitest'

import {
  CLIP_FILTERS,
  EFFECT_PRESETS,
  fromUniformName,
  presetDefaults,
  resolvePresetProperties,
  type ShaderProperty,
  TRANSITIONS,
} from './index.ts'

type Union = { options: { shape: { type: { value: string } } }[] }

/**
 * Dropping the first key works only while `type` is declared first in each schema.
 */
const fieldsByTypeOf = (schema: unknown): [string, string[]][] =>
  (schema as Union).options.map(({ shape }) => [shape.type.value, Object.keys(shape).slice(1)])

const keysOf = (properties: readonly ShaderProperty[]) =>
  properties.map(({ name }) => fromUniformName(name))

const presetOf = (id: string) => EFFECT_PRESETS.find((preset) => preset.id === id)!

test('the transitions are those that documents store, in their order, and the cut', () => {
  expect(TRANSITIONS.map(({ id, properties }) => [id, keysOf(properties)])).toEqual([
    ...fieldsByTypeOf(TransitionShader),
    ['none', []],
  ])
})

test('the effects are those that documents store', () => {
  const chainable = CLIP_FILTERS.filter(
    ({ id }) => id === 'halo_effect' || id === 'background_blur',
  )
  expect([
    ...chainable.map(({ id, properties }) => [id, keysOf(properties)]),
    ...EFFECT_PRESETS.map(({ id, sliders }) => [id, sliders.map((slider) => slider.id)]),
  ]).toEqual(fieldsByTypeOf(EffectShader))
})

// Amount 7 splits red to -7 and blue to 7, and the unknown `other` is ignored. The string '0.1'
// and NaN are not taken as numbers, so 0.7 and 12 appear instead. At 90 degrees the horizontal
// part is a rounding error near 0, hence `closeTo`.
test.each([
  ['blur', {}, { quality: 5, kernelSize: 11, strength: 10 }],
  ['rgb_split', { amount: 7, other: 1 }, { red: [-7, 0], green: [0, 0], blue: [7, 0] }],
  ['vignette', { amount: 100, softness: '0.1' }, { uAmount: 100, uSoftness: 0.7 }],
  ['mosaic', { size: Number.NaN }, { size: [12, 12] }],
  [
    'directional_blur',
    { amount: 10, angle: 90 },
    { offset: 0, kernelSize: 5, velocity: [expect.closeTo(0), 10] },
  ],
])('%s resolves %j', (id, values, properties) => {
  expect(resolvePresetProperties(presetOf(id), values)).toEqual(properties)
})

test('the defaults of every preset make an effect that a document accepts', () => {
  for (const preset of EFFECT_PRESETS) {
    expect(
      EffectShader.safeParse({ type: preset.id, ...presetDefaults(preset) }).error,
    ).toBeUndefined()
  }
})
