/*
 * Assembles a transition's shader from shared building blocks, uniform declarations, the body and
 * a closing `transition` function that calls the body's `between`. GLSL needs names declared
 * before use, so that order matters. The program that embeds the source has to supply `progress`,
 * `ratio`, `getFromColor` and `getToColor`.
 */
import {
  rangedProperty,
  type ShaderProperty,
  uniformDeclarationsOf,
} from '../../shader-properties/index.ts'
import { BUILDING_BLOCKS } from './building-blocks.ts'

export type TransitionDefinition = {
  id: string
  name: string
  /** GLSL that defines `vec4 transition(vec2 uv)`. */
  transitionSrc: string
  serializable: boolean
  properties: readonly ShaderProperty[]
}

/** Up to the first progress and from the second on, one picture shows untouched. */
type Ends = readonly [outgoingUntil: number, incomingFrom: number]

export type Direction = readonly [x: number, y: number]

/**
 * Keeps the decimal point that makes a GLSL literal a float, 1 becoming `1.00`, but rounds ends
 * and constants to two places.
 */
export const glslFloat = (value: number): string => value.toFixed(2)

export const glslVector = ([x, y]: Direction): string => `vec2(${x.toFixed(1)}, ${y.toFixed(1)})`

/**
 * Underscores go first because they count as word characters: without that, only the first letter
 * of `fast_swipe_left` would become a capital.
 */
const nameOf = (id: string): string =>
  id.replaceAll('_', ' ').replace(/\b[a-z]/g, (initial) => initial.toUpperCase())

const endsOf = ([outgoingUntil, incomingFrom]: Ends): string => /* glsl */ `
  if (progress <= ${glslFloat(outgoingUntil)}) return getFromColor(uv);
  if (progress >= ${glslFloat(incomingFrom)}) return getToColor(uv);`

/** `body` defines `vec4 between(vec2 uv)`, the picture between the ends. */
export const defineTransition = ({
  id,
  properties = [],
  ends = [0, 1],
  body,
}: {
  id: string
  /**
   * A uniform that the body reads must be listed here, or it is never declared and the shader
   * fails to compile.
   */
  properties?: readonly ShaderProperty[]
  /**
   * With 'none' the body runs at progress 0 and 1 too and has to produce the end pictures itself.
   */
  ends?: Ends | 'none'
  body: string
}): TransitionDefinition => ({
  id,
  name: nameOf(id),
  serializable: true,
  properties,
  transitionSrc: /* glsl */ `${BUILDING_BLOCKS}
${uniformDeclarationsOf(properties)}
${body}

vec4 transition(vec2 uv) {${ends === 'none' ? '' : endsOf(ends)}
  return between(uv);
}`,
})

/** Members that differ in one constant of their body. */
export const defineFamily = <Constant>(
  members: Record<string, Constant>,
  properties: readonly ShaderProperty[],
  bodyOf: (constant: Constant) => string,
): TransitionDefinition[] =>
  Object.entries(members).map(([id, constant]) =>
    defineTransition({ id, properties, body: bodyOf(constant) }),
  )

export const STREAK_STRENGTH = rangedProperty(
  'uStreakStrength',
  'Streak Strength',
  0.8,
  [0, 2, 0.01],
)

export const INTENSITY = rangedProperty('uIntensity', 'Intensity', 1, [0, 1, 0.01])

/**
 * The limits differ because the bodies do: some add the amount to 1, while `spin_motion` subtracts
 * it and must stay below 1.
 */
export const zoomAmount = (defaultValue: number, range: [number, number, number]): ShaderProperty =>
  rangedProperty('uZoomAmount', 'Zoom Amount', defaultValue, range)
