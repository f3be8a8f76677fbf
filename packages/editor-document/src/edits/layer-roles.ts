/*
 * Derives what a row is for from the items on it, and from that decides which items it accepts.
 * Only the main row is named by the timeline; the other roles are worked out on each call, so a
 * row may change its role as items come and go.
 */
import { parseComposition, sceneFieldOf } from '../composition/index.ts'
import type { Composition, Layer, TimelineItem } from '../items/index.ts'

export type LayerRole = 'main' | 'audio' | 'effects' | 'content'

export function isMainLayer({ timeline }: Composition, layer: Pick<Layer, 'id'>): boolean {
  return timeline.mainLayerId !== undefined && layer.id === timeline.mainLayerId
}

export function mainLayerOf({ timeline }: Composition): Layer | undefined {
  return timeline.layers.find(({ id }) => id === timeline.mainLayerId)
}

export function layerRole(project: Composition, layer: Layer): LayerRole {
  if (isMainLayer(project, layer)) return 'main'
  // This has to come before the tests below: `every` is true for an empty list, so an empty row
  // would count as audio.
  if (layer.clips.length === 0) return 'content'
  if (layer.clips.every(({ kind }) => kind === 'audio')) return 'audio'
  if (layer.clips.every(({ kind }) => kind === 'effect')) return 'effects'
  return 'content'
}

export function layerAcceptsItem(project: Composition, layer: Layer, item: TimelineItem): boolean {
  const role = layerRole(project, layer)
  // A free row takes audio or an effect as its first item and has that role from then on. The main
  // row is not free even when empty, because its role is settled first.
  const isFree = role === 'content' && layer.clips.length === 0
  if (item.kind === 'audio') return role === 'audio' || isFree
  if (item.kind === 'effect') return role === 'effects' || isFree
  return role === 'main' || (role === 'content' && !shapesScene(item))
}

/**
 * One item with a scene field, at any depth, is enough to keep a whole group off the content rows.
 */
function shapesScene(item: TimelineItem): boolean {
  return item.kind === 'group' ? item.children.some(shapesScene) : sceneFieldOf(item) !== undefined
}

/** The project without empty rows, checked as a whole; the main row stays even when it is empty. */
export function dropEmptyLayers(project: Composition): Composition {
  const { timeline } = project
  const isKept = (layer: Layer) => layer.clips.length > 0 || isMainLayer(project, layer)
  return parseComposition({
    ...project,
    timeline: {
      ...timeline,
      layers: timeline.layers.filter(isKept),
      layersAboveCaptions: timeline.layersAboveCaptions?.filter(isKept),
    },
  })
}
