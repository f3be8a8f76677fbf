import { CAMERA_MOTIONS } from './camera-motions.ts'
import type { TransitionDefinition } from './definition.ts'
import { DISSOLVES } from './dissolves.ts'
import { DISTORTIONS } from './distortions.ts'
import { MOVES } from './moves.ts'
import { ZOOMS } from './zooms.ts'

export type { TransitionDefinition }

const ORDER = `
  blur blur_dissolve blur_zoom_in blur_zoom_out cross_dissolve cross_zoom
  fast_swipe_left fast_swipe_right glitch lens_down lens_up
  mirror_push_down mirror_push_left mirror_push_right mirror_push_up
  push_down push_left push_right push_up radial_blur roll shake
  slide_over_down slide_over_left slide_over_right slide_over_up
  soft_wipe_down soft_wipe_left soft_wipe_right soft_wipe_up
  spin_clockwise spin_counter_clockwise spin_motion
  stretch_horizontal stretch_vertical stretch_pull additive_dissolve
  swing_left swing_right spring_motion scene_flash liquid_distorsion tremble_zoom
  whip_down whip_left whip_right whip_up zoom_blur zoom_flash
  zoom_swipe zoom_swipe_left zoom_swipe_right zoom_swipe_up zoom_swipe_down none
`
  .trim()
  .split(/\s+/)

export const TRANSITIONS: readonly TransitionDefinition[] = [
  ...DISSOLVES,
  ...ZOOMS,
  ...MOVES,
  ...CAMERA_MOTIONS,
  ...DISTORTIONS,
].sort((a, b) => ORDER.indexOf(a.id) - ORDER.indexOf(b.id))
