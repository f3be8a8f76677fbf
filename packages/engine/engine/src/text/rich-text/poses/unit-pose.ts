/*
 * Adds a weighted pose to a display object, on top of the values it holds at that moment. Offsets,
 * turns and scales use the raw weight, while opacity, blur and tint use its share clamped to 0 to
 * 1. Each blurred unit keeps one filter of its own, which removeUnitBlur takes off and a later
 * pose puts back.
 */
import type { Pose } from '@kavrix/editor-document'

import { BlurFilter, Color, type DisplayObject } from '../../../scene-graph/index.ts'
import { clampRange } from '../../backgrounds/index.ts'
import { WHITE_TINT } from '../style/fill-tint.ts'
import { piecesOf } from '../units/text-piece.ts'

/** Where a unit lies among those of its split. */
export type UnitPlacement = { index: number; total: number; lineIndex?: number; lineTotal?: number }

const RADIANS_PER_DEGREE = Math.PI / 180
const MAX_REMEMBERED_TINTS = 4096

const blurs = new WeakMap<DisplayObject, BlurFilter>()
const tints = new Map<string, number>()

/** Movement overshoots with a weight beyond 0 to 1; fading, blur and colour cannot. */
export function applyUnitPoseOffset(
  unit: DisplayObject,
  pose: Pose,
  weight: number,
  placement?: UnitPlacement,
): void {
  if (weight === 0) return
  const { index = 0, total = 1, lineIndex = 0, lineTotal = 1 } = placement ?? {}
  // Tracking and leading spread units about their middle: with four units and a tracking of 10,
  // the shifts at full weight are -15, -5, 5 and 15.
  const fromMiddle = (place: number, count: number) => (count > 1 ? place - (count - 1) / 2 : 0)
  unit.x += ((pose.x ?? 0) + (pose.tracking ?? 0) * fromMiddle(index, total)) * weight
  unit.y += ((pose.y ?? 0) + (pose.leading ?? 0) * fromMiddle(lineIndex, lineTotal)) * weight
  unit.rotation += (pose.rotation ?? 0) * RADIANS_PER_DEGREE * weight
  unit.skew.x += (pose.skewX ?? 0) * RADIANS_PER_DEGREE * weight
  unit.skew.y += (pose.skewY ?? 0) * RADIANS_PER_DEGREE * weight
  // An overshooting weight could turn the scale negative and mirror the unit, so it stops at 0:
  // from 1 towards 0 at weight 1.5 would be -0.5.
  if (pose.scaleX !== undefined)
    unit.scale.x = Math.max(0, unit.scale.x + (pose.scaleX - 1) * weight)
  if (pose.scaleY !== undefined)
    unit.scale.y = Math.max(0, unit.scale.y + (pose.scaleY - 1) * weight)

  const share = clampRange(weight, 0, 1)
  if (pose.opacity !== undefined) unit.alpha = unit.alpha * (1 - share) + pose.opacity * share
  if (pose.blur) applyUnitBlur(unit, pose.blur * share)
  if (pose.fillColor) blendUnitTint(unit, parseHexTint(pose.fillColor), share)
}

export function removeUnitBlur(unit: DisplayObject): void {
  const blur = blurs.get(unit)
  if (!blur || !unit.filters) return
  const others = unit.filters.filter((filter) => filter !== blur)
  // Other filters on the unit stay. The blur remains in the map, ready for reuse.
  unit.filters = others.length > 0 ? others : null
}

function applyUnitBlur(unit: DisplayObject, strength: number): void {
  if (strength <= 0) return
  const blur = blurs.get(unit) ?? new BlurFilter()
  blurs.set(unit, blur)
  // The strength is set, not added, so the last blur laid on a unit wins.
  blur.blur = strength
  if (!unit.filters?.includes(blur)) unit.filters = [...(unit.filters ?? []), blur]
}

function blendUnitTint(unit: DisplayObject, colour: number, weight: number): void {
  for (const piece of piecesOf(unit)) piece.tint = mixTint(piece.tintValue, colour, weight)
}

function mixTint(from: number, to: number, weight: number): number {
  // Mixes red, green and blue apart, so no channel spills into the next: 255 to 0 at 0.5 gives
  // 128.
  return [16, 8, 0].reduce((mixed, shift) => {
    const [start, end] = [(from >> shift) & 255, (to >> shift) & 255]
    return mixed | (Math.round(start + (end - start) * weight) << shift)
  }, 0)
}

function parseHexTint(colour: string): number {
  let tint = tints.get(colour)
  if (tint !== undefined) return tint
  try {
    tint = new Color(colour.trim()).toNumber()
  } catch {
    // A colour that cannot be parsed becomes white, and that result is remembered too.
    tint = WHITE_TINT
  }
  if (tints.size >= MAX_REMEMBERED_TINTS) tints.clear()
  tints.set(colour, tint)
  return tint
}
