/*
 * Opens the camera together with its microphone, stops streams and reads how far a camera can
 * zoom.
 */
import { PROPOSAL_CAMERA_CONSTRAINTS, UNFILTERED_AUDIO } from './capture-settings.ts'

export type Facing = 'user' | 'environment'

export type ZoomRange = { min: number; max: number }

type Zoomable = MediaTrackCapabilities & { zoom?: ZoomRange }

export function openCamera(facing: Facing): Promise<MediaStream> {
  return navigator.mediaDevices.getUserMedia({
    video: { ...PROPOSAL_CAMERA_CONSTRAINTS, facingMode: facing },
    audio: UNFILTERED_AUDIO,
  })
}

export function stopTracks(stream: MediaStream | null | undefined): void {
  for (const track of stream?.getTracks() ?? []) track.stop()
}

export function zoomRangeOf(stream: MediaStream | null | undefined): ZoomRange | undefined {
  const capabilities: Zoomable | undefined = stream?.getVideoTracks()[0]?.getCapabilities()
  const zoom = capabilities?.zoom
  // A range whose ends meet, such as 1 to 1, leaves nothing to zoom, so it counts as none.
  return zoom && zoom.max > zoom.min ? { min: zoom.min, max: zoom.max } : undefined
}
