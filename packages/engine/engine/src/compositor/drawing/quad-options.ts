import type { QuadBlend } from '../gl/blending.ts'
import type { ShaderProgram } from '../gl/programs.ts'
import type { CompositorTexture, Rectangle, Size } from '../gl/textures.ts'
import type { NumberList, UniformValues } from '../gl/uniform-values.ts'

export type SourceSampling = 'linear' | 'nearest' | 'mipmap' | { lod: number }

export type DrawQuadOptions = {
  /** The canvas when absent. */
  target?: CompositorTexture
  /** Without a target, the canvas is resized to these. */
  outputWidth?: number
  outputHeight?: number
  /** Pixels per unit of position, size and clip. */
  units?: number
  /** Squeezes the whole output's picture into this many pixels from its origin. */
  viewport?: Size
  /** In units, from the top left; limits `clear` too. */
  clip?: Rectangle
  /** `false` replaces the output. */
  blend?: QuadBlend
  clear?: boolean
  /**
   * A draw into a texture writes the quad's top edge into the last rows. So an uploaded image is
   * upright with `false`, a texture filled by drawing with `true`, and `true` keeps the row order.
   */
  flipY?: boolean
  opacity?: number
  tint?: NumberList
  /** The centre; that of the output by default. */
  x?: number
  y?: number
  /** Before rotation; the whole output by default. */
  width?: number
  height?: number
  /** Radians, clockwise. */
  rotation?: number
  skewX?: number
  skewY?: number
  reflectX?: boolean
  reflectY?: boolean
  /** Four corners (clockwise from the top left) and a 3 x 3 matrix, in place of centre and size. */
  sceneQuad?: { corners: NumberList; projection: NumberList }
  /** The part of the source that fills the quad, in fractions. */
  sourceWindow?: Rectangle
  sourceSampling?: SourceSampling
  shader?: ShaderProgram
  uniforms?: UniformValues
  textures?: Readonly<Record<string, CompositorTexture>>
  sampling?: Readonly<Record<string, 'nearest' | 'linear'>>
  /** Its alpha multiplies the drawn colour. */
  mask?: CompositorTexture
  /** Follows `flipY` by default. */
  maskFlipY?: boolean
}
