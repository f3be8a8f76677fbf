/*
 * Orders the layouts for a scene and splits the head of that order off as recommendations. Layouts
 * are sorted by their number of cells against the anchor's, then by whether their cells suit the
 * scene's faces. The split relies on that order, since it takes the cell count to recommend from
 * the first id.
 */
import { LAYOUT_TEMPLATES_BY_WEIGHT, layoutCellCounts } from './layout-templates.ts'

/** One main face; several of a size; a small face beside other things; nobody. */
export type SceneKind = 'camera' | 'people' | 'facecam' | 'content'

const RECOMMENDED_COUNT = 3

export function sceneFaceCount(scene: { kind: SceneKind; faces: readonly unknown[] }): number {
  if (scene.kind === 'people') return scene.faces.length
  return scene.kind === 'content' ? 0 : 1
}

function layoutFitsScene(layoutId: string, kind: SceneKind, faceCount: number): boolean {
  const { cells, faceCells } = layoutCellCounts(layoutId)
  switch (kind) {
    case 'people':
      return faceCells === faceCount
    case 'camera':
      return faceCells === 1 || cells === 1
    case 'facecam':
      return faceCells === 1 && cells > 1
    case 'content':
      return cells === 1
  }
}

/** The anchor, then the layouts with as many cells, then the rest; fitting ones lead each group. */
export function rankLayoutsForScene(
  anchorId: string,
  kind: SceneKind,
  faceCount: number,
): string[] {
  const anchorCells = layoutCellCounts(anchorId).cells
  // With an anchor of two cells, layouts of one, two and three cells get 1, 0 and 3.
  const groupOf = (id: string) => {
    const { cells } = layoutCellCounts(id)
    if (id === anchorId) return -1
    return cells === anchorCells ? 0 : cells
  }
  const misfitOf = (id: string) => (layoutFitsScene(id, kind, faceCount) ? 0 : 1)
  // The sort is stable, so ties keep the order by weight. `map` has made a new array, so the
  // shared list is not reordered.
  return LAYOUT_TEMPLATES_BY_WEIGHT.map(({ id }) => id).sort(
    (a, b) => groupOf(a) - groupOf(b) || misfitOf(a) - misfitOf(b),
  )
}

export function splitRecommendedLayouts(orderedIds: readonly string[]): {
  recommended: string[]
  others: string[]
} {
  // Fewer than three come out when few layouts share the first one's cell count; an empty list
  // gives two empty ones.
  const recommended = orderedIds
    .filter((id) => layoutCellCounts(id).cells === layoutCellCounts(orderedIds[0]!).cells)
    .slice(0, RECOMMENDED_COUNT)
  return { recommended, others: orderedIds.filter((id) => !recommended.includes(id)) }
}
