/*
 * Measures the preview in a real page against the least the same work could cost. Playing is
 * compared with a bare loop of decoding and drawing, a paused seek with one decode plus one bare
 * draw, and a pass over a huge project with a pass over a single clip. The baselines run first or
 * alternate with the preview, so that both see the same machine and file. Each preview is opened
 * on a canvas in the document and has to be closed by its measurement.
 */
import { type Composition, parseComposition } from '@kavrix/editor-document'
import { captions, project, seconds, video } from '@kavrix/editor-document/testing'

import { createNativePreview } from '../../packages/engine/engine/src/preview/index.ts'
import { createPreviewIntentStore } from '../../packages/engine/engine/src/preview/intent/index.ts'
import { loadTestFonts } from '../../packages/engine/engine/src/testing/test-fonts.ts'
import {
  beginVideoDemandPass,
  disposeVideoFrameStore,
  endVideoDemandPass,
  waitForVideoFrame,
} from '../../packages/engine/engine/src/video/index.ts'
import { drawBare, openFilm } from './bare-drawing.page.ts'
import { secondsOf } from './comparing.page.ts'
import { createEmptyStore, openVideo, quantile, requestOf } from './decoding.page.ts'
import type { Plan } from './plan.page.ts'

const VIEW = { width: 480, height: 270 }
const BARE_FRAMES = 90
const PLAYED_SECONDS = 6
const FULL = { transform: { x: 640, y: 360, width: 1280, height: 720 }, audio: { assetId: 'film' } }
const display = { width: 1280, height: 720, backgroundColor: '#000000' }
const ONE_CLIP = project({ main: [video('clip', 0, 60, FULL)] }, { display })

const now = (): number => performance.now()

/**
 * Opens a preview on a project that stays fixed: the source hands out one snapshot and revision 0,
 * and its subscribe does nothing. The seek to 0 is awaited here, so that opening is not counted in
 * what the caller times afterwards.
 */
async function openPreview(url: string, film: Composition, { width, height } = VIEW) {
  const snapshot = { project: film, media: await openFilm(url) }
  const source = { getSnapshot: () => snapshot, getRevision: () => 0, subscribe: () => () => {} }
  const store = createPreviewIntentStore()
  const preview = createNativePreview(source, store)
  const canvas = document.body.appendChild(document.createElement('canvas'))
  canvas.style.cssText = `width: ${width}px; height: ${height}px`
  preview.setOutput(canvas)
  await preview.seek(0)
  const close = (): void => {
    preview.dispose()
    canvas.remove()
  }
  return { preview, store, close }
}

async function bareSecondsPerFrame(url: string): Promise<number> {
  const output = document.body.appendChild(document.createElement('canvas'))
  const context = output.getContext('bitmaprenderer')!
  const total = await drawBare(url, BARE_FRAMES, VIEW, ({ canvas, gl }) => {
    // Without a read, the drawing would only be queued.
    gl.readPixels(0, 0, 1, 1, gl.RGBA, gl.UNSIGNED_BYTE, new Uint8Array(4))
    // Handing the bitmap to a canvas in the document gives the bare loop a presenting step too, by
    // transfer and not by a copy.
    context.transferFromImageBitmap((canvas as OffscreenCanvas).transferToImageBitmap())
  })
  output.remove()
  return total / BARE_FRAMES
}

export async function measurePreviewPlaying({ urls }: Plan): Promise<string[]> {
  // Seconds a frame are turned into frames a second: 0.005 becomes 200.
  const bareRate = 1 / (await bareSecondsPerFrame(urls.minute))
  const { preview, store, close } = await openPreview(urls.minute, ONE_CLIP)
  let holds = 0
  let wasPlaying = false
  store.subscribe(() => {
    const { playing, isPlayRequested } = store.getState()
    // A hold is playback that stops while it is still wanted. An ordinary stop, where the request
    // is withdrawn too, does not count.
    if (wasPlaying && !playing && isPlayRequested) holds += 1
    wasPlaying = playing
  })
  const { from, to, presented } = await preview.playFor(PLAYED_SECONDS)
  close()
  const rate = presented.length / (to - from)
  const facts = `${rate.toFixed(1)} of 30 frames a second against ${bareRate.toFixed(1)}; ${holds} holds`
  return [`playing 720p, rate relative to a bare loop: ${(rate / bareRate).toFixed(2)} (${facts})`]
}

export async function measurePreviewSeeking({ urls }: Plan): Promise<string[]> {
  const draw = await bareSecondsPerFrame(urls.minute)
  const asset = await openVideo(urls.minute)
  // This store is made for the bare decodes alone and is not handed to the preview.
  const frames = createEmptyStore()
  const { preview, close } = await openPreview(urls.minute, ONE_CLIP)
  const [decoded, shown]: [number[], number[]] = [[], []]
  for (let seek = 0; seek < 30; seek += 1) {
    // Steps of 1,103 frames scatter the seeks in both directions, the same way in each run. With
    // 1,800 frames they begin at 37, 1,140 and 443.
    const frame = (seek * 1103 + 37) % asset.video.frames.length
    decoded.push(await secondsOf(() => waitForVideoFrame(frames, requestOf(asset, frame), { now })))
    // A demand pass without any demands follows each decode, before the preview seeks to the same
    // frame.
    beginVideoDemandPass(frames, now())
    endVideoDemandPass(frames)
    shown.push(await secondsOf(() => preview.seek(frame / 30)))
  }
  close()
  disposeVideoFrameStore(frames)
  // The floor is the median decode plus the mean time of one bare draw: 12 ms and 3 ms make 15,
  // and a median seek of 30 ms then reports 2.00.
  const [ms, least] = [quantile(shown, 0.5) * 1000, (quantile(decoded, 0.5) + draw) * 1000]
  return [
    `a paused seek to its picture, relative to decoding and one draw: ${(ms / least).toFixed(2)} (${ms.toFixed(0)} ms against ${least.toFixed(0)} ms)`,
  ]
}

/**
 * Builds clips of ten seconds placed end to end, with words of half a second over them. The two
 * counts have to match for the captions to span the film: 20 words fill one clip, and 20,000 fill
 * 1,000 clips.
 */
function captionedFilmOf(clips: number, words: number): Composition {
  const main = Array.from({ length: clips }, (_, index) =>
    video(`${index}`, index * 10, 10, {
      ...FULL,
      wrap: 'repeat',
      contentInTicks: seconds(index * 10),
      captioned: {},
    }),
  )
  const film = Array.from({ length: words }, (_, index) => ({
    text: `word${index}`,
    startTicks: seconds(index / 2),
    endTicks: seconds((index + 1) / 2),
  }))
  return parseComposition(project({ main }, { display, captions: captions({ film }) }))
}

/** A pass runs between the animation frame's callbacks before and after the preview's own. */
async function passMsOf(url: string, film: Composition): Promise<number> {
  let [startedAt, isTiming] = [0, true]
  const everyFrame = (callback: () => void): void =>
    void requestAnimationFrame(() => {
      // The next frame is requested before the callback runs, so the loop keeps its place ahead of
      // whatever the callback itself requests.
      if (isTiming) everyFrame(callback)
      callback()
    })
  everyFrame(() => (startedAt = now()))
  const { preview, store, close } = await openPreview(url, film, { width: 160, height: 90 })
  const times: number[] = []
  // Frames before and after playback are left out, since they would pull the median down with
  // passes that had nothing to play.
  everyFrame(() => store.getState().playing && times.push(now() - startedAt))
  await preview.playFor(PLAYED_SECONDS)
  // Each loop runs once more after this and then stops, because the flag is looked at before the
  // next frame is requested.
  isTiming = false
  close()
  return quantile(times, 0.5)
}

export async function measureLargeProject({ urls }: Plan): Promise<string[]> {
  // The font is loaded ahead of both runs, so that the first does not pay for it.
  await loadTestFonts('Arimo')
  const small = await passMsOf(urls.small, captionedFilmOf(1, 20))
  const large = await passMsOf(urls.small, captionedFilmOf(1000, 20_000))
  return [
    `a playing pass with 1,000 clips and 20,000 words, beyond that of one clip: ${(large - small).toFixed(2)} ms (${large.toFixed(2)} ms against ${small.toFixed(2)} ms)`,
  ]
}
