/*
 * Reads the layout links of saved clips and gathers them into owners with their copies. Links are
 * grouped by `groupId`; a group with one main entry is taken as it stands, one without any yields
 * no layout, and one with several is divided by overlap in time. Problems go into the `issues`
 * array of the caller, and clips left out of the result are simply not part of a layout.
 */
import type { ImportIssue } from '../../issues/index.ts'
import { customDataValue, isRecord } from '../../saved-values.ts'
import { type PlacedClip, savedSpanOf } from '../saved-rows.ts'

/** The cell that shows the blurred fill. */
export const BACKGROUND_CELL_ID = '_bg'

/** A clip that names a cell of a layout. */
export type LayoutCellEntry = PlacedClip & { groupId: string; cellId: string; isMain: boolean }

/** An owner and the other clips of its layout, in the order of the document. */
export type LinkedClips = { owner: LayoutCellEntry; copies: LayoutCellEntry[] }

export function collectLayouts(clips: readonly PlacedClip[], issues: ImportIssue[]): LinkedClips[] {
  const entries = clips.flatMap((placed) => readEntry(placed, issues) ?? [])
  const groups = Map.groupBy(entries, ({ groupId }) => groupId)
  return [...groups.values()].flatMap((group) => layoutsOfGroup(group, issues))
}

function readEntry(placed: PlacedClip, issues: ImportIssue[]): LayoutCellEntry | undefined {
  const link = customDataValue(placed.clip, 'layoutLink')
  // A clip without a link is ordinary and passes silently; a malformed link is reported and then
  // ignored.
  if (link === undefined || link === null) return undefined
  if (isRecord(link) && typeof link.groupId === 'string' && typeof link.cellId === 'string') {
    return { ...placed, groupId: link.groupId, cellId: link.cellId, isMain: link.isMain === true }
  }
  const path = `${placed.path}.customData.layoutLink`
  issues.push({
    code: 'invalid-layout-link',
    path,
    message: 'Layout link must name a group and cell',
  })
  return undefined
}

export function orphanCellsIssue(cells: readonly LayoutCellEntry[], finding: string): ImportIssue {
  // `cells` must not be empty: the first one gives the path and group for the report.
  const { groupId, path } = cells[0]!
  const details = { groupId, cellCount: cells.length }
  return { code: 'orphan-layout-cells', path, message: `Layout ${groupId} ${finding}`, details }
}

function layoutsOfGroup(entries: readonly LayoutCellEntry[], issues: ImportIssue[]): LinkedClips[] {
  const owners = entries.filter(({ isMain }) => isMain)
  const copies = entries.filter(({ isMain }) => !isMain)
  // A single owner takes its copies whatever their time.
  if (owners.length === 1) return [{ owner: owners[0]!, copies }]
  if (owners.length === 0) {
    const finding = `has no source-cell owner (main bug: the owner was deleted without its cells); its ${copies.length} stray cells are kept as plain clips, as main renders them`
    issues.push(orphanCellsIssue(copies, finding))
    return []
  }

  const { groupId, path } = entries[0]!
  const message = `Layout ${groupId} was split into ${owners.length} source-cell owners that share one link; each owner takes the cells inside its window, as main draws them`
  issues.push({ code: 'layout-several-owners', path, message, details: { groupId } })
  // Copies that overlap no owner gather under the key `undefined`.
  const copiesByOwner = Map.groupBy(copies, (copy) => mostOverlappingOwner(copy, owners))
  const strays = copiesByOwner.get(undefined)
  if (strays) {
    const finding = `has ${strays.length} cells that overlap none of its owners; they are kept as plain clips, as main renders them`
    issues.push(orphanCellsIssue(strays, finding))
  }
  return owners.map((owner) => ({ owner, copies: copiesByOwner.get(owner) ?? [] }))
}

function mostOverlappingOwner(
  copy: LayoutCellEntry,
  owners: readonly LayoutCellEntry[],
): LayoutCellEntry | undefined {
  const span = savedSpanOf(copy.clip)
  // Starting at 0 with a strict comparison rules out spans that merely touch and gives ties to the
  // first owner. A copy from 3 to 9 overlaps an owner from 0 to 5 by 2 and one from 5 to 10 by 4,
  // so it goes to the second.
  let best: { owner?: LayoutCellEntry; overlap: number } = { overlap: 0 }
  for (const owner of owners) {
    const { from, to } = savedSpanOf(owner.clip)
    const overlap = Math.min(to, span.to) - Math.max(from, span.from)
    if (overlap > best.overlap) best = { owner, overlap }
  }
  return best.owner
}
