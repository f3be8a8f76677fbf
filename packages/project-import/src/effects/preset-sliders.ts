import { type EffectPreset, presetDefaults, resolvePresetProperties } from '@kavrix/engine/presets'

import { isRecord, ownValue } from '../saved-values.ts'

type Sliders = Record<string, number>
type Uniforms = ReadonlyMap<string, unknown>
type ReportMismatch = (property: string, message: string) => void

/** The slider values that draw what the saved uniforms drew; what they cannot draw is reported. */
export function readPresetSliders(
  preset: EffectPreset,
  savedSliders: unknown,
  uniforms: Uniforms,
  reportMismatch: ReportMismatch,
): Sliders {
  const sliders: Sliders = { ...presetDefaults(preset) }
  if (isRecord(savedSliders)) {
    for (const [id, value] of Object.entries(savedSliders)) {
      // The effect's schema refuses a value that is no number.
      if (Object.hasOwn(sliders, id)) sliders[id] = value as number
      else reportMismatch(id, `Unknown ${preset.id} slider ${id}`)
    }
  } else {
    Object.assign(sliders, vectorSlidersOf(preset, uniforms) ?? linearSlidersOf(preset, uniforms))
  }

  const resolved = resolvePresetProperties(preset, sliders)
  for (const [name, value] of uniforms) {
    if (!Object.hasOwn(resolved, name)) {
      reportMismatch(name, `Unknown ${preset.id} property ${name}`)
    } else if (!isSameUniform(resolved[name], value)) {
      reportMismatch(name, `Scene effect saved-uniform mismatch: ${preset.id}.${name}`)
    }
  }
  return sliders
}

function vectorSlidersOf({ id }: EffectPreset, uniforms: Uniforms): Sliders | undefined {
  const vectorOf = (name: string) => {
    const value = uniforms.get(name)
    return Array.isArray(value) ? (value as [number, number]) : undefined
  }
  const velocity = id === 'directional_blur' && vectorOf('velocity')
  if (velocity) {
    const [x, y] = velocity
    return { amount: Math.hypot(x, y), angle: (Math.atan2(y, x) * 180) / Math.PI }
  }
  const blue = id === 'rgb_split' && vectorOf('blue')
  if (blue) return { amount: blue[0] }
  const size = id === 'mosaic' && vectorOf('size')
  return size ? { size: size[0] } : undefined
}

/** Inverts every slider that moves exactly one number of the shader. */
function linearSlidersOf(preset: EffectPreset, uniforms: Uniforms): Sliders {
  const defaults = presetDefaults(preset)
  const atDefaults = resolvePresetProperties(preset, defaults)
  const sliders: Sliders = {}
  for (const { id, defaultValue } of preset.sliders) {
    const raised = resolvePresetProperties(preset, { ...defaults, [id]: defaultValue + 1 })
    const [name, another] = Object.keys(raised).filter(
      (key) => !isSameUniform(raised[key], atDefaults[key]),
    )
    if (name === undefined || another !== undefined) continue
    const [from, to, saved] = [ownValue(atDefaults, name), raised[name], uniforms.get(name)]
    if (typeof from !== 'number' || typeof to !== 'number' || typeof saved !== 'number') continue
    // The usual slider is its property; arithmetic would only add a rounding error to it.
    const isIdentity = from === defaultValue && to === defaultValue + 1
    sliders[id] = isIdentity ? saved : defaultValue + (saved - from) / (to - from)
  }
  return sliders
}

/** A velocity turned into an angle and back differs in its last digits, and draws the same. */
function isSameUniform(one: unknown, other: unknown): boolean {
  if (typeof one === 'number' && typeof other === 'number') return Math.abs(one - other) < 1e-9
  if (!Array.isArray(one) || !Array.isArray(other)) return one === other
  return (
    one.length === other.length && one.every((part, index) => isSameUniform(part, other[index]))
  )
}
