/*
 * Wraps the canvas layers and adds two things over them: a drop target for media dragged onto a
 * masked picture, and spinners over clips that have a media task running. Each drag event works
 * out its target afresh from the boxes at the current time, and the drop replaces the clip's media
 * as a host task. Positions are computed in project pixels and multiplied by `scale` for display.
 */
import { secondsToTicks } from '@kavrix/editor-document'
import { type DragEvent, type ReactNode, useState } from 'react'
import { useTranslation } from 'react-i18next'

import { Spinner } from '../../design-system/index.ts'
import {
  canReplaceMedia,
  draggedMediaKind,
  isMaskedPicture,
  readMediaDrop,
  replaceClipMedia,
} from '../commands/index.ts'
import type { EditorHost } from '../host/index.ts'
import {
  boxStyleOf,
  type CanvasBox,
  canvasBoxesAt,
  hitTestBoxes,
  projectPointOf,
} from './geometry/index.ts'
import { observedTicksOf, usePlayheadTime } from './interaction/index.ts'

/** A media task that is running, for one clip or for the whole project. */
export type ProcessingMark = { clipId?: string }

type CanvasSurfaceProps = {
  host: EditorHost
  scale: number
  processing: readonly ProcessingMark[]
  children: ReactNode
}

/** Holds the canvas's layers, and takes media that are dropped on a masked picture. */
export function CanvasSurface({ host, scale, processing, children }: CanvasSurfaceProps) {
  const { t } = useTranslation('native-editor')
  const [target, setTarget] = useState<CanvasBox>()

  // Gives the box that would take the dragged media, or undefined. Only the one box that the hit
  // test returns is considered: if it is locked, is not a masked picture or does not fit the
  // dragged kind, the drop is refused and no other box at that point is tried.
  function targetOf(event: DragEvent): CanvasBox | undefined {
    const { editor, project } = host
    const kind = draggedMediaKind(event.dataTransfer)
    if (!editor || !kind) return undefined
    const boxes = canvasBoxesAt(project, editor.getMedia(), observedTicksOf(editor))
    const hit = hitTestBoxes(boxes, projectPointOf(event, event.currentTarget, scale))
    if (!hit || hit.locked || !isMaskedPicture(hit.item, host.document.media)) return undefined
    return canReplaceMedia(host, hit.item.id, kind) ? hit : undefined
  }

  function aim(event: DragEvent): void {
    const hit = targetOf(event)
    setTarget(hit)
    if (!hit) return
    // Browsers refuse a drop unless dragenter and dragover are cancelled. Returning before this
    // line is therefore what turns the drag away.
    event.preventDefault()
    event.dataTransfer.dropEffect = 'copy'
  }

  function drop(event: DragEvent): void {
    // Found again at the moment of the drop, as the playhead or the document may have changed
    // since the last dragover. Just the id is kept, because the work below outlives this event.
    const clipId = targetOf(event)?.item.id
    setTarget(undefined)
    if (clipId === undefined) return
    event.preventDefault()
    // The drag's data can be read only while the event lasts.
    const dropped = readMediaDrop(host, event.dataTransfer)
    // Passing the clip's id ties the task to that clip.
    host.run(() =>
      host.media.processing(async () => {
        const assetId = await dropped
        // Without an asset id from the drop, the clip keeps its media.
        if (assetId) replaceClipMedia(host, clipId, assetId)
      }, clipId),
    )
  }

  return (
    <div
      data-canvas-surface
      className="relative isolate size-fit shrink-0"
      onDragEnter={aim}
      onDragOver={aim}
      onDragLeave={() => setTarget(undefined)}
      onDrop={drop}
    >
      {children}
      {target && (
        <div
          className="pointer-events-none absolute grid place-items-center border-2 border-dashed border-white bg-main-solid/35"
          style={boxStyleOf(target.box, scale)}
        >
          <span className="rounded-full bg-black/65 px-3 py-1 text-caption-highlight text-white">
            {t('canvas.drop')}
          </span>
        </div>
      )}
      {processing.length > 0 && (
        <ProcessingSpinners host={host} scale={scale} processing={processing} />
      )}
    </div>
  )
}

function ProcessingSpinners({ host, scale, processing }: Omit<CanvasSurfaceProps, 'children'>) {
  const { editor, project } = host
  const ticks = secondsToTicks(usePlayheadTime(editor))
  // A mark without a `clipId` puts undefined into the set. That entry matches no item and stands
  // for the whole project, which gets the round spinner in the middle.
  const clipIds = new Set(processing.map(({ clipId }) => clipId))
  // An item can have several boxes, one for each layout cell, and each box gets its own spinner.
  // Clips that are not on screen at this time have no box and show none.
  const boxes = editor ? canvasBoxesAt(project, editor.getMedia(), ticks) : []
  return (
    <div className="pointer-events-none absolute inset-0 grid place-items-center overflow-hidden">
      {boxes
        .filter(({ item }) => clipIds.has(item.id))
        .map(({ item, cell, box }) => (
          <div
            key={`${item.id}:${cell}`}
            className="absolute grid place-items-center bg-black/50"
            style={boxStyleOf(box, scale)}
          >
            <Spinner intent="white" size="md" />
          </div>
        ))}
      {clipIds.has(undefined) && (
        <div className="relative grid size-12 place-items-center rounded-full bg-black/65">
          <Spinner intent="white" size="md" />
        </div>
      )}
    </div>
  )
}
