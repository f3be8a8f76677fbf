/*
 * Makes a clip a target for drops: a dragged medium replaces the clip's own, and an effect preset
 * is put onto it. Each dragover and drop asks acceptedOf whether the clip takes what is dragged,
 * and leaves the event unclaimed if not. The first accepted dragover sets the state behind the
 * clip's overlay and may put a preview into the shared store. Leaving and dropping both clear the
 * two again.
 */
import {
  type Composition,
  frameDurationTicks,
  isVisualClip,
  type Tick,
  type TimelineItem,
  trimItem,
  type VideoClip,
} from '@kavrix/editor-document'
import { type DragEvent, useState } from 'react'

import {
  canReplaceMedia,
  draggedMediaKind,
  draggedMediaTicks,
  readMediaDrop,
  replaceClipMedia,
} from '../../commands/index.ts'
import { claimDrag, effectPresetDragType, hasLeft, useTimeline } from '../state/index.ts'

type Dragged = 'media' | 'effect'

/** The project as it closes up when a shorter video takes the clip's place. */
function shortenedTo(project: Composition, clip: VideoClip, ticks: Tick): Composition | undefined {
  if (ticks >= clip.durationTicks) return undefined
  const frame = frameDurationTicks(project.timeline.fps)
  // Rounded down to a whole frame: with frames of 40 ticks, a clip starting at 80 and a video of
  // 250 ticks end at 320, not 330.
  const endTicks = Math.floor((clip.startTicks + ticks) / frame) * frame
  // If the trim throws, there is only no preview, and the drop is still accepted.
  try {
    return trimItem(project, clip.id, 'end', endTicks, () => Number.MAX_SAFE_INTEGER).project
  } catch {
    return undefined
  }
}

/** Takes a medium in place of the clip's own, or an effect onto it. */
export function useClipDrop(item: TimelineItem, isMainLayer: boolean, locked: boolean) {
  const { host, store, presets } = useTimeline()
  const [draggedOver, setDraggedOver] = useState<Dragged>()

  function acceptedOf(data: DataTransfer): Dragged | undefined {
    if (locked) return undefined
    if (data.types.includes(effectPresetDragType)) {
      return presets && isVisualClip(item) ? 'effect' : undefined
    }
    return canReplaceMedia(host, item.id, draggedMediaKind(data)) ? 'media' : undefined
  }

  function clear(): void {
    setDraggedOver(undefined)
    store.setDragPreview(undefined)
  }

  function onDragOver(event: DragEvent): void {
    const accepted = acceptedOf(event.dataTransfer)
    if (!accepted) return
    claimDrag(event)
    // Dragover keeps firing while the pointer is over the clip, so the preview is worked out once
    // for each entry.
    if (draggedOver) return
    setDraggedOver(accepted)
    const ticks = draggedMediaTicks(event.dataTransfer)
    if (accepted !== 'media' || !isMainLayer || item.kind !== 'video' || !ticks) return
    const project = shortenedTo(host.project, item, ticks)
    store.setDragPreview(project && { project })
  }

  function onDrop(event: DragEvent): void {
    const data = event.dataTransfer
    const accepted = acceptedOf(data)
    if (!accepted) return
    claimDrag(event)
    clear()
    if (accepted === 'effect') {
      presets?.dropEffect(host, data.getData(effectPresetDragType), item.id)
      return
    }
    async function replace(): Promise<void> {
      const mediaId = await readMediaDrop(host, data)
      // When the drop yields no medium, the clip keeps the one it has.
      if (mediaId) replaceClipMedia(host, item.id, mediaId)
    }
    host.run(() => host.media.processing(replace, item.id))
  }

  function onDragLeave(event: DragEvent): void {
    // Browsers also fire dragleave when the pointer passes onto a child of the clip, so hasLeft is
    // asked before the overlay goes.
    if (draggedOver && hasLeft(event)) clear()
  }

  return { draggedOver, dropHandlers: { onDragOver, onDrop, onDragLeave } }
}
