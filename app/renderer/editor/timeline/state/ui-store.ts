import type { Composition, Tick, TimelineItem } from '@kavrix/editor-document'
import type { ReactNode } from 'react'

export type TimelineDragPreview = {
  /** As it would be after the drag. */
  project: Composition
  ghost?: { layerId: string; startTicks: Tick; durationTicks: Tick }
  /** Where a new row would open, counted from the top. */
  divider?: number
}

/** The clip in the user's hand. */
export type HeldClip =
  | { kind: 'move'; clipId: string; offset: { x: number; y: number } }
  | { kind: 'trim'; clipId: string; trimmed?: TimelineItem }

export type ContextMenuOption = { title: string; icon: ReactNode; onClick: () => unknown }

export type TimelineUiState = {
  draggedClips: ReadonlySet<string>
  heldClip?: HeldClip
  dragPreview?: TimelineDragPreview
  effectIntegrationTargetClipId?: string
  snapGuidelineX: number | null
  hoverSeekTime: number | null
  viewportScrollLeft: number
  viewportWidth: number
  /** The scale at which the viewport was measured. */
  viewportPixelsPerSecond: number
  playheadFollowSuspended: boolean
  contextMenu?: { x: number; y: number; options: readonly ContextMenuOption[] }
  revealStartedAt: number | null
}

export type TimelineUiStore = ReturnType<typeof createTimelineUiStore>

const NO_CLIPS: ReadonlySet<string> = new Set()

export function createTimelineUiStore() {
  const listeners = new Set<() => void>()
  let state: TimelineUiState = {
    draggedClips: NO_CLIPS,
    snapGuidelineX: null,
    hoverSeekTime: null,
    viewportScrollLeft: 0,
    viewportWidth: 0,
    viewportPixelsPerSecond: 1,
    playheadFollowSuspended: false,
    revealStartedAt: null,
  }

  function update(patch: Partial<TimelineUiState>): void {
    const fields = Object.keys(patch) as (keyof TimelineUiState)[]
    if (fields.every((field) => patch[field] === state[field])) return
    state = { ...state, ...patch }
    for (const listener of listeners) listener()
  }

  return {
    getState: () => state,
    subscribe(listener: () => void): () => void {
      listeners.add(listener)
      return () => listeners.delete(listener)
    },
    setDragging: (ids: readonly string[]) =>
      update({ draggedClips: ids.length > 0 ? new Set(ids) : NO_CLIPS }),
    setHeldClip: (heldClip?: HeldClip) => update({ heldClip }),
    setDragPreview: (dragPreview?: TimelineDragPreview) => update({ dragPreview }),
    setEffectIntegrationTarget: (clipId?: string) =>
      update({ effectIntegrationTargetClipId: clipId }),
    setSnapGuideline: (snapGuidelineX: number | null) => update({ snapGuidelineX }),
    endDrag: () =>
      update({
        draggedClips: NO_CLIPS,
        heldClip: undefined,
        dragPreview: undefined,
        effectIntegrationTargetClipId: undefined,
        snapGuidelineX: null,
      }),
    setHoverSeekTime: (hoverSeekTime: number | null) => update({ hoverSeekTime }),
    setViewport: (scrollLeft: number, width: number, pixelsPerSecond: number) =>
      update({
        viewportScrollLeft: scrollLeft,
        viewportWidth: width,
        viewportPixelsPerSecond: pixelsPerSecond,
      }),
    setPlayheadFollowSuspended: (playheadFollowSuspended: boolean) =>
      update({ playheadFollowSuspended }),
    startReveal: () => update({ revealStartedAt: Date.now() }),
    showContextMenu: (x: number, y: number, options: readonly ContextMenuOption[]) =>
      update({ contextMenu: options.length > 0 ? { x, y, options } : undefined }),
    hideContextMenu: () => update({ contextMenu: undefined }),
  }
}
