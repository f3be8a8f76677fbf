import type { Composition, GroupItem, TextClip, TimelineItem, Transform } from '../items/index.ts'
import { updateItem } from './map-items.ts'
import { type FieldsOf, mergeFields } from './merge-fields.ts'

/** Boxes have a width and a height, groups a scale. */
export type TransformFields = FieldsOf<Transform & GroupItem['transform']>

/** `drawnBox` is the box of a text as it is drawn, for texts that keep their own size. */
export function setItemTransform(
  project: Composition,
  itemId: string,
  fields: TransformFields,
  drawnBox?: Transform,
): Composition {
  return updateItem(project, itemId, (item) => transformItem(item, fields, drawnBox))
}

function transformItem(
  item: TimelineItem,
  fields: TransformFields,
  drawnBox: Transform | undefined,
): TimelineItem {
  const isResized = fields.width !== undefined || fields.height !== undefined
  if (item.kind === 'group') {
    if (isResized) throw new Error('Group transforms use uniform scale, not a stored box')
    return { ...item, transform: mergeFields(item.transform, fields) }
  }
  if (item.kind === 'effect') throw new Error(`Missing clip ${item.id}`)
  if (fields.scale !== undefined) throw new Error('Clip transforms use width and height')
  if (item.kind === 'audio') throw new Error('An audio clip has no transform')
  if (item.kind === 'text' && item.sizing.mode === 'intrinsic' && isResized) {
    return boundText(item, fields, drawnBox)
  }
  return { ...item, transform: mergeFields(item.transform, fields) }
}

/** A text that is resized gets a box of its own from then on. */
function boundText(
  text: TextClip,
  fields: FieldsOf<Transform>,
  drawnBox: Transform | undefined,
): TextClip {
  if (!drawnBox) throw new Error('Intrinsic text resize requires its evaluated geometry')
  return { ...text, sizing: { mode: 'bounds' }, transform: mergeFields(drawnBox, fields) }
}
