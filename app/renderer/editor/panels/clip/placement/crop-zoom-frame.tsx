/*
 * Shows a clip's crop window over its source picture and lets the user pan by dragging and zoom
 * with a slider. Both controls build their edit through zoomEdit, which clamps the zoom before
 * writing it. A drag drafts its edit on every move and commits the last one when the pointer is
 * released. Meanwhile useDraftedZoom reads the zoom back out of the draft, so the picture moves
 * before the clip itself has changed.
 */
import { findClip, type FramedClip, isFramedClip, type Zoom } from '@kavrix/editor-document'
import { type PointerEvent, useCallback, useState, useSyncExternalStore } from 'react'
import { useTranslation } from 'react-i18next'

import { cn } from '../../../../design-system/index.ts'
import { usePointerDrag } from '../../../canvas/interaction/index.ts'
import { clipAssetId, pictureSizeOf } from '../../../canvas/views/index.ts'
import { commitDraft, draftEdit, editOf, type EditorHost } from '../../../host/index.ts'
import { SliderField } from '../../../inspector/index.ts'
import { framePart, shownPartOf } from './clip-part.ts'
import { CropSourceGhost } from './crop-source-ghost.tsx'
import { clampZoom, frameIn, pictureBehind, visibleFractionsOf } from './zoom-window.ts'

const AREA_HEIGHT = 223
const NO_ZOOM: Zoom = { factor: 1 }

type CropZoomFrameProps = {
  host: EditorHost
  clip: FramedClip
  cell: number | undefined
  disabled: boolean
}

export function CropZoomFrame({ host, clip, cell, disabled }: CropZoomFrameProps) {
  const { t } = useTranslation('editor')
  // The width stays 0 until the observer first reports, and the source picture is held back until
  // then because the frame has no size yet.
  const [areaWidth, measure] = useWidth()
  const startDrag = usePointerDrag()
  const part = shownPartOf(clip, cell)
  const { crop, zoom = NO_ZOOM } = part
  // Only the picture's position follows the draft. The slider and drawnSize keep using the zoom of
  // the clip passed in.
  const draftedZoom = useDraftedZoom(host, clip.id, cell)
  const media = host.editor?.getMedia().get(clipAssetId(clip))
  const source = media && pictureSizeOf(media)
  const visible = visibleFractionsOf(crop)
  // The frame takes the shape of the cropped source: 1920 by 1080 with a quarter cut from the left
  // and right gives 960 / 1080, about 0.89. Without opened media the box's own shape stands in,
  // and a result of 0 or NaN becomes 1.
  const aspect = source
    ? (visible.width * source.width) / (visible.height * source.height)
    : part.transform.width / part.transform.height || 1
  const frame = frameIn({ width: areaWidth, height: AREA_HEIGHT }, aspect)

  // The slider counts what is added to a factor of 1, so 150% asks for a factor of 2.5. A new
  // factor also changes how far the centre may lie, hence the clamp on every edit.
  function zoomEdit(wanted: Zoom) {
    const fields = { zoom: clampZoom(crop, wanted) }
    // When the shown part is the clip itself, the cell is left out so that the edit lands on the
    // clip.
    return editOf((project) =>
      framePart(project, { id: clip.id, cell: part === clip ? undefined : cell }, fields),
    )
  }

  function pan(press: PointerEvent): void {
    if (disabled || press.button !== 0) return
    // The centre at the press is kept for the whole drag, and every move is worked out from it
    // rather than from the previous move.
    const { factor, centerX = 0.5, centerY = 0.5 } = zoom
    let edit: ReturnType<typeof zoomEdit> | undefined
    startDrag(press, {
      onMove({ dx, dy }) {
        // The frame shows 1 / factor of the cropped picture, so with a 280 pixel frame at factor
        // 2, dragging 56 pixels right moves the centre by 56 / 560, from 0.5 to 0.4. The centre
        // goes against the pointer so that the picture goes with it.
        edit = zoomEdit({
          factor,
          centerX: centerX - dx / (frame.width * factor),
          centerY: centerY - dy / (frame.height * factor),
        })
        draftEdit(host, edit)
      },
      onEnd: (outcome) => commitDraft(host, outcome === 'released' ? edit : undefined),
    })
  }

  return (
    <>
      <div
        ref={measure}
        data-crop-area=""
        className={cn(
          'relative touch-none overflow-hidden rounded-extra-large bg-wash/6',
          !disabled && 'cursor-grab active:cursor-grabbing',
        )}
        style={{ height: AREA_HEIGHT }}
        onPointerDown={pan}
      >
        {media && areaWidth > 0 && (
          <CropSourceGhost
            host={host}
            clip={clip}
            media={media}
            frame={frame}
            picture={pictureBehind(frame, crop, draftedZoom ?? zoom)}
            drawnSize={pictureBehind(frame, crop, zoom)}
          />
        )}
        <div className="absolute rounded-[2px] ring-2 ring-main-solid" style={frame} />
      </div>
      <SliderField
        host={host}
        label={t('forms.zoom.title')}
        max={300}
        disabled={disabled}
        value={Math.round((zoom.factor - 1) * 100)}
        format={(percent) => `${percent}%`}
        edit={(percent) => zoomEdit({ ...zoom, factor: 1 + percent / 100 })}
      />
    </>
  )
}

/**
 * Kept outside the hook because React subscribes again whenever it is given a different function.
 */
const subscribeToNothing = () => () => {}

/** The picture follows the drag and the slider before they are let go. */
function useDraftedZoom({ editor }: EditorHost, clipId: string, cell: number | undefined) {
  // The method is passed on detached from its store, so it must not depend on `this`.
  return useSyncExternalStore(editor?.store.subscribeDraft ?? subscribeToNothing, () => {
    const draft = editor?.store.getDraft()
    const clip = draft && findClip(draft, clipId)
    // React compares snapshots by identity. Building a new zoom object here on each call would
    // make it render without end.
    return isFramedClip(clip) ? shownPartOf(clip, cell).zoom : undefined
  })
}

function useWidth() {
  const [width, setWidth] = useState(0)
  // The empty dependency list keeps the ref callback the same, so React does not drop and recreate
  // the observer on each render. React calls the returned function when the element goes away.
  const measure = useCallback((element: HTMLDivElement) => {
    const observer = new ResizeObserver(() => setWidth(element.clientWidth))
    observer.observe(element)
    return () => observer.disconnect()
  }, [])
  return [width, measure] as const
}
