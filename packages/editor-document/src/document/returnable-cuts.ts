/*
 * Drops the stored cut material from a project when bringing it back would not pass the media
 * check. The material is first searched for item ids that occur twice, then laid out as extra
 * layers and run through the check. If either step fails, the project is parsed again without the
 * material.
 */
import { parseComposition } from '../composition/index.ts'
import { walkItems } from '../evaluation/index.ts'
import { allLayers, type Composition, type CutMaterial } from '../items/index.ts'
import { checkProjectMedia } from './check-media.ts'
import type { MediaReference } from './media-reference.ts'

/**
 * The project without what cuts took out where that could not return: every later cut would make a
 * project that the reader refuses.
 */
export function withReturnableCuts(
  project: Composition,
  media: readonly MediaReference[],
): Composition {
  const { cutMaterial, ...timeline } = project.timeline
  if (!cutMaterial || canReturn(project, cutMaterial, media)) return project
  return parseComposition({ ...project, timeline })
}

function canReturn(
  project: Composition,
  { layers, scenes }: CutMaterial,
  media: readonly MediaReference[],
): boolean {
  const items = [...allLayers(project), ...layers].flatMap(({ clips }) => [...walkItems(clips)])
  // The set is smaller than the list as soon as one id occurs twice: a, b, b give 2 < 3.
  if (new Set(items.map(({ item }) => item.id)).size < items.length) return false
  const clips = scenes.flatMap(({ clip, copies }) => [clip, ...copies.map((copy) => copy.clip)])
  const returned = [...layers, { id: 'scenes', clips }]
  try {
    checkProjectMedia(
      { ...project, timeline: { fps: project.timeline.fps, layers: returned } },
      media,
    )
    return true
  } catch {
    return false
  }
}
