import { Palette } from '../colour/index.ts'
import { LottieOverride } from '../lottie-override.ts'
import { idText, tickCount, z } from '../schema.ts'
import { TransitionSound } from '../sound.ts'
import { BlendMode } from './effect.ts'
import { type ShaderOf, shaderSchemasOf } from './shader-parameters.ts'

const PARAMETERS = {
  blur: [],
  blur_dissolve: ['blur_strength'],
  blur_zoom_in: ['intensity'],
  blur_zoom_out: ['intensity'],
  cross_dissolve: [],
  cross_zoom: ['zoom_amount', 'streak_strength'],
  fast_swipe_left: ['blur_intensity', 'zoom_amount'],
  fast_swipe_right: ['blur_intensity', 'zoom_amount'],
  glitch: ['intensity', 'block_size', 'bar_variation', 'camera_movement', 'color_glitch_strength'],
  lens_down: ['zoom_amount', 'streak_strength'],
  lens_up: ['zoom_amount', 'streak_strength'],
  mirror_push_down: ['blur_intensity'],
  mirror_push_left: ['blur_intensity'],
  mirror_push_right: ['blur_intensity'],
  mirror_push_up: ['blur_intensity'],
  push_down: ['motion_blur'],
  push_left: ['motion_blur'],
  push_right: ['motion_blur'],
  push_up: ['motion_blur'],
  radial_blur: ['spin_amount'],
  roll: ['streak_strength'],
  shake: ['shake_strength', 'frequency'],
  slide_over_down: ['motion_blur'],
  slide_over_left: ['motion_blur'],
  slide_over_right: ['motion_blur'],
  slide_over_up: ['motion_blur'],
  soft_wipe_down: ['softness'],
  soft_wipe_left: ['softness'],
  soft_wipe_right: ['softness'],
  soft_wipe_up: ['softness'],
  spin_clockwise: ['streak_strength', 'zoom_amount'],
  spin_counter_clockwise: ['streak_strength', 'zoom_amount'],
  spin_motion: ['streak_strength', 'zoom_amount'],
  stretch_horizontal: ['stretch_amount', 'streak_strength', 'softness'],
  stretch_vertical: ['stretch_amount', 'streak_strength', 'softness'],
  stretch_pull: ['stretch_amount', 'streak_strength'],
  additive_dissolve: ['overlay_opacity', 'ghost_offset'],
  swing_left: ['streak_strength', 'zoom_amount'],
  swing_right: ['streak_strength', 'zoom_amount'],
  spring_motion: ['streak_strength'],
  scene_flash: ['streak_strength', 'flash_strength'],
  liquid_distorsion: ['distortion_strength'],
  tremble_zoom: ['tremble_strength', 'zoom_amount'],
  whip_down: ['blur_intensity'],
  whip_left: ['blur_intensity'],
  whip_right: ['blur_intensity'],
  whip_up: ['blur_intensity'],
  zoom_blur: ['zoom_amount', 'streak_strength'],
  zoom_flash: ['zoom_strength', 'flash_intensity'],
  zoom_swipe: ['intensity'],
  zoom_swipe_left: ['intensity'],
  zoom_swipe_right: ['intensity'],
  zoom_swipe_up: ['intensity'],
  zoom_swipe_down: ['intensity'],
} as const

export type TransitionShader = ShaderOf<typeof PARAMETERS>

export const TRANSITION_TYPES = Object.keys(PARAMETERS) as TransitionShader['type'][]

const [firstShader, ...otherShaders] = shaderSchemasOf(PARAMETERS)

export const TransitionShader = z.discriminatedUnion('type', [
  firstShader!,
  ...otherShaders,
]) as unknown as z.ZodType<TransitionShader>

const placement = z.enum(['top', 'layer'])

export const TransitionOverlay = z.discriminatedUnion('kind', [
  z.object({ kind: z.literal('video'), assetId: idText, blend: BlendMode, placement }),
  z.object({
    kind: z.literal('lottie'),
    assetId: idText,
    palette: Palette.optional(),
    overrides: z.array(LottieOverride).optional(),
    placement,
  }),
])
export type TransitionOverlay = z.infer<typeof TransitionOverlay>

/** How far a transition reaches from the cut into the clip before and the clip after. */
export const Transition = z
  .object({
    shader: TransitionShader.optional(),
    beforeTicks: tickCount,
    afterTicks: tickCount,
    overlay: TransitionOverlay.optional(),
    sound: TransitionSound.optional(),
    presetId: z.string().optional(),
  })
  .refine(({ shader, overlay }) => shader || overlay, 'A transition needs a shader or an overlay')
export type Transition = z.infer<typeof Transition>
