import type { Composition, GroupChild, Layer, TimelineItem } from './timeline.ts'

/** A row that the change leaves as it was stays the same object. */
export function mapLayers(project: Composition, change: (layer: Layer) => Layer): Composition {
  const { timeline } = project
  const changeKept = (layer: Layer) => keepUnchanged(layer, change(layer))
  return {
    ...project,
    timeline: {
      ...timeline,
      layers: timeline.layers.map(changeKept),
      ...(timeline.layersAboveCaptions && {
        layersAboveCaptions: timeline.layersAboveCaptions.map(changeKept),
      }),
    },
  }
}

function keepUnchanged(layer: Layer, changed: Layer): Layer {
  if (layer === changed) return layer
  const keys = new Set([...Object.keys(layer), ...Object.keys(changed)]) as Set<keyof Layer>
  keys.delete('clips')
  const isSame =
    [...keys].every((key) => layer[key] === changed[key]) && areSame(layer.clips, changed.clips)
  return isSame ? layer : changed
}

function areSame(items: readonly unknown[], others: readonly unknown[]): boolean {
  return items.length === others.length && items.every((item, index) => item === others[index])
}

/**
 * Changes every item at every depth, a group after its children. A group that lost all its children
 * goes too.
 */
export function mapClipsDeep(
  items: readonly TimelineItem[],
  change: (item: TimelineItem) => readonly TimelineItem[],
): TimelineItem[] {
  const mapped: TimelineItem[] = []
  for (const item of items) {
    if (item.kind !== 'group') {
      mapped.push(...change(item))
      continue
    }
    const children = mapClipsDeep(item.children, change) as GroupChild[]
    if (children.length === 0 && item.children.length > 0) continue
    mapped.push(...change(areSame(item.children, children) ? item : { ...item, children }))
  }
  return mapped
}
