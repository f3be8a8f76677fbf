/*
 * Tests the sources in a browser with real canvases, picture and video files, fonts and a test
 * compositor. Most tests make their own store and ask for sources inside a pass, since the end of
 * a pass lets go of what was not asked for. They cover the sizes of copies, errors and retries,
 * photos beyond the memory budget, video frames that are kept or dropped, and preparation ahead of
 * a playhead.
 */
import type { GifClip, LottieClip } from '@kavrix/editor-document'
import { image, seconds, text, video } from '@kavrix/editor-document/testing'
import { expect, onTestFinished, test, vi } from 'vitest'

import { maxTextureSizeOf } from '../../compositor/index.ts'
import { createTestCompositor } from '../../compositor/testing/index.ts'
import { configureEngine, engineConfiguration } from '../../configuration/index.ts'
import { getDeviceBudgets } from '../../device/index.ts'
import { openPictureFrames, type PictureAsset } from '../../pictures/index.ts'
import { fontFamiliesLoaded } from '../../text/fonts/index.ts'
import { createFramePlanner, type SourceDemand } from '../plans/index.ts'
import {
  configureTestFonts,
  fixtures,
  openCanvas,
  openFile,
  openSquareLottie,
  paintQuarters,
  smallProject,
} from '../testing/index.ts'
import { DEFAULT_COPY_SETTING, sourceCopySize } from './copy-sizes.ts'
import * as sources from './index.ts'

// Runs once for the whole module; the test of a font that is kept back changes the configuration
// and calls this again to restore it.
configureTestFonts()

/**
 * The store is disposed of when its test ends, whether it passes or fails.
 */
function createStore() {
  const compositor = createTestCompositor()
  const store = sources.createSourceStore(() => compositor, DEFAULT_COPY_SETTING, 'latency')
  onTestFinished(() => sources.disposeSources(store))
  // The pass stays open until the work has settled, so a wait keeps its sources for as long as it
  // runs. `finally` also closes the pass when the work throws, and the next one can begin
  // normally.
  const inPass = async <Result>(work: () => Result): Promise<Awaited<Result>> => {
    sources.beginSourcesPass(store, performance.now())
    try {
      return await work()
    } finally {
      sources.endSourcesPass(store)
    }
  }
  const waitFor = (demands: SourceDemand[], signal?: AbortSignal) =>
    inPass(() =>
      sources.waitForSources(store, demands, {
        keyPrefix: '',
        now: () => performance.now(),
        signal,
      }),
    )
  return { compositor, store, inPass, waitFor }
}

/**
 * A window in fractions of the picture, from `x` to the right edge: 0.6 gives a width of 0.4.
 */
const half = (x: number) => ({ x, y: 0, width: 1 - x, height: 1 })

// Scale 0.25 needs 480 of 1920 pixels and gets a copy 512 wide, so the height is 1080 × 512 / 1920
// = 288. At scale 0.5 the whole copy is 1024 wide: a window from 0.6 would start at 614.4 and is
// widened to 512, and one from 0.1 would start at 102.4 and is widened to the whole. In "source"
// mode the region counts in pixels of the original, hence 960.
test.for([
  [
    'a quarter of the size',
    0.25,
    undefined,
    'source',
    { width: 512, height: 288, step: 512 / 1920 },
  ],
  ['a window on the grid', 0.5, half(0.5), 'copy', { width: 512, region: { x: 512, width: 512 } }],
  ['a window off the grid', 0.5, half(0.6), 'copy', { width: 512, region: { x: 512 } }],
  ['a window of a video', 0.5, half(0.5), 'source', { width: 512, region: { x: 960, width: 960 } }],
  ['a window that spares no cell', 0.5, half(0.1), 'copy', { width: 1024, height: 576 }],
] as const)('the copy for %s', ([, scale, window, mode, expected]) => {
  const size = { width: 1920, height: 1080 }
  expect(sourceCopySize(size, scale, DEFAULT_COPY_SETTING, window, mode)).toMatchObject(expected)
  // With the "source" setting, neither scale, window nor mode has an effect.
  expect(sourceCopySize(size, scale, { size: 'source' }, window, mode)).toEqual({
    ...size,
    step: 1,
    full: size,
  })
})

test('a copy fits a texture, and a small part of a huge picture stays sharp', () => {
  const largest = maxTextureSizeOf(createTestCompositor().gl)
  // Four times the largest texture width, so that even a copy at full size has to shrink.
  const size = { width: 4 * largest, height: 100 }
  for (const setting of [DEFAULT_COPY_SETTING, { size: 'source' }] as const) {
    expect(sourceCopySize(size, 1, setting).width).toBeLessThan(largest)
  }
  // A tenth of the width is 0.4 of the largest texture, which fits without shrinking; so the step
  // stays 1.
  const part = { x: 0.5, y: 0, width: 0.1, height: 1 }
  expect(sourceCopySize(size, 1, DEFAULT_COPY_SETTING, part, 'copy').step).toBe(1)
})

test('sources that cannot be had say why, and the first of them fails a wait', async () => {
  const { store, inPass, waitFor } = createStore()
  // The wrong size for a lookup table: the picture decodes well, and only its use as a table
  // fails.
  const [, asset] = await openCanvas('small', 256, 16, paintQuarters)
  const table: SourceDemand = { kind: 'table', key: 'a:lut', asset: asset as PictureAsset }
  const title: SourceDemand = { kind: 'text', key: 'b', families: ['No Such Family'] }
  const message = 'Lookup table a:lut must be 512 × 512, not 256 × 16'
  // The wait names the table, which comes first in the list, and not the title, which fails as
  // well.
  expect((await waitFor([table, title])).error?.message).toBe(
    `Could not prepare table for clip a:lut: ${message}`,
  )
  // Asked one by one, each source gives its own error with its own code.
  expect(
    await inPass(() => [table, title].map((one) => sources.prepareSource(store, one.key, one))),
  ).toMatchObject([
    { ready: false, error: { code: 'decode', message } },
    { ready: false, error: { code: 'font-unknown', retryable: false } },
  ])
  expect(sources.describeSourceWait(store, 'b', title)).toMatch(/^text b: fonts failed: /)
  // An aborted signal wins over the error that the same table gave above.
  expect(await waitFor([table], AbortSignal.abort())).toEqual({ cancelled: true })
})

/** As a phone stores it that was held upright: lying, with a note to turn it. */
async function uprightPhoto(): Promise<Blob> {
  const canvas = new OffscreenCanvas(1200, 900)
  paintQuarters(canvas.getContext('2d')!)
  const jpeg = await canvas.convertToBlob({ type: 'image/jpeg', quality: 1 })
  const text = (value: string) => Array.from(value, (letter) => letter.charCodeAt(0))
  const orientation = [0x01, 0x12, 0, 3, 0, 0, 0, 1, 0, 6, 0, 0]
  const exif = [...text('Exif\0\0MM'), 0, 42, 0, 0, 0, 8, 0, 1, ...orientation, 0, 0, 0, 0]
  // The length counts its own two bytes: 32 bytes of note give 34. Its high byte is fixed at 0, so
  // the note must stay shorter than 254 bytes.
  const note = new Uint8Array([0xff, 0xe1, 0, exif.length + 2, ...exif])
  // The note goes in right behind the two bytes that open a JPEG; the picture data stays
  // untouched.
  return new Blob([jpeg.slice(0, 2), note, jpeg.slice(2)])
}

test('photos beyond the budget look like the others, without being held decoded', async () => {
  const { waitFor } = createStore()
  const photo = await uprightPhoto()
  const { cpu } = getDeviceBudgets()
  const usual = cpu.images
  // The budgets are one shared object that this test writes to, so the usual value must be put
  // back for the tests that follow.
  onTestFinished(() => void (cpu.images = usual))
  const drawn = []
  // The same photo is opened twice, with the usual budget and with none; only the first may be
  // held as a decoded bitmap.
  for (const [key, budget] of Object.entries({ held: usual, left: 0 })) {
    cpu.images = budget
    const asset = await openPictureFrames(key, photo, 'image')
    // The key is compared too, so that a failure shows which of the two cases it belongs to.
    expect([key, asset.frames[0]!.image instanceof ImageBitmap]).toEqual([key, budget > 0])
    for (const scale of [1, 0.25]) {
      const demand = { kind: 'image', key, asset, sourceFrameNumber: 0, scale } as const
      const source = (await waitFor([demand])).sources!.get(key)!
      if (source.kind !== 'picture' || source.frames) throw new Error('No pixels')
      const context = new OffscreenCanvas(2, 2).getContext('2d')!
      // Without smoothing each of the four pixels takes its colour from a single quarter, with no
      // mixing at the borders.
      context.imageSmoothingEnabled = false
      context.drawImage(source.pixels() as ImageBitmap, 0, 0, 2, 2)
      // Four pixels of four channels become 16 digits, each 0 or 1, and rounding absorbs the small
      // errors of JPEG. `0011` is opaque blue, so the expected text reads blue, red, yellow,
      // green.
      const levels = context.getImageData(0, 0, 2, 2).data.map((level) => Math.round(level / 255))
      drawn.push({ width: source.width, height: source.height, levels: levels.join('') })
    }
  }
  const [held, heldSmall, left, leftSmall] = drawn
  // The left column of the file is the top row.
  expect(held).toEqual({ width: 900, height: 1200, levels: '0011100111010101' })
  // Both scales must agree in size and colours, not just the full one.
  expect([left, leftSmall]).toEqual([held, heldSmall])
})

test('a held frame stands in for one that is not decoded, until the store is reset', async () => {
  const { store, inPass, waitFor } = createStore()
  const film = await fixtures.videoFixture({ width: 160, height: 90, seconds: 4 })
  const media = new Map([await openFile('film', 'video', film)])
  const planner = createFramePlanner(smallProject({ main: [video('a', 0, 4)] }), media)
  // Demands for 0 s and 3 s; at 30 frames a second these are frames 0 and 90.
  const [early, late] = [0, 3].map((time) => planner.at(seconds(time)).demands[0]!)
  await waitFor([early!])
  const nearest = () => inPass(() => sources.nearestReadySource(store, 'a', late!))
  // Only frame 0 has been decoded, so it stands in, and the source says which frame was delivered.
  expect(await nearest()).toMatchObject({ frames: { demanded: 90, delivered: 0 } })
  sources.resetVideoSources(store)
  // The reset replaces the frame store, so frame 0 is gone; the wait below shows that the new one
  // decodes as usual.
  expect(await nearest()).toBeUndefined()
  expect((await waitFor([late!])).sources?.get('a')).toMatchObject({ frames: { delivered: 90 } })
})

test('a store that only moves forward keeps no frame behind it, and one that rests asks for none', async () => {
  const { store, inPass, waitFor } = createStore()
  const film = await fixtures.videoFixture({ width: 160, height: 90, seconds: 4 })
  const media = new Map([await openFile('film', 'video', film)])
  const planner = createFramePlanner(smallProject({ main: [video('a', 0, 4)] }), media)
  const [first, second, third] = [0, 1, 2].map((time) => planner.at(seconds(time)).demands[0]!)
  await waitFor([first!])
  await waitFor([second!])
  sources.forgetPassedFrames(store)
  const held = [...store.video.held.values()]
  // Frame 0 lies behind the last wait, which was for 1 s, and is dropped; frame 30 is still the
  // demanded one.
  expect(held.map(({ frameNumber }) => frameNumber)).toEqual([30])
  // Queued and not waited for, so the demand is still open when the pass ends.
  await inPass(() => sources.resolveVisualSource(store, 'a', third!, { due: 'queued', place: 0 }))
  expect(store.video.wanted.size).toBe(1)
  // Resting is a pass in which no video is asked for, which empties the list of wanted frames.
  sources.restVideoSources(store, performance.now())
  expect(store.video.wanted.size).toBe(0)
})

// The clips start at 0.2 s and 0.4 s while the playhead stays at 0, so nothing here is demanded
// for drawing; whatever gets ready was prepared by looking ahead.
test('what starts later is prepared before anything asks for it', async () => {
  const { compositor, store, inPass } = createStore()
  const media = new Map([
    await openFile('film', 'video', await fixtures.videoFixture({ width: 160, height: 90 })),
    await openFile('gif', 'gif', await fixtures.pictureFixture('.gif', 32, 18)),
    await openSquareLottie('lottie', [1, 0, 0, 1]),
  ])
  const placed = { ...image('', 0.2, 1), wrap: 'repeat' as const }
  // It starts 0.3 s into its content, so frame 3 is checked below, not the first one.
  const gif: GifClip = {
    ...placed,
    id: 'g',
    kind: 'gif',
    contentInTicks: seconds(0.3),
    gif: { assetId: 'gif' },
  }
  const lottie: LottieClip = { ...placed, id: 'l', kind: 'lottie', lottie: { assetId: 'lottie' } }
  const effect = { shader: { type: 'vignette' as const, amount: 1, softness: 1 } }
  const title = text('t', 0.4, 1, { effects: [{ effect, fromTicks: 0, toTicks: seconds(1) }] })
  title.text.style.fontFamily = 'Poppins'
  const rows = { a: [video('v', 0.2, 1)], b: [gif], c: [lottie], d: [title] }
  // `String` gives a key back unchanged, so callers and demand keys are the same here.
  const ahead = { plan: createFramePlanner(smallProject(rows), media), ticks: 0, caller: String }
  // Each poll is a pass of its own and registers again, as a playhead that misses a pass is
  // dropped at its end.
  const prepared = async () => {
    await inPass(() => sources.registerLookahead(store, ahead))
    return {
      video: [...store.video.held.values()].some(({ frameNumber }) => frameNumber === 0),
      gif: (media.get('gif') as PictureAsset).frames[3]!.image !== undefined,
      lottie: [...store.lottie.entries.values()].some(({ raster }) => raster),
      fonts: fontFamiliesLoaded(['Poppins']),
      shaders: compositor.queuedShaders.size > 0,
    }
  }
  await expect
    .poll(prepared)
    .toEqual({ video: true, gif: true, lottie: true, fonts: true, shaders: true })
  // A pass without a registration: the playhead must be gone after it.
  await inPass(() => undefined)
  expect(store.aheads.size).toBe(0)
})

test('a font that the network kept back is asked for again', async () => {
  const { waitFor } = createStore()
  const title = text('t', 0, 1)
  title.text.style.fontFamily = 'Anton'
  const { demands } = createFramePlanner(smallProject({ a: [title] }), new Map()).at(0)
  // The first request must meet an address that cannot load. The wait starts before the
  // configuration is put right, so it can succeed only by asking again.
  configureEngine({ ...engineConfiguration, fontStylesheetBase: 'blob:nothing' })
  const waiting = waitFor([...demands])
  configureTestFonts()
  expect((await waiting).sources?.get('t')).toMatchObject({ kind: 'text' })
})

// The clip starts at 70 s. From 0 s the search ends at 60 s and misses it; from 20 s it reaches 80
// s and finds it.
test('a long project is planned only a minute ahead', async () => {
  const { store, inPass } = createStore()
  const media = new Map([await openCanvas('late', 4, 4, paintQuarters)])
  const plan = createFramePlanner(
    smallProject({ a: [image('a', 70, 1, { image: { assetId: 'late' } })] }),
    media,
  )
  const ahead = { plan, ticks: 0, caller: String }
  // The planner looks up the asset in this map when it plans the clip, so a call of `get` shows
  // that the plan was made.
  const isPlanned = vi.spyOn(media, 'get')
  const plannedFrom = async (time: number) => {
    // The same object moves forward, so the second registration goes on with the cursor of the
    // first.
    ahead.ticks = seconds(time)
    await inPass(() => sources.registerLookahead(store, ahead))
    // The run is a microtask.
    await new Promise((resolve) => setTimeout(resolve))
    return isPlanned.mock.calls.length > 0
  }
  expect([await plannedFrom(0), await plannedFrom(20)]).toEqual([false, true])
})
