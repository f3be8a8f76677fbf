/*
 * Lets a person choose which part of the source each cell shows, by dragging boxes over the whole
 * picture. Regions come in with `framing` as fractions of the source and are drawn as percentages
 * of the editor. A press on a box or on one of its corners starts a drag, whose distance in pixels
 * is turned back into fractions. The new region goes out through `onRegionChange`, and the box
 * follows only once the owner passes it back in `framing`.
 */
import { type PointerEvent, type Ref, type RefObject, useId, useRef } from 'react'
import { useTranslation } from 'react-i18next'

import { cn, Spinner } from '../../design-system/index.ts'
import { usePointerDrag } from '../../editor/canvas/interaction/index.ts'
import { shotColourOf } from '../../editor/framing/layouts/index.ts'
import {
  type CropRegion,
  type LayoutFraming,
  type LayoutShot,
  layoutTemplateById,
  moveRegion,
  type RegionCorner,
  resizeFromCorner,
  stackedShots,
} from './geometry/index.ts'
import { useVideoStillCanvas } from './use-video-still-canvas.ts'

/**
 * Offsets count from the inner edge of the box's border. A handle of 12px at -7px has its centre
 * at -1px, the middle of the 2px border.
 */
const CORNERS: [RegionCorner, string][] = [
  ['top-left', '-top-[7px] -left-[7px] cursor-nwse-resize'],
  ['top-right', '-top-[7px] -right-[7px] cursor-nesw-resize'],
  ['bottom-left', '-bottom-[7px] -left-[7px] cursor-nesw-resize'],
  ['bottom-right', '-right-[7px] -bottom-[7px] cursor-nwse-resize'],
]

/**
 * Fills the editor edge to edge, so that a fraction of the source falls on the same fraction of
 * the editor.
 */
const PICTURE = 'absolute inset-0 size-full rounded-large bg-layout-frame'

/**
 * `index` is the shot's place in the template, not among the cells drawn, so a cell without a
 * region does not shift the colours and numbers of those after it.
 */
type Cell = { shot: LayoutShot; region: CropRegion; index: number }

type SourcePictureProps = {
  stillSrc?: string
  /** Its owner paints the source into the canvas. */
  engineSource?: { canvasRef: Ref<HTMLCanvasElement> }
  /** Holds the videos of a player, whose picture is copied. */
  videoHostRef?: RefObject<HTMLElement | null>
}

type HighlightsFramingEditorProps = SourcePictureProps & {
  framing: LayoutFraming
  sourceAspect: number
  onRegionChange: (cellId: string, region: CropRegion) => void
  isLoading?: boolean
}

const percent = (share: number) => `${share * 100}%`

/** The whole source with a box for each cell. It fills its parent and keeps no framing itself. */
export function HighlightsFramingEditor({
  framing,
  sourceAspect,
  onRegionChange,
  isLoading = false,
  ...picture
}: HighlightsFramingEditorProps) {
  const { t } = useTranslation('results')
  const editor = useRef<HTMLDivElement>(null)
  const startDrag = usePointerDrag()
  const template = layoutTemplateById(framing.layoutId)
  // Moved boundaries change the shape of a row, and resizing takes its ratio from the shot, so the
  // shots must come from `stackedShots` and not straight from the template. An unknown layout
  // gives no cells.
  const cells = (template ? stackedShots(template, framing.splits) : []).flatMap((shot, index) => {
    const region = framing.regions[shot.id]
    return region ? [{ shot, region, index }] : []
  })

  // Each move is applied to the region as it was at the press, not to the one last reported. In an
  // editor 480px wide, a drag of 48px to the right adds 0.1 to `x`. A corner passes on only the
  // horizontal distance, because the height follows from the shot's shape.
  function press(event: PointerEvent, { shot, region }: Cell, corner?: RegionCorner): void {
    const { width, height } = editor.current!.getBoundingClientRect()
    // The size is a divisor below, so an editor without an area starts no drag.
    if (event.button !== 0 || width <= 0 || height <= 0) return
    // The corners lie inside the box. Without this, a press on a corner would also reach the box
    // and start a move beside the resize.
    event.stopPropagation()
    startDrag(event, {
      onMove: ({ dx, dy }) =>
        onRegionChange(
          shot.id,
          corner
            ? resizeFromCorner(region, corner, dx / width, shot, sourceAspect)
            : moveRegion(region, dx / width, dy / height),
        ),
      onEnd: () => {},
    })
  }

  return (
    <div ref={editor} className="relative isolate size-full touch-none select-none">
      <SourcePicture {...picture} />
      <Veil cells={cells} />
      {cells.map((cell) => (
        <CellBox
          key={cell.shot.id}
          cell={cell}
          onPress={(event, corner) => press(event, cell, corner)}
        />
      ))}
      {isLoading && (
        <div className="absolute inset-0 z-101 grid place-items-center rounded-large bg-black">
          <Spinner size="md" intent="white" label={t('highlights_layout_loading')} />
        </div>
      )}
    </div>
  )
}

/**
 * A still goes before the engine's canvas, and that before the copied video. The hook runs in all
 * three cases, as hooks must, but `ownCanvas` stays empty in the first two, so nothing is painted
 * then.
 */
function SourcePicture({ stillSrc, engineSource, videoHostRef }: SourcePictureProps) {
  const ownCanvas = useRef<HTMLCanvasElement>(null)
  useVideoStillCanvas(ownCanvas, videoHostRef, (context, video) =>
    context.drawImage(video, 0, 0, context.canvas.width, context.canvas.height),
  )
  if (stillSrc) return <img alt="" src={stillSrc} draggable={false} className={PICTURE} />
  return <canvas ref={engineSource?.canvasRef ?? ownCanvas} className={PICTURE} />
}

/**
 * White parts of the mask keep the dark sheet and black ones cut it away, which leaves the regions
 * bright. The view box measures 1 by 1 and stretches with the editor, so regions serve as
 * rectangles without conversion. The generated id keeps the masks of several editors on a page
 * apart.
 */
function Veil({ cells }: { cells: readonly Cell[] }) {
  const maskId = useId()
  return (
    <svg
      aria-hidden
      viewBox="0 0 1 1"
      preserveAspectRatio="none"
      className="absolute inset-0 size-full rounded-large opacity-68 dark:opacity-45"
    >
      <mask id={maskId}>
        <rect width={1} height={1} fill="white" />
        {cells.map(({ shot, region }) => (
          <rect key={shot.id} {...region} fill="black" />
        ))}
      </mask>
      <rect width={1} height={1} fill="black" mask={`url(#${maskId})`} />
    </svg>
  )
}

type CellBoxProps = { cell: Cell; onPress: (event: PointerEvent, corner?: RegionCorner) => void }

/**
 * A region of half the width and half the height covers 0.25 and gets a `zIndex` of 75, while one
 * over the whole source gets 0. The value cannot exceed 100, which keeps the boxes below the
 * loading cover at 101.
 */
function CellBox({ cell: { region, index }, onPress }: CellBoxProps) {
  const { t } = useTranslation('results')
  return (
    <div
      role="group"
      aria-label={t('highlights_layout_cell', { number: index + 1 })}
      className="absolute cursor-move border-2"
      style={{
        left: percent(region.x),
        top: percent(region.y),
        width: percent(region.width),
        height: percent(region.height),
        borderColor: shotColourOf(index),
        // A small box stays within reach where a large one lies across it.
        zIndex: Math.round(100 * (1 - region.width * region.height)),
      }}
      onPointerDown={(event) => onPress(event)}
    >
      {CORNERS.map(([corner, place]) => (
        <div
          key={corner}
          data-corner={corner}
          className={cn(
            'absolute size-3 rounded-full border-2 border-inherit bg-white before:absolute before:-inset-2',
            place,
          )}
          onPointerDown={(event) => onPress(event, corner)}
        />
      ))}
    </div>
  )
}
