/*
 * Gives a component one camera stream with its status, facing and zoom. The callbacks read the
 * held stream, which is current at once, while the state copy set by its change handler drives
 * rendering. A stream that arrives after a release is stopped and changes neither status nor
 * facing.
 */
import { useCallback, useEffect, useState } from 'react'

import { reportError } from '../../../foundation/error-reporting/index.ts'
import { createHeldStream } from './held-stream.ts'
import { type DeviceIssue, deviceIssueOf } from './permissions.ts'
import { type Facing, openCamera, zoomRangeOf } from './streams.ts'

export type CameraStatus = 'idle' | 'requesting' | 'ready' | 'unsupported' | DeviceIssue

type Zoom = { zoom?: number }

export function useCameraStream(open = openCamera) {
  const [stream, setStream] = useState<MediaStream>()
  const [status, setStatus] = useState<CameraStatus>('idle')
  const [facing, setFacing] = useState<Facing>('user')
  const [held] = useState(() => createHeldStream(setStream))
  useEffect(() => held.release, [held])

  const start = useCallback(async (): Promise<void> => {
    if (!navigator.mediaDevices) return setStatus('unsupported')
    // A track that ended by itself, as when the camera is unplugged, would otherwise still count
    // as held and block reopening.
    if (held.get()?.getVideoTracks()[0]?.readyState === 'ended') held.release()
    if (held.get()) return setStatus('ready')
    setStatus('requesting')
    try {
      if (await held.acquire(() => open(facing))) setStatus('ready')
    } catch (error) {
      // Of two overlapping starts one can fail while the other already holds a stream, and that
      // camera must stay ready.
      if (!held.get()) setStatus(deviceIssueOf(error))
    }
  }, [held, open, facing])

  const flip = useCallback(async (): Promise<void> => {
    const other = facing === 'user' ? 'environment' : 'user'
    // Many devices cannot have both cameras open.
    held.release()
    try {
      if (await held.acquire(() => open(other))) setFacing(other)
    } catch (error) {
      reportError({ error, tags: { camera: 'flip' } })
      // `facing` still names the camera from before, as it changes only on success. The status
      // changes only if this one fails to open too.
      await held.acquire(() => open(facing)).catch((issue) => setStatus(deviceIssueOf(issue)))
    }
  }, [held, open, facing])

  const stop = useCallback((): void => {
    held.release()
    setStatus('idle')
  }, [held])

  const setZoom = useCallback((zoom: number) => applyZoom(held.get(), zoom), [held])
  const currentZoom = useCallback(() => zoomOf(held.get()), [held])
  const zoomRange = zoomRangeOf(stream)
  return { stream, status, facing, start, flip, stop, zoomRange, setZoom, currentZoom }
}

function applyZoom(stream: MediaStream | undefined, wanted: number): void {
  const range = zoomRangeOf(stream)
  if (!range) return
  // In a range of 1 to 5, a wish of 8 becomes 5 and 0.5 becomes 1.
  const zoom: MediaTrackConstraintSet & Zoom = {
    zoom: Math.min(range.max, Math.max(range.min, wanted)),
  }
  stream
    ?.getVideoTracks()[0]
    ?.applyConstraints({ advanced: [zoom] })
    .catch((error: unknown) => reportError({ error, tags: { camera: 'zoom' } }))
}

function zoomOf(stream: MediaStream | undefined): number {
  const settings: (MediaTrackSettings & Zoom) | undefined = stream
    ?.getVideoTracks()[0]
    ?.getSettings()
  return settings?.zoom ?? zoomRangeOf(stream)?.min ?? 1
}
