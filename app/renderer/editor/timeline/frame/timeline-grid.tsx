/*
 * Lays out the ruler, the rows, the minimap and the playhead, and installs the pointer, wheel and
 * scrolling behaviour on them. The document is turned into row slots, and the same list is
 * rendered twice, as headers and as lanes, so the two columns match. Vertical scrolling belongs to
 * `rowsArea`, which holds both columns; sideways scrolling belongs to `scroller`, which holds the
 * lanes alone, so the headers stay put. Both refs come from the context and are attached here,
 * where the hooks expect them once mounted.
 */
import { type ReactNode, type RefObject, useEffect, useMemo, useRef } from 'react'

import { cn } from '../../../design-system/index.ts'
import { useCaptionGeneration } from '../../captions/index.ts'
import { Marquee } from '../gestures/index.ts'
import { TimelineMinimap } from '../minimap/index.ts'
import {
  captionedLayerIds,
  contentEndSeconds,
  type RowSlot,
  rowSlotKey,
  timelineRows,
  timelineRowSlots,
} from '../rows/index.ts'
import { Playhead, TimeRuler } from '../ruler/index.ts'
import { END_MARGIN_PX, useTimeline, useTimelineState } from '../state/index.ts'
import type { TimelineZoom } from '../time/index.ts'
import { EmptyTimelineDropZones } from './empty-drop-zones.tsx'
import { HoverSeekLine, SnapGuideline } from './guides.tsx'
import { SlotHeader, SlotLane, type TimelineVoiceOver } from './row-slots.tsx'
import { useGridPointer } from './use-grid-pointer.ts'
import {
  useNewItemsInView,
  usePlayheadFollow,
  useViewportTracking,
  useWheel,
  useZoomAnchor,
} from './use-scrolling.ts'

export type TimelineGridProps = {
  visible: boolean
  /** Receives the time under the pointer. */
  hover: RefObject<number | null>
  onZoom: (zoom: TimelineZoom) => void
  /**
   * Gets the width of the scroller and that of the ruler's cell, or the first one twice if the
   * cell is not there.
   */
  onViewport: (viewportWidth: number, rulerWidth: number) => void
  voiceOver?: TimelineVoiceOver
}

/** None while no row holds a clip. */
function useRowSlots(lane: TimelineVoiceOver['lane'] | undefined): RowSlot[] {
  const { project } = useTimeline().host
  const { generating } = useCaptionGeneration()
  // Undefined asks for no extra lane, null for one below all rows, and a string for one above that
  // row. So a lane with a `layerId` gives undefined, and an empty lane object gives null. Being a
  // primitive, it also keeps the memo valid when `lane` is a new object with the same content.
  const voiceOverAbove = lane && lane.layerId === undefined ? (lane.newRowAbove ?? null) : undefined
  return useMemo(() => {
    const rows = timelineRows(project)
    // This also holds for a project without rows. The voice-over's lane is not added in that case,
    // and the drop zones are shown.
    if (rows.every(({ layer }) => layer.clips.length === 0)) return []
    return timelineRowSlots(rows, captionedLayerIds(project, generating), voiceOverAbove)
  }, [project, generating, voiceOverAbove])
}

/** A drag may widen it, but never narrows it: that would scroll the rows away under the hand. */
function ScrolledContent({ children }: { children: ReactNode }) {
  const { host, pixelsPerSecond } = useTimeline()
  // Clipping is lifted during a drag, so that a dragged clip can show beyond the content's width.
  const isDragging = useTimelineState(({ draggedClips }) => draggedClips.size > 0)
  const previewEnd = useTimelineState(({ dragPreview }) =>
    dragPreview ? contentEndSeconds(dragPreview.project) : 0,
  )
  // With the project ending at 60 s and the preview at 75 s, 20 pixels per second give 1500 px
  // plus the margin. A preview ending at 50 s leaves the width at 1200 px plus the margin.
  const end = Math.max(previewEnd, contentEndSeconds(host.project))
  return (
    <div
      className={cn(
        'relative flex min-h-full min-w-full flex-col gap-1.5 pt-2 pb-4',
        !isDragging && 'overflow-x-clip',
      )}
      style={{ width: end * pixelsPerSecond + END_MARGIN_PX }}
    >
      <SnapGuideline />
      <HoverSeekLine />
      {children}
    </div>
  )
}

export function TimelineGrid({ visible, hover, onZoom, onViewport, voiceOver }: TimelineGridProps) {
  const { host, store, scroller, rowsArea } = useTimeline()
  const { editor } = host
  const grid = useRef<HTMLDivElement>(null)
  const rulerCell = useRef<HTMLDivElement>(null)
  const slots = useRowSlots(voiceOver?.lane)
  // `marquee` is the ref for the component below; what remains are handlers to spread on the
  // elements.
  const { marquee, ...pointer } = useGridPointer(hover)
  useViewportTracking((width) => onViewport(width, rulerCell.current?.clientWidth ?? width))
  useZoomAnchor()
  usePlayheadFollow()
  useNewItemsInView()
  useWheel(grid, onZoom)
  // Waits for the editor, and runs again if another one takes its place.
  useEffect(() => {
    if (editor) store.startReveal()
  }, [editor, store])
  // While the recorder is busy, the ruler and the lanes ignore the pointer and the playhead's
  // layer is inert, but the headers still respond.
  const whileRecording = voiceOver?.busy && 'pointer-events-none'

  // When not visible the grid is hidden and not unmounted, so its refs, listeners and state
  // survive. Its elements then measure zero, which the scrolling hooks check for before they use a
  // width.
  return (
    <div
      ref={grid}
      className={cn(
        'min-h-0 flex-1 grid-cols-[56px_minmax(0,1fr)] grid-rows-[32px_minmax(0,1fr)_auto] pt-2',
        visible ? 'grid' : 'hidden',
      )}
      {...pointer.grid}
    >
      <div
        ref={rulerCell}
        data-ruler=""
        className={cn('col-start-2 row-start-1 cursor-pointer', whileRecording)}
        {...pointer.ruler}
      >
        <TimeRuler />
      </div>
      <div
        ref={rowsArea}
        id="timeline-tracks-vertical-scroll-container"
        className="scrollbar-thin isolate col-span-2 col-start-1 row-start-2 overflow-x-hidden overflow-y-auto"
      >
        <div className="grid min-h-full grid-cols-[56px_minmax(0,1fr)]">
          <div className="flex flex-col gap-1.5 pt-2 pl-4">
            {slots.map((slot) => (
              <SlotHeader key={rowSlotKey(slot)} slot={slot} voiceOver={voiceOver} />
            ))}
          </div>
          <div
            ref={scroller}
            className={cn(
              'scrollbar-hidden overflow-x-auto overflow-y-hidden overscroll-x-contain',
              whileRecording,
            )}
            {...pointer.rows}
          >
            <ScrolledContent>
              {slots.length === 0 && <EmptyTimelineDropZones />}
              {slots.map((slot) => (
                <SlotLane key={rowSlotKey(slot)} slot={slot} voiceOver={voiceOver} />
              ))}
            </ScrolledContent>
          </div>
        </div>
      </div>
      <div
        inert={voiceOver?.busy}
        className="pointer-events-none relative col-start-2 row-span-2 row-start-1"
      >
        <Playhead onGrab={pointer.dragPlayhead} />
      </div>
      {slots.length > 0 && (
        <div className="col-start-2 row-start-3 h-16">
          <TimelineMinimap contentDuration={contentEndSeconds(host.project)} />
        </div>
      )}
      <Marquee ref={marquee} />
    </div>
  )
}
