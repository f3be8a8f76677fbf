/*
 * Finds where a take goes on the timeline: its start is snapped to the project's frames, then the
 * unlocked rows are tested for room. A voice take considers the audio rows, a camera take the
 * content rows listed before the main one.
 */
import { type Composition, itemDurationTicks, type Layer, type Tick } from '@kavrix/editor-document'

import { timelineRows } from '../../timeline/rows/index.ts'
import { nearestFrameTicks } from '../../timeline/time/index.ts'
import type { TakeSource } from './stored-settings.ts'

export function takeStartTicks(project: Composition, seconds: number): Tick {
  return nearestFrameTicks(seconds, project.timeline.fps)
}

/** The row nearest the main row comes first. */
function takeLaneCandidates(project: Composition, source: TakeSource): Layer[] {
  const rows = timelineRows(project).filter(({ layer }) => !layer.locked)
  if (source === 'voice')
    return rows.filter(({ role }) => role === 'audio').map(({ layer }) => layer)
  const mainIndex = rows.findIndex(({ role }) => role === 'main')
  // Without a main row the index is -1, and a slice up to undefined keeps all the rows.
  return rows
    .slice(0, mainIndex < 0 ? undefined : mainIndex)
    .filter(({ role }) => role === 'content')
    .map(({ layer }) => layer)
    .toReversed()
}

/** Without one, the take needs a new row. */
export function takeLaneRow(
  project: Composition,
  source: TakeSource,
  ticks: Tick,
): string | undefined {
  // A clip that lies wholly after the take's start rules the row out too; an empty row is free.
  const isFree = ({ clips }: Layer) =>
    clips.every((clip) => clip.startTicks + itemDurationTicks(clip) <= ticks)
  const candidates = takeLaneCandidates(project, source)
  if (source === 'voice') return candidates.find(isFree)?.id
  // No row may cover the camera.
  return candidates[candidates.findLastIndex((layer) => !isFree(layer)) + 1]?.id
}
