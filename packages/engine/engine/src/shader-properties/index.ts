/** A uniform of a filter or a transition that a person can tune. */
export type ShaderProperty = {
  /** The uniform's name; documents store its snake-case form. */
  name: string
  label: string
  type: 'number' | 'rgb' | 'rgba' | 'vector2'
  defaultValue: number | number[]
  min?: number
  max?: number
  step?: number
}

export type UniformValues = Record<string, number | number[]>

const GLSL_TYPES = { number: 'float', rgb: 'vec3', rgba: 'vec4', vector2: 'vec2' }

export const rangedProperty = (
  name: string,
  label: string,
  defaultValue: number,
  [min, max, step]: [min: number, max: number, step: number],
): ShaderProperty => ({ name, label, type: 'number', defaultValue, min, max, step })

export const uniformDeclarationsOf = (properties: readonly ShaderProperty[]): string =>
  properties.map(({ name, type }) => `uniform ${GLSL_TYPES[type]} ${name};`).join('\n')

export const defaultUniformsOf = (properties: readonly ShaderProperty[]): UniformValues =>
  Object.fromEntries(properties.map(({ name, defaultValue }) => [name, defaultValue]))

export const isUniformValue = (value: unknown): value is number | number[] =>
  typeof value === 'number' ||
  (Array.isArray(value) && value.every((entry) => typeof entry === 'number'))

/** A draw refuses names that its program lacks, and the compiler removes the unused ones. */
export const activeUniformsOf = (
  values: Readonly<Record<string, unknown>>,
  active: ReadonlyMap<string, unknown>,
): UniformValues => {
  const uniforms: UniformValues = {}
  for (const [name, value] of Object.entries(values)) {
    if (active.has(name) && isUniformValue(value)) uniforms[name] = value
  }
  return uniforms
}
