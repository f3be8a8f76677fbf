/*
 * Takes the members of saved groups out of their rows, collects them in group items and leaves
 * each outermost group in one row. The tables of groups and members have to be read first, then
 * converted clips are handed in one at a time, and placing comes last, when the members are known.
 * These steps share savedGroups, groupOfMember and groupEntries in the state. The children still
 * have timeline times and positions afterwards; finishGroups changes those.
 */
import type { Clip, GroupChild, GroupItem, Layer } from '@kavrix/editor-document'

import { listOf } from '../../saved-values.ts'
import type { ConversionState, GroupEntry } from '../conversion-state.ts'
import type { SavedRow } from '../saved-rows.ts'

export function readGroupTables({ allClips, savedGroups, groupOfMember }: ConversionState): void {
  for (const placed of allClips) {
    const { type, groupClips } = placed.clip
    if (type !== 'CustomGroupClip' || !Array.isArray(groupClips)) continue
    savedGroups.set(placed.id, placed)
    // A clip named by two groups belongs to the later one, since set overwrites, so a clip has at
    // most one group.
    for (const member of groupClips) groupOfMember.set(String(member), placed.id)
  }
}

/**
 * The zeros hold the place until finishGroups sets the real values. The duration is left out
 * because timeEmptyGroup takes a set one as already decided.
 */
function createEntry({ groupEntries }: ConversionState, id: string, rowIndex: number): GroupEntry {
  const transform = { x: 0, y: 0 }
  const group: GroupItem = {
    kind: 'group',
    id,
    startTicks: 0,
    contentInTicks: 0,
    transform,
    children: [],
  }
  const entry = { group, layerIndexes: [], placementLayerIndex: rowIndex }
  groupEntries.set(id, entry)
  return entry
}

/** What stands in a row for a converted clip: itself, the group that it opens there, or nothing. */
export function gatherGroupMember(
  state: ConversionState,
  item: Clip,
  row: SavedRow,
): GroupChild | undefined {
  const groupId = state.groupOfMember.get(item.id)
  if (groupId === undefined) return item
  // It leaves its row, and with that the row's hiding.
  if (row.hidden && item.kind !== 'audio') item.hidden = true
  const known = state.groupEntries.get(groupId)
  const entry = known ?? createEntry(state, groupId, row.index)
  entry.group.children.push(item)
  entry.layerIndexes.push(row.index)
  // The group stays where its first member opened it, unless that row is hidden and this one is
  // shown. With members in rows 1 (hidden), 3 and 4 the group is returned for rows 1 and 3, and
  // placeGroups later removes the one in row 1.
  if (known && (row.hidden || !state.rows[known.placementLayerIndex]!.hidden)) return undefined
  entry.placementLayerIndex = row.index
  return entry.group
}

export function topLevelEntriesOf({ groupEntries, groupOfMember }: ConversionState): GroupEntry[] {
  return [...groupEntries.values()].filter(({ group }) => !groupOfMember.has(group.id))
}

/** Nests the groups, and leaves each outermost one in exactly one row. */
export function placeGroups(state: ConversionState, layers: readonly Layer[]): void {
  const rootOfGroup = new Map<string, GroupEntry>()
  // Starts only from groups that are not members themselves; the nested ones are reached through
  // them.
  for (const id of state.savedGroups.keys()) {
    if (state.groupOfMember.has(id)) continue
    const nestedIds: string[] = []
    const root = nestStoredGroups(state, id, nestedIds)
    for (const nestedId of nestedIds) rootOfGroup.set(nestedId, root)
  }

  // Read after the nesting, which also makes entries for groups that gathered no clip.
  const unplaced = new Set(topLevelEntriesOf(state))
  for (const [rowIndex, layer] of layers.entries()) {
    layer.clips = layer.clips.flatMap((item) => {
      if (item.kind !== 'group') return item
      const root = rootOfGroup.get(item.id)
      // A nested group's item gives way to its root, and only in the root's own row. The delete
      // succeeds once, so a second item of the same tree in that row disappears.
      return root?.placementLayerIndex === rowIndex && unplaced.delete(root) ? root.group : []
    })
  }
  // Groups that no item in the rows stood for, such as empty ones, go to the end of their row.
  for (const { group, placementLayerIndex } of unplaced)
    layers[placementLayerIndex]!.clips.push(group)
}

/** Follows only the members that no later group took, so the walk cannot run in a circle. */
function nestStoredGroups(
  state: ConversionState,
  groupId: string,
  visitedIds: string[],
): GroupEntry {
  const { savedGroups, groupOfMember, groupEntries, rows } = state
  const saved = savedGroups.get(groupId)!
  visitedIds.push(groupId)
  // The Set drops ids listed twice, which would otherwise nest a group twice in the same parent.
  const nested = [...new Set(listOf(saved.clip.groupClips).map(String))]
    .filter((id) => savedGroups.has(id) && groupOfMember.get(id) === groupId)
    .map((id) => nestStoredGroups(state, id, visitedIds))

  const entry = groupEntries.get(groupId) ?? createEntry(state, groupId, saved.row.index)
  const indexes = [entry, ...nested].flatMap(({ layerIndexes }) => layerIndexes)
  // Includes the layers of nested groups, sorted for the steps that read the first and the last. A
  // tree without any member layer falls back to the row of its own saved clip.
  entry.layerIndexes =
    indexes.length > 0 ? indexes.sort((one, other) => one - other) : [saved.row.index]
  // The lowest shown row wins: for rows 1 (hidden), 3 and 4 that is 3. If all are hidden, it is
  // the lowest one.
  entry.placementLayerIndex =
    entry.layerIndexes.find((index) => !rows[index]!.hidden) ?? entry.layerIndexes[0]!

  // A nested group sorts by its lowest layer and a clip by its saved row. The sort is stable, so
  // children of the same row keep their order, with clips before nested groups.
  const rowIndexOf = ({ kind, id }: GroupChild) =>
    kind === 'group' ? groupEntries.get(id)!.layerIndexes[0]! : state.clipsById.get(id)!.row.index
  entry.group.children = [...entry.group.children, ...nested.map(({ group }) => group)].sort(
    (one, other) => rowIndexOf(one) - rowIndexOf(other),
  )
  return entry
}
