import type { Transition } from '../effects/index.ts'
import type { Composition } from '../items/index.ts'

export type DroppedTransition = {
  clipId: string
  transition: Transition
  /** Its clip no longer meets the same next clip, or the clips leave no room for it. */
  reason: 'separated' | 'no-room'
}

export type EditResult = { project: Composition; dropped: DroppedTransition[] }

export type ProjectEdit = (project: Composition) => EditResult

export type ItemPlacement =
  | { kind: 'layer'; layerId: string }
  | { kind: 'newLayer'; next: string; side: 'above' | 'below' }
