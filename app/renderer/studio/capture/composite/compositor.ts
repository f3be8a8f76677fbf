import { createTickWorker } from '../../../features/capture/recording/index.ts'
import {
  fitContain,
  fitCover,
  type LayoutBoxes,
  type ProposalLayout,
  proposalLayoutRects,
} from './composite-layout.ts'

const COMPOSITE_WIDTH = 720
const COMPOSITE_HEIGHT = 1280
const COMPOSITE_FPS = 30
/** Nobody sees this picture between takes; it only has to be fresh when one begins. */
const RESTING_FPS = 2
const SHORTEST_REST_MS = 4
/** With one tick a frame, a draw that is a little too slow would cost every second frame. */
const TICKS_PER_FRAME = 8

type Sources = {
  camera: MediaStream
  screen: MediaStream | undefined
  layout: ProposalLayout
  isCameraMirrored: boolean
}

function createPlayingVideo(stream: MediaStream): HTMLVideoElement {
  const video = document.createElement('video')
  Object.assign(video, { muted: true, playsInline: true, srcObject: stream })
  // Refused only when the stream is taken away before its first frame.
  video.play().catch(() => {})
  return video
}

const hasFrame = (video: HTMLVideoElement) => video.readyState >= video.HAVE_CURRENT_DATA

function drawCamera(
  context: CanvasRenderingContext2D,
  video: HTMLVideoElement,
  { camera, shape }: LayoutBoxes,
  isMirrored: boolean,
): void {
  const { x, y, width, height } = camera
  const crop = fitCover(video.videoWidth, video.videoHeight, camera)
  context.save()
  if (shape === 'circle') {
    context.beginPath()
    context.arc(x + width / 2, y + height / 2, width / 2, 0, 2 * Math.PI)
    context.clip()
  }
  if (isMirrored) context.transform(-1, 0, 0, 1, 2 * x + width, 0)
  context.drawImage(video, crop.x, crop.y, crop.width, crop.height, x, y, width, height)
  context.restore()
}

/** Draws the portrait picture that takes are recorded from, with the camera's sound beside it. */
export function startCompositor({ camera, screen, layout, isCameraMirrored }: Sources) {
  const canvas = document.createElement('canvas')
  canvas.width = COMPOSITE_WIDTH
  canvas.height = COMPOSITE_HEIGHT
  // With an alpha channel the recorder would encode a second, useless picture for it.
  const context = canvas.getContext('2d', { alpha: false })!
  const cameraVideo = createPlayingVideo(camera)
  const screenVideo = screen && createPlayingVideo(screen)
  const boxes = proposalLayoutRects(layout, canvas.width, canvas.height, screen !== undefined)

  function draw(): void {
    context.fillRect(0, 0, canvas.width, canvas.height)
    if (boxes.screen && screenVideo && hasFrame(screenVideo)) {
      const box = fitContain(screenVideo.videoWidth, screenVideo.videoHeight, boxes.screen)
      context.drawImage(screenVideo, box.x, box.y, box.width, box.height)
    }
    if (hasFrame(cameraVideo)) drawCamera(context, cameraVideo, boxes, isCameraMirrored)
  }

  const ticks = createTickWorker()
  let frameMs = 1000 / RESTING_FPS
  let dueAt = 0
  ticks.addEventListener('message', () => {
    const startedAt = performance.now()
    // Ticks that piled up behind a slow frame are dropped, or the page would never answer again.
    if (startedAt < dueAt) return
    draw()
    const now = performance.now()
    const restsUntil = now + Math.max(SHORTEST_REST_MS, (now - startedAt) / 4)
    dueAt = Math.max(dueAt + frameMs, restsUntil)
  })

  function setRolling(isRolling: boolean): void {
    if (isRolling) draw()
    const fps = isRolling ? COMPOSITE_FPS : RESTING_FPS
    frameMs = 1000 / fps
    dueAt = performance.now()
    ticks.postMessage({ fps: fps * TICKS_PER_FRAME })
  }

  const stream = canvas.captureStream(COMPOSITE_FPS)
  for (const track of camera.getAudioTracks()) stream.addTrack(track)

  function stop(): void {
    ticks.postMessage({ fps: 0 })
    ticks.terminate()
    for (const track of stream.getVideoTracks()) track.stop()
    cameraVideo.srcObject = null
    if (screenVideo) screenVideo.srcObject = null
  }
  return { stream, setRolling, stop }
}

export type Compositor = ReturnType<typeof startCompositor>
