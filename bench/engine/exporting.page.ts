import type { Composition } from '@kavrix/editor-document'
import { captions, project, seconds, text, video } from '@kavrix/editor-document/testing'
import { exportProject } from '@kavrix/engine-export'

import {
  pictureByteLength,
  readFramePixels,
  type Size,
} from '../../packages/engine/engine/src/compositor/index.ts'
import { loadTestFonts } from '../../packages/engine/engine/src/testing/test-fonts.ts'
import { drawBare, openFilm } from './bare-drawing.page.ts'
import { compare } from './comparing.page.ts'
import { heapBytes, inMebibytes } from './memory.page.ts'
import type { Plan } from './plan.page.ts'

const FRAMES = 90
const SECONDS = FRAMES / 30
const LETTERS = {
  fontFamily: 'Archivo Black',
  fontSize: 72,
  fill: '#ffffff',
  stroke: { color: '#000000', width: 12 },
} as const
const TITLE = 'Nobody tells you this about editing'

/** The bare drawing, then NV12 and the encoder. */
async function bareLoop(url: string, size: Size): Promise<void> {
  const encoder = new VideoEncoder({ output: () => {}, error: reportError })
  encoder.configure({ ...size, codec: 'avc1.640028', bitrate: 8e6, framerate: 30 })
  const nv12 = new Uint8Array(pictureByteLength('nv12', size.width, size.height))
  await drawBare(url, FRAMES, size, (compositor, timestamp) => {
    readFramePixels(compositor, 'nv12', size.width, size.height, nv12)
    const layout = { format: 'NV12', codedWidth: size.width, codedHeight: size.height } as const
    const packed = new VideoFrame(nv12, { ...layout, timestamp })
    encoder.encode(packed)
    packed.close()
  })
  await encoder.flush()
  encoder.close()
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
  const media = await openFilm(url)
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

/** A small picture that is hard to compress, with sound all along. */
export async function measureExportHeap({ urls, isFull }: Plan): Promise<string[]> {
  const length = isFull ? 3600 : 300
  const size = { width: 160, height: 90 }
  const fields = { transform: { x: 80, y: 45, ...size }, audio: { assetId: 'film' } }
  const main = Array.from({ length: length / 60 }, (_, at) => video(`${at}`, at * 60, 60, fields))
  const film = project({ main }, { display: { ...size, backgroundColor: '#000000' } })
  const tenth = length * 3
  const heaps: number[] = []
  const { error, bytesWritten } = await exportProject(
    { project: film, media: await openFilm(urls.small) },
    {
      sink: { write: () => {}, close: async () => ({ closed: true }) },
      audio: 'mix',
      decoding: 'latency',
      async onRenderedFrame({ frameNumber }) {
        if (frameNumber % tenth === tenth - 1) heaps.push(await heapBytes())
      },
    },
  )
  if (error) throw error
  const ratio = (heaps.at(-1)! / heaps[0]!).toFixed(2)
  const what = `${length / 60} minutes (${inMebibytes(bytesWritten)})`
  return [
    `heap at the end of an export of ${what}, relative to its first tenth: ${ratio} (${heaps.map(inMebibytes).join(', ')})`,
  ]
}
