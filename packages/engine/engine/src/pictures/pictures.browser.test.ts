/*
 * Tests opening, sharing, decoding and dropping of pictures in a real browser, with fixtures made
 * on the fly. Generated GIFs give each frame its own grey, so a test can tell which frame it got
 * by reading one pixel. The GIF tests drive the pass functions in the order the engine requires:
 * create, begin, read or register, end, dispose.
 */
import { TICKS_PER_SECOND } from '@kavrix/editor-document'
import { expect, onTestFinished, test, vi } from 'vitest'

import { collectCacheUsage, getDeviceBudgets } from '../device/index.ts'
import { media } from '../testing/browser-media.ts'
import {
  awaitPictureFrame,
  beginPicturePass,
  createPicturePasses,
  disposePicturePasses,
  endPicturePass,
  openPictureFrames,
  readPictureFrame,
  registerGifLookahead,
} from './index.ts'
import type { PictureAsset, PictureImage } from './index.ts'

const fetchBlob = (url: string) => async (): Promise<Blob> => (await fetch(url)).blob()

/** Ten frames a second, each in a shade of its own. */
const openGif = async (seconds: number, size: number, key?: string): Promise<PictureAsset> => {
  // Frame N gets luma 16 + 4N, so frame 0 is 16 and frame 20 is 96; the values fit in eight bits
  // up to frame 59.
  const shades = `color=black:size=${size}x${size}:rate=10:duration=${seconds}`
  const filter = `geq=lum=16+N*4:cb=128:cr=128`
  const url = await media.ffmpegFixture('.gif', ['-f', 'lavfi', '-i', `${shades},${filter}`])
  return openPictureFrames('gif', fetchBlob(url), 'gif', key)
}

/**
 * Squeezes the whole image into one pixel and takes its red channel, which is enough because the
 * chroma is neutral.
 */
const shadeOf = (image: PictureImage): number => {
  const context = new OffscreenCanvas(1, 1).getContext('2d')!
  context.drawImage(image, 0, 0, 1, 1)
  return context.getImageData(0, 0, 1, 1).data[0]!
}

const gifUsage = () => collectCacheUsage().find(({ cache }) => cache === 'gifFrames')!

test('assets of one file share their decode, others do not', async () => {
  const url = await media.pictureFixture()
  const load = vi.fn(fetchBlob(url))
  const [first, second] = await Promise.all([
    openPictureFrames('one', load, 'image', url),
    openPictureFrames('two', load, 'image', url),
  ])
  expect(load).toHaveBeenCalledOnce()
  expect(second.frames).toBe(first.frames)
  expect(first).toMatchObject({ durationTicks: 0, width: 320, height: 180 })
  // Without a key nothing is shared, even though the loader is the same.
  expect((await openPictureFrames('alone', load, 'image')).frames).not.toBe(first.frames)
  await expect(awaitPictureFrame(first, 1)).rejects.toThrow('Image one has no frame 1')
})

test('whoever gives up leaves the picture to the others, and the last one ends its download', async () => {
  const url = await media.pictureFixture()
  const downloads: AbortSignal[] = []
  const load = async (signal: AbortSignal): Promise<Blob> => {
    downloads.push(signal)
    return (await fetch(url, { signal })).blob()
  }
  // All three calls use one key, so those that overlap wait for the same download.
  const open = (signal?: AbortSignal) => openPictureFrames('one', load, 'image', 'given up', signal)
  const [first, second] = [new AbortController(), new AbortController()]
  const alone = open(first.signal)
  first.abort(new Error('closed'))
  await expect(alone).rejects.toThrow('closed')
  expect(downloads[0]!.aborted).toBe(true)
  const left = open(second.signal)
  const staying = open()
  second.abort(new Error('closed'))
  await expect(left).rejects.toThrow('closed')
  expect(await staying).toMatchObject({ width: 320, height: 180 })
  // Three opens make two downloads: the first ended with its only reader, the second went on
  // because `staying` still waited for it.
  expect(downloads.map(({ aborted }) => aborted)).toEqual([true, false])
})

test('the frames of a GIF are decoded when they are read or come near', async () => {
  const gif = await openGif(3, 16)
  expect([gif.frames.length, gif.durationTicks]).toEqual([30, 3 * TICKS_PER_SECOND])
  const passes = createPicturePasses()
  beginPicturePass(passes)
  // The read queues frame 20 and answers at once, without an image and without an error.
  expect(readPictureFrame(passes, gif, 20)).toEqual({ image: undefined })
  const playhead = {
    ticks: 0,
    next: (after: number) => {
      // From tick 0 this offers frame 1, from the start of frame 1 it offers frame 2, and after
      // frame 9 it offers nothing.
      const frame = Math.floor((after * 10) / TICKS_PER_SECOND) + 1
      const ticks = (frame * TICKS_PER_SECOND) / 10
      return frame < 10 ? { ticks, frames: [{ asset: gif, frame }] } : undefined
    },
  }
  registerGifLookahead(passes, playhead)
  endPicturePass(passes)
  await vi.waitUntil(() => gif.frames.slice(0, 10).every(({ image }) => image), 15_000)
  // Frames 0 to 9 and the requested frame 20 make eleven; the rest of the thirty have no image.
  expect(gif.frames.filter(({ image }) => image).length).toBe(11)
  const shades = [0, 5, 9, 20].map((frame) => shadeOf(gif.frames[frame]!.image!))
  expect(shades).toEqual(shades.toSorted((a, b) => a - b))
  // Four different values in sorted order mean that the shades strictly rise, so no frame was
  // stored in another's place.
  expect(new Set(shades).size).toBe(4)
  disposePicturePasses(passes)
})

test('each decoded frame of a long GIF has the pool look once at what follows', async () => {
  const gif = await openGif(20, 16)
  const { length } = gif.frames
  let looks = 0
  const playhead = {
    // A getter, so that each time the position is consulted it is counted.
    get ticks() {
      looks += 1
      return 0
    },
    next: (after: number) => {
      // The first frame ending after the given tick is the one showing there; the frame behind it
      // starts where that one ends.
      const frame = gif.frames.findIndex(({ endTicks }) => endTicks > after) + 1
      const ticks = gif.frames[frame - 1]!.endTicks
      return frame < length ? { ticks, frames: [{ asset: gif, frame }] } : undefined
    },
  }
  const passes = createPicturePasses()
  beginPicturePass(passes)
  registerGifLookahead(passes, playhead)
  endPicturePass(passes)
  await vi.waitUntil(() => gif.frames.every(({ image }) => image), 30_000)
  // For 200 frames the limit is 400,000 looks, which a cubic number of them would far exceed.
  expect(looks).toBeLessThan(10 * length ** 2)
  disposePicturePasses(passes)
})

test('decoded frames stay within their budget, and those that are drawn stay', async () => {
  const size = 1500
  const budget = getDeviceBudgets().cpu.gifFrames
  // A frame takes 1500 × 1500 × 4 = 9,000,000 bytes. If the budget held ten of them, the GIF would
  // get thirteen, so some have to go.
  const fitting = Math.floor(budget / (size * size * 4))
  const gif = await openGif((fitting + 3) / 10, size)
  const passes = createPicturePasses()
  beginPicturePass(passes)
  readPictureFrame(passes, gif, 0)
  endPicturePass(passes)
  for (let frame = 1; frame < gif.frames.length; frame += 1) await awaitPictureFrame(gif, frame)
  expect(gifUsage().bytes).toBeLessThanOrEqual(budget)
  expect(gif.frames[0]!.image).toBeDefined()
  // Frame 0 is older but was drawn in the last pass, so frame 1 is dropped and frame 0 is not.
  expect(gif.frames[1]!.image).toBeUndefined()
  disposePicturePasses(passes)
})

test('a GIF opens at its size while those on the screen fill the budget', async () => {
  const { cpu } = getDeviceBudgets()
  // The budget is changed in place below, so it has to be put back however the test ends.
  const usual = cpu.gifFrames
  onTestFinished(() => void (cpu.gifFrames = usual))
  const passes = createPicturePasses()
  onTestFinished(() => disposePicturePasses(passes))
  const shown = await openGif(1, 16)
  beginPicturePass(passes)
  readPictureFrame(passes, shown, 0)
  endPicturePass(passes)
  // Lowered only once the shown GIF is open and drawn, so its kept frame alone exceeds the budget.
  cpu.gifFrames = 0
  expect(await openGif(1, 24)).toMatchObject({ width: 24, height: 24 })
})

test('a file that is no picture fails alone', async () => {
  const text = new Blob(['no picture'])
  await expect(openPictureFrames('bad', text, 'gif', 'bad')).rejects.toThrow()
  await expect(openPictureFrames('bad', text, 'image', 'bad')).rejects.toThrow()
})
