import type { Composition, EffectShader, PaletteSlots, Tick } from '@kavrix/editor-document'

import type { EffectValues } from '../../effects/index.ts'
import type { OpenedMedia } from '../../opening/index.ts'
import { slidersOf } from './active-effects.ts'
import type { MissingSource } from './frame-plan.ts'
import type { MediaMap } from './project-media.ts'
import type { SourceDemand } from './source-demand.ts'
import type { MeasureText } from './text-input.ts'

/** The frame being planned, and what its items have asked for so far. */
export type PlanningContext = {
  readonly project: Composition
  readonly media: MediaMap
  readonly timeTicks: Tick
  readonly measureText: MeasureText
  readonly renderScale: number
  readonly shaders: { effects: Map<string, EffectValues>; transitions: Set<string>; lut: boolean }
  readonly demands: SourceDemand[]
  readonly missing: MissingSource[]
}

/** What an item inherits from the row or the groups that it stands in. */
export type ItemScope = {
  /** Source pixels worth having for each display unit. */
  factor: number
  palette?: PaletteSlots
  layerId?: string
}

export const sourceKey = (id: string, role?: string, index?: number): string =>
  [id, role, index].filter((part) => part !== undefined).join(':')

export function addEffectShader({ shaders }: PlanningContext, shader: EffectShader): void {
  if (!shaders.effects.has(shader.type)) shaders.effects.set(shader.type, slidersOf(shader))
}

/** Media that a frame can do without: their absence is noted instead of thrown. */
export function findAsset(
  { media, missing }: Pick<PlanningContext, 'media' | 'missing'>,
  assetId: string,
  itemId: string,
): OpenedMedia | undefined {
  const asset = media.get(assetId)
  if (!asset) missing.push({ assetId, itemId })
  return asset
}
