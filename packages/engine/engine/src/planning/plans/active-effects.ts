/*
 * Works out which effects are open at a content time and what their slider values are then. The
 * numeric and array fields of a shader become sliders, keyframes replace some of them, and the
 * padding is computed last because it depends on the animated values.
 */
import {
  type Effect,
  type EffectShader,
  type EffectWindow,
  interpolateKeyframes,
  type Tick,
} from '@kavrix/editor-document'

import { effectPadding } from '../../effects/index.ts'
import type { ActiveEffect } from './frame-plan.ts'

export const slidersOf = (shader: EffectShader): ActiveEffect['sliders'] =>
  Object.fromEntries(
    Object.entries(shader).filter(([, value]) => typeof value === 'number' || Array.isArray(value)),
  )

export function activeEffectOf({ shader, animation = {} }: Effect, content: Tick): ActiveEffect {
  const sliders = slidersOf(shader)
  for (const [name, track] of Object.entries(animation)) {
    // Only sliders that hold a number can be keyframed; tracks for arrays or unknown names are
    // ignored.
    if (typeof sliders[name] === 'number') sliders[name] = interpolateKeyframes(track, content)
  }
  return { shader, sliders, padding: effectPadding(shader.type, sliders) }
}

/**
 * The end is exclusive, so adjoining windows do not overlap.
 */
export const isWindowOpen = ({ fromTicks, toTicks }: EffectWindow, content: Tick): boolean =>
  fromTicks <= content && content < toTicks

export const activeEffectsAt = (windows: readonly EffectWindow[], content: Tick): ActiveEffect[] =>
  windows
    .filter((window) => isWindowOpen(window, content))
    .map(({ effect }) => activeEffectOf(effect, content))

export const totalPaddingOf = (effects: readonly ActiveEffect[]): number =>
  Math.ceil(effects.reduce((sum, { padding }) => sum + padding, 0))
