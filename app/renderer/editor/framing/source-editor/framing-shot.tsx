/*
 * Draws one shot of a layout as a frame over the source and turns drags on it or its corners into
 * crop edits. A press fixes the starting region, each move drafts an edit computed from it, and
 * the release commits the last one as a single step. The framing is remembered only after that
 * edit was applied.
 */
import type { ProjectEdit } from '@kavrix/editor-document'
import type { PointerEvent } from 'react'

import { cn } from '../../../design-system/index.ts'
import { usePointerDrag } from '../../canvas/interaction/index.ts'
import type { PictureSize } from '../../canvas/views/index.ts'
import { commitDraft, draftEdit, type EditorHost } from '../../host/index.ts'
import { mainRowFramedClips, type Region, regionToCrop, setFramingCrop } from '../edits/index.ts'
import { layoutPreferences } from '../preferences/index.ts'
import { dragShotRegion, type ShotCorner, type ShotDrag } from './drag-shot-region.ts'

const CORNERS: [ShotCorner, string][] = [
  ['nw', '-top-[7px] -left-[7px] cursor-nwse-resize'],
  ['ne', '-top-[7px] -right-[7px] cursor-nesw-resize'],
  ['sw', '-bottom-[7px] -left-[7px] cursor-nesw-resize'],
  ['se', '-right-[7px] -bottom-[7px] cursor-nwse-resize'],
]

type FramingShotProps = {
  host: EditorHost
  clipId: string
  placement: number
  region: Region
  bounds: PictureSize
  colour: string
  disabled: boolean
}

export function FramingShot({
  host,
  clipId,
  placement,
  region,
  bounds,
  colour,
  disabled,
}: FramingShotProps) {
  const startDrag = usePointerDrag()

  // The host captured at the press still holds the project from before the gesture, so the edit
  // runs on it again to obtain the clip as it was applied. Nothing is remembered if the clip is no
  // longer among the framed ones.
  function remember(edit: ProjectEdit): void {
    const { project } = edit(host.project)
    const clip = mainRowFramedClips(project).find(({ id }) => id === clipId)
    if (clip) layoutPreferences.rememberClipFraming(clip, project.display)
  }

  const press = (kind: ShotDrag['kind']) => (event: PointerEvent) => {
    if (disabled || event.button !== 0) return
    // The corners lie inside the frame, so without this a press on a corner would bubble up and
    // start a move as well.
    event.stopPropagation()
    const { editor } = host
    if (editor?.getState().isPlayRequested) host.run(() => editor.pause())
    // Stays undefined until the first move, so a plain click commits no edit and adds no undo
    // step.
    let edit: ProjectEdit | undefined
    startDrag(event, {
      onMove({ dx, dy }) {
        const { x, y, width, height } = dragShotRegion({ kind, region }, dx, dy, bounds)
        // Crops are kept independent of the size on screen: an `x` of 200 in bounds 800 wide
        // becomes 0.25.
        const crop = regionToCrop({
          x: x / bounds.width,
          y: y / bounds.height,
          width: width / bounds.width,
          height: height / bounds.height,
        })
        edit = setFramingCrop(host, clipId, placement, crop)
        draftEdit(host, edit)
      },
      onEnd: () => commitDraft(host, edit, () => edit && remember(edit)),
    })
  }

  return (
    <div
      data-shot={placement}
      className={cn('absolute touch-none border-2', !disabled && 'cursor-move')}
      style={{
        left: region.x,
        top: region.y,
        width: region.width,
        height: region.height,
        borderColor: colour,
      }}
      onPointerDown={press('move')}
    >
      {!disabled &&
        CORNERS.map(([corner, place]) => (
          <div
            key={corner}
            data-corner={corner}
            className={cn(
              'absolute z-1 size-3 rounded-full border-2 border-inherit bg-white',
              place,
            )}
            onPointerDown={press(corner)}
          />
        ))}
    </div>
  )
}
