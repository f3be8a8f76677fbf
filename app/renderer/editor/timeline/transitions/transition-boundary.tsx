/*
 * Draws what sits on the cut at the end of a clip and handles the pointer there.
 * TransitionBoundary works out the cut's pixel position and picks one face: a drop zone while a
 * preset is dragged, a box when the clip has an outgoing transition, or else a button that offers
 * to add one. The box and the button both lead to openTransition. Resizing keeps the stored
 * transition as its base, drafts each accepted length while the pointer moves, and applies the
 * last one on release.
 */
import { ticksToSeconds, type Transition, type VisualClip } from '@kavrix/editor-document'
import { BlendIcon, PlusIcon } from 'lucide-react'
import { type DragEvent, memo, type PointerEvent, useState } from 'react'
import { useTranslation } from 'react-i18next'

import { cn, Tooltip, TooltipContent, TooltipTrigger } from '../../../design-system/index.ts'
import type { EditorHost } from '../../host/index.ts'
import {
  claimDrag,
  hasLeft,
  transitionPresetDragType,
  usePointerGesture,
  useTimeline,
} from '../state/index.ts'
import { resizeTransition, shareTransitionLength, transitionOf } from './resize-transition.ts'
import { useTransitionDragActive } from './transition-drag.ts'

/**
 * The clip is the one before the cut, and cutX is the cut's position in whole pixels; each face
 * offsets itself from it.
 */
type FaceProps = { clipId: string; cutX: number }

/**
 * The selection names the clip before the cut, not a transition, so this also works from Opener,
 * where the clip has no transition yet.
 */
function openTransition(host: EditorHost, clipId: string): void {
  host.select({ kind: 'transition', clipId })
  host.run(() => host.openPanel('transitions'))
}

/**
 * The zone is 32 pixels wide, hence the 16 taken off cutX to centre it on the cut.
 */
function DropZone({ clipId, cutX }: FaceProps) {
  const { host, presets } = useTimeline()
  const [isHovered, setHovered] = useState(false)
  // Serves both dragenter and dragover, so the highlight returns on the next dragover if a leave
  // has cleared it.
  function hover(event: DragEvent): void {
    claimDrag(event)
    setHovered(true)
  }
  return (
    <div
      data-transition-boundary="true"
      data-transition-drop-zone="true"
      className={cn(
        'absolute inset-y-0 z-10 w-8 rounded-medium border border-dashed border-white transition-colors duration-100',
        isHovered ? 'border-2 bg-main-solid/90' : 'bg-main-solid/50',
      )}
      style={{ left: cutX - 16 }}
      onDragEnter={hover}
      onDragOver={hover}
      onDragLeave={(event) => hasLeft(event) && setHovered(false)}
      onDrop={(event) => {
        claimDrag(event)
        // A drop is not followed by a dragleave, so the highlight has to be cleared here.
        setHovered(false)
        // The browser reveals the dragged data only in the drop event; before that, just its types
        // can be read.
        presets?.dropTransition(host, event.dataTransfer.getData(transitionPresetDragType), clipId)
      }}
    />
  )
}

/** At the top of the cut: its middle is where a hand reaches for the trim handles. */
function Opener({ clipId, cutX }: FaceProps) {
  const { t } = useTranslation('editor')
  const { host } = useTimeline()
  const label = t('transition_sidebar.add_transition')
  return (
    <Tooltip delay={300}>
      <TooltipTrigger
        type="button"
        tabIndex={-1}
        data-transition-boundary="true"
        aria-label={label}
        className="group/opener absolute -top-1 z-10 h-[calc(30%+4px)] w-2.5 cursor-pointer"
        style={{ left: cutX - 5 }}
        onClick={() => openTransition(host, clipId)}
      >
        <PlusIcon className="pointer-events-none absolute top-1/2 left-1/2 size-4.5 max-w-none -translate-1/2 rounded-full bg-main-solid stroke-3 p-0.75 text-white opacity-0 shadow-small ring-1 ring-white transition-opacity duration-100 group-hover/opener:opacity-100" />
      </TooltipTrigger>
      <TooltipContent sideOffset={4}>{label}</TooltipContent>
    </Tooltip>
  )
}

/**
 * Holds the length shown during a drag apart from the stored one, so the box can follow the
 * pointer before anything is applied.
 */
function useTransitionResize(clipId: string, stored: Transition) {
  const { host, pixelsPerSecond, presets } = useTimeline()
  const startGesture = usePointerGesture()
  const [live, setLive] = useState<Transition>()

  function startResize(press: PointerEvent, side: 'in' | 'out'): void {
    // Only the main button resizes; a right or middle press starts no gesture.
    if (press.button !== 0) return
    const fromX = press.clientX
    // Stays undefined until one length has been accepted, which is how onRelease tells a plain
    // press from a resize.
    let halfSeconds: number | undefined
    startGesture(press, {
      cursor: 'ew-resize',
      onMove({ clientX }) {
        // Measured from the press, not from the last move, so rounding cannot add up. At 100
        // pixels per second, 25 pixels to the right is 0.25 s: an out half of 0.5 s grows to 0.75
        // s, while an in half of 0.5 s shrinks to 0.25 s.
        const travel = (clientX - fromX) / pixelsPerSecond
        const wanted =
          side === 'out'
            ? ticksToSeconds(stored.afterTicks) + travel
            : ticksToSeconds(stored.beforeTicks) - travel
        try {
          // When this throws, the three steps below are skipped together, so the draft, the box
          // and the remembered length all stay at the last length that fitted.
          const project = resizeTransition(host.project, clipId, stored, wanted)
          host.draft(() => ({ project, dropped: [] }))
          // Read back from the resized project, so the box shows the transition as resized and not
          // the raw pointer distance.
          setLive(transitionOf(project, clipId))
          halfSeconds = wanted
        } catch {
          // The cut has no room for this length; the one before it stands.
        }
      },
      onEnd() {
        // Without a live value the box falls back to the stored transition.
        setLive(undefined)
        host.run(() => host.draft())
      },
      onRelease() {
        const half = halfSeconds
        if (half === undefined) return
        host.run(() =>
          host.apply((project) => {
            // Worked out again on the project that apply hands in, from the remembered length, so
            // the drafted project itself is not what gets applied.
            const resized = resizeTransition(project, clipId, stored, half)
            // Without presets this is undefined, and only this clip's transition changes.
            const isForAll = presets?.isTransitionApplyToAll()
            return {
              project: isForAll ? shareTransitionLength(resized, clipId) : resized,
              dropped: [],
            }
          }),
        )
      },
    })
  }
  return { shown: live ?? stored, startResize }
}

/**
 * The resize handles exist only while the transition is selected, so a click on the box has to
 * come before a resize.
 */
function TransitionBox({ clipId, cutX, transition }: FaceProps & { transition: Transition }) {
  const { t } = useTranslation('editor')
  const { host, pixelsPerSecond } = useTimeline()
  const { shown, startResize } = useTransitionResize(clipId, transition)
  const isSelected = host.selection.kind === 'transition' && host.selection.clipId === clipId
  // However short, it stays large enough to be seen and hit.
  const widthOf = (ticks: number) => Math.max(7, ticksToSeconds(ticks) * pixelsPerSecond)
  // Also sets the left edge, so the cut stays where the two halves meet. The minimum holds for
  // each half: at 100 pixels per second, halves of 0.5 s and 0.02 s give 50 and 7 pixels, and the
  // box starts 50 pixels left of the cut.
  const before = widthOf(shown.beforeTicks)
  return (
    <div
      data-transition-boundary="true"
      className="absolute inset-y-[15%] z-10"
      style={{ left: cutX - before, width: before + widthOf(shown.afterTicks) }}
    >
      <button
        type="button"
        aria-label={t('timeline.edit_transition')}
        className={cn(
          'focus-ring grid size-full cursor-pointer place-content-center rounded-[5px] text-white ring-white transition-colors duration-100 ring-inset',
          isSelected
            ? 'bg-main-solid/90 ring-2'
            : 'bg-main-solid/70 ring-1 ring-white/50 hover:bg-main-solid/90',
        )}
        onClick={() => openTransition(host, clipId)}
      >
        <BlendIcon className="size-3" />
      </button>
      {isSelected &&
        (['in', 'out'] as const).map((side) => (
          <div
            key={side}
            data-transition-handle={side}
            className={cn(
              'absolute inset-y-0 grid w-2.5 cursor-ew-resize place-items-center',
              side === 'in' ? '-left-1' : '-right-1',
            )}
            onPointerDown={(event) => startResize(event, side)}
          >
            <span className="h-3/5 w-1 rounded-full bg-white ring-1 ring-black/30" />
          </div>
        ))}
    </div>
  )
}

/** What stands on the cut after a clip. */
export const TransitionBoundary = memo(function TransitionBoundary({ clip }: { clip: VisualClip }) {
  const { host, pixelsPerSecond, presets } = useTimeline()
  const isDragActive = useTransitionDragActive()
  // The clip's end, rounded to a whole pixel: a start of 2 s and a duration of 3 s at 50 pixels
  // per second put the cut at 250.
  const cutX = Math.round(ticksToSeconds(clip.startTicks + clip.durationTicks) * pixelsPerSecond)
  const face = { clipId: clip.id, cutX }
  // Comes before the check for a transition, so a cut that already has one can take a dropped
  // preset too.
  if (isDragActive && presets) return <DropZone {...face} />
  if (clip.transitionOut) return <TransitionBox {...face} transition={clip.transitionOut} />
  // Renders nothing when the transitions panel cannot be opened, as the button would lead nowhere.
  return host.canOpenPanel('transitions') && <Opener {...face} />
})
