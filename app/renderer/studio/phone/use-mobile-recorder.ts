/*
 * Ties the phone recorder to React: it creates camera and recorder for a mounted preview, mirrors
 * their state, and turns finished scenes into files for the host. The state flows from the
 * recorder through `onChange` into the returned object, to which a few derived values are added.
 * While there is content, leaving the page is guarded and the host is told.
 */
import { useEffect, useEffectEvent, useState } from 'react'
import { useTranslation } from 'react-i18next'

import { showToast } from '../../design-system/index.ts'
import { recordingExtensionOf } from '../../features/capture/index.ts'
import { bytesToMegabytes, registerRecordedDuration } from '../../features/uploads/index.ts'
import type { TrackedEvent } from '../../foundation/analytics/index.ts'
import { reportError } from '../../foundation/error-reporting/index.ts'
import { useBeforeUnloadGuard } from '../../shell/use-before-unload-guard.ts'
import {
  createMobileRecorder,
  type MobileRecorder,
  type MobileScene,
  OPENING_STATE,
} from './mobile-recorder.ts'
import { createPhoneCamera } from './phone-camera.ts'

export type MobileRecorderHost = {
  onClose: () => void
  onRecordingFile: (file: File, trim: undefined, source: 'webcam') => void | Promise<void>
  /** Takes all scenes together, in place of `onRecordingFile`. */
  onRecordingFiles?: (files: File[], source: 'webcam') => void | Promise<void>
  prompterText: string
  onPrompterTextChange: (text: string) => void
  onTrack?: (event: TrackedEvent) => void
  /** True from the first countdown until everything is deleted. */
  onHasContentChange: (hasContent: boolean) => void
}

export type MobileRecording = ReturnType<typeof useMobileRecorder>

async function deliver(scenes: MobileScene[], host: MobileRecorderHost): Promise<void> {
  // Taken once for the whole recording; the index keeps the names of its files apart.
  const finishedAt = Date.now()
  const files = scenes.map(({ blob, mimeType, durationMs }, index) => {
    const name = `recording-${finishedAt}-${index}.${recordingExtensionOf(mimeType)}`
    const file = new File([blob], name, { type: mimeType })
    // Registered before the host receives the file, so the measured length can be looked up from
    // then on.
    registerRecordedDuration(file, durationMs)
    host.onTrack?.({
      eventName: 'media_added',
      payload: {
        media_source: 'webcam',
        source_duration_ms: durationMs,
        file_size_in_mb: bytesToMegabytes(file.size),
      },
    })
    return file
  })
  // Without a handler for several files they are passed on one at a time, in scene order. The host
  // closes after the last has been taken; a rejection leaves it open.
  if (host.onRecordingFiles) await host.onRecordingFiles(files, 'webcam')
  else for (const file of files) await host.onRecordingFile(file, undefined, 'webcam')
  host.onClose()
}

export function useMobileRecorder(preview: HTMLVideoElement | null, host: MobileRecorderHost) {
  const { t } = useTranslation('studio')
  const [state, setState] = useState(OPENING_STATE)
  const [recorder, setRecorder] = useState<MobileRecorder>()
  // An effect event reads the latest `host` and is no dependency of the effect below. Otherwise a
  // new host object would dispose the recorder and its scenes in mid-recording.
  const onFinished = useEffectEvent((scenes: MobileScene[]) => deliver(scenes, host))
  const onStartFailure = useEffectEvent((error: unknown) => {
    reportError({ error })
    showToast({ title: t('record_overlay.start_failed'), status: 'error' })
  })
  const onCameraGone = useEffectEvent((issue: 'denied' | 'unavailable') =>
    showToast({ title: t(`record_overlay.camera_issue.${issue}`), status: 'error' }),
  )
  useEffect(() => {
    if (!preview) return
    const camera = createPhoneCamera(preview, (wish) => navigator.mediaDevices.getUserMedia(wish))
    const created = createMobileRecorder({
      camera,
      onChange: setState,
      onFinished,
      onStartFailure,
      onCameraGone,
    })
    // oxlint-disable-next-line react/set-state-in-effect -- the recorder lives as long as its camera
    setRecorder(created)
    // Passed on as the cleanup without a call, which works because `dispose` does not use `this`.
    return created.dispose
  }, [preview])

  const { isRecording, scenes, countdown, elapsed } = state
  const isEffectivelyIdle = !isRecording && scenes.length === 0
  // The countdown counts as well, so the guard is already up before the first scene runs.
  const hasContent = !isEffectivelyIdle || countdown !== null
  const { onHasContentChange } = host
  useBeforeUnloadGuard(hasContent)
  useEffect(() => {
    onHasContentChange(hasContent)
    // Tells the host that nothing is left when the recorder unmounts.
    return () => onHasContentChange(false)
  }, [hasContent, onHasContentChange])

  // Adds up milliseconds before rounding down: scenes of 4600 and 3700 ms give 8 seconds, where
  // rounding each down would give 7. With 2 seconds of a running scene the total is 10.
  const recordedMs = scenes.reduce((sum, { durationMs }) => sum + durationMs, 0)
  return {
    ...state,
    recorder,
    isEffectivelyIdle,
    isPaused: !isRecording && scenes.length > 0,
    recordingTime: Math.floor(recordedMs / 1000) + elapsed,
  }
}
