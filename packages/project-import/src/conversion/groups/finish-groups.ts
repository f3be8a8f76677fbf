/*
 * Completes the groups once they are gathered and nested: each gets its palette, position and
 * start, and its children change from timeline values to values relative to it. The walk goes from
 * the outermost groups down and finishes the inner ones first. A group without children takes its
 * time from the saved clip instead. Everything is changed in place, so a second run would take the
 * origin off again and lose the positions.
 */
import {
  type GroupChild,
  type GroupItem,
  groupLocalBounds,
  type KeyframeTrack,
  type Layer,
} from '@kavrix/editor-document'

import { errorMessageOf } from '../../issues/index.ts'
import { expectSavedNumber, type SavedRecord, toTicks } from '../../saved-values.ts'
import type { ConversionState } from '../conversion-state.ts'
import { readPalette } from '../saved-palettes.ts'
import { topLevelEntriesOf } from './gather-groups.ts'

type Point = { x: number; y: number }

/** Makes the times and positions of every group's children relative to their group. */
export function finishGroups(state: ConversionState, layers: readonly Layer[]): void {
  for (const { group, placementLayerIndex } of topLevelEntriesOf(state)) {
    try {
      // The try surrounds the outermost group only, so an error in a nested group omits the whole
      // tree that holds it.
      finishGroup(state, group, layers)
    } catch (error) {
      state.report({
        code: 'invalid-group',
        path: `clip:${group.id}`,
        message: `${errorMessageOf(error)}; group omitted`,
        details: { clipId: group.id },
      })
      const layer = layers[placementLayerIndex]!
      layer.clips = layer.clips.filter((item) => item !== group)
    }
  }
}

function finishGroup(state: ConversionState, group: GroupItem, layers: readonly Layer[]): void {
  const { children } = group
  // Nested groups come first because their start and transform are zeros from createEntry until
  // they are finished, and the parent reads both below.
  for (const child of children) {
    if (child.kind === 'group') finishGroup(state, child, layers)
  }
  // Entries are made only for ids that readGroupTables has put in savedGroups, so the lookup finds
  // a clip.
  const saved = state.savedGroups.get(group.id)!.clip
  const palette = readPalette(
    saved.currentPalette ?? saved.palette,
    `clips.${group.id}.palette`,
    state.report,
  )
  if (palette) group.palette = palette
  if (children.length === 0) return timeEmptyGroup(state, group, saved)

  // The bounds have to be read before the loop below moves the children.
  const { x, y, width, height } = groupLocalBounds(group)
  // The origin is the rounded centre of the bounds: x 100 and width 301 give 251. The same rounded
  // value is taken off the children, so nothing shifts on screen.
  group.transform = { x: Math.round(x + width / 2), y: Math.round(y + height / 2) }
  // Children at 900 and 1500 ticks give a group start of 900 and become 0 and 600.
  group.startTicks = children.reduce((first, child) => Math.min(first, child.startTicks), Infinity)
  for (const child of children) {
    child.startTicks -= group.startTicks
    moveOrigin(child, group.transform)
  }
  checkInterleaving(state, group, layers)
}

function timeEmptyGroup(
  { mainTrackShifts }: ConversionState,
  group: GroupItem,
  saved: SavedRecord,
): void {
  if (saved.isVisible === false) group.hidden = true
  // A group that had to make room for a video beside it has its time already.
  if (group.durationTicks !== undefined) return
  const read = (field: string, what: string) =>
    expectSavedNumber(saved[field] ?? 0, `empty group ${what}`)
  const start = read('startTime', 'start')
  const leftTrim = read('leftTrim', 'left trim')
  // A start of 2 with a left trim of 1 begins at 3 s, less the main track shift. With a duration
  // of 10 and a right trim of 2, 7 s remain.
  group.startTicks = toTicks(start + leftTrim) - (mainTrackShifts.get(group.id) ?? 0)
  const length = toTicks(read('duration', 'duration') - leftTrim - read('rightTrim', 'right trim'))
  // A length of zero or less leaves the duration unset.
  if (length > 0) group.durationTicks = length
}

function moveOrigin(child: GroupChild, origin: Point): void {
  if (child.kind === 'audio') return
  // The cells of a layout have transforms of their own, which must move along with the clip's.
  const cells = ('layout' in child && child.layout?.cells) || []
  for (const { transform } of [child, ...cells]) {
    transform.x -= origin.x
    transform.y -= origin.y
  }
  // Position keyframes hold full values and not offsets, so without this an animated child would
  // jump back to its timeline position.
  for (const axis of ['x', 'y'] as const) {
    const track = child.animation?.[`transform.${axis}`]
    if (track) child.animation![`transform.${axis}`] = loweredBy(track, origin[axis])
  }
}

function loweredBy(track: KeyframeTrack, amount: number): KeyframeTrack {
  const lower = <Entry extends { value: number }>(entry: Entry) => ({
    ...entry,
    value: entry.value - amount,
  })
  return track.map((key) => ({
    ...lower(key),
    ...(key.coincident && { coincident: key.coincident.map(lower) }),
  }))
}

function checkInterleaving(
  { groupEntries, report }: ConversionState,
  { id }: GroupItem,
  layers: readonly Layer[],
): void {
  const { layerIndexes } = groupEntries.get(id)!
  // nestStoredGroups has sorted the indexes, so the first and the last are the outer layers. For
  // members on 2 and 5 this looks at 3 and 4; for neighbouring layers it is empty.
  const between = layers.slice((layerIndexes[0] ?? 0) + 1, layerIndexes.at(-1) ?? 0)
  if (between.every(({ clips }) => clips.length === 0)) return
  report({
    code: 'group-interleaved-layers',
    message: `Group ${id} had other clips on layers between its members; they now draw above it`,
    details: { groupId: id },
  })
}
