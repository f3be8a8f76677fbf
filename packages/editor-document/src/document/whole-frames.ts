import { safeParseComposition } from '../composition/index.ts'
import { walkItems } from '../evaluation/index.ts'
import {
  allLayers,
  type Composition,
  mapClipsDeep,
  mapLayers,
  type TimelineItem,
} from '../items/index.ts'
import { frameDurationTicks } from '../time.ts'

/**
 * What clips took in behind a faster scene used to begin between two frames of its source. The engine
 * refuses such a clip, so it begins with the frame that it lies in.
 */
export function withWholeFrames(project: Composition): Composition {
  const frameTicks = frameDurationTicks(project.timeline.fps)
  const ticksIntoFrame = (item: TimelineItem) =>
    item.kind === 'video' && (item.speed ?? 1) === 1 ? item.contentInTicks % frameTicks : 0
  const items = allLayers(project).flatMap(({ clips }) => [...walkItems(clips)])
  if (items.every(({ item }) => ticksIntoFrame(item) === 0)) return project

  const mended = mapLayers(project, (layer) => ({
    ...layer,
    clips: mapClipsDeep(layer.clips, (item) => {
      const ticks = ticksIntoFrame(item)
      if (item.kind !== 'video' || ticks === 0) return [item]
      return [{ ...item, contentInTicks: item.contentInTicks - ticks }]
    }),
  }))
  // A transition may need all that the source has before the clip.
  const parsed = safeParseComposition(mended)
  return parsed.success ? parsed.project : project
}
