import { type Composition, isPlayedClip } from '../../items/index.ts'
import { frameDurationTicks } from '../../time.ts'
import { findItemForEdit } from '../find-item.ts'
import { nearestFrame } from '../frame-grid.ts'
import type { EditResult } from '../project-edit.ts'
import { insertItemAnywhere } from './place-item.ts'
import { takeOut } from './take-out.ts'

/** Plays the same part of a clip's source faster or slower; what follows makes room. */
export function setItemSpeed(project: Composition, itemId: string, speed: number): EditResult {
  if (!Number.isFinite(speed) || speed <= 0) throw new Error('Speed must be positive')
  const { layer, root, item } = findItemForEdit(project, itemId)
  if (item !== root) throw new Error('Only a top-level clip changes speed')
  if (!isPlayedClip(item)) throw new Error(`A ${item.kind} clip has no playback speed`)

  const sourceTicks = item.durationTicks * (item.speed ?? 1)
  const length = nearestFrame(project, sourceTicks / speed)
  const isAtOwnSpeed = item.kind === 'video' && speed === 1
  const changed = {
    ...item,
    speed,
    durationTicks: Math.max(length, frameDurationTicks(project.timeline.fps)),
    contentInTicks: isAtOwnSpeed ? nearestFrame(project, item.contentInTicks) : item.contentInTicks,
  }
  const placement = { kind: 'layer', layerId: layer.id } as const
  return insertItemAnywhere(project, takeOut(project, layer, item), placement, changed)
}
