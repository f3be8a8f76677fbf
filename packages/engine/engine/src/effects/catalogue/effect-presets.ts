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
  resolveProperties?: (values: Record<string, number>) => PresetProperties
}

const DEGREES_TO_RADIANS = Math.PI / 180

const sliderProperty =
  (name: string) =>
  (value: number): PresetProperties => ({ [name]: value })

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

const amount = (defaultValue: number, range: [number, number, number] = [0, 1, 0.01]) =>
  slider('amount', defaultValue, range, 'uAmount')

const speed = (defaultValue: number, range: [number, number, number]) =>
  slider('speed', defaultValue, range, 'uSpeed')

export const EFFECT_PRESETS: readonly EffectPreset[] = [
  preset('none', 'scene_identity', 'none'),
  preset('blur', 'builtin-blur', 'blur', [slider('strength', 10, [0, 40, 0.5], 'strength')], {
    quality: 5,
    kernelSize: 11,
  }),
  preset('focus_blur', 'scene_focus_blur', 'blur', [
    amount(14, [0, 40, 0.5]),
    slider('focus_size', 0.35, [0, 1, 0.01], 'uRadius'),
    slider('softness', 0.35, [0.01, 1, 0.01], 'uSoftness'),
  ]),
  {
    ...preset(
      'directional_blur',
      'builtin-motion-blur',
      'blur',
      [slider('amount', 24, [0, 80, 1]), slider('angle', 0, [0, 360, 1])],
      { offset: 0, kernelSize: 5 },
    ),
    resolveProperties: ({ amount: length = 0, angle = 0 }) => ({
      velocity: [
        Math.cos(angle * DEGREES_TO_RADIANS) * length,
        Math.sin(angle * DEGREES_TO_RADIANS) * length,
      ],
    }),
  },
  preset('radial_blur', 'scene_radial_blur', 'blur', [
    slider('amount', 12, [0, 60, 0.5], 'uAngle'),
    slider('inner_radius', 0.1, [0, 1, 0.01], 'uInner'),
  ]),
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
  preset('vignette', 'scene_vignette', 'light', [
    amount(0.6),
    slider('softness', 0.7, [0.05, 1, 0.01], 'uSoftness'),
  ]),
  preset('irreal', 'scene_irreal', 'light', [amount(0.6), speed(0.6, [0, 3, 0.05])]),
  preset('pulse', 'scene_pulse', 'light', [amount(0.12, [0, 0.5, 0.01]), speed(4, [0.1, 16, 0.1])]),
  preset('lens', 'scene_lens', 'distortion', [
    amount(0.4, [-1, 1, 0.01]),
    slider('fringing', 0.3, [0, 1, 0.01], 'uChromatic'),
  ]),
  preset('shake', 'scene_shake', 'distortion', [
    amount(0.015, [0, 0.08, 0.001]),
    speed(1, [0.1, 4, 0.05]),
  ]),
  preset('twirl', 'scene_twirl', 'distortion', [
    slider('angle', 90, [-360, 360, 1], 'uAngle'),
    slider('radius', 0.6, [0.05, 1.5, 0.01], 'uRadius'),
  ]),
  preset('horizontal_flip', 'scene_flip_horizontal', 'distortion'),
  preset('vertical_flip', 'scene_flip_vertical', 'distortion'),
  preset('kaleidoscope', 'scene_kaleidoscope', 'distortion', [
    slider('segments', 6, [2, 16, 1], 'uSegments'),
    slider('rotation', 0, [0, 360, 1], 'uRotation'),
  ]),
  preset('swinging', 'scene_swinging', 'distortion', [
    amount(6, [0, 30, 0.5]),
    speed(2, [0.1, 8, 0.05]),
  ]),
  preset('ripple', 'scene_ripple', 'distortion', [
    slider('amplitude', 0.012, [0, 0.06, 0.001], 'uAmplitude'),
    slider('frequency', 28, [2, 80, 1], 'uFrequency'),
    speed(3, [0, 12, 0.1]),
  ]),
  preset('wave', 'scene_wave', 'distortion', [
    slider('amplitude', 0.02, [0, 0.1, 0.001], 'uAmplitude'),
    slider('frequency', 12, [1, 40, 0.5], 'uFrequency'),
    speed(2, [0, 12, 0.1]),
  ]),
  preset('liquid_distortion', 'scene_liquid', 'distortion', [
    amount(0.03, [0, 0.12, 0.001]),
    slider('scale', 4, [1, 16, 0.5], 'uScale'),
    speed(0.6, [0, 4, 0.05]),
  ]),
  preset('rgb_split', 'builtin-rgb-split', 'color', [
    slider('amount', 10, [0, 30, 1], (value) => ({
      red: [-value, 0],
      green: [0, 0],
      blue: [value, 0],
    })),
  ]),
  preset('invert_colors', 'scene_invert', 'color', [amount(1)]),
  preset('solarize', 'scene_solarize', 'color', [
    slider('threshold', 0.5, [0, 1, 0.01], 'uThreshold'),
    amount(1),
  ]),
  preset('sharpen', 'scene_sharpen', 'color', [amount(1, [0, 4, 0.05])]),
  preset('posterize', 'scene_posterize', 'color', [
    slider('levels', 6, [2, 16, 1], 'uLevels'),
    amount(1),
  ]),
  preset('emboss', 'builtin-emboss', 'color', [slider('strength', 5, [0, 10, 0.1], 'strength')]),
  preset('glitch', 'scene_glitch', 'stylize', [amount(0.5), speed(1, [0.1, 4, 0.05])]),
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

export const presetDefaults = ({ sliders }: EffectPreset): Record<string, number> =>
  Object.fromEntries(sliders.map(({ id, defaultValue }) => [id, defaultValue]))

/** A value that is no finite number gives way to the default; none is held to its range. */
export const resolvePresetProperties = (
  { presetProperties, sliders, resolveProperties }: EffectPreset,
  values: Readonly<Record<string, unknown>>,
): PresetProperties => {
  const properties = { ...presetProperties }
  const resolved: Record<string, number> = {}
  for (const { id, defaultValue, apply } of sliders) {
    const given = values[id]
    const value = typeof given === 'number' && Number.isFinite(given) ? given : defaultValue
    resolved[id] = value
    Object.assign(properties, apply?.(value))
  }
  return { ...properties, ...resolveProperties?.(resolved) }
}
