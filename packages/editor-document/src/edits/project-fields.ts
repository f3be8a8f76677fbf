/*
 * Changes settings of the project as a whole and the muting of single rows. A new display or
 * backdrop sends the entire project through parseComposition, while captions and muting are copied
 * in without that step.
 */
import type { CaptionStyle } from '../captions/index.ts'
import { parseComposition } from '../composition/index.ts'
import { type Composition, type Display, type TimelineBackdrop, mapLayers } from '../items/index.ts'
import { mergeFields } from './merge-fields.ts'

export function setDisplay(project: Composition, fields: Partial<Display>): Composition {
  return parseComposition({ ...project, display: mergeFields(project.display, fields) })
}

export function setProjectCaptions(project: Composition, captions: CaptionStyle): Composition {
  return { ...project, captions }
}

export function setTimelineBackdrop(
  project: Composition,
  backdrop: TimelineBackdrop | undefined,
): Composition {
  // An undefined backdrop removes the field, because mergeFields leaves out fields without a
  // value.
  return parseComposition({ ...project, timeline: mergeFields(project.timeline, { backdrop }) })
}

/** Silences a row below the captions, given by its place among them. */
export function setLayerMuted(project: Composition, index: number, muted: boolean): Composition {
  const muting = project.timeline.layers[index]
  if (!muting) throw new Error(`Missing layer ${index}`)
  // Comparing the layer object itself, not its id or place, leaves every other row as it was.
  return mapLayers(project, (layer) => (layer === muting ? { ...layer, muted } : layer))
}
