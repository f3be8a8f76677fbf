import {
  type Compositor,
  copyFrame,
  createCompositor,
  destroyCompositor,
  drawQuad,
  loseContext,
  type Size,
} from '../../packages/engine/engine/src/compositor/index.ts'
import { samplesForFrames, videoDecoderConfig } from '../../packages/engine/engine/src/index.ts'
import { openMediaAsset } from '../../packages/engine/engine/src/session/index.ts'
import { openVideo } from './decoding.page.ts'

/** The media of a project whose only medium is the video "film". */
export async function openFilm(url: string) {
  const reference = { id: 'film', kind: 'video', source: { type: 'url', url } } as const
  return new Map([['film', await openMediaAsset(reference, { url })]])
}

/** Decode, read the bytes, upload, one draw. Answers the seconds from the first chunk on. */
export async function drawBare(
  url: string,
  frames: number,
  size: Size,
  afterDraw: (compositor: Compositor, timestamp: number) => void,
): Promise<number> {
  const asset = await openVideo(url)
  const file = await (await fetch(url)).arrayBuffer()
  const compositor = createCompositor(new OffscreenCanvas(size.width, size.height))
  const image = new ImageData(asset.video.width, asset.video.height)
  const pass = async (frame: VideoFrame): Promise<void> => {
    const { displayWidth, displayHeight, timestamp } = frame
    await frame.copyTo(image.data, { format: 'RGBA' })
    frame.close()
    const colour = { image, displayWidth, displayHeight, rotation: 0, flip: false }
    const [copy] = copyFrame(compositor, { colour }, [image])
    drawQuad(compositor, copy!.handle, { blend: false })
    copy!.close()
    afterDraw(compositor, timestamp)
  }
  let passes = Promise.resolve()
  const decoder = new VideoDecoder({
    output: (frame) => void (passes = passes.then(() => pass(frame))),
    error: reportError,
  })
  decoder.configure(videoDecoderConfig(asset, 'latency'))
  const start = performance.now()
  for (const sample of samplesForFrames(asset, 0, frames - 1)) {
    const data = new Uint8Array(file, sample.offset, sample.size)
    const type = sample.isKeyframe ? 'key' : 'delta'
    decoder.decode(
      new EncodedVideoChunk({ type, timestamp: Math.round(sample.ticks / 705.6), data }),
    )
  }
  await decoder.flush()
  await passes
  const seconds = (performance.now() - start) / 1000
  decoder.close()
  destroyCompositor(compositor)
  loseContext(compositor.gl)
  return seconds
}
