/*
 * Measures what it costs to bring a decoded frame into a texture through copyFrame, straight from
 * the frame and by way of its RGBA bytes, each against a bare texImage2D. One frame is decoded
 * beforehand and shared by all variants, so decoding stays out of the timings. All of them draw on
 * the compositor's own context, which is released with the frame after the last round.
 */
import {
  copyFrame,
  createCompositor,
  destroyCompositor,
} from '../../packages/engine/engine/src/compositor/index.ts'
import type { FramePicture } from '../../packages/engine/engine/src/compositor/index.ts'
import { samplesForFrames, videoDecoderConfig } from '../../packages/engine/engine/src/index.ts'
import { compare } from './comparing.page.ts'
import { openVideo } from './decoding.page.ts'
import type { Plan } from './plan.page.ts'

const COPIES = 20

const firstFrameOf = async (url: string): Promise<VideoFrame> => {
  const asset = await openVideo(url)
  // The range 0 to 0 asks for the first frame alone; offset and size then cut its encoded bytes
  // out of the fetched file.
  const [sample] = samplesForFrames(asset, 0, 0)
  const data = new Uint8Array(await (await fetch(url)).arrayBuffer(), sample!.offset, sample!.size)
  const { promise: frame, resolve, reject } = Promise.withResolvers<VideoFrame>()
  const decoder = new VideoDecoder({ output: resolve, error: reject })
  decoder.configure(videoDecoderConfig(asset, 'latency'))
  decoder.decode(new EncodedVideoChunk({ type: 'key', timestamp: 0, data }))
  // Flushing makes the decoder give out a frame it still holds; closing before that would drop the
  // work and leave the promise pending.
  await decoder.flush()
  decoder.close()
  return frame
}

export const measureCopying = async ({ urls }: Plan): Promise<string[]> => {
  const frame = await firstFrameOf(urls.minute!)
  const { displayWidth: width, displayHeight: height } = frame
  const compositor = createCompositor(new OffscreenCanvas(1, 1))
  const { gl } = compositor
  /** Only a read waits for all that was asked of the renderer. */
  const repeated = (copy: () => unknown) => async (): Promise<void> => {
    // The await serves synchronous and asynchronous copies alike. One read follows 20 copies, so
    // its own cost is spread over them.
    for (let count = 0; count < COPIES; count += 1) await copy()
    gl.readPixels(0, 0, 1, 1, gl.RGBA, gl.UNSIGNED_BYTE, new Uint8Array(4))
  }
  const bare = repeated(() => {
    const texture = gl.createTexture()
    gl.bindTexture(gl.TEXTURE_2D, texture)
    gl.texImage2D(gl.TEXTURE_2D, 0, gl.RGBA8, gl.RGBA, gl.UNSIGNED_BYTE, frame)
    gl.deleteTexture(texture)
  })
  // Each copy is closed at once, so that 20 of them are never held open together.
  const copy = (colour: FramePicture): void =>
    copyFrame(compositor, { colour }, [{ width, height }])[0]!.close()
  // Allocated once outside the timed work; each copy overwrites it.
  const image = new ImageData(width, height)
  const asFrame = repeated(() => copy(frame))
  const asBytes = repeated(async () => {
    await frame.copyTo(image.data, { format: 'RGBA' })
    copy({ image, displayWidth: width, displayHeight: height, rotation: 0, flip: false })
  })
  const lines = [
    await compare('A 720p frame into a texture, against a bare upload', asFrame, bare, 7),
    await compare('The same by way of its bytes', asBytes, bare, 7),
  ]
  frame.close()
  destroyCompositor(compositor)
  return lines
}
