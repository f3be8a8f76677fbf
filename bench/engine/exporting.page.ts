import type { Composition } from '@kavrix/editor-document'
import { captions, project, seconds, text, video } from '@kavrix/editor-document/testing'
import { exportProject } from '@kavrix/engine-export'

import {
  copyFrame,
  createCompositor,
  destroyCompositor,
  drawQuad,
  loseContext,
  pictureByteLength,
  readFramePixels,
} from '../../packages/engine/engine/src/compositor/index.ts'
import { samplesForFrames, videoDecoderConfig } from '../../packages/engine/engine/src/index.ts'
import { openMediaAsset } from '../../packages/engine/engine/src/session/index.ts'
import { loadTestFonts } from '../../packages/engine/engine/src/testing/test-fonts.ts'
import { compare } from './comparing.page.ts'
import { openVideo } from './decoding.page.ts'
import type { Plan } from './plan.page.ts'

type Size = { width: number; height: number }

const FRAMES = 90
const SECONDS = FRAMES / 30
const LETTERS = {
  fontFamily: 'Archivo Black',
  fontSize: 72,
  fill: '#ffffff',
  stroke: { color: '#000000', width: 12 },
} as const
const TITLE = 'Nobody tells you this about editing'

/** Decode, read the bytes, upload, one draw, NV12, encode. */
async function bareLoop(url: string, size: Size): Promise<void> {
  const asset = await openVideo(url)
  const file = await (await fetch(url)).arrayBuffer()
  const compositor = createCompositor(new OffscreenCanvas(size.width, size.height))
  const encoder = new VideoEncoder({ output: () => {}, error: reportError })
  encoder.configure({ ...size, codec: 'avc1.640028', bitrate: 8e6, framerate: 30 })
  const nv12 = new Uint8Array(pictureByteLength('nv12', size.width, size.height))
  const image = new ImageData(size.width, size.height)
  const pass = async (frame: VideoFrame): Promise<void> => {
    const { displayWidth, displayHeight, timestamp } = frame
    await frame.copyTo(image.data, { format: 'RGBA' })
    frame.close()
    const colour = { image, displayWidth, displayHeight, rotation: 0, flip: false }
    const [copy] = copyFrame(compositor, { colour }, [image])
    drawQuad(compositor, copy!.handle, { blend: false })
    copy!.close()
    readFramePixels(compositor, 'nv12', size.width, size.height, nv12)
    const layout = { format: 'NV12', codedWidth: size.width, codedHeight: size.height } as const
    const packed = new VideoFrame(nv12, { ...layout, timestamp })
    encoder.encode(packed)
    packed.close()
  }
  let passes = Promise.resolve()
  const decoder = new VideoDecoder({
    output: (frame) => void (passes = passes.then(() => pass(frame))),
    error: reportError,
  })
  decoder.configure(videoDecoderConfig(asset, 'latency'))
  for (const { offset, size: length, ticks, isKeyframe } of samplesForFrames(
    asset,
    0,
    FRAMES - 1,
  )) {
    const data = new Uint8Array(file, offset, length)
    const type = isKeyframe ? 'key' : 'delta'
    decoder.decode(new EncodedVideoChunk({ type, timestamp: Math.round(ticks / 705.6), data }))
  }
  await decoder.flush()
  await passes
  await encoder.flush()
  for (const codec of [decoder, encoder]) codec.close()
  destroyCompositor(compositor)
  loseContext(compositor.gl)
}

function filmOf(size: Size, hasTexts: boolean): Composition {
  const centre = { x: size.width / 2, y: size.height / 2 }
  const display = { ...size, backgroundColor: '#000000' }
  const main = [video('clip', 0, SECONDS, { transform: { ...centre, ...size }, captioned: {} })]
  if (!hasTexts) return project({ main }, { display })
  const title = text('title', 0, SECONDS, {
    text: {
      value: TITLE,
      style: { ...LETTERS, align: 'center', wrap: { width: size.width * 0.8 } },
      runs: [{ start: 0, end: TITLE.length, style: { stroke: LETTERS.stroke } }],
    },
    sizing: { mode: 'intrinsic', anchorX: 0.5, anchorY: 0.5 },
    transform: { x: centre.x, y: size.height / 5, width: 1, height: 1 },
  })
  const words = TITLE.split(' ').map((word, index) => ({
    text: word,
    startTicks: seconds(index / 2),
    endTicks: seconds((index + 1) / 2),
  }))
  const spoken = { ...captions({ film: words }), style: LETTERS, activeWord: { fill: '#ffd400' } }
  return project({ main, title: [title] }, { display, captions: spoken })
}

async function exportFilm(url: string, film: Composition): Promise<void> {
  const reference = { id: 'film', kind: 'video', source: { type: 'url', url } } as const
  const media = new Map([['film', await openMediaAsset(reference, { url })]])
  const sink = { write: () => {}, close: async () => ({ closed: true }) }
  const options = { sink, audio: 'mix', decoding: 'latency' } as const
  const { error } = await exportProject({ project: film, media, missingMedia: new Map() }, options)
  if (error) throw error
}

export async function measureExport({ urls }: Plan): Promise<string[]> {
  await loadTestFonts(LETTERS.fontFamily)
  const lines: string[] = []
  const formats = [
    [urls.minute, { width: 1280, height: 720 }],
    [urls.vertical, { width: 1080, height: 1920 }],
  ] as const
  for (const [url, size] of formats) {
    for (const hasTexts of [false, true]) {
      const what = `${FRAMES} frames at ${size.width}x${size.height}`
      const name = `Export of ${what}${hasTexts ? ' with title and captions' : ''}, against a bare loop`
      const work = () => exportFilm(url, filmOf(size, hasTexts))
      lines.push(await compare(name, work, () => bareLoop(url, size), 2))
    }
  }
  return lines
}
