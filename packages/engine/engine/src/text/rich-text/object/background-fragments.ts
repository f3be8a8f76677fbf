/*
 * Turns background layers that do not surround the whole block into rectangles to draw, each tied
 * to the glyphs it surrounds. The block's layers are grouped by target for each line, while a
 * run's own layers go around its stretch of glyphs. Groups without an area drop out before keys
 * are given. A fragment and its anchor share a key, by which the drawing can later be shifted
 * after its glyphs.
 */
import {
  type BackgroundFragment,
  type BackgroundLayer,
  centreOf,
  layerTargetOf,
  type Pair,
  type Rect,
} from '../../backgrounds/index.ts'
import { stretchesOf } from '../layout/line-flow.ts'
import type { TextPiece } from '../units/text-piece.ts'
import type { UnitGroup } from '../units/text-unit.ts'

/** Ties a drawn fragment to its glyphs, so that it can follow them. */
export type FragmentAnchor = { key: string; glyphs: readonly TextPiece[]; centre: Pair }

export type AnchoredFragments = { fragments: BackgroundFragment[]; anchors: FragmentAnchor[] }

type Surrounded = { glyphs: readonly TextPiece[]; spec: BackgroundLayer[] }

/** The backgrounds around lines, words and runs, from the showing glyphs of each line. */
export function fragmentsOf(
  lines: readonly { line: UnitGroup; glyphs: readonly TextPiece[] }[],
  blockLayers: readonly BackgroundLayer[],
  boxOf: (glyphs: readonly TextPiece[]) => Rect | undefined,
): AnchoredFragments {
  const fragmentLayers = blockLayers.filter((layer) => layerTargetOf(layer) !== 'block')
  const pieces = lines
    .flatMap(({ line, glyphs }) => [
      ...surround(line, glyphs, fragmentLayers),
      ...stretchesOf(glyphs, (glyph) => JSON.stringify(glyph.ownBackground)).flatMap((run) =>
        surround(line, run, run[0].ownBackground ?? []),
      ),
    ])
    .flatMap((piece) => {
      const rect = boxOf(piece.glyphs)
      // Dropping happens before the numbering, so indexes have no gaps and both lists agree on the
      // keys.
      return rect && rect.width > 0 && rect.height > 0 ? [{ ...piece, rect }] : []
    })
  const keyOf = (index: number) => `fragment${index}`
  return {
    fragments: pieces.map(({ rect, spec }, index) => ({
      key: keyOf(index),
      rect,
      spec,
      index,
      count: pieces.length,
    })),
    anchors: pieces.map(({ rect, glyphs }, index) => {
      const { x, y } = centreOf(rect)
      return { key: keyOf(index), glyphs, centre: [x, y] }
    }),
  }
}

function surround(
  line: UnitGroup,
  glyphs: readonly TextPiece[],
  layers: readonly BackgroundLayer[],
): Surrounded[] {
  return [...Map.groupBy(layers, layerTargetOf)].flatMap(([target, spec]): Surrounded[] => {
    // Every target but word gets one box around all the glyphs passed in, be they a line or a run.
    if (target !== 'word') return [{ glyphs, spec }]
    // A glyph standing directly on the line is a word of its own; other glyphs belong together by
    // their parent.
    const words = stretchesOf(glyphs, (glyph) => (glyph.parent === line ? glyph : glyph.parent))
    return words.map((word) => ({ glyphs: word, spec }))
  })
}
