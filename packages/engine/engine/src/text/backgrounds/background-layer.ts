export const LAYER_KINDS = ['shape', 'radial-glow', 'marker', 'sketch', 'frame'] as const
export const BOX_SHAPES = ['rect', 'pill', 'oval', 'circle', 'tape'] as const
export const BOX_TARGETS = ['block', 'line', 'word'] as const
export const GLOW_BLENDS = ['normal', 'screen', 'add'] as const
export const SKETCH_SECTORS = ['tl', 't', 'tr', 'r', 'br', 'b', 'bl', 'l'] as const
export const FRAME_CORNERS = ['tl', 'tr', 'bl', 'br'] as const
export const FRAME_SIDES = ['left', 'right', 'top', 'bottom'] as const
export const REVEAL_DIRECTIONS = ['ltr', 'rtl', 'ttb', 'btt', 'center'] as const
export const PHASE_KINDS = [
  'fade',
  'scale-pop',
  'wipe',
  'expand',
  'slide',
  'rotate',
  'draw',
] as const

export type BoxShape = (typeof BOX_SHAPES)[number]
export type BoxTarget = (typeof BOX_TARGETS)[number]
export type GlowBlend = (typeof GLOW_BLENDS)[number]
export type SketchSector = (typeof SKETCH_SECTORS)[number]
export type RevealDirection = (typeof REVEAL_DIRECTIONS)[number]
export type TextureFit = 'tile' | 'stretch'

export type Pair = readonly [number, number]
/** Top, right, bottom, left. */
export type Edges = readonly [number, number, number, number]

export type OpacityStop = { offset: number; alpha: number }

export type BackgroundGradient = {
  /** Degrees: 0 runs upwards, 90 to the right. */
  angle: number
  stops: readonly { offset: number; color: string }[]
  shape?: 'linear' | 'radial'
  focus?: Pair
  opacityStops?: readonly OpacityStop[]
}

export type LayerBox = {
  shape?: BoxShape
  /** A fraction of the shorter side. */
  radius?: number
  padding?: Edges
  offset?: Pair
  /** Degrees. */
  rotation?: number
  /** Fractions of the box. */
  crop?: { x?: Pair; y?: Pair }
  target?: BoxTarget
}

export type LayerFill = {
  color?: string
  opacity?: number
  gradient?: BackgroundGradient
  /** An address, or the key of a registered picture. */
  textureUrl?: string
  textureScale?: number
  textureFit?: TextureFit
  /** Pixels of the picture that stretching leaves alone. */
  slice?: Edges
}

export type LayerStroke = { color: string; width: number; align?: 'inner' | 'center' | 'outer' }
export type LayerGlow = { color: string; radius: number; strength?: number; blend?: GlowBlend }

export type LayerShadow = {
  color: string
  offset?: Pair
  blur?: number
  spread?: number
  opacity?: number
}

export type MarkerLook = {
  thickness?: number
  wobble?: number
  /** Degrees. */
  tilt?: number
  passes?: number
  gaps?: number
}

export type SketchLook = {
  loops?: number
  wobble?: number
  drift?: number
  /** Radians. */
  tilt?: number
  front?: readonly SketchSector[]
}

export type FrameLook = {
  corners?: readonly (typeof FRAME_CORNERS)[number][]
  sides?: readonly (typeof FRAME_SIDES)[number][]
  /** A fraction of the shorter side. */
  arm?: number
}

export type BackgroundPhase = {
  kind: (typeof PHASE_KINDS)[number]
  duration: number
  ease?: string
  delay?: number
  direction?: RevealDirection | 'mixed'
  amount?: number
  stagger?: number
}

/** How a layer stands at one moment. */
export type BackgroundPose = {
  alpha: number
  scaleX: number
  scaleY: number
  reveal: { direction: RevealDirection; fraction: number } | null
  /** The pivot, in fractions of the layer's box. */
  origin: Pair
  offsetEm: Pair
  /** Degrees. */
  rotation: number
  /** How much of a sketch is drawn. */
  progress: number
}

export const RESTING_BACKGROUND_POSE: BackgroundPose = {
  alpha: 1,
  scaleX: 1,
  scaleY: 1,
  reveal: null,
  origin: [0.5, 0.5],
  offsetEm: [0, 0],
  rotation: 0,
  progress: 1,
}

/** One drawn background. Lengths are in em unless said otherwise. */
export type BackgroundLayer = {
  id: string
  kind: (typeof LAYER_KINDS)[number]
  box?: LayerBox
  fill?: LayerFill
  stroke?: LayerStroke
  glow?: LayerGlow
  shadows?: readonly LayerShadow[]
  seed?: number
  marker?: MarkerLook
  sketch?: SketchLook
  frame?: FrameLook
  /** Only the pose moves a layer: whoever owns the text evaluates the phases. */
  animation?: {
    in?: BackgroundPhase
    out?: BackgroundPhase
    loop?: BackgroundPhase
    state?: BackgroundPose
  }
}

export function layerTargetOf(layer: BackgroundLayer): BoxTarget {
  return layer.box?.target ?? 'block'
}
