/*
 * Renders the two halves of one row slot, the header in the fixed column and the lane in the
 * scrolled one. Both take their height from `rowSlotHeight`, which keeps them level although they
 * sit in separate columns. Both also ask `voiceOverIn` whether the voice-over belongs to their
 * slot, so its header and its block appear side by side. A lane that receives the recorder scrolls
 * itself to the middle of the rows area.
 */
import { setLayerMuted } from '@kavrix/editor-document'
import { SparklesIcon, Volume2Icon, VolumeXIcon } from 'lucide-react'
import { type ReactNode, useEffect, useRef } from 'react'
import { useTranslation } from 'react-i18next'

import { cn } from '../../../design-system/index.ts'
import { CaptionsLane, CaptionsLayerToggle } from '../captions/index.ts'
import { TimelineRow } from '../clips/index.ts'
import { RowToggle } from '../controls/index.ts'
import { type DisplayedRow, type RowSlot, rowSlotHeight } from '../rows/index.ts'
import { useTimeline } from '../state/index.ts'
import { TrackDivider } from './guides.tsx'

export type TimelineVoiceOver = {
  /** An existing row, or a lane of its own above a row or below them all. */
  lane: { layerId?: string; newRowAbove?: string }
  /** The recorder is at work. */
  busy: boolean
  /**
   * Takes the place of the row's own header while the voice-over is in that slot.
   */
  header: ReactNode
  block: (pixelsPerSecond: number) => ReactNode
}

type SlotProps = { slot: RowSlot; voiceOver?: TimelineVoiceOver }

/** The voice-over, when its lane lies in this slot. */
function voiceOverIn({ slot, voiceOver }: SlotProps): TimelineVoiceOver | undefined {
  // Without a voice-over the right side is undefined, and so is the result, whichever way the
  // comparison goes.
  const isOnRow = slot.kind === 'layer' && slot.row.layer.id === voiceOver?.lane.layerId
  return slot.kind === 'voiceOver' || isOnRow ? voiceOver : undefined
}

function RowHeader({ layer, role }: DisplayedRow) {
  const { t } = useTranslation(['native-editor', 'editor'])
  const { host } = useTimeline()
  if (role === 'effects') {
    const label = t('editor:effects_sidebar.row_label')
    return (
      <span role="img" aria-label={label} title={label}>
        <SparklesIcon className="size-3.5 text-accent" />
      </span>
    )
  }
  // `setLayerMuted` takes a position and not an id, so the layer is looked up in the current
  // project. A layer that is not found there gets an empty header.
  const index = host.project.timeline.layers.findIndex(({ id }) => id === layer.id)
  if (index === -1) return null
  const { muted = false } = layer
  const toggle = () =>
    host.apply((project) => ({ project: setLayerMuted(project, index, !muted), dropped: [] }))
  return (
    <RowToggle
      label={t(muted ? 'controls.unmute_layer' : 'controls.mute_layer')}
      aria-pressed={muted}
      isOff={muted}
      onClick={() => host.run(toggle)}
    >
      {muted ? <VolumeXIcon /> : <Volume2Icon />}
    </RowToggle>
  )
}

export function SlotHeader(props: SlotProps) {
  const { slot } = props
  const voiceOver = voiceOverIn(props)
  const isMain = slot.kind === 'layer' && slot.row.role === 'main'
  return (
    <div
      className={cn('grid w-6 shrink-0 place-content-center rounded-medium', isMain && 'bg-wash/6')}
      style={{ height: rowSlotHeight(slot) }}
    >
      {voiceOver?.header}
      {!voiceOver && slot.kind === 'layer' && <RowHeader {...slot.row} />}
      {slot.kind === 'captions' && <CaptionsLayerToggle layerId={slot.sourceLayerId} />}
    </div>
  )
}

function scrollRowIntoView(rowsArea: HTMLElement, row: HTMLElement): void {
  // Centres the row: with the area's top at 100 and its height 400, a row at 700 that is 60 high
  // gives 600 - 170, a scroll of 430.
  const { top, height } = row.getBoundingClientRect()
  const offset = top - rowsArea.getBoundingClientRect().top - (rowsArea.clientHeight - height) / 2
  rowsArea.scrollBy({ top: Math.round(offset), behavior: 'smooth' })
}

export function SlotLane(props: SlotProps) {
  const { slot } = props
  const { pixelsPerSecond, rowsArea } = useTimeline()
  const element = useRef<HTMLDivElement>(null)
  const voiceOver = voiceOverIn(props)
  const block = voiceOver?.block(pixelsPerSecond)
  // A plain string lets the effect run when the recorder changes place or starts or stops being
  // busy, and not whenever a new `voiceOver` object arrives.
  const recorderPlace = voiceOver && `${voiceOver.lane.newRowAbove}:${voiceOver.busy}`
  useEffect(() => {
    if (recorderPlace === undefined) return
    const frame = requestAnimationFrame(() =>
      scrollRowIntoView(rowsArea.current!, element.current!),
    )
    // Drops a scroll that has not happened yet, so the frame cannot read the refs after the lane
    // is gone.
    return () => cancelAnimationFrame(frame)
  }, [recorderPlace, rowsArea])
  // Only the first row draws a divider above itself. Every other gap belongs to the row over it,
  // so no index is drawn twice.
  return (
    <div ref={element} className="relative shrink-0" style={{ height: rowSlotHeight(slot) }}>
      {slot.kind === 'captions' && <CaptionsLane layerId={slot.sourceLayerId} />}
      {slot.kind === 'voiceOver' && (
        <div data-voice-over-row="" className="relative h-full rounded-medium bg-recording/8">
          {block}
        </div>
      )}
      {slot.kind === 'layer' && (
        <>
          {slot.index === 0 && <TrackDivider index={0} side="above" />}
          <TimelineRow layer={slot.row.layer} rowRole={slot.row.role} underlay={block} />
          <TrackDivider index={slot.index + 1} side="below" />
        </>
      )}
    </div>
  )
}
