import { KeyframeTrack } from '../keyframes/index.ts'
import { idText, numberPair, obeys, type RuleIssue, signedTickCount, z } from '../schema.ts'
import { type ShaderOf, shaderSchemasOf } from './shader-parameters.ts'

export const BlendMode = z.enum(['normal', 'add', 'screen', 'multiply'])
export type BlendMode = z.infer<typeof BlendMode>

const SLIDERS = {
  none: [],
  blur: ['strength'],
  focus_blur: ['amount', 'focus_size', 'softness'],
  directional_blur: ['amount', 'angle'],
  radial_blur: ['amount', 'inner_radius'],
  glow: ['intensity', 'threshold'],
  vignette: ['amount', 'softness'],
  irreal: ['amount', 'speed'],
  pulse: ['amount', 'speed'],
  lens: ['amount', 'fringing'],
  shake: ['amount', 'speed'],
  twirl: ['angle', 'radius'],
  horizontal_flip: [],
  vertical_flip: [],
  kaleidoscope: ['segments', 'rotation'],
  swinging: ['amount', 'speed'],
  ripple: ['amplitude', 'frequency', 'speed'],
  wave: ['amplitude', 'frequency', 'speed'],
  liquid_distortion: ['amount', 'scale', 'speed'],
  rgb_split: ['amount'],
  invert_colors: ['amount'],
  solarize: ['threshold', 'amount'],
  sharpen: ['amount'],
  posterize: ['levels', 'amount'],
  emboss: ['strength'],
  glitch: ['amount', 'speed'],
  noise: ['intensity'],
  mosaic: ['size'],
} as const

const HaloEffect = z.object({
  type: z.literal('halo_effect'),
  center: numberPair,
  radius: z.number(),
  smooth: z.number(),
  darkness: z.number(),
  start_time: z.number(),
  end_time: z.number(),
})

const BackgroundBlur = z.object({
  type: z.literal('background_blur'),
  blur_radius: z.number(),
  direction: numberPair,
})

export type EffectShader =
  | ShaderOf<typeof SLIDERS>
  | z.infer<typeof HaloEffect>
  | z.infer<typeof BackgroundBlur>

export const EffectShader = z.discriminatedUnion('type', [
  HaloEffect,
  BackgroundBlur,
  ...shaderSchemasOf(SLIDERS),
]) as unknown as z.ZodType<EffectShader>

const effectFields = z.object({
  shader: EffectShader,
  animation: z.record(z.string(), KeyframeTrack).optional(),
  overlay: z
    .object({ assetId: idText, blend: BlendMode, fit: z.enum(['loop', 'stretch']) })
    .optional(),
  presetId: z.string().optional(),
  label: z.string().optional(),
})
export type Effect = z.infer<typeof effectFields>

function* unknownSliders({ shader, animation = {} }: Effect): Generator<RuleIssue> {
  const values = new Map<string, unknown>(Object.entries(shader))
  for (const key of Object.keys(animation)) {
    if (typeof values.get(key) === 'number') continue
    yield { path: ['animation', key], message: `Unknown numeric ${shader.type} slider ${key}` }
  }
}

export const Effect = effectFields.superRefine(obeys(unknownSliders))

/** Where an effect applies to a clip, in the clip's content time. */
export const EffectWindow = z
  .object({ effect: Effect, fromTicks: signedTickCount, toTicks: signedTickCount })
  .refine(({ fromTicks, toTicks }) => toTicks >= fromTicks, {
    path: ['toTicks'],
    message: 'Effect window ends before its start',
  })
export type EffectWindow = z.infer<typeof EffectWindow>
