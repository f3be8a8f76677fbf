/*
 * Draws one caption phrase on the timeline and turns pointer input into actions on it. A press
 * that hardly moves reveals the phrase, while a longer one drags it or one of its edges. During a
 * drag only the local `live` span changes; the document is edited once, on release. A double click
 * swaps in the text box, and a right click selects the phrase before opening its menu.
 */
import { secondsToTicks, ticksToSeconds } from '@kavrix/editor-document'
import { memo, type PointerEvent, useLayoutEffect, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'

import { cn } from '../../../design-system/index.ts'
import { type TickSpan, usePointerGesture, useTimeline } from '../state/index.ts'
import type { LanePhrase } from './lane-phrases.ts'
import {
  draggedSpanOf,
  movePhrase,
  phraseMenuOptionsOf,
  revealPhrase,
  type SegmentGrip,
  selectPhrase,
} from './phrase-actions.tsx'
import { PhraseTextBox } from './phrase-text-box.tsx'

/**
 * Below this distance a press still counts as a click, so a slightly shaky hand does not retime
 * the phrase.
 */
const DRAG_FROM_PX = 3
const TEXT_FROM_PX = 24
const HANDLES_FROM_PX = 18

function useSegmentDrag(phrase: LanePhrase) {
  const { host, pixelsPerSecond } = useTimeline()
  const startGesture = usePointerGesture()
  const [live, setLive] = useState<TickSpan>()
  // The gesture's callbacks close over the phrase as it was at the press; this ref lets them
  // compare it with the one rendered now.
  const shown = useRef(phrase)
  // It has no dependency list, so the ref is renewed after each commit, before the browser paints.
  useLayoutEffect(() => {
    shown.current = phrase
  })
  function startDrag(press: PointerEvent, grip: SegmentGrip): void {
    if (press.button !== 0) return
    // The edge handles sit inside the segment, so without this a press on one would also start a
    // `move` drag.
    press.stopPropagation()
    const fromX = press.clientX
    let span: TickSpan | undefined
    // When the phrase is deleted in the hand, the next one takes its place here.
    const isHeld = () =>
      shown.current.text === phrase.text && shown.current.startTicks === phrase.startTicks
    startGesture(press, {
      cursor: grip === 'move' ? 'grabbing' : 'ew-resize',
      onMove({ clientX }) {
        // Once a span exists the threshold no longer applies, so the phrase can be dragged back to
        // its origin without the gesture becoming a click.
        if (!span && Math.abs(clientX - fromX) < DRAG_FROM_PX) return
        span = draggedSpanOf(phrase, grip, secondsToTicks((clientX - fromX) / pixelsPerSecond))
        // If another phrase has taken over this component, the span belongs to the old one and
        // must not be drawn.
        setLive(isHeld() ? span : undefined)
      },
      onEnd: () => setLive(undefined),
      onRelease() {
        // An edit now would apply the old phrase's word indexes to words that have shifted.
        if (!isHeld()) return
        if (span) movePhrase(host, phrase, span)
        else revealPhrase(host, phrase)
      },
    })
  }
  return { live, startDrag }
}

type CaptionSegmentProps = { phrase: LanePhrase; isActive: boolean; isSelected: boolean }

/**
 * `memo` helps because `lanePhrasesOf` returns the same phrase objects while its inputs are
 * unchanged.
 */
export const CaptionSegment = memo(function CaptionSegment(props: CaptionSegmentProps) {
  const { phrase, isActive, isSelected } = props
  const { t } = useTranslation('native-editor')
  const { host, store, pixelsPerSecond } = useTimeline()
  const { live, startDrag } = useSegmentDrag(phrase)
  const [isEditing, setEditing] = useState(false)
  const xOf = (ticks: number) => Math.round(ticksToSeconds(ticks) * pixelsPerSecond)
  // Leaves one pixel free on each side. At 100 pixels per second a phrase from 1 to 3 s gets left
  // 101 and width 300 − 101 − 1 = 198, so it ends at 299.
  const left = xOf(live?.fromTicks ?? phrase.startTicks) + 1
  const width = Math.max(2, xOf(live?.toTicks ?? phrase.endTicks) - left - 1)
  // Uses the stored length and not the live one, so a handle does not vanish while it is shrinking
  // the phrase.
  const hasHandles = !isEditing && xOf(phrase.endTicks - phrase.startTicks) >= HANDLES_FROM_PX
  return (
    <div
      data-caption-segment={phrase.key}
      title={phrase.text}
      className={cn(
        'group/segment absolute inset-y-0 flex cursor-grab items-center rounded-medium text-small font-medium ring-inset',
        isActive
          ? 'bg-main-solid text-white'
          : 'bg-main-container text-on-main-container hover:bg-main-container-hovered',
        isSelected ? 'ring-2 ring-on-surface' : 'ring-1 ring-main/20',
        live && 'z-10 opacity-85',
        isEditing && 'z-10',
      )}
      style={{ left, width }}
      onPointerDown={(event) => !isEditing && startDrag(event, 'move')}
      onDoubleClick={() => setEditing(true)}
      onContextMenu={(event) => {
        // While text is being edited, the browser's own menu stays available.
        if (isEditing) return
        event.preventDefault()
        event.stopPropagation()
        selectPhrase(host, phrase)
        store.showContextMenu(event.clientX, event.clientY, phraseMenuOptionsOf(host, phrase, t))
      }}
    >
      {width >= TEXT_FROM_PX && <span className="sticky left-0 truncate px-2">{phrase.text}</span>}
      {hasHandles &&
        (['start', 'end'] as const).map((grip) => (
          <div
            key={grip}
            data-caption-handle={grip}
            className={cn(
              'absolute inset-y-0 w-1.5 cursor-ew-resize bg-on-surface opacity-0 transition-opacity duration-100 group-hover/segment:opacity-100',
              grip === 'start' ? 'left-0 rounded-l-medium' : 'right-0 rounded-r-medium',
            )}
            onPointerDown={(event) => startDrag(event, grip)}
          />
        ))}
      {isEditing && <PhraseTextBox phrase={phrase} onClose={() => setEditing(false)} />}
    </div>
  )
})
