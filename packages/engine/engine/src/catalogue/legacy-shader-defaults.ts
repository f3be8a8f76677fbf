/*
 * Collects the default values of shader properties from the effect and transition catalogues,
 * keyed by what fromUniformName makes of their names. Both tables are built once, when the module
 * loads.
 */
import { CLIP_FILTERS } from '../effects/catalogue/index.ts'
import { fromUniformName } from '../shader-dialect/index.ts'
import type { ShaderProperty } from '../shader-properties/index.ts'
import { TRANSITIONS } from '../transitions/catalogue/index.ts'

type Defaults = Readonly<Record<string, ShaderProperty['defaultValue']>>

const defaultsOf = (properties: readonly ShaderProperty[]): Defaults =>
  Object.fromEntries(
    properties.map(({ name, defaultValue }) => [fromUniformName(name), defaultValue]),
  )

/**
 * Without a "halo_effect" entry in the catalogue this throws on import.
 */
export const HALO_EFFECT_DEFAULTS = defaultsOf(
  CLIP_FILTERS.find(({ id }) => id === 'halo_effect')!.properties,
)

/**
 * A lookup of "none" gives undefined, as it is left out.
 */
export const TRANSITION_DEFAULTS: Readonly<Record<string, Defaults>> = Object.fromEntries(
  TRANSITIONS.filter(({ id }) => id !== 'none').map(({ id, properties }) => [
    id,
    defaultsOf(properties),
  ]),
)

/**
 * "uRadius" is converted; "uv", "u_radius" and "uOffset2" do not match and stay as they are.
 */
export const uniformKeyOf = (name: string): string =>
  /^u[A-Z][A-Za-z]*$/.test(name) ? fromUniformName(name) : name
