/*
 * Measures the time and heap that exports take. For two picture sizes, with and without texts,
 * measureFormat runs a bare loop of drawing and encoding, the engine's export and an ffmpeg cut
 * requested over HTTP, and compares their costs for a frame. measureExportHeap makes one long
 * export instead and samples the heap along the way. The engine's output goes to a sink that drops
 * it, so no disk is part of the timing.
 */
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
import { secondsOf } from './comparing.page.ts'
import { quantile } from './decoding.page.ts'
import type { FfmpegCut } from './ffmpeg-cut.ts'
import { heapBytes, inMebibytes } from './memory.page.ts'
import type { Plan } from './plan.page.ts'

/** The difference of two lengths tells what a frame costs, whatever the start took. */
const FEW_FRAMES = 15
const MANY_FRAMES = 75
/**
 * 75 frames at 30 a second make a film of 2.5 s, long enough for both the short and the long run.
 */
const SECONDS = MANY_FRAMES / 30
const ROUNDS = 3
const LETTERS = {
  fontFamily: 'Archivo Black',
  fontSize: 72,
  fill: '#ffffff',
  stroke: { color: '#000000', width: 12 },
} as const
const TITLE = 'Nobody tells you this about editing'

/** The bare drawing, then NV12 and the encoder. */
async function bareLoop(url: string, size: Size, frames: number): Promise<void> {
  const encoder = new VideoEncoder({ output: () => {}, error: reportError })
  encoder.configure({ ...size, codec: 'avc1.640028', bitrate: 8e6, framerate: 30 })
  // One buffer serves all frames. The VideoFrame constructor copies the bytes, so the next picture
  // may overwrite them while the encoder is still at work.
  const nv12 = new Uint8Array(pictureByteLength('nv12', size.width, size.height))
  await drawBare(url, frames, size, (compositor, timestamp) => {
    readFramePixels(compositor, 'nv12', size.width, size.height, nv12)
    const layout = { format: 'NV12', codedWidth: size.width, codedHeight: size.height } as const
    const packed = new VideoFrame(nv12, { ...layout, timestamp })
    encoder.encode(packed)
    // The encoder holds its own reference to the frame, so it can be closed right away and its
    // memory does not wait for garbage collection.
    packed.close()
  })
  // Encoding only queues the frames; without the flush, those still in the encoder would be
  // missing from the time.
  await encoder.flush()
  encoder.close()
}

/**
 * Builds a single clip that fills the picture and, if texts are wanted, lays a title and captions
 * of the same words over it.
 */
function filmOf(size: Size, hasTexts: boolean): Composition {
  const centre = { x: size.width / 2, y: size.height / 2 }
  const display = { ...size, backgroundColor: '#000000' }
  const main = [video('clip', 0, SECONDS, { transform: { ...centre, ...size }, captioned: {} })]
  if (!hasTexts) return project({ main }, { display })
  // Centred on its anchor a fifth of the way down, and wrapped at 80% of the width, which is 1024
  // of 1280 pixels.
  const title = text('title', 0, SECONDS, {
    text: {
      value: TITLE,
      style: { ...LETTERS, align: 'center', wrap: { width: size.width * 0.8 } },
      runs: [{ start: 0, end: TITLE.length, style: { stroke: LETTERS.stroke } }],
    },
    sizing: { mode: 'intrinsic', anchorX: 0.5, anchorY: 0.5 },
    transform: { x: centre.x, y: size.height / 5, width: 1, height: 1 },
  })
  // Each word lasts half a second: the one at index 2 runs from 1 s to 1.5 s. The ffmpeg filter
  // uses the same times, and the two must stay alike for the comparison to hold.
  const words = TITLE.split(' ').map((word, index) => ({
    text: word,
    startTicks: seconds(index / 2),
    endTicks: seconds((index + 1) / 2),
  }))
  const spoken = { ...captions({ film: words }), style: LETTERS, activeWord: { fill: '#ffd400' } }
  return project({ main, title: [title] }, { display, captions: spoken })
}

/** Answers the seconds to its first frame. */
async function exportFilm(url: string, film: Composition, frameCount: number): Promise<number> {
  // Opened before the clock starts, so it is not part of the time to the first frame. It does fall
  // within the time of the whole run, where the short and the long run both pay for it.
  const media = await openFilm(url)
  const start = performance.now()
  let firstSeconds = 0
  const { error } = await exportProject(
    { project: film, media, missingMedia: new Map() },
    {
      sink: { write: () => {}, close: async () => ({ closed: true }) },
      audio: 'mix',
      decoding: 'latency',
      frameCount,
      // Only the first call finds 0 and sets the value; later ones leave it as it is.
      onProgress: () => (firstSeconds ||= (performance.now() - start) / 1000),
    },
  )
  if (error) throw error
  return firstSeconds
}

/** The same cut as a person would have ffmpeg make it. */
async function cutWithFfmpeg(url: string, hasTexts: boolean, frames: number): Promise<void> {
  // The title leads and its words follow, since the ffmpeg filter takes the first text for the
  // title and the rest as timed words.
  const texts = hasTexts ? [TITLE, ...TITLE.split(' ')] : []
  const body = JSON.stringify({
    name: url.replace('/media/', ''),
    frames,
    texts,
  } satisfies FfmpegCut)
  const { ok } = await fetch('/ffmpeg', { method: 'POST', body })
  // A fetch also resolves for an error status, so without this check a failed cut would count as a
  // very fast one.
  if (!ok) throw new Error('ffmpeg failed')
}

async function frameSecondsOf(work: (frames: number) => unknown): Promise<number> {
  const few = await secondsOf(() => work(FEW_FRAMES))
  const many = await secondsOf(() => work(MANY_FRAMES))
  // If 15 frames take 0.8 s and 75 take 2 s, a frame costs 1.2 / 60 = 0.02 s, and the 0.5 s of
  // starting up drops out.
  return (many - few) / (MANY_FRAMES - FEW_FRAMES)
}

const medianOf = (values: readonly number[]): number => quantile([...values], 0.5)

async function measureFormat(url: string, size: Size, hasTexts: boolean): Promise<string[]> {
  const film = filmOf(size, hasTexts)
  // Gets two entries a round, one from the short run and one from the long: six in the end, of
  // which the median takes index 3.
  const starts: number[] = []
  const rates = { export: [] as number[], bare: [] as number[], ffmpeg: [] as number[] }
  // They take turns, so that a busy machine slows all three.
  for (let round = 0; round < ROUNDS; round += 1) {
    rates.bare.push(await frameSecondsOf((frames) => bareLoop(url, size, frames)))
    rates.export.push(
      await frameSecondsOf(async (frames) => starts.push(await exportFilm(url, film, frames))),
    )
    rates.ffmpeg.push(await frameSecondsOf((frames) => cutWithFfmpeg(url, hasTexts, frames)))
  }
  // Divides round by round and takes the median of the quotients, so each export is held against
  // what ran beside it. The result can therefore differ from the quotient of the two medians
  // printed next to it.
  const against = (other: readonly number[]): string =>
    medianOf(rates.export.map((rate, round) => rate / other[round]!)).toFixed(2)
  const ms = (values: readonly number[]): string => `${(medianOf(values) * 1000).toFixed(1)} ms`
  const what = `Export at ${size.width}x${size.height}${hasTexts ? ' with title and captions' : ''}`
  return [
    `${what}, a frame against a bare loop's: ${against(rates.bare)} (${ms(rates.export)} against ${ms(rates.bare)})`,
    `${what}, a frame against ffmpeg's: ${against(rates.ffmpeg)} (against ${ms(rates.ffmpeg)})`,
    `${what}, until the first frame: ${medianOf(starts).toFixed(2)} s`,
  ]
}

export async function measureExport({ urls }: Plan): Promise<string[]> {
  // Loaded before the first round, so that no timed run has to wait for the font.
  await loadTestFonts(LETTERS.fontFamily)
  const lines: string[] = []
  for (const hasTexts of [false, true]) {
    lines.push(...(await measureFormat(urls.minute, { width: 1280, height: 720 }, hasTexts)))
    lines.push(...(await measureFormat(urls.vertical, { width: 1080, height: 1920 }, hasTexts)))
  }
  return lines
}

/** A small picture that is hard to compress, with sound all along. */
export async function measureExportHeap({ urls, isFull }: Plan): Promise<string[]> {
  const length = isFull ? 3600 : 300
  const size = { width: 160, height: 90 }
  const fields = { transform: { x: 80, y: 45, ...size }, audio: { assetId: 'film' } }
  // Clips of a minute, end to end: 300 s gives five, starting at 0, 60, 120, 180 and 240 s.
  const main = Array.from({ length: length / 60 }, (_, at) => video(`${at}`, at * 60, 60, fields))
  const film = project({ main }, { display: { ...size, backgroundColor: '#000000' } })
  // A tenth of the film in frames, at 30 a second: 300 s has 9000 frames, so a tenth is 900.
  const tenth = length * 3
  const heaps: number[] = []
  const { error, bytesWritten } = await exportProject(
    { project: film, media: await openFilm(urls.small) },
    {
      sink: { write: () => {}, close: async () => ({ closed: true }) },
      audio: 'mix',
      decoding: 'latency',
      async onRenderedFrame({ frameNumber }) {
        // Samples at the last frame of each tenth, so at 899, 1799 and on to 8999: ten values for
        // 9000 frames.
        if (frameNumber % tenth === tenth - 1) heaps.push(await heapBytes())
      },
    },
  )
  if (error) throw error
  // A ratio near 1 means that the heap does not grow with the length of the export.
  const ratio = (heaps.at(-1)! / heaps[0]!).toFixed(2)
  const what = `${length / 60} minutes (${inMebibytes(bytesWritten)})`
  return [
    `heap at the end of an export of ${what}, relative to its first tenth: ${ratio} (${heaps.map(inMebibytes).join(', ')})`,
  ]
}
