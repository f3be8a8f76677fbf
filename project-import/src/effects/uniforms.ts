/*
 * Gives catalogue defaults and saved uniforms a common naming; savedUniformsOf keeps the saved
 * names, which its caller still has to pass through uniformKeyOf.
 */
import { fromUniformName } from '@kavrix/engine/presets'
import { customDataEntries, type SavedRecord } from '../saved-values.ts'

const UNIFORM_NAME = /^u[A-Z][A-Za-z]*$/

/**
 * Names with digits or underscores pass unchanged: uBlur is converted, uBlur2 is not.
 */
export function uniformKeyOf(name: string): string {
  return UNIFORM_NAME.test(name) ? fromUniformName(name) : name
}

/**
 * Of two entries with the same name, the later one wins.
 */
export function savedUniformsOf(saved: SavedRecord): Map<string, unknown> {
  return new Map(customDataEntries(saved.properties))
}

/** The defaults of a catalogue entry under the keys that the document uses. */
export function defaultsOf(
  properties: readonly { name: string; defaultValue: unknown }[],
): ReadonlyMap<string, unknown> {
  return new Map(properties.map(({ name, defaultValue }) => [uniformKeyOf(name), defaultValue]))
}

export function refusalOf({ issues }: { issues: readonly { message: string }[] }): string {
  return issues.map(({ message }) => message).join('; ')
}
