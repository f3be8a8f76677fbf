/*
 * Decides which split-screen layouts can be drawn by their owner clip, without changing any saved
 * clip. `auditLayoutLinks` collects owners with their copies, drops stale copies, refuses layouts
 * whose placement in a group does not fit, and then links those on the main row. A layout is
 * linked as a whole or not at all, and the copies of one that is not linked stay independent
 * clips. The returned audit names the linked layouts, the clips they absorb and the issues found
 * on the way.
 */
import type { ImportIssue } from '../../issues/index.ts'
import {
  customDataValue,
  isFilledText,
  listOf,
  recordOrEmpty,
  recordsOf,
  type SavedRecord,
} from '../../saved-values.ts'
import type { PlacedClip, SavedRow } from '../saved-rows.ts'
import { differencesOf } from './copy-differences.ts'
import {
  BACKGROUND_CELL_ID,
  collectLayouts,
  type LayoutCellEntry,
  type LinkedClips,
  orphanCellsIssue,
} from './layout-entries.ts'

/**
 * `cells` holds the copies except the blurred fill, which is kept apart as `background` because it
 * becomes a backdrop and not a cell.
 */
export type LayoutRecord = {
  owner: LayoutCellEntry
  cells: LayoutCellEntry[]
  background?: LayoutCellEntry
  presetId?: string
}

export type LayoutAudit = {
  /** By the id of their owner. */
  layouts: Map<string, LayoutRecord>
  /** The clips that an owner draws, and that so become no items of their own. */
  cells: Set<string>
  issues: ImportIssue[]
}

type Surroundings = {
  groupOfMember: ReadonlyMap<unknown, string>
  /** By group, in the order of the document. */
  membersOfGroup: ReadonlyMap<string | undefined, PlacedClip[]>
  /**
   * Clips that some clip names as the owner of its scene or motion background; a layout with such
   * an owner is not trivial.
   */
  backgroundOwnerIds: ReadonlySet<unknown>
}

/** Decides for every saved split screen whether its copies can become cells of their owner. */
export function auditLayoutLinks(
  rows: readonly SavedRow[],
  mainRowId: string | undefined,
): LayoutAudit {
  const clips = rows.flatMap((row) => row.clips)
  const audit: LayoutAudit = { layouts: new Map(), cells: new Set(), issues: [] }
  const linked = collectLayouts(clips, audit.issues)
  if (linked.length === 0) return audit
  const surroundings = surroundingsOf(clips)
  for (const { owner, copies } of linked) {
    // Stale copies go first, so they can neither break the order inside a group nor count as a
    // repeated cell.
    const layout = { owner, copies: withoutStaleCopies({ owner, copies }, audit.issues) }
    const refusal = groupRefusalOf(layout, surroundings)
    // A refusal settles the matter: the layout is not linked even if its owner is on the main row.
    if (refusal) audit.issues.push(refusal)
    else if (owner.row.id === mainRowId) linkLayout(layout, audit)
    else if (!isTrivial(layout, surroundings)) audit.issues.push(offMainRowIssue(owner, mainRowId))
  }
  return audit
}

function surroundingsOf(clips: readonly PlacedClip[]): Surroundings {
  const groupOfMember = new Map<unknown, string>()
  const backgroundOwnerIds = new Set<unknown>()
  for (const { id, clip } of clips) {
    const members = clip.type === 'CustomGroupClip' ? listOf(clip.groupClips) : []
    // A clip that two groups list counts for the later one.
    for (const member of members) groupOfMember.set(member, id)
    backgroundOwnerIds.add(customDataValue(clip, 'sceneBackgroundOwnerId'))
    backgroundOwnerIds.add(customDataValue(clip, 'motionBackgroundOwnerId'))
  }
  // Clips outside groups gather under the key `undefined`.
  const membersOfGroup = Map.groupBy(clips, ({ id }) => groupOfMember.get(id))
  return { groupOfMember, membersOfGroup, backgroundOwnerIds }
}

function layoutGroupOf({ clip }: LayoutCellEntry): SavedRecord {
  return recordOrEmpty(customDataValue(clip, 'layoutGroup'))
}

function withoutStaleCopies(
  { owner, copies }: LinkedClips,
  issues: ImportIssue[],
): LayoutCellEntry[] {
  const assignments = recordsOf(layoutGroupOf(owner).cellAssignments)
  const assignedIds = new Set(assignments.map(({ duplicateClipId }) => duplicateClipId))
  const assignedCells = new Set(
    [owner, ...copies].filter(({ id }) => assignedIds.has(id)).map(({ cellId }) => cellId),
  )
  // Say two copies show the same cell and the owner assigns just the first: the second is stale.
  // If the cell has no assigned clip, both stay.
  const isStale = ({ id, cellId }: LayoutCellEntry) =>
    !assignedIds.has(id) && assignedCells.has(cellId)
  for (const copy of copies.filter(isStale)) {
    const finding = `cell ${copy.cellId} is a stale copy next to the one its owner assigns; it is kept as a plain clip, as main renders it`
    issues.push(orphanCellsIssue([copy], finding))
  }
  return copies.filter((copy) => !isStale(copy))
}

/** Cells are drawn right after their owner, so inside a group they must already stand there. */
function groupRefusalOf(
  { owner, copies }: LinkedClips,
  { groupOfMember, membersOfGroup }: Surroundings,
): ImportIssue | undefined {
  const groupId = groupOfMember.get(owner.id)
  const refusal = (finding: string): ImportIssue => ({
    code: 'layout-group-placement',
    path: owner.path,
    message: `Layout ${owner.groupId} ${finding}`,
  })
  // Two clips outside any group both give `undefined` and so count as together.
  if (copies.some(({ id }) => groupOfMember.get(id) !== groupId)) {
    return refusal(
      'crosses an atomic group boundary; independent source clips retained rather than moving placements across its RGBA8 boundary',
    )
  }
  if (groupId === undefined) return undefined
  const members = membersOfGroup.get(groupId) ?? []
  // With members [owner, c1, c2, x] the copies c1 and c2 pass; with [owner, x, c1, c2] they are
  // refused, because linking would draw them before `x`.
  const following = members.slice(members.findIndex(({ id }) => id === owner.id) + 1)
  const isInOrder = copies.every(({ id }, index) => following[index]?.id === id)
  if (isInOrder && [owner, ...copies].every(({ cellId }) => cellId !== BACKGROUND_CELL_ID)) {
    return undefined
  }
  return refusal(
    'is fully inside an atomic group but requires non-default local placement order or a local blurred fill; independent source clips retained',
  )
}

/** The link that the older editor gave to a plain full-frame clip; nothing is lost with it. */
function isTrivial({ owner, copies }: LinkedClips, { backgroundOwnerIds }: Surroundings): boolean {
  const { layoutId, mainCellId, splits, cellAssignments } = layoutGroupOf(owner)
  // `another` is there to prove that the owner has a single assignment, which must point to the
  // owner itself.
  const [assignment, another] = recordsOf(cellAssignments)
  return (
    copies.length === 0 &&
    owner.groupId === owner.id &&
    [owner.cellId, mainCellId, assignment?.cellId].every((cellId) => cellId === '2_1') &&
    layoutId === '2' &&
    listOf(splits).length === 0 &&
    assignment?.duplicateClipId === owner.id &&
    !another &&
    !customDataValue(owner.clip, 'sceneBackground') &&
    !customDataValue(owner.clip, 'smartTemplateBackground') &&
    !backgroundOwnerIds.has(owner.id)
  )
}

function offMainRowIssue(
  { groupId, path }: LayoutCellEntry,
  mainRowId: string | undefined,
): ImportIssue {
  if (mainRowId === undefined) {
    const message = `Layout ${groupId} has no declared source main row; source clips retained independently`
    return { code: 'layout-no-main-row', path, message, details: { groupId } }
  }
  const message = `Layout ${groupId} is not on the main track; its cells and blurred fill are imported as independent clips at their saved draw positions and the layout link is lost`
  return { code: 'layout-unlinked-off-main-track', path, message }
}

function linkLayout({ owner, copies }: LinkedClips, audit: LayoutAudit): void {
  // The set starts with the owner's cell, so a copy that shows it too is a repetition.
  const usedCells = new Set([owner.cellId])
  const issues = copies.flatMap((copy) => {
    const isRepeated = usedCells.has(copy.cellId)
    usedCells.add(copy.cellId)
    return differencesOf(owner, copy, isRepeated)
  })
  // Differences alone do not prevent linking; one issue of another kind, such as a repeated cell,
  // leaves the whole layout unlinked. The copies are compared first because the outcome becomes
  // part of each difference's message.
  const isLinked = issues.every(({ code }) => code === 'layout-duplicate-difference')
  const outcome = isLinked
    ? "; the copy is drawn as a cell of its owner, with the owner's timing, opacity, filters and sound (main draws the copy as saved)"
    : '; source clips retained independently'
  for (const issue of issues) {
    const isDifference = issue.code === 'layout-duplicate-difference'
    audit.issues.push(isDifference ? { ...issue, message: issue.message + outcome } : issue)
  }
  if (!isLinked) return

  // The fill is added as well, since it too stops being an item.
  for (const { id } of copies) audit.cells.add(id)
  const { layoutId } = layoutGroupOf(owner)
  audit.layouts.set(owner.id, {
    owner,
    cells: copies.filter(({ cellId }) => cellId !== BACKGROUND_CELL_ID),
    background: copies.find(({ cellId }) => cellId === BACKGROUND_CELL_ID),
    presetId: isFilledText(layoutId) ? layoutId : undefined,
  })
}
