/*
 * A position with the opacity, scale and tint belonging to it.
 */
import type { Point } from '../../backgrounds/index.ts'

export type RestPose = Point & { alpha: number; scaleX: number; scaleY: number; tint: number }
