/*
 * Describes where an item goes: on a new row above the last of `timeline.layers`, or on an
 * existing row by its id.
 */
import type { Composition, ItemPlacement, Layer } from '@kavrix/editor-document'

export function newRowAboveTop({ timeline }: Composition): ItemPlacement {
  const top = timeline.layers.at(-1)
  if (!top) throw new Error('The project has no row to add one above')
  return { kind: 'newLayer', next: top.id, side: 'above' }
}

export function onRow({ id }: Layer): ItemPlacement {
  return { kind: 'layer', layerId: id }
}
