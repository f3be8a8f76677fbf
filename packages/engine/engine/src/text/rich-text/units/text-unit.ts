import { Container } from '../../../scene-graph/index.ts'
import type { Point } from '../../backgrounds/index.ts'
import type { RestPose } from './rest-pose.ts'
import type { TextPiece } from './text-piece.ts'

/** A line, or a word made of glyphs. */
export class UnitGroup extends Container {
  /** The position right after the split. */
  origX?: number
  origY?: number
  restPose?: RestPose
}

/** What an animation can move by itself. */
export type TextUnit = TextPiece | UnitGroup

/** One complete copy of a text. In word mode the words are pieces and there are no chars. */
export type UnitLayer = { chars: TextPiece[]; words: TextUnit[]; lines: UnitGroup[] }

export function unitsOf({ lines, words, chars }: UnitLayer): TextUnit[] {
  return [...lines, ...words, ...chars]
}

export function restPositionOf(unit: Point & { origX?: number; origY?: number }): Point {
  return { x: unit.origX ?? unit.x, y: unit.origY ?? unit.y }
}
