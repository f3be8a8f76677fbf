import type { Composition, ItemPlacement, Layer } from '@kavrix/editor-document'
import { layerRole } from '@kavrix/editor-document'

export function newRowAboveTop({ timeline }: Composition): ItemPlacement {
  const top = timeline.layers.at(-1)
  if (!top) throw new Error('The project has no row to add one above')
  return { kind: 'newLayer', next: top.id, side: 'above' }
}

export function mainRowOf(project: Composition): Layer | undefined {
  return project.timeline.layers.find((layer) => layerRole(project, layer) === 'main')
}

export function onRow({ id }: Layer): ItemPlacement {
  return { kind: 'layer', layerId: id }
}
