/*
 * Describes the effects a user can pick: which program draws each, which sliders it shows and how
 * slider values become program properties. Scene presets derive their sliders from the properties
 * of the filter they name; the `builtin-` ones spell theirs out with fixed properties beside them.
 * `resolvePresetProperties` turns stored values into the final set: fixed properties first, then
 * each slider's own, then those computed from all sliders together.
 */
import { SCENE_FILTERS } from './scene-filters.ts'

export type EffectCategory = 'none' | 'blur' | 'light' | 'distortion' | 'color' | 'stylize'

export type PresetProperties = Record<string, number | number[] | boolean>

export type EffectSlider = {
  /** The name under which documents store the value. */
  id: string
  labelKey: string
  min: number
  max: number
  step: number
  defaultValue: number
  /**
   * When absent, the value reaches the program only through the preset's `resolveProperties`.
   */
  apply?: (value: number) => PresetProperties
}

export type EffectPreset = {
  id: string
  /** The family of programs that draws it: a scene filter, or a `builtin-` one. */
  libraryEffectId: string
  category: EffectCategory
  nameKey: string
  presetProperties: PresetProperties
  sliders: readonly EffectSlider[]
  /**
   * Receives the value of every slider by id, for properties that depend on more than one. Its
   * results win over those of the sliders.
   */
  resolveProperties?: (values: Record<string, number>) => PresetProperties
}

const DEGREES_TO_RADIANS = Math.PI / 180

/**
 * `sliderProperty('strength')(10)` gives `{ strength: 10 }`.
 */
const sliderProperty =
  (name: string) =>
  (value: number): PresetProperties => ({ [name]: value })

/**
 * A mapping given as text names the one property that takes the value unchanged; a function may
 * set several. Without a mapping, no `apply` is set.
 */
const slider = (
  id: string,
  defaultValue: number,
  [min, max, step]: [min: number, max: number, step: number],
  mapping?: string | EffectSlider['apply'],
): EffectSlider => ({
  id,
  labelKey: `effects_sidebar.properties.${id}`,
  min,
  max,
  step,
  defaultValue,
  ...(mapping && { apply: typeof mapping === 'string' ? sliderProperty(mapping) : mapping }),
})

/**
 * The name key is built from the id, so a new id needs a matching translation entry.
 */
const preset = (
  id: string,
  libraryEffectId: string,
  category: EffectCategory,
  sliders: EffectSlider[] = [],
  presetProperties: PresetProperties = {},
): EffectPreset => ({
  id,
  libraryEffectId,
  category,
  nameKey: `effects_sidebar.effects.${id}`,
  presetProperties,
  sliders,
})

/** Tuned by what its filter lets be tuned; documents store a value under the label's name. */
function scenePreset(id: string, filterId: string, category: EffectCategory): EffectPreset {
  // The filter has to exist: the presets are built while the module loads, so an unknown id throws
  // there and not at first use.
  const { properties } = SCENE_FILTERS.find((filter) => filter.id === filterId)!
  // `Focus Size` becomes the id `focus_size`, which sets `uRadius`. Rewording a label therefore
  // changes the id, and values stored under the old one are no longer found. Every property must
  // have a range, because the slider takes min, max and step from it.
  const sliders = properties.map(({ name, label, defaultValue, min, max, step }) =>
    slider(
      label.toLowerCase().replaceAll(' ', '_'),
      defaultValue as number,
      [min!, max!, step!],
      name,
    ),
  )
  return preset(id, filterId, category, sliders)
}

export const EFFECT_PRESETS: readonly EffectPreset[] = [
  scenePreset('none', 'scene_identity', 'none'),
  preset('blur', 'builtin-blur', 'blur', [slider('strength', 10, [0, 40, 0.5], 'strength')], {
    quality: 5,
    kernelSize: 11,
  }),
  scenePreset('focus_blur', 'scene_focus_blur', 'blur'),
  {
    ...preset(
      'directional_blur',
      'builtin-motion-blur',
      'blur',
      [slider('amount', 24, [0, 80, 1]), slider('angle', 0, [0, 360, 1])],
      { offset: 0, kernelSize: 5 },
    ),
    // Both sliders feed one vector, so neither can be applied alone. An amount of 24 at 90 degrees
    // gives a velocity of about [0, 24].
    resolveProperties: ({ amount: length = 0, angle = 0 }) => ({
      velocity: [
        Math.cos(angle * DEGREES_TO_RADIANS) * length,
        Math.sin(angle * DEGREES_TO_RADIANS) * length,
      ],
    }),
  },
  scenePreset('radial_blur', 'scene_radial_blur', 'blur'),
  preset(
    'glow',
    'builtin-advanced-bloom',
    'light',
    [
      slider('intensity', 1, [0, 3, 0.05], 'bloomScale'),
      slider('threshold', 0.55, [0, 1, 0.01], 'threshold'),
    ],
    { quality: 4, pixelSize: [1, 1], brightness: 1, blur: 8 },
  ),
  scenePreset('vignette', 'scene_vignette', 'light'),
  scenePreset('irreal', 'scene_irreal', 'light'),
  scenePreset('pulse', 'scene_pulse', 'light'),
  scenePreset('lens', 'scene_lens', 'distortion'),
  scenePreset('shake', 'scene_shake', 'distortion'),
  scenePreset('twirl', 'scene_twirl', 'distortion'),
  scenePreset('horizontal_flip', 'scene_flip_horizontal', 'distortion'),
  scenePreset('vertical_flip', 'scene_flip_vertical', 'distortion'),
  scenePreset('kaleidoscope', 'scene_kaleidoscope', 'distortion'),
  scenePreset('swinging', 'scene_swinging', 'distortion'),
  scenePreset('ripple', 'scene_ripple', 'distortion'),
  scenePreset('wave', 'scene_wave', 'distortion'),
  scenePreset('liquid_distortion', 'scene_liquid', 'distortion'),
  preset('rgb_split', 'builtin-rgb-split', 'color', [
    slider('amount', 10, [0, 30, 1], (value) => ({
      red: [-value, 0],
      green: [0, 0],
      blue: [value, 0],
    })),
  ]),
  scenePreset('invert_colors', 'scene_invert', 'color'),
  scenePreset('solarize', 'scene_solarize', 'color'),
  scenePreset('sharpen', 'scene_sharpen', 'color'),
  scenePreset('posterize', 'scene_posterize', 'color'),
  preset('emboss', 'builtin-emboss', 'color', [slider('strength', 5, [0, 10, 0.1], 'strength')]),
  scenePreset('glitch', 'scene_glitch', 'stylize'),
  preset(
    'noise',
    'builtin-noise',
    'stylize',
    [slider('intensity', 0.25, [0, 1, 0.01], 'intensity')],
    { animated: true },
  ),
  preset('mosaic', 'builtin-pixelate', 'stylize', [
    slider('size', 12, [2, 60, 1], (value) => ({ size: [value, value] })),
  ]),
]

/**
 * Keyed by slider id, not by property name, as `resolvePresetProperties` expects its values.
 */
export const presetDefaults = ({ sliders }: EffectPreset): Record<string, number> =>
  Object.fromEntries(sliders.map(({ id, defaultValue }) => [id, defaultValue]))

/** A value that is no finite number gives way to the default; none is held to its range. */
export const resolvePresetProperties = (
  { presetProperties, sliders, resolveProperties }: EffectPreset,
  values: Readonly<Record<string, unknown>>,
): PresetProperties => {
  // A copy, because the loop writes into it and the preset is shared by all callers.
  const properties = { ...presetProperties }
  const resolved: Record<string, number> = {}
  for (const { id, defaultValue, apply } of sliders) {
    const given = values[id]
    // A numeric string such as '10' counts as no number too. Values under ids the preset lacks are
    // never looked at.
    const value = typeof given === 'number' && Number.isFinite(given) ? given : defaultValue
    resolved[id] = value
    // `Object.assign` skips undefined, so a slider without `apply` adds nothing here.
    Object.assign(properties, apply?.(value))
  }
  // Spread last, so that computed properties replace any of the same name.
  return { ...properties, ...resolveProperties?.(resolved) }
}
