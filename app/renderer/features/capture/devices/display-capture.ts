/*
 * Asks for a screen to capture and tunes its video track. A refused picker fails for the caller,
 * while refusals of the extras are only logged and the stream stays usable.
 */
import { domainLogger } from '../../../foundation/api/index.ts'
import { TUNED_SCREEN_CONSTRAINTS } from './capture-settings.ts'

type CaptureController = { setFocusBehavior: (behavior: 'no-focus-change') => void }

/**
 * Not every browser has this class; without it the request goes out with no controller.
 */
const platform = globalThis as { CaptureController?: new () => CaptureController }

export function logRefusal(error: unknown): void {
  domainLogger.debug(`A best-effort media capture call failed: ${String(error)}`)
}

export async function requestDisplayCapture(
  video: MediaTrackConstraints,
  audio = false,
): Promise<MediaStream> {
  const controller = platform.CaptureController && new platform.CaptureController()
  // Without a surface the picker opens on its list of tabs, which is empty in an application.
  const request = { video: { displaySurface: 'monitor', ...video }, audio, controller }
  const stream = await navigator.mediaDevices.getDisplayMedia(request)
  try {
    // Has to follow at once when the stream arrives, as browsers refuse a late call.
    controller?.setFocusBehavior('no-focus-change')
  } catch (error) {
    logRefusal(error)
  }
  return stream
}

export async function tuneScreenTrack(stream: MediaStream): Promise<void> {
  const [track] = stream.getVideoTracks()
  if (!track) return
  // Tells encoders to favour smooth movement over fine detail.
  track.contentHint = 'motion'
  await track.applyConstraints(TUNED_SCREEN_CONSTRAINTS).catch(logRefusal)
}
