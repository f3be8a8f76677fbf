/*
 * Draws one clip on its row and passes the presses, keys, drops and right clicks on it to the
 * gesture, drop and menu code. Its place comes from the props unless the shared state says that
 * this clip is held. A trim then shows the trimmed item, and a move shifts the element by the
 * pointer's offset. From that place follow the pixel edges, the seconds given to ClipContent and
 * the --covered variable that labels and the effects badge read.
 */
import {
  itemDurationTicks,
  type ItemEdge,
  type Tick,
  ticksToSeconds,
  type TimelineItem,
} from '@kavrix/editor-document'
import { type CSSProperties, memo } from 'react'
import { useTranslation } from 'react-i18next'

import { cn } from '../../../design-system/index.ts'
import { useClipGestures } from '../gestures/index.ts'
import { useTimeline, useTimelineState } from '../state/index.ts'
import { formatTimecode } from '../time/index.ts'
import { ClipContent } from './clip-content.tsx'
import { ClipMarks, DropOverlay } from './clip-marks.tsx'
import { clipMenuOptionsOf } from './clip-menu.tsx'
import { useClipDrop } from './use-clip-drop.ts'

/**
 * Keeps a very short clip visible and within reach at a low zoom, even if it then reaches over the
 * start of its neighbour.
 */
const NARROWEST_PX = 8

const FILLS: Record<TimelineItem['kind'], string> = {
  video: 'bg-clip-picture',
  image: 'bg-clip-picture',
  gif: 'bg-clip-picture',
  lottie: 'bg-clip-graphic',
  group: 'bg-clip-graphic',
  text: 'bg-clip-title',
  audio: 'bg-clip-audio',
  effect: 'bg-clip-effect',
}

/**
 * The literal types survive, so the translation keys can be checked, and a kind without a name
 * fails to compile.
 */
const NAMES = {
  video: 'clip.names.video',
  image: 'clip.names.image',
  gif: 'clip.names.image',
  lottie: 'clip.names.graphic',
  group: 'clip.names.graphic',
  text: 'clip.names.text',
  audio: 'clip.names.audio',
  effect: 'clip.names.effect',
} as const satisfies Record<TimelineItem['kind'], string>

/**
 * Each handle takes at most a third of the clip, so the middle stays free for pressing the clip
 * itself: at the narrowest 8 pixels, each gets about 2.7. A held clip keeps its handles visible
 * even when the pointer has left it. Audio clips, locked clips and clips being moved have none.
 */
function TrimHandle({ clipId, edge, isHeld }: { clipId: string; edge: ItemEdge; isHeld: boolean }) {
  const { pressEdge, selectedIds } = useClipGestures()
  return (
    <div
      data-trim-edge={edge}
      className={cn(
        'absolute inset-y-0 grid w-2 max-w-1/3 cursor-ew-resize place-items-center bg-on-surface transition-opacity duration-100',
        edge === 'start' ? 'left-0' : 'right-0',
        // Those of a selected clip lie over the box of a transition.
        selectedIds.has(clipId) && 'z-11',
        !isHeld && 'opacity-0 group-hover/clip:opacity-100',
      )}
      onPointerDown={(event) => pressEdge(event, clipId, edge)}
    >
      <span className="h-2/5 w-0.5 rounded-full bg-surface" />
    </div>
  )
}

export type TimelineClipProps = {
  item: TimelineItem
  /** Where a drag would put it. */
  startTicks: Tick
  /** How much of its start lies under the box of a transition. */
  coveredTicks: Tick
  isMainLayer: boolean
  locked: boolean
  muted: boolean
}

export const TimelineClip = memo(function TimelineClip(props: TimelineClipProps) {
  const { item, isMainLayer, locked, muted } = props
  const { t } = useTranslation(['editor', 'native-editor'])
  const { host, store, missing, pixelsPerSecond } = useTimeline()
  const { selectedIds, pressClip, pickWithEnter } = useClipGestures()
  // Gives undefined for any clip but the held one, so the pointer's movement does not change the
  // result for the others.
  const held = useTimelineState(({ heldClip }) =>
    heldClip?.clipId === item.id ? heldClip : undefined,
  )
  const takesEffect = useTimelineState((state) => state.effectIntegrationTargetClipId === item.id)
  const { draggedOver, dropHandlers } = useClipDrop(item, isMainLayer, locked)

  const isSelected = selectedIds.has(item.id)
  const isBlank = missing.blank.has(item.id)
  const offset = held?.kind === 'move' ? held.offset : undefined
  // Until a trim has produced a trimmed item, the document's item is shown.
  const shown = (held?.kind === 'trim' && held.trimmed) || item
  // A held clip starts from its own item and not from the previewed start. During a move the
  // offset is added by the translate style, so taking the previewed start as well would shift the
  // clip twice.
  const startSeconds = ticksToSeconds(held ? shown.startTicks : props.startTicks)
  // Whole pixels on both edges, so that neighbours meet without a seam.
  const left = Math.round(startSeconds * pixelsPerSecond)
  // The end is rounded as a position, not as a length. At 10 pixels per second, a clip from 1.23
  // to 3.57 seconds has its edges at 12 and 36, and its neighbour also starts at 36. The width of
  // 23 leaves one pixel between them.
  const right = Math.round(
    (startSeconds + ticksToSeconds(itemDurationTicks(shown))) * pixelsPerSecond,
  )
  const width = Math.max(NARROWEST_PX, right - left - 1)
  const covered = Math.round(ticksToSeconds(props.coveredTicks) * pixelsPerSecond)
  // The start as it is seen during a move: an offset of 100 pixels at 50 pixels per second adds 2
  // seconds.
  const leftSeconds = startSeconds + (offset?.x ?? 0) / pixelsPerSecond
  const time = formatTimecode(startSeconds, startSeconds)
  const words = item.kind === 'text' ? item.text.value : undefined
  // The effect cover wins when this clip is the target of an effect, whatever is being dragged
  // over it.
  const overlay = takesEffect ? 'effect' : draggedOver

  return (
    <div
      role="button"
      tabIndex={0}
      aria-pressed={isSelected}
      aria-label={t(`native-editor:${NAMES[item.kind]}`, { time, words })}
      data-clip-id={item.id}
      data-selected={isSelected ? '' : undefined}
      data-locked={locked ? '' : undefined}
      title={missing.title(item.id)}
      className={cn(
        'group/clip absolute inset-y-0 overflow-clip rounded-medium text-white focus-visible:z-11 focus-visible:outline-3 focus-visible:outline-focus',
        isBlank ? 'bg-error-container text-on-error-container' : FILLS[item.kind],
        !locked && 'cursor-grab',
        offset && 'z-20 opacity-70 shadow-medium',
        held?.kind === 'trim' && 'opacity-80',
      )}
      style={
        {
          left,
          width,
          '--covered': `${covered}px`,
          translate: offset && `${Math.round(offset.x)}px ${Math.round(offset.y)}px`,
        } as CSSProperties
      }
      onPointerDown={(event) => pressClip(event, item.id, locked)}
      onKeyDown={(event) => pickWithEnter(event, item)}
      onDoubleClick={() => item.kind === 'text' && host.run(() => host.editText(item.id))}
      onContextMenu={(event) => {
        // Keeps the browser's own menu away, and keeps the event from handlers further up, which
        // could otherwise put another menu in place of this one.
        event.preventDefault()
        event.stopPropagation()
        const options = clipMenuOptionsOf(host, item, isMainLayer, t)
        store.showContextMenu(event.clientX, event.clientY, options)
      }}
      {...dropHandlers}
    >
      <ClipContent item={shown} {...{ leftSeconds, isMainLayer, muted }} />
      <ClipMarks item={item} locked={locked} />
      {overlay && <DropOverlay kind={overlay} />}
      <div
        className={cn(
          'pointer-events-none absolute inset-0 rounded-[inherit] border border-white/12',
          item.kind === 'gif' && 'border-basic',
          isBlank && 'border-error',
          isSelected &&
            draggedOver !== 'media' &&
            'z-2 border-2 border-on-surface ring-1 ring-surface/70 ring-inset',
        )}
      />
      {!locked && !offset && item.kind !== 'audio' && (
        <>
          <TrimHandle clipId={item.id} edge="start" isHeld={held !== undefined} />
          <TrimHandle clipId={item.id} edge="end" isHeld={held !== undefined} />
        </>
      )}
    </div>
  )
})
