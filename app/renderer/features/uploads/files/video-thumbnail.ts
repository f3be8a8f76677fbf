/*
 * Draws one frame of a video onto a canvas and returns it as a JPEG data URL. The order of steps
 * matters: data must be loaded before the seek, and a frame presented before it is drawn. Each
 * wait has a limit of its own, the first failure ends the capture, and the element is released
 * either way.
 */
import { createSilentVideo, releaseVideo, videoEvent } from './video-element.ts'

const DEFAULT_SIDE = 720
const STEP_LIMIT_MS = 10_000
const JPEG_QUALITY = 0.7
const SEEK_TOLERANCE_SECONDS = 0.05

const loadFailure = () => new Error('Video load error')

/** A JPEG data URL of the frame at that time, cropped to the size. */
export async function captureVideoThumbnail(
  url: string,
  seconds: number,
  { width = DEFAULT_SIDE, height = DEFAULT_SIDE }: { width?: number; height?: number } = {},
): Promise<string> {
  const video = createSilentVideo('auto')
  // Only an element that is in the document has its frames presented.
  video.style.cssText = 'position:fixed;top:0;width:1px;height:1px;opacity:0;pointer-events:none'
  // Without this, a frame from another origin would taint the canvas and toDataURL would throw.
  if (!url.startsWith('blob:')) video.crossOrigin = 'anonymous'
  document.body.append(video)
  try {
    video.src = url
    await limited('load metadata', videoEvent(video, 'loadeddata', loadFailure))
    await limited(`seek to ${seconds}s`, seek(video, seconds))
    await limited('decode frame', presentFrame(video))
    const picture = drawCenteredFrame(video, width, height)
    if (!picture) throw new Error('Could not get canvas context')
    return picture
  } finally {
    releaseVideo(video)
  }
}

/** Empty when the element has no picture or nothing can be drawn. */
function drawCenteredFrame(video: HTMLVideoElement, width: number, height: number): string {
  const { videoWidth, videoHeight } = video
  if (!videoWidth || !videoHeight) return ''
  const canvas = Object.assign(document.createElement('canvas'), { width, height })
  const context = canvas.getContext('2d')
  if (!context) return ''
  // The largest area of the target's shape that fits in the frame. For 1920x1080 drawn to 720x720
  // the scale is 1.5, so the crop is 1080x1080, taken from left 420 and top 0.
  const scale = Math.min(videoWidth / width, videoHeight / height)
  const [cropWidth, cropHeight] = [width * scale, height * scale]
  const [left, top] = [(videoWidth - cropWidth) / 2, (videoHeight - cropHeight) / 2]
  context.drawImage(video, left, top, cropWidth, cropHeight, 0, 0, width, height)
  return canvas.toDataURL('image/jpeg', JPEG_QUALITY)
}

async function seek(video: HTMLVideoElement, seconds: number): Promise<void> {
  const isThere = Math.abs(video.currentTime - seconds) <= SEEK_TOLERANCE_SECONDS
  // Being at the right time is not enough: there must also be a frame to draw.
  if (isThere && video.readyState >= video.HAVE_CURRENT_DATA) return
  video.currentTime = seconds
  await videoEvent(video, 'seeked', loadFailure)
}

async function presentFrame(video: HTMLVideoElement): Promise<void> {
  // Playing from the very end would start over; a refusal leaves the current frame, which will do.
  const isPlaying =
    !video.ended &&
    (await video.play().then(
      () => true,
      () => false,
    ))
  if (!isPlaying) return
  // Whichever comes first will do; a video that ends before presenting another frame would
  // otherwise hold this up until the time limit.
  await new Promise((resolve) => {
    video.requestVideoFrameCallback(resolve)
    video.addEventListener('ended', resolve, { once: true })
  })
}

function limited(label: string, step: Promise<void>): Promise<void> {
  return new Promise((resolve, reject) => {
    const timeOut = () => reject(new Error(`Thumbnail capture timed out: ${label}`))
    const timer = setTimeout(timeOut, STEP_LIMIT_MS)
    // The step and the timer race; a promise settles once, so the later of the two changes
    // nothing.
    step
      .then(resolve, (cause: unknown) =>
        reject(cause instanceof Error ? cause : new Error('Thumbnail capture failed', { cause })),
      )
      .finally(() => clearTimeout(timer))
  })
}
