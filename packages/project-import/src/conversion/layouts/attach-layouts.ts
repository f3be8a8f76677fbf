/*
 * Turns audited layouts into `layout` and `backdrop` fields on the items of their owners, then
 * takes the absorbed copies out of layers and groups. Attaching records each copy in
 * `state.ownerOfLayoutCopy`; the removal and the release of held issues both read that map, so
 * they must come after the loop. Copies of a layout that is not attached are not entered here and
 * stay as independent items.
 */
import {
  type FramedClip,
  type Layer,
  type LayoutCell,
  type TimelineItem,
  walkItems,
} from '@kavrix/editor-document'

import { convertClipStroke } from '../../effects/index.ts'
import { errorMessageOf, reporterBelow } from '../../issues/index.ts'
import { readClipTransform } from '../../reader/index.ts'
import { customDataEntries, expectSavedRecord, recordsOf } from '../../saved-values.ts'
import { clipSourceOf } from '../clips/clip-source.ts'
import { framingOf, sizedStyleOf } from '../clips/geometry.ts'
import type { ConversionState } from '../conversion-state.ts'
import type { LayoutRecord } from './audit-links.ts'
import type { LayoutCellEntry } from './layout-entries.ts'

/** Moves the layouts of the main track onto their owners, and returns those it moved. */
export function attachLayouts(
  state: ConversionState,
  layers: readonly Layer[],
  mainLayer: Layer | undefined,
): LayoutRecord[] {
  // The document refuses the layout of a clip inside a group, and the cells would go with it.
  const mainItems = new Set(mainLayer?.clips)
  const attached: LayoutRecord[] = []
  for (const [ownerId, layout] of state.layoutAudit.layouts) {
    const item = state.layoutOwners.get(ownerId)
    if (!item || !mainLayer) continue
    if (mainItems.has(item)) {
      attachLayout(state, layout, item)
      attached.push(layout)
    } else {
      state.report({
        code: 'layout-unlinked-off-main-track',
        path: layout.owner.path,
        message: `Layout ${ownerId} belongs to a group placed off the main track; its cells and blurred fill are imported as independent clips at their saved draw positions and the layout link is lost`,
      })
    }
  }
  removeAbsorbedCopies(state, layers)
  // Issues about a copy were held back until its fate is known: those of an absorbed copy are
  // dropped, since `convertCell` reports on the cell itself.
  for (const [clipId, issues] of state.cellIssues) {
    if (!state.ownerOfLayoutCopy.has(clipId)) issues.forEach(state.report)
  }
  return attached
}

function attachLayout(state: ConversionState, layout: LayoutRecord, item: FramedClip): void {
  const { owner, cells, background, presetId } = layout
  if (background) {
    applyBlurredFill(state, owner, background, item)
    // The fill is recorded even if its blur is invalid, so its clip still leaves the timeline.
    state.ownerOfLayoutCopy.set(background.id, owner.id)
  }
  item.layout = {
    ...(presetId && { presetId }),
    cells: cells.flatMap((cell) => convertCell(state, cell, owner.id) ?? []),
  }
  // Cells are recorded even when their conversion failed, so an omitted cell does not come back as
  // an item.
  for (const { id } of cells) state.ownerOfLayoutCopy.set(id, owner.id)
}

function applyBlurredFill(
  { report }: ConversionState,
  owner: LayoutCellEntry,
  background: LayoutCellEntry,
  item: FramedClip,
): void {
  // The conflict is reported but does not stop the fill, which replaces the scene backdrop if its
  // blur is valid.
  if (item.backdrop) {
    report({
      code: 'layout-backdrop-conflict',
      path: `${owner.path}.customData.sceneBackground`,
      message: 'Main clip has both a scene backdrop and a blurred layout backdrop',
      details: { clipId: owner.id },
    })
  }
  const effects = recordsOf(background.clip.effects)
  const radii = effects
    .filter(({ effectId }) => effectId === 'background_blur')
    .map(({ properties }) => new Map(customDataEntries(properties)).get('uBlurRadius'))
  // Radii of [12, 12] give a backdrop of radius 12; [12, 8], a single pass or a radius that is no
  // number is reported and leaves `item.backdrop` as it was.
  const [radius, otherRadius] = radii
  // A fill without effects is accepted as radius 0.
  if (effects.length === 0) {
    item.backdrop = { kind: 'blurredSelf', radius: 0 }
  } else if (radii.length === 2 && typeof radius === 'number' && radius === otherRadius) {
    item.backdrop = { kind: 'blurredSelf', radius }
  } else {
    report({
      code: 'layout-blur-invalid',
      path: `${background.path}.effects`,
      message: 'Layout backdrop must have two equal-radius background_blur passes',
      details: { clipId: background.id, passes: radii.length },
    })
  }
}

function convertCell(
  state: ConversionState,
  cell: LayoutCellEntry,
  ownerId: string,
): LayoutCell | undefined {
  const { report } = state
  const { id, clip, path } = cell
  const details = { clipId: id, ownerId }
  // A failure costs one cell and not the layout: it is reported, and the other cells are still
  // converted.
  try {
    const saved = expectSavedRecord(clip.style, 'layout cell style')
    const style = sizedStyleOf(clipSourceOf(state, cell, report), saved)
    if (!style) return undefined
    const reading = readClipTransform(style, clip)
    reading.findings.forEach(reporterBelow(report, path, details))
    const stroke = convertClipStroke(clip, report, path)
    return {
      transform: reading.transform,
      ...framingOf(reading, reading.cornerRadius),
      ...(stroke && { stroke }),
    }
  } catch (error) {
    const message = `${errorMessageOf(error)}; layout cell omitted`
    report({ code: 'invalid-clip', path, message, details })
    return undefined
  }
}

function removeAbsorbedCopies(state: ConversionState, layers: readonly Layer[]): void {
  const { ownerOfLayoutCopy, groupEntries, clipsById } = state
  const stays = ({ id }: TimelineItem) => !ownerOfLayoutCopy.has(id)
  for (const layer of layers) layer.clips = layer.clips.filter(stays)
  // The rows of a nested group's members count for every group around it, so all are told first.
  for (const { group, layerIndexes } of groupEntries.values()) {
    for (const { item } of walkItems(group.children)) {
      // One entry goes per absorbed copy: if `layerIndexes` is [2, 5, 5] and a copy from row 5
      // leaves, [2, 5] remains, so row 5 still counts for the other member.
      const position = stays(item) ? -1 : layerIndexes.indexOf(clipsById.get(item.id)!.row.index)
      if (position >= 0) layerIndexes.splice(position, 1)
    }
  }
  for (const { group } of groupEntries.values()) group.children = group.children.filter(stays)
}
