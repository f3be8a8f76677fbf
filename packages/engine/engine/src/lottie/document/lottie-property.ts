/**
 * Defines the vocabulary shared by the modules that list, match and override properties: the
 * property kinds, the layer type numbers and the forms a value can take. A property pairs its kind
 * with a path, by which bindings and overrides refer back to it.
 */
export const LottiePropertyType = {
  TEXT: 'text',
  FILL_COLOR: 'fill-color',
  STROKE_COLOR: 'stroke-color',
  STROKE_WIDTH: 'stroke-width',
  GRADIENT_FILL_COLOR: 'gradient-fill-color',
  GRADIENT_STROKE_COLOR: 'gradient-stroke-color',
  IMAGE: 'image',
} as const
export type LottiePropertyType = (typeof LottiePropertyType)[keyof typeof LottiePropertyType]

export const LOTTIE_PRECOMPOSITION_LAYER = 0
export const LOTTIE_SHAPE_LAYER = 4
export const LOTTIE_TEXT_LAYER = 5
export const LOTTIE_SOUND_LAYER = 6

/** All fractions, as documents store them. */
export type LottieGradient = {
  /**
   * Each stop list runs parallel to its value list, so index 1 of both describes the second stop.
   */
  alphaStops: number[]
  alphaValues: number[]
  colorStops: number[]
  colorValues: number[][]
}

export type LottiePropertyValue = string | number | number[] | LottieGradient

export type LottieProperty = {
  id: string
  type: LottiePropertyType
  label: string
  /** Layer names, then shape names, then the document's keys down to the value, joined by "/". */
  path: string
  group: string
  value?: LottiePropertyValue | null
}

export type LottiePropertyList = {
  version: 3
  groups: { id: string; label: string }[]
  properties: LottieProperty[]
}

/**
 * Tests only that `colorValues` is present, not what it or the other lists hold.
 */
export const isLottieGradient = (value: unknown): value is LottieGradient =>
  typeof value === 'object' && value !== null && 'colorValues' in value
