/*
 * Exports a small project in a real browser and checks the results against what its timeline
 * should show. The film's pictures carry their own frame number, which `frameNumberOf` reads back,
 * so a test can tell which source frame was drawn. Memory files stand in for the target and record
 * how they ended. The remaining tests cover ranges, lost contexts, raw frames, oversized pictures
 * and the fate of the file after a failure or a cancel.
 */
import { frameNumberOf } from '@kavrix/desktop-media/testing/frame-number'
import type { LottieClip, RowEffect } from '@kavrix/editor-document'
import {
  audio,
  captions,
  crossFade,
  image,
  seconds,
  text,
  video,
} from '@kavrix/editor-document/testing'
import {
  configureTestFonts,
  fixtures,
  openCanvas,
  openFile,
  openSquareLottie,
  type Picture,
  pixelAt,
  smallProject,
} from '@kavrix/engine/testing'
import { describe, expect, test } from 'vitest'

import { exportProject, exportProjectFrames, exportSessionToFile } from '../index.ts'
import { createMemoryFile } from '../testing/memory-file.ts'

configureTestFonts()

/**
 * One second of silence at 48 kHz, apart from a 1000 Hz burst of 10 ms that begins at 0.25 s.
 */
const CLICK = "aevalsrc='if(between(t,0.25,0.26),0.9*cos(2*PI*1000*t),0)':s=48000:d=1"
const media = new Map([
  await openFile(
    'film',
    'video',
    await fixtures.videoFixture({ width: 160, height: 90, seconds: 4 }),
  ),
  await openFile(
    'song',
    'audio',
    await fixtures.ffmpegFixture('.wav', ['-f', 'lavfi', '-i', CLICK]),
  ),
  await openSquareLottie('lottie', [0.2, 0.4, 0.8, 1]),
  await openCanvas('picture', 16, 16, (context) => {
    context.fillStyle = 'rgb(31 31 31)'
    context.fillRect(0, 0, 16, 16)
  }),
])

/**
 * Positions are centres: this covers 160 by 90 pixels from the corner, while the band reaches from
 * row 0 to row 63 and leaves the rows below it to the film.
 */
const FULL = { x: 80, y: 45, width: 160, height: 90 }
const BAND = { x: 80, y: 32, width: 160, height: 64 }
const LETTERS = { fontFamily: 'Arimo', fontWeight: 'bold' as const, fontSize: 28 }

const lottie: LottieClip = {
  ...image('lottie', 0, 3, { transform: { x: 144, y: 16, width: 32, height: 32 } }),
  kind: 'lottie',
  lottie: { assetId: 'lottie' },
  wrap: 'repeat',
}
/**
 * From 2.5 s to 3 s, which is frames 75 to 89 at 30 frames per second.
 */
const inversion: RowEffect = {
  kind: 'effect',
  id: 'effect',
  startTicks: seconds(2.5),
  durationTicks: seconds(0.5),
  contentInTicks: 0,
  effect: { shader: { type: 'invert_colors', amount: 1 } },
}
/**
 * Times are those of the film. Clip `b` starts at 1 s with the film at 2 s, so the caption shows
 * from 1 s to 1.5 s of the project, frames 30 to 44.
 */
const words = [{ text: 'HIM', startTicks: seconds(2), endTicks: seconds(2.5) }]

/** A cut at frame 30 and a dissolve from 54 to 66, under a dark band with the other things on it. */
const project = smallProject(
  {
    main: [
      video('a', 0, 1, { transform: FULL }),
      video('b', 1, 1, {
        transform: FULL,
        contentInTicks: seconds(2),
        captioned: {},
        transitionOut: crossFade(0.2),
      }),
      video('c', 2, 1, { transform: FULL, contentInTicks: seconds(1) }),
    ],
    band: [image('band', 0, 3, { transform: BAND })],
    lottie: [lottie],
    title: [
      text('title', 0, 1, {
        text: {
          value: 'HIM',
          style: { ...LETTERS, fill: '#ff0000' },
          runs: [{ start: 0, end: 3, style: {} }],
        },
        sizing: { mode: 'intrinsic', anchorX: 0.5, anchorY: 0.5 },
        transform: { x: 64, y: 45, width: 1, height: 1 },
      }),
    ],
    effects: [inversion],
    sound: [audio('click', 1, 1)],
  },
  {
    captions: {
      ...captions({ film: words }),
      style: { ...LETTERS, fill: '#00ff00' },
      placement: { x: 0.4, y: 0.5 },
    },
  },
)
const snapshot = { project, media }

/** How many pixels of the band are plainly of one channel's colour. */
const inkOf = ({ data }: Picture, channel: number): number =>
  data
    .subarray(0, 160 * 62 * 4)
    .filter((value, at) => at % 4 === channel && value > 170 && data[at - channel + 2]! < 90).length

/**
 * The largest difference in a channel. It runs over the channels of `b`, so an expected colour of
 * three values leaves alpha out.
 */
const distanceOf = (a: number[], b: number[]): number =>
  Math.max(...b.map((value, channel) => Math.abs(value - a[channel]!)))

test('ffmpeg finds in the file what the project shows and plays', async () => {
  const file = createMemoryFile()
  const progress: number[] = []
  const result = await exportSessionToFile(snapshot, {
    target: file.target,
    onProgress: ({ encodedFrames }) => progress.push(encodedFrames),
  })
  expect(result).toEqual({
    path: '/videos/film.mp4',
    frameCount: 90,
    durationSeconds: 3,
    warnings: [],
  })
  // Progress comes once per frame and in order, from 1 to 90.
  expect(progress).toEqual(Array.from({ length: 90 }, (_, index) => index + 1))

  const { streams, complaints, frames, soundStarts } = await file.judge()
  expect(complaints).toBe('')
  expect(streams).toMatchObject([
    {
      codec_name: 'h264',
      nb_read_frames: '90',
      r_frame_rate: '30/1',
      pix_fmt: 'yuv420p',
      color_range: 'tv',
      color_space: 'bt709',
      color_primaries: 'bt709',
      color_transfer: 'bt709',
    },
    { codec_name: 'aac', profile: 'LC', sample_rate: '48000', channels: 2 },
  ])
  // The clip with the click starts at 1 s, and the burst lies 0.25 s into it.
  expect(Math.abs(soundStarts[0]! - 1.25)).toBeLessThan(0.001)

  // Clip `b` starts at frame 30 with film frame 60, so frame 53 shows 83. Clip `c` starts at frame
  // 60 with film frame 30, so frame 67 shows 37. The picks stay clear of the dissolve, where two
  // pictures mix, and of the inversion from frame 75 on.
  const numbers = [0, 1, 29, 30, 53, 67, 74].map((index) => frameNumberOf(frames[index]!))
  expect(numbers).toEqual([0, 1, 29, 60, 83, 37, 44])
  // Half of frame 90 and half of frame 30: of the two, only the second has the bit for 4.
  expect(Math.abs(pixelAt(frames[60]!, 25, 85)[1]! - 128)).toBeLessThan(20)
  // The grey of the band. The tolerance of 4 allows for lossy encoding and the conversion of
  // colours.
  expect(distanceOf(pixelAt(frames[10]!, 10, 10), [31, 31, 31])).toBeLessThanOrEqual(4)
  // The centre of the Lottie square: 0.2, 0.4 and 0.8 of 255 are 51, 102 and 204.
  expect(distanceOf(pixelAt(frames[10]!, 144, 16), [51, 102, 204])).toBeLessThanOrEqual(4)
  // The same grey under the inversion: 255 less 31 is 224.
  expect(distanceOf(pixelAt(frames[80]!, 10, 10), [224, 224, 224])).toBeLessThanOrEqual(4)
  // Frame 29 has the red title, frame 30 the green caption, and frame 50 comes after the caption
  // has ended.
  const inks = [29, 30, 50].map((index) =>
    [0, 1].map((channel) => inkOf(frames[index]!, channel) > 100),
  )
  expect(inks).toEqual([
    [true, false],
    [false, true],
    [false, false],
  ])
})

test('a range starts at its own frame, and equal frames have equal hashes', async () => {
  const run = async (startFrame: number) => {
    const seen: number[] = []
    const { renderHashes } = await exportProject(snapshot, {
      sink: createMemoryFile().sink,
      startFrame,
      frameCount: 2,
      collectRenderHashes: true,
      onRenderedFrame: ({ rgba, ...size }) => seen.push(frameNumberOf({ data: rgba, ...size })),
    })
    return { seen, renderHashes }
  }
  // Project frame 29 is the second frame of one run and the first of the other. Its hash has to
  // match in both, whatever was drawn before it.
  const [first, second] = [await run(28), await run(29)]
  // Project frame 30 lies just after the cut and shows film frame 60.
  expect(second.seen).toEqual([29, 60])
  expect(second.renderHashes[0]).toBe(first.renderHashes[1])
  expect(second.renderHashes[0]).not.toBe(first.renderHashes[0])
})

/** A page may have sixteen contexts; each one more takes the oldest. */
function takeAllContexts(): void {
  const contexts = Array.from({ length: 17 }, () => new OffscreenCanvas(1, 1).getContext('webgl2')!)
  // Gives up the contexts made here, so that they do not compete with one the export has to create
  // anew.
  for (const context of contexts) context.getExtension('WEBGL_lose_context')?.loseContext()
}

test('a lost context costs an export no frame', async () => {
  const seen: number[] = []
  const { error, frameCount, renderHashes } = await exportProject(snapshot, {
    sink: createMemoryFile().sink,
    startFrame: 28,
    frameCount: 4,
    collectRenderHashes: true,
    onRenderedFrame({ rgba, ...size }) {
      seen.push(frameNumberOf({ data: rgba, ...size }))
      // Strikes while frame 29 is being observed, before it is hashed.
      if (seen.length === 2) takeAllContexts()
    },
  })
  expect({ error, frameCount, hashes: new Set(renderHashes).size }).toEqual({
    error: undefined,
    frameCount: 4,
    hashes: 4,
  })
  // Film frame 29 appears twice because its hashing fails on the lost context and the frame is
  // drawn again. The count and the hashes stay at four, so the repeat adds nothing to the file.
  expect(seen).toEqual([28, 29, 29, 60, 61])
})

test('raw frames reach their consumer until it fails', async () => {
  const seen: number[] = []
  const { frameCount, error } = await exportProjectFrames(snapshot, {
    format: 'rgba',
    startFrame: 29,
    onFrame: ({ bytes, ...size }) => {
      // Two frames have been taken by then, so it is project frame 31 that fails. The error names
      // that number, not the one in the film.
      if (seen.length === 2) throw new Error('Enough')
      seen.push(frameNumberOf({ data: bytes, ...size }))
    },
  })
  expect({ seen, frameCount }).toEqual({ seen: [29, 60], frameCount: 2 })
  expect(error?.message).toBe('Frame export failed: Frame consumer failed for export frame 31')
})

test('a picture larger than any texture is exported, even with an effect around it', async () => {
  // One flat colour, so that neither scaling nor blurring should change it and the result can be
  // compared exactly.
  const panorama = await openCanvas('picture', 9000, 300, (context) => {
    context.fillStyle = 'rgb(200 100 0)'
    context.fillRect(0, 0, 9000, 300)
  })
  const shader = { type: 'directional_blur' as const, amount: 80, angle: 0 }
  const effects = [{ fromTicks: 0, toTicks: seconds(1), effect: { shader } }]
  const project = smallProject({ main: [image('a', 0, 1, { transform: FULL, effects })] })
  const colours: number[][] = []
  const { error } = await exportProjectFrames(
    { project, media: new Map([panorama]) },
    {
      format: 'rgba',
      frameCount: 1,
      onFrame: ({ bytes, width, height }) => {
        // At 160 by 90 the first term, 28800, is the start of row 45, and the second, 320 bytes,
        // moves on to column 80.
        const middle = (width * height * 4) / 2 + width * 2
        // Spreading copies the four values, which matters because the array is reused between
        // frames.
        colours.push([...bytes.subarray(middle, middle + 4)])
      },
    },
  )
  expect({ error, colours }).toEqual({ error: undefined, colours: [[200, 100, 0, 255]] })
})

describe('a file', () => {
  // The project has frames 0 to 89, so a start at 90 is the first one out of range. In the second
  // case the media map is empty and each id is listed as lost.
  test.for([
    ['a range beyond the project', snapshot, 90, 'ExportRangeError'],
    [
      'missing media',
      {
        project,
        media: new Map(),
        missingMedia: new Map([...media.keys()].map((id) => [id, 'lost'])),
      },
      0,
      'MissingMediaError',
    ],
  ] as const)('is deleted for %s', async ([, exported, startFrame, name]) => {
    const { target, endings } = createMemoryFile()
    await expect(exportSessionToFile(exported, { target, startFrame })).rejects.toMatchObject({
      name,
    })
    expect(endings).toEqual(['deleted'])
  })

  test('is deleted by a cancel, but not by one that comes while it is being closed', async () => {
    const [early, late] = [createMemoryFile(), createMemoryFile()]
    const [first, second] = [new AbortController(), new AbortController()]
    await expect(
      exportSessionToFile(snapshot, {
        target: early.target,
        signal: first.signal,
        // Cancels at the first progress report, while frames are still being encoded.
        onProgress: () => first.abort(),
      }),
    ).rejects.toMatchObject({ name: 'AbortError', message: 'Export cancelled' })
    const close = () => {
      // The cancel arrives after closing has begun but before the file's own `close` runs. The
      // export must still succeed and the file must stay.
      second.abort()
      return late.target.close()
    }
    const target = { ...late.target, close }
    await exportSessionToFile(snapshot, { target, signal: second.signal, frameCount: 2 })
    expect([early.endings, late.endings]).toEqual([['deleted'], ['closed']])
  })

  test('gets no write after one that failed, and a failed deletion is told too', async () => {
    let writes = 0
    const target = {
      ...createMemoryFile().target,
      // The message carries the number of the write, so the assertion also shows that the first
      // failure is the one reported.
      write: () => Promise.reject(new Error(`Disk full at write ${(writes += 1)}`)),
      abort: () => Promise.reject(new Error('Locked')),
    }
    // Two errors are expected together: the first is matched by being there, the second is the
    // failed deletion.
    await expect(exportSessionToFile(snapshot, { target, frameCount: 2 })).rejects.toMatchObject({
      message: 'Project export failed: Disk full at write 1',
      errors: [{}, { message: 'Locked' }],
    })
    expect(writes).toBe(1)
  })
})
