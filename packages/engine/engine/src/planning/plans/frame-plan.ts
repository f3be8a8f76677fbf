import type {
  BlendMode,
  ClipMask,
  EffectShader,
  GroupItem,
  LayoutCell,
  Paint,
  PaletteSlots,
  ResolvedCaptions,
  Rgba,
  Tick,
  Transform,
  VideoClip,
  VisualClip,
} from '@kavrix/editor-document'

import type { ShaderNeeds } from '../../effects/index.ts'
import type { TextTextures } from '../../text/clips/index.ts'
import type { ColourTableDemand, SourceDemand, TableDemand, TextDemand } from './source-demand.ts'

/** Positions in display units, angles in radians. */
export type ClipPose = {
  x: number
  y: number
  scaleX: number
  scaleY: number
  rotation: number
  opacity: number
  skewX: number
  skewY: number
  animationBlur: number
}

export type Framing = Omit<LayoutCell, 'transform'>

/** One showing of a clip: its own (view 0), or that of a layout cell (from view 1). */
export type Placement = {
  owner: boolean
  view: number
  transform: Transform
  framing: Framing
  pose: ClipPose
}

export type ActiveEffect = {
  shader: EffectShader
  sliders: Record<string, number | readonly number[]>
  /** The room that it needs around the picture, in pixels at scale 1. */
  padding: number
  /** Reads past the picture repeat its edge: it fills the display. */
  isEdgeToEdge?: boolean
}

export type PlannedTable = { table: TableDemand | ColourTableDemand; intensity: number }

/** An intrinsic text is measured when `placements` or `clip.transform` is first read. */
export type PlannedClip = {
  kind: 'clip'
  id: string
  /** Only on the items of a row. */
  layerId?: string
  /** As it is drawn at this time; absent on overlays. */
  clip?: VisualClip
  placements: Placement[]
  fit: 'frame' | 'cover'
  blend?: BlendMode
  mask?: ClipMask
  effects: ActiveEffect[]
  padding: number
  effectSeconds: number
  tables: PlannedTable[]
  overlays: PlannedClip[]
  startTicks: Tick
  contentTicks: Tick
  elapsedTicks: Tick
  palette?: PaletteSlots
  textures?: TextTextures
  /** Absent when the clip is hidden, lacks its media, or is past the end of them. */
  source?: SourceDemand
}

export type PlannedGroup = {
  kind: 'group'
  layerId?: string
  /** With its keyframes applied. */
  group: GroupItem
  children: (PlannedClip | PlannedGroup)[]
}

/** An effect on everything that was drawn before it. */
export type PlannedAdjustment = {
  kind: 'adjustment'
  layerId: string
  effect: ActiveEffect
  effectSeconds: number
  overlay?: PlannedClip
}

export type PlannedTransition = {
  kind: 'transition'
  layerId: string
  from: PlannedClip
  to: PlannedClip
  /** The layout cells of the two clips, which take no part in the transition. */
  cells: PlannedClip[]
  progress: number
  shader?: { type: string; parameters: Record<string, number> }
}

export type PlannedCaption = {
  clip: VideoClip
  caption: ResolvedCaptions
  palette?: PaletteSlots
  contentTicks: Tick
  speed: number
  /** Where the captioned span begins on the timeline. */
  captionStart: Tick
  textures: TextTextures
  source: TextDemand
}

export type PlannedCaptions = { kind: 'captions'; captions: PlannedCaption[] }

export type PlanItem =
  | PlannedClip
  | PlannedGroup
  | PlannedAdjustment
  | PlannedTransition
  | PlannedCaptions

export type BlurredBackdrop = { kind: 'blurred'; of: PlannedClip; radius: number }

export type PlanBackdrop =
  | { kind: 'paint'; paint: Paint; palette?: PaletteSlots }
  | BlurredBackdrop
  | { kind: 'cover'; source: SourceDemand }

export type PlanShaders = ShaderNeeds

export type MissingSource = { assetId: string; itemId: string }

/** Plans are shared between their users, so none may change one. */
export type FramePlan = {
  timeTicks: Tick
  /** Pixels of the output for each display unit. */
  renderScale: number
  /** Premultiplied. */
  background: Rgba
  backdrops: PlanBackdrop[]
  items: PlanItem[]
  demands: SourceDemand[]
  shaders: PlanShaders
  missing: MissingSource[]
}
