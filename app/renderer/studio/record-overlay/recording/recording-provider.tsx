/*
 * Owns the state of a recording session and offers it through the context. Choices flow into the
 * recorder as options; its events flow back as handed-on files, toasts and the closing of the
 * overlay. The recorder's phase also decides whether the owner and the unload guard are told that
 * there is content to lose.
 */
import { type ReactNode, useEffect, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'

import { showToast } from '../../../design-system/index.ts'
import { reportError } from '../../../foundation/error-reporting/index.ts'
import { useBeforeUnloadGuard } from '../../../shell/use-before-unload-guard.ts'
import type { Orientation, RecorderLayout } from '../geometry/index.ts'
import {
  NO_BACKGROUND,
  type PendingSegment,
  type RecorderBackground,
  type RecordMode,
  useCanvasRecorder,
} from '../recorder/index.ts'
import { automaticLayoutOf, type SourceFlags } from './automatic-layout.ts'
import { RecordingContext } from './recording-context.ts'
import { handOnSegment, type RecordingHandlers } from './recording-files.ts'
import { type RewindTrim, useRewindClip } from './use-rewind.ts'

type RecordingProviderProps = RecordingHandlers & {
  mode: RecordMode
  orientation: Orientation
  onHasContentChange: (hasContent: boolean) => void
  children: ReactNode
}

function useChoices(mode: RecordMode) {
  const [selectedLayout, setSelectedLayout] = useState<RecorderLayout>(
    mode === 'screen_cam' ? 'pip_br' : 'solo_full',
  )
  const [swapped, setSwapped] = useState(false)
  const [background, setBackground] = useState<RecorderBackground>(NO_BACKGROUND)
  const [prompterOpen, setPrompterOpen] = useState(false)
  const [showDiscardConfirm, setShowDiscardConfirm] = useState(false)
  // Frees an image background's object URL once another background replaces it or the provider
  // unmounts. The URL therefore belongs to this state and must not be used elsewhere after that.
  useEffect(() => {
    if (background.type === 'image') return () => URL.revokeObjectURL(background.url)
  }, [background])
  return {
    selectedLayout,
    setSelectedLayout,
    swapped,
    setSwapped,
    background,
    setBackground,
    prompterOpen,
    setPrompterOpen,
    showDiscardConfirm,
    setShowDiscardConfirm,
  }
}

export function RecordingProvider({
  onHasContentChange,
  children,
  ...props
}: RecordingProviderProps) {
  const { t } = useTranslation('studio')
  const { mode, orientation } = props
  const choices = useChoices(mode)
  // A ref, since the trim is only read when a segment is handed on and changes nothing on screen.
  const trim = useRef<RewindTrim>(undefined)

  // Uses rec, which is declared below; that works because recorder events come after the render
  // has assigned it. The trim is cleared afterwards so that it can't stick to the next segment.
  function handOn(segment: PendingSegment): void {
    handOnSegment(segment, { recordingTime: rec?.recordingTime ?? 0, trim: trim.current }, props)
    trim.current = undefined
  }

  const rec = useCanvasRecorder({
    mode,
    orientation,
    devices: props.devices,
    layout: choices.selectedLayout,
    swapped: choices.swapped,
    background: choices.background,
    onSegmentComplete: handOn,
    onComplete(segment) {
      handOn(segment)
      props.onClose()
    },
    onStartFailure(error) {
      reportError({ error })
      showToast({ title: t('record_overlay.start_failed'), status: 'error' })
    },
    onCameraLost(goesOn) {
      showToast({
        status: 'alert',
        title: t('record_overlay.camera_lost'),
        description: t(`record_overlay.camera_lost_${goesOn ? 'goes_on' : 'paused'}`),
      })
    },
    onMicrophoneLost() {
      showToast({
        status: 'alert',
        title: t('record_overlay.microphone_lost'),
        description: t('record_overlay.microphone_lost_goes_on'),
      })
    },
  })
  const rewind = useRewindClip(rec?.pendingSegment?.blob, rec?.pendingSegmentDuration ?? 0)

  const hasContent = rec !== undefined && rec.phase !== 'setup'
  useBeforeUnloadGuard(hasContent)
  useEffect(() => {
    onHasContentChange(hasContent)
    // Also runs on unmount, so the owner isn't left believing that there is still content.
    return () => onHasContentChange(false)
  }, [hasContent, onHasContentChange])

  const [seen, setSeen] = useState<SourceFlags>({
    screenActive: false,
    camVisible: mode !== 'screen',
  })
  // Must stay below the hooks above, which have to run in the same order on each render.
  if (!rec) return null
  const { screenActive, camVisible } = rec
  // Sets state during render, so React renders again before the children see the old layout;
  // storing the new flags ends the loop. In screen_cam mode, the screen becoming active gives
  // 'pip_br'. In screen mode without a camera it gives undefined, and the chosen layout stays.
  if (screenActive !== seen.screenActive || camVisible !== seen.camVisible) {
    setSeen({ screenActive, camVisible })
    choices.setSelectedLayout(automaticLayoutOf(mode, seen, rec) ?? choices.selectedLayout)
  }

  const value = {
    ...props,
    ...choices,
    rec,
    rewindClip: rewind.clip,
    handleRewindClick: rewind.open,
    handleRewindClose: rewind.close,
    handleRewindSave(trimStart: number, duration: number, thumbnailUrl: string): void {
      // The dialog's save takes a moment, in which the segment may have been handed on.
      if (rec.getState().pendingSegment !== rec.pendingSegment || !rec.pendingSegment) return
      trim.current = { trimStart, duration, thumbnailUrl }
      rec.storeRewindTrim(duration)
    },
  }
  return <RecordingContext value={value}>{children}</RecordingContext>
}
