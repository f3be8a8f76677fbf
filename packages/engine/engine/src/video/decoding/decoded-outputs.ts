import type { FramePicture, FramePixels, Size } from '../../compositor/index.ts'
import type { CopyFrame } from '../state/frame-copies.ts'
import type { DecodedOutput } from './decoder-handle.ts'

type OrientedFrame = VideoFrame & { rotation?: number; flip?: boolean }

/** Each read overwrites the last: frames are too large to leave one to the collector every time. */
const createPixelReader = (): ((frame: OrientedFrame) => Promise<FramePixels>) => {
  let image: ImageData | undefined
  return async (frame) => {
    const { displayWidth, displayHeight, rotation = 0, flip = false } = frame
    const { width, height } = frame.visibleRect!
    if (image?.width !== width || image.height !== height) image = new ImageData(width, height)
    await frame.copyTo(image.data, { format: 'RGBA' })
    return { image, displayWidth, displayHeight, rotation, flip }
  }
}

/** Wraps the frames of one decoder; an output that was read must be copied before the next is. */
export const createDecodedOutputs = (
  copyFrame: CopyFrame,
  video: Size,
): ((colour: VideoFrame, alpha?: VideoFrame) => DecodedOutput) => {
  const readColour = createPixelReader()
  const readAlpha = createPixelReader()
  return (colour, alpha) => {
    let source: { colour: FramePicture; alpha?: FramePicture } = { colour, alpha }
    const close = (): void => {
      colour.close()
      alpha?.close()
    }
    return {
      timestamp: colour.timestamp,
      async readPixels() {
        try {
          source = { colour: await readColour(colour), alpha: alpha && (await readAlpha(alpha)) }
        } catch {
          // A frame that the platform will not convert is uploaded as it is, only more slowly.
        }
      },
      copy(copies) {
        try {
          return copyFrame({ ...source, video }, copies)
        } finally {
          close()
        }
      },
      close,
    }
  }
}
