/*
 * Owns the camera and microphone tracks and keeps a canvas filled with the current picture for
 * recording. Opening and flipping both go through `film`, which swaps tracks inside one long-lived
 * stream, and the copy loop draws each new preview frame. Because the canvas stays the same
 * throughout, the recorder has a steady source. `close` ends the loop and the tracks for good.
 */
import {
  type Facing,
  logRefusal,
  MOBILE_CAMERA_CONSTRAINTS,
  stopTracks,
  zoomRangeOf,
} from '../../features/capture/index.ts'

const MOBILE_ZOOM = { min: 1, max: 3 }

export type GetUserMedia = (wish: MediaStreamConstraints) => Promise<MediaStream>

export type PhoneCamera = ReturnType<typeof createPhoneCamera>

/** Plays a camera in the preview and copies it, mirrored as it is seen, to the recorded canvas. */
export function createPhoneCamera(preview: HTMLVideoElement, getUserMedia: GetUserMedia) {
  const canvas = Object.assign(document.createElement('canvas'), { width: 0, height: 0 })
  const context = canvas.getContext('2d', { alpha: false })!
  const stream = new MediaStream()
  let facing: Facing = 'user'
  let isClosed = false
  let onLost = () => {}

  let frame = preview.requestVideoFrameCallback(function copy() {
    // Requested before anything else, so the early return below does not end the loop.
    frame = preview.requestVideoFrameCallback(copy)
    const { videoWidth: width, videoHeight: height } = preview
    if (width === 0) return
    // Assigning a size clears a canvas even when the value is unchanged, so it happens only on a
    // real change.
    if (canvas.width !== width || canvas.height !== height) Object.assign(canvas, { width, height })
    // Maps x to width - x: at a width of 160, the left edge 0 is drawn at 160.
    if (facing === 'user') context.setTransform(-1, 0, 0, 1, width, 0)
    else context.resetTransform()
    context.drawImage(preview, 0, 0)
  })

  async function film(next: Facing, wish: MediaStreamConstraints): Promise<void> {
    const opened = await getUserMedia(wish)
    // Closing may happen while the permission prompt is open; the late stream is then switched
    // off.
    if (isClosed || opened.getVideoTracks().length === 0) return stopTracks(opened)
    // A flip asks for video alone, so only the video track is replaced and the microphone goes on.
    // The stop below fires no `ended` event and is not taken for a loss.
    const kinds = new Set(opened.getTracks().map(({ kind }) => kind))
    for (const track of stream.getTracks().filter(({ kind }) => kinds.has(kind))) {
      track.stop()
      stream.removeTrack(track)
    }
    for (const track of opened.getTracks()) {
      stream.addTrack(track)
      track.addEventListener('ended', () => onLost())
    }
    facing = next
    preview.srcObject = new MediaStream(stream.getVideoTracks())
    preview.play().catch(logRefusal)
  }

  return {
    canvas,
    facing: () => facing,
    sound: () => stream.getAudioTracks(),
    /** Called when the camera or the microphone is unplugged or taken away. */
    whenLost: (listener: () => void) => void (onLost = listener),
    open: () =>
      film('user', { video: { ...MOBILE_CAMERA_CONSTRAINTS, facingMode: 'user' }, audio: true }),
    flip(): Promise<void> {
      const other = facing === 'user' ? 'environment' : 'user'
      return film(other, { video: { ...MOBILE_CAMERA_CONSTRAINTS, facingMode: { exact: other } } })
    },
    /** Answers the zoom that the camera was asked for. */
    zoomTo(wanted: number): number {
      const range = zoomRangeOf(stream)
      if (!range) return 1
      // With a camera range of 0.5 to 8, a wish of 5 gives 3 and a wish of 0.5 gives 1.
      const zoom = Math.max(
        MOBILE_ZOOM.min,
        range.min,
        Math.min(wanted, MOBILE_ZOOM.max, range.max),
      )
      const advanced = [{ zoom } as MediaTrackConstraintSet]
      stream.getVideoTracks()[0]?.applyConstraints({ advanced }).catch(logRefusal)
      return zoom
    },
    close(): void {
      isClosed = true
      preview.cancelVideoFrameCallback(frame)
      stopTracks(stream)
    },
  }
}
