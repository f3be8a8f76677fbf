/*
 * Turns an effect's type and stored values into the list of shader passes that draw it. The values
 * first become uniforms, through the preset if the type has one, and a switch then picks a
 * built-in program, a clip filter or, as the last resort, a scene filter. Passes are meant to run
 * in list order, each reading the one before unless it asks for the original. Translated shader
 * texts are cached across calls, while uniforms are worked out afresh. Padding is derived from the
 * same uniforms, so it follows what is drawn.
 */
import { blurSteps } from '../compositor/index.ts'
import { type ShaderPrecision, toGlslEs3, toUniformName } from '../shader-dialect/index.ts'
import {
  defaultUniformsOf,
  isUniformValue,
  type UniformValues,
} from '../shader-properties/index.ts'
import { BUILTIN_PROGRAMS } from './builtin-programs.ts'
import {
  CLIP_FILTERS,
  EFFECT_PRESETS,
  type EffectPreset,
  resolvePresetProperties,
  SCENE_FILTERS,
  type ShaderFilter,
} from './catalogue/index.ts'
import { withZeroBorder } from './zero-border.ts'

/** The fields of a stored effect at one moment. Only numbers and lists of numbers count. */
export type EffectValues = Readonly<Record<string, unknown>>

export type EffectPass = {
  /** The key of its program in the shader catalogue. */
  id: string
  fragment: string
  uniforms: UniformValues
  /** Reads the chain's input in place of the previous pass's output. */
  source?: 'original'
  textures?: Record<string, 'previous'>
}

const BLUR_ROUNDS = 5
const BLOOM_RADII = [8, 6, 4, 2]
const FEWEST_MOTION_TAPS = 5

// Effects are expanded for every frame, their texts only once.
const fragments = new Map<string, string>()

/**
 * The cache goes by `id` alone, so one id must always stand for the same text and precision; a
 * second text under a used id would be ignored. `text` is called on a miss and not again.
 */
const passOf = (
  id: string,
  uniforms: UniformValues,
  precision: ShaderPrecision,
  text: () => string,
): EffectPass => {
  const fragment = fragments.get(id) ?? toGlslEs3(text(), precision)
  fragments.set(id, fragment)
  return { id, fragment, uniforms }
}

const builtinPass = (id: keyof typeof BUILTIN_PROGRAMS, uniforms: UniformValues): EffectPass =>
  passOf(id, uniforms, 'highp', () => BUILTIN_PROGRAMS[id])

/**
 * Defaults are spread first, so a stored value wins and a missing one still leaves its uniform
 * set.
 */
const filterPass = (
  type: string,
  filter: ShaderFilter,
  uniforms: UniformValues,
  precision: ShaderPrecision,
): EffectPass =>
  passOf(type, { ...defaultUniformsOf(filter.properties), ...uniforms }, precision, () =>
    type === 'background_blur' ? withZeroBorder(filter.fragmentSrc) : filter.fragmentSrc,
  )

const presetOf = (type: string): EffectPreset | undefined =>
  EFFECT_PRESETS.find(({ id }) => id === type)

/**
 * Names from a preset are already uniform names, while raw keys of a type without one have to be
 * converted. Values of other kinds are dropped without an error.
 */
const baseUniformsOf = (preset: EffectPreset | undefined, values: EffectValues): UniformValues => {
  const uniforms: UniformValues = {}
  for (const [key, value] of Object.entries(
    preset ? resolvePresetProperties(preset, values) : values,
  )) {
    if (isUniformValue(value)) uniforms[preset ? key : toUniformName(key)] = value
  }
  return uniforms
}

/**
 * All horizontal steps run before the vertical ones. Offsets are shares of the picture's size: a
 * strength of 48 on a width of 1920 gives 48 / 9600 = 0.005, which each step then multiplies.
 */
const blurPasses = (strength: number, width: number, height: number): EffectPass[] =>
  [
    [strength / (5 * width), 0],
    [0, strength / (5 * height)],
  ].flatMap((direction) =>
    blurSteps(BLUR_ROUNDS).map((step) =>
      builtinPass('gaussian-11', { direction: direction.map((share) => share * step) }),
    ),
  )

/**
 * Extracts the bright parts, blurs them with shrinking offsets (8.5, 6.5, 4.5 and 2.5 units), then
 * composites. The last pass reads the untouched picture as its main input and the blurred light as
 * `bloomTexture`, so it depends on coming right after the blur.
 */
const glowPasses = (
  { threshold, bloomScale }: UniformValues,
  width: number,
  height: number,
): EffectPass[] => [
  builtinPass('bloom-extract', { threshold: threshold! }),
  ...BLOOM_RADII.map((radius) =>
    builtinPass('kawase', { uOffset: [(radius + 0.5) / width, (radius + 0.5) / height] }),
  ),
  {
    ...builtinPass('bloom-composite', { bloomScale: bloomScale!, brightness: 1 }),
    source: 'original',
    textures: { bloomTexture: 'previous' },
  },
]

/**
 * A velocity of zero in both directions gets a kernel size of 0 in place of the usual taps. The
 * preset has to supply `velocity` as a list, since the cast checks nothing.
 */
const motionBlurPass = (base: UniformValues): EffectPass => {
  const uVelocity = base.velocity as number[]
  const uKernelSize = uVelocity.every((component) => component === 0) ? 0 : FEWEST_MOTION_TAPS
  return builtinPass('directional_blur', { ...base, uVelocity, uOffset: 0, uKernelSize })
}

/** Smaller pixels blend into each other, so a reduced picture gets a weaker grain. */
const noisePass = (base: UniformValues, seconds: number, scale: number): EffectPass => {
  // Subtracting the floor keeps the cycle from 0 up to but not including 1, for negative times
  // too, so the seed stays between 0.1 and 0.3 and repeats every 100 seconds. At 130 s the cycle
  // is 0.3 and the seed 0.16.
  const cycle = seconds / 100 - Math.floor(seconds / 100)
  return builtinPass('noise', {
    ...base,
    uNoise: Number(base.intensity) * scale,
    uSeed: cycle * 0.2 + 0.1,
  })
}

/** `scale` is the number of pixels for a display unit. */
export const effectPasses = (
  type: string,
  values: EffectValues,
  seconds: number,
  widthUnits: number,
  heightUnits: number,
  scale = 1,
): EffectPass[] => {
  const preset = presetOf(type)
  const base = baseUniformsOf(preset, values)
  switch (type) {
    case 'blur':
      return blurPasses(Number(base.strength), widthUnits, heightUnits)
    case 'glow':
      return glowPasses(base, widthUnits, heightUnits)
    case 'directional_blur':
      return [motionBlurPass(base)]
    case 'noise':
      return [noisePass(base, seconds, scale)]
    case 'rgb_split':
    case 'emboss':
    case 'mosaic':
      return [builtinPass(type, base)]
    case 'halo_effect':
    case 'background_blur':
      return [
        filterPass(
          type,
          CLIP_FILTERS.find(({ id }) => id === type)!,
          base,
          'highp',
        ),
      ]
  }
  // A type without a preset searches for `undefined` and finds nothing, so it ends in the error
  // whose message is later shown as the reason.
  const filter = SCENE_FILTERS.find(({ id }) => id === preset?.libraryEffectId)
  if (!filter) throw new Error(`Unknown effect shader: ${type}`)
  return [filterPass(type, filter, base, 'mediump')]
}

/** How many display units an effect draws past each side of a clip. */
export const effectPadding = (type: string, values: EffectValues): number => {
  if (type !== 'blur' && type !== 'directional_blur') return 0
  const { strength, velocity } = baseUniformsOf(presetOf(type), values)
  if (!Array.isArray(velocity)) return 2 * Math.abs(Number(strength))
  // One number pads all sides, so the larger component decides. Components of -5 and -8.66 give
  // trunc(8.66) + 1 = 9, and the added 1 also covers the lost fraction.
  return Math.trunc(Math.max(...velocity.map(Math.abs))) + 1
}
