/*
 * Draws the source of a clip twice in the same place: faint as a whole, and at full strength
 * inside a frame that cuts it off. Both canvases share one snapshot and one still time, so they
 * show the same moment.
 */
import { frameDurationTicks, type FramedClip } from '@kavrix/editor-document'
import type { OpenedMedia } from '@kavrix/engine'
import { useMemo } from 'react'

import { observedTicksOf, useSessionValue } from '../../../canvas/interaction/index.ts'
import {
  type PictureSize,
  PreviewViewCanvas,
  singleClipProject,
} from '../../../canvas/views/index.ts'
import type { EditorHost } from '../../../host/index.ts'
import type { Rectangle } from './zoom-window.ts'

const GHOST_OPACITY = 0.26
/** A narrow crop that is zoomed far in would ask for a picture larger than any texture. */
const LONGEST_DRAWN_SIDE = 1600

type CropSourceGhostProps = {
  host: EditorHost
  clip: FramedClip
  media: OpenedMedia
  frame: Rectangle
  picture: Rectangle
  /** Stays while the zoom is being dragged, so that the engine draws nothing anew. */
  drawnSize: PictureSize
}

/** The whole source, faint outside the frame. */
export function CropSourceGhost(props: CropSourceGhostProps) {
  const { host, clip, media, frame, picture, drawnSize } = props
  const { editor } = host
  const { fps } = host.project.timeline
  // Only ever shrinks: 3200 by 1800 is drawn at 1600 by 900, while 800 by 450 stays as it is.
  const shrink = Math.min(1, LONGEST_DRAWN_SIDE / Math.max(drawnSize.width, drawnSize.height))
  const width = Math.round(drawnSize.width * shrink)
  const height = Math.round(drawnSize.height * shrink)
  // Depends on the two numbers, not on the size object, so an equal size in a new object builds no
  // new snapshot.
  const snapshot = useMemo(
    () => singleClipProject(clip, media, fps, { width, height }, clip.startTicks),
    [clip, media, fps, width, height],
  )
  const stillTicks = useSessionValue(editor, () => {
    const playhead = observedTicksOf(editor)
    const end = clip.startTicks + clip.durationTicks
    if (playhead < clip.startTicks) return clip.startTicks
    // The end is exclusive, so from there on the last frame is shown; the maximum keeps a clip
    // shorter than one frame from going before its start. Inside the clip the value is a constant
    // word, which does not change as the playhead moves.
    return playhead < end ? 'playhead' : Math.max(clip.startTicks, end - frameDurationTicks(fps))
  })
  const view = {
    editor,
    snapshot,
    stillTicks,
    width,
    height,
    className: 'absolute max-w-none',
  } as const
  // The inner picture is placed relative to the frame: with the picture at 40 and the frame at 100
  // it sits at -60, exactly over the faint one.
  return (
    <>
      <PreviewViewCanvas
        key={`ghost ${clip.id}`}
        {...view}
        id="crop-source-ghost"
        style={{ ...picture, opacity: GHOST_OPACITY }}
      />
      <div key={clip.id} className="absolute overflow-hidden" style={frame}>
        <PreviewViewCanvas
          {...view}
          id="crop-source"
          style={{ ...picture, left: picture.left - frame.left, top: picture.top - frame.top }}
        />
      </div>
    </>
  )
}
