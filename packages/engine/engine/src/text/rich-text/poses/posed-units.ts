/*
 * Picks the units of a text that a split animates, puts them back at rest and lays a pose on one
 * of them. A pose adds to the values a unit already holds, so resetUnitPoses has to run before a
 * new set of poses, or they pile up on the old ones. Its first run has to come before any pose,
 * because it records the rest that later runs restore. Only chars go on to turn about a chosen
 * pivot and to change their text.
 */
import type { Pose, TextSplit } from '@kavrix/editor-document'

import type { Point } from '../../backgrounds/index.ts'
import type { RichTextObject } from '../object/rich-text-object.ts'
import { linearTransformOf, orbitSince } from '../object/unit-anchors.ts'
import { WHITE_TINT } from '../style/fill-tint.ts'
import { TextPiece } from '../units/text-piece.ts'
import { type TextUnit, unitsOf } from '../units/text-unit.ts'
import { substituteChar } from './substitute-char.ts'
import { applyUnitPoseOffset, removeUnitBlur, type UnitPlacement } from './unit-pose.ts'

type BuiltText = { sprite: RichTextObject }

export type PlacedUnit = Required<UnitPlacement> & {
  element: TextUnit
  /** A pivot of the caller's choice, in the coordinates of the element's parent. */
  anchor?: Point
}

/** The whole text is posed as its lines, each of them the first of one. */
export function textUnitsOf({ sprite }: BuiltText, by: TextSplit['by']): PlacedUnit[] {
  const { chars, words, lines } = sprite
  const elements: readonly TextUnit[] = by === 'char' ? chars : by === 'word' ? words : lines
  const lineIndexes = new Map<unknown, number>(lines.map((line, index) => [line, index]))
  const lineOf = (element: TextUnit) =>
    by === 'char' ? element.parent?.parent : by === 'word' ? element.parent : element
  return elements.map((element, index) => ({
    element,
    index: by === 'whole' ? 0 : index,
    total: by === 'whole' ? 1 : elements.length,
    lineIndex: lineIndexes.get(lineOf(element)) ?? -1,
    lineTotal: lines.length,
  }))
}

/** Undoes every pose. The first call takes the units as they stand for their rest. */
export function resetUnitPoses({ sprite }: BuiltText): void {
  const columnParts = sprite.words.flatMap((word) =>
    word instanceof TextPiece ? (word.glyphLayer?.columns.flat() ?? []) : [],
  )
  for (const unit of [...unitsOf(sprite), ...columnParts]) resetUnit(unit)
}

export function applyUnitPose(
  { sprite }: BuiltText,
  unit: PlacedUnit,
  pose: Pose,
  weight: number,
  split: TextSplit,
): void {
  const { element } = unit
  // Taken before the pose, since orbitSince moves the char by the difference between the two
  // transforms; taken afterwards, that difference would be zero.
  const before = linearTransformOf(element)
  applyUnitPoseOffset(element, pose, weight, unit)
  if (split.by !== 'char') return

  // A char turns about its own pivot without help, so a pivot of self with no nudge, or one of [0,
  // 0], skips the orbit.
  if (split.pivot !== 'self' || split.pivotNudge?.some(Boolean)) {
    const grouping = split.pivot === 'self' ? 'character' : split.pivot
    const anchor = unit.anchor ?? resolverOf(sprite)(element, grouping, split.pivotNudge)
    if (anchor) orbitSince(element, before, anchor)
  }
  const substitutes = pose.charOffset !== undefined || pose.charValue !== undefined
  if (substitutes && element instanceof TextPiece && element.origChar !== undefined) {
    // Starting from origChar, not from the char now shown, keeps repeated poses from scrambling an
    // already scrambled char.
    element.showText(substituteChar(element.origChar, pose, weight))
  }
}

/** Keyed by the list of lines, which every split makes anew. */
const resolvers = new WeakMap<object, ReturnType<RichTextObject['createAnchorResolver']>>()

function resolverOf(sprite: RichTextObject) {
  // One resolver serves all chars of a split, so the sizes it has measured are reused.
  const resolver = resolvers.get(sprite.lines) ?? sprite.createAnchorResolver()
  resolvers.set(sprite.lines, resolver)
  return resolver
}

function resetUnit(unit: TextUnit): void {
  const isPiece = unit instanceof TextPiece
  // Recorded once and then kept. Rotation and skew are not part of it, since their rest is zero.
  const rest = (unit.restPose ??= {
    x: unit.x,
    y: unit.y,
    alpha: unit.alpha,
    scaleX: unit.scale.x,
    scaleY: unit.scale.y,
    tint: isPiece ? (unit.baseTint ?? unit.tintValue) : WHITE_TINT,
  })
  unit.position.set(rest.x, rest.y)
  unit.scale.set(rest.scaleX, rest.scaleY)
  unit.skew.set(0)
  unit.rotation = 0
  unit.alpha = rest.alpha
  removeUnitBlur(unit)
  if (!isPiece) return
  unit.tint = rest.tint
  if (unit.origChar !== undefined) unit.showText(unit.origChar)
}
