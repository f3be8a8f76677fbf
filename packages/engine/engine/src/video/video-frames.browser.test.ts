/*
 * Runs the video frame store in a browser, with real decoders and a real compositor, on videos
 * made by ffmpeg. Most tests open a fixture as an asset, create a store and wait for single
 * frames; the pictures are then read back from the textures and compared by frame number or pixel
 * by pixel. The playback test instead drives the demand passes itself, as a running player would.
 * The compositor is shared through a module variable that is replaced before each test, and stores
 * are disposed when their test finishes.
 */
import { frameNumberOf } from '@kavrix/desktop-media/testing/frame-number'
import { TICKS_PER_SECOND } from '@kavrix/editor-document'
import { beforeEach, describe, expect, onTestFinished, test, vi } from 'vitest'

import { copyFrame, maxTextureSizeOf } from '../compositor/index.ts'
import type { Compositor } from '../compositor/index.ts'
import {
  createTestCompositor,
  expectSamePicture,
  pictureOf,
  pixelAt,
  readTexture,
} from '../compositor/testing/index.ts'
import type { Picture } from '../compositor/testing/index.ts'
import { openVideoIndex } from '../containers/index.ts'
import type { VideoAsset } from '../containers/index.ts'
import { reportMaxTextureSize } from '../device/index.ts'
import { media, sourceOf } from '../testing/browser-media.ts'
import { asPhoneVideo } from '../testing/phone-video.ts'
import {
  beginVideoDemandPass,
  createVideoFrameStore,
  disposeVideoFrameStore,
  endVideoDemandPass,
  frameCopyKey,
  registerVideoLookahead,
  requestVideoFrame,
  waitForVideoFrame,
} from './index.ts'
import type { FrameCopy, FrameSource, FrameTexture, VideoFrameStore } from './index.ts'

const SIZE: FrameCopy = { width: 320, height: 180 }
const now = (): number => performance.now()

let compositor: Compositor
// The helpers below read this variable when they run, so they work only inside a test, after this
// hook.
beforeEach(() => {
  compositor = createTestCompositor()
})

/**
 * Wraps the real copy function to remember the textures it made and to let a test see each source
 * before it is copied.
 */
const createStore = (onCopy?: (source: FrameSource) => void): VideoFrameStore => {
  const made: FrameTexture[] = []
  const store = createVideoFrameStore({
    decoding: 'latency',
    copyFrame: (source, copies) => {
      onCopy?.(source)
      const textures = copyFrame(compositor, source, copies)
      made.push(...textures)
      return textures
    },
  })
  // After disposal a texture may live on only if the pool owns it; one that is outside the pool
  // and still known to WebGL has leaked, and fails the test that made it.
  onTestFinished(() => {
    disposeVideoFrameStore(store)
    const { gl, texturePool } = compositor
    const held = made.filter(({ handle }) => !texturePool.all.has(handle.texture))
    expect(held.filter(({ handle }) => gl.isTexture(handle.texture))).toEqual([])
  })
  return store
}

/**
 * Reports the compositor's real texture limit under a chosen renderer name, since the name decides
 * whether decoded frames are copied as bytes or handed over as they are. It has to run before the
 * frame is requested.
 */
const useRenderer = (renderer: string): void =>
  reportMaxTextureSize({ maxTextureSize: maxTextureSizeOf(compositor.gl), renderer })

const pictureIn = ({ handle }: FrameTexture): Picture => readTexture(compositor, handle, 'uploaded')

const numberShownBy = (texture: FrameTexture): number => frameNumberOf(pictureIn(texture))

const openUrl = (url: string): Promise<VideoAsset> => {
  const source = sourceOf(url)
  return openVideoIndex({ assetId: 'clip', key: source.id, source })
}

const open = async (fixture: Parameters<typeof media.videoFixture>[0]): Promise<VideoAsset> =>
  openUrl(await media.videoFixture(fixture))

/**
 * Waits for one frame in one size. The lookup at the end relies on the same copy being in the
 * request, because copies are kept by the key of their size and region. A cancelled wait carries
 * no error, so it gets one here.
 */
const textureOf = async (
  store: VideoFrameStore,
  asset: VideoAsset,
  frameNumber: number,
  copy = SIZE,
): Promise<FrameTexture> => {
  const request = { asset, frameNumber, copies: [copy], caller: 'test' }
  const { frame, error } = await waitForVideoFrame(store, request, { now })
  if (!frame) throw error ?? new Error('The wait was cancelled')
  return frame.copies.get(frameCopyKey(copy))!
}

describe('any frame shows its own picture', () => {
  const FRAGMENTED = ['-movflags', 'frag_keyframe+empty_moov+default_base_moof']
  test.each([
    ['H.264 with frames out of order', { options: ['-bf', '3'] }],
    ['H.264 in fragments', { keyframeInterval: 30, options: FRAGMENTED }],
    ['H.264 with its parameters in the stream', { options: ['-tag:v', 'avc3'] }],
    ['VP8', { extension: '.webm' }],
    ['VP9', { extension: '.webm', videoCodec: 'libvpx-vp9', options: ['-deadline', 'realtime'] }],
  ])('%s', async (_, fixture) => {
    const asset = await open({ seconds: 11, ...fixture })
    const store = createStore()
    // The fixture has 330 frames, so this order seeks far in, jumps back near the start, goes to
    // the very last frame, steps back a little and ends on the first.
    for (const frame of [317, 5, 329, 318, 0]) {
      expect(numberShownBy(await textureOf(store, asset, frame))).toBe(frame)
    }
  })
})

test('a phone video is upright, and a part of a frame is that part', async () => {
  const asset = await open({ rotation: 90 })
  const store = createStore()
  const upright = pictureIn(await textureOf(store, asset, 7, { width: 180, height: 320 }))
  // Frame numbers are read from a landscape picture, so the upright one is turned back first:
  // pixel (0, 0) here comes from (179, 0), the top right corner of the upright picture.
  expect(frameNumberOf(pictureOf(320, 180, (x, y) => pixelAt(upright, 179 - y, x)))).toBe(7)
  // The region is exactly as large as the copy, so nothing is scaled and each pixel must equal the
  // one 90 to the right and 20 down in the whole frame.
  const region = { x: 90, y: 20, width: 90, height: 300 }
  expectSamePicture(
    pictureIn(await textureOf(store, asset, 7, { width: 90, height: 300, region })),
    pictureOf(90, 300, (x, y) => pixelAt(upright, 90 + x, 20 + y)),
  )
})

test('a phone video that does not say how far it reorders its frames gives them all', async () => {
  const options = ['-profile:v', 'main', '-bf', '1']
  const asset = await asPhoneVideo(await open({ seconds: 0.2, options }))
  const store = createStore()
  // At 30 frames a second, 0.2 seconds are six frames; asking for each of them would show one that
  // is lost or swapped.
  for (let frame = 0; frame < 6; frame += 1) {
    expect(numberShownBy(await textureOf(store, asset, frame))).toBe(frame)
  }
})

test.each([
  ['a software renderer is given bytes', 'SwiftShader', false],
  ['a graphics card is given the frame', 'A graphics card', true],
])('%s, and only of frames that are kept', async (_, renderer, isFrame) => {
  useRenderer(renderer)
  // The spy sits on the prototype and would count reads in later tests too, hence the restore when
  // this one finishes.
  const reads = vi.spyOn(VideoFrame.prototype, 'copyTo')
  onTestFinished(() => reads.mockRestore())
  const asset = await open({ seconds: 1 })
  const given: boolean[] = []
  const store = createStore((source) => {
    if ('colour' in source) given.push(source.colour instanceof VideoFrame)
  })
  expect(numberShownBy(await textureOf(store, asset, 29))).toBe(29)
  // One entry means that only frame 29 reached the copy function; frames decoded on the way to it
  // were neither copied nor read into bytes.
  expect(given).toEqual([isFrame])
  expect(reads).toHaveBeenCalledTimes(isFrame ? 0 : 1)
})

/**
 * Red, green, blue and so on as bytes; the same numbers make the video and are expected back from
 * it.
 */
const BARS = [
  [200, 40, 40],
  [40, 200, 40],
  [30, 30, 230],
  [224, 172, 140],
  [64, 64, 64],
]

test.each(['bt709', 'smpte170m'])('bytes and frames keep the colours of %s', async (space) => {
  // Each colour becomes a bar 64 wide and 180 high, so five of them fill the 320 by 180 of the
  // default copy. The first is written as c82828.
  const inputs = BARS.flatMap((colour) => {
    const hex = colour.map((channel) => channel.toString(16).padStart(2, '0')).join('')
    return ['-f', 'lavfi', '-i', `color=0x${hex}:size=64x180:duration=0.1,format=rgb24`]
  })
  const stack = `hstack=${BARS.length},scale=out_color_matrix=${space},format=yuv420p`
  // Newer versions of ffmpeg take these from the frames, older ones from its options.
  const frames = `${stack},setparams=color_primaries=bt709:color_trc=bt709`
  // Only the matrix differs between the two cases; primaries and transfer stay bt709, so a colour
  // that is off points to the wrong matrix.
  const tags = ['-colorspace', space, '-color_primaries', 'bt709', '-color_trc', 'bt709']
  const args = [...inputs, '-filter_complex', frames, ...tags, '-crf', '5']
  const asset = await openUrl(await media.ffmpegFixture('.mp4', args))
  // The platform's conversion to bytes takes a little off saturated blue.
  const tolerances = { SwiftShader: 12, 'A graphics card': 3 }
  for (const [renderer, tolerance] of Object.entries(tolerances)) {
    useRenderer(renderer)
    const shown = pictureIn(await textureOf(createStore(), asset, 0))
    // Samples the middle of each bar, at x = 32, 96, 160, 224 and 288, because halved chroma and
    // compression blend the colours near the edges.
    expectSamePicture(
      pictureOf(BARS.length, 1, (bar) => pixelAt(shown, 32 + 64 * bar, 90)),
      pictureOf(BARS.length, 1, (bar) => [...BARS[bar]!, 255]),
      { tolerance },
    )
  }
})

test('a trimmed file begins in the middle of its encoded frames', async () => {
  const whole = await media.videoFixture({ seconds: 3, soundTracks: 0, options: ['-bf', '0'] })
  // The piece starts 1.5 seconds in, which is frame 45 at 30 frames a second, and lasts 30 frames.
  // Frame 0 of the asset must therefore show 45 and frame 29 must show 74.
  const piece = { durationMs: 1000, mediaTime: 1.5 * 15_360 }
  const asset = await openUrl(await media.editedFixture(whole, [piece]))
  const store = createStore()
  expect(asset.video.frames.length).toBe(30)
  for (const frame of [0, 29]) {
    expect(numberShownBy(await textureOf(store, asset, frame))).toBe(45 + frame)
  }
})

test.each(['SwiftShader', 'A graphics card'])(
  'transparent videos come with their transparency on %s',
  async (renderer) => {
    useRenderer(renderer)
    const picture =
      'color=white:size=64x64:rate=10:duration=1,format=yuva420p,geq=lum=p(X\\,Y):cb=128:cr=128:a=4*X'
    const args = ['-f', 'lavfi', '-i', picture, '-c:v', 'libvpx', '-auto-alt-ref', '0']
    const asset = await openUrl(await media.ffmpegFixture('.webm', args))
    expect(asset.video.planes.kind).toBe('alpha')
    // The video is white with an alpha of four times x, and the texture holds premultiplied
    // colour, so all four channels equal the alpha: 40 at x = 10, and 252 at the last column.
    expectSamePicture(
      pictureIn(await textureOf(createStore(), asset, 3, { width: 64, height: 64 })),
      pictureOf(64, 64, (x) => [4 * x, 4 * x, 4 * x, 4 * x]),
      { tolerance: 4 },
    )
  },
)

/** A second of the same ramp in each width, put into one file as they are. */
const resizedVideo = async (widths: readonly number[], extension: string, codec: string[]) => {
  // The ramps depend on X/W and Y/H, not on pixels, so every width shows the same picture and
  // frames of different sizes can be compared after scaling.
  const shade = 'format=yuv444p,geq=lum=40+150*X/W:cb=128:cr=80+90*Y/H,format=yuv420p'
  const parts = widths.map((width) => {
    const black = `color=black:size=${width}x${(width * 9) / 16}:rate=10:duration=1`
    return media.ffmpegFixture('.mkv', ['-f', 'lavfi', '-i', `${black},${shade}`, ...codec])
  })
  const files = (await Promise.all(parts)).map((url) => `file 'file:${url.replace('/@fs', '')}'`)
  // The list for ffmpeg's concat reader travels inside a data URL, which is why the data protocol
  // and absolute paths have to be allowed below.
  const list = `data:text/plain;base64,${btoa(['ffconcat version 1.0', ...files].join('\n'))}`
  const read = ['-f', 'concat', '-safe', '0', '-protocol_whitelist', 'file,data', '-i', list]
  const tag = extension === '.mp4' ? ['-tag:v', 'avc3'] : []
  // Copying the streams without encoding them again keeps the change of size in the file. For mp4
  // the avc3 tag goes with parameters that are repeated in the stream, as the second part needs
  // its own.
  return openUrl(await media.ffmpegFixture(extension, [...read, '-c', 'copy', ...tag]))
}

test.each([
  ['.webm', [640, 320], ['-c:v', 'libvpx', '-b:v', '3M']],
  ['.webm', [320, 640], ['-c:v', 'libvpx', '-b:v', '3M']],
  ['.mp4', [640, 320], ['-c:v', 'libx264', '-x264-params', 'repeat-headers=1']],
])(
  'a %s whose frames change their width, %j, shows them alike',
  async (extension, widths, codec) => {
    const asset = await resizedVideo(widths, extension, codec)
    const { width, height } = asset.video
    expect(width).toBe(widths[0])
    // The region is in pixels of the asset, whose size is that of the first part. For 640 by 360
    // it starts at (160, 180), a point that lies elsewhere in the 320-wide frames of the second
    // part.
    const region = { x: width / 4, y: height / 2, width: width / 2, height: height / 2 }
    const small = { width: 160, height: 90 }
    for (const renderer of ['SwiftShader', 'A graphics card']) {
      useRenderer(renderer)
      for (const copy of [{ width, height }, small, { ...small, region }]) {
        const store = createStore()
        // At ten frames a second and one second for each width, frame 5 comes from the first part
        // and frame 15 from the second.
        const [before, after] = [
          pictureIn(await textureOf(store, asset, 5, copy)),
          pictureIn(await textureOf(store, asset, 15, copy)),
        ]
        expectSamePicture(after, before, { tolerance: 6 })
      }
    }
  },
)

test('playing decodes ahead, also across the end of a video that repeats', async () => {
  const asset = await open({ seconds: 1 })
  const store = createStore()
  const frameTicks = TICKS_PER_SECOND / 30
  // Position 65 is frame 5 in repetition 2.
  const requestAt = (position: number) => ({
    asset,
    frameNumber: position % 30,
    loop: { repetition: Math.floor(position / 30) },
    copies: [SIZE],
    caller: 'playback',
  })
  const playhead = {
    ticks: 0,
    // Gives the first frame strictly after the given moment, so asking again with the moment it
    // returned moves on by one; undefined after position 89 ends the lookahead.
    next(after: number) {
      const position = Math.floor(after / frameTicks) + 1
      return position < 90
        ? { ticks: position * frameTicks, requests: [requestAt(position)] }
        : undefined
    },
  }
  const shown: number[] = []
  for (let position = 0; position < 90; position += 1) {
    // The same playhead object is registered in each pass, so moving its ticks is how the store
    // learns that playback went on.
    playhead.ticks = position * frameTicks
    await vi.waitUntil(
      () => {
        // One whole demand pass for each poll: the frame on screen is requested and the lookahead
        // registered between begin and end. Polling stops at the first pass that has the frame, so
        // each position is pushed once.
        beginVideoDemandPass(store, now())
        const { frame, error } = requestVideoFrame(store, requestAt(position))
        registerVideoLookahead(store, playhead)
        endVideoDemandPass(store)
        if (error) throw error.cause
        if (frame) shown.push(numberShownBy(frame.copies.get(frameCopyKey(SIZE))!))
        return frame
      },
      { interval: 5, timeout: 10_000 },
    )
  }
  expect(shown).toEqual(Array.from({ length: 90 }, (_, position) => position % 30))
  // Ninety pictures come from 30 different frames. Staying below 40 shows that the repetitions
  // reuse held frames, as decoding each round anew would take about 90.
  expect(store.stats.decodedFrames).toBeLessThan(40)
})

test('the missing end of a broken download fails alone', async () => {
  // With faststart the index is at the front, so the file still opens after its second half is cut
  // off.
  const whole = await media.videoFixture({ seconds: 10, options: ['-movflags', 'faststart'] })
  const size = Number((await fetch(whole, { method: 'HEAD' })).headers.get('Content-Length'))
  const asset = await openUrl(await media.truncatedFixture(whole, Math.round(size / 2)))
  const store = createStore()
  expect(numberShownBy(await textureOf(store, asset, 20))).toBe(20)
  // Asks for the same missing frame twice, then for its neighbour, so that a remembered failure is
  // reported as well as a new one.
  for (const frame of [290, 290, 289]) {
    await expect(textureOf(store, asset, frame)).rejects.toThrow('exceeds source size')
  }
  // The store must still serve frames from the intact half after those failures.
  expect(numberShownBy(await textureOf(store, asset, 21))).toBe(21)
})

test('a stream whose entry points refer to earlier frames says so', async () => {
  // Entry points come every 30 frames, so frame 70 depends on a later one than the first; with
  // open-gop those are not IDR frames, and the message must name that cause.
  const openGroups = ['-x264-params', 'open-gop=1:keyint=30:min-keyint=30:scenecut=0:bframes=3']
  const asset = await open({ seconds: 3, options: openGroups })
  await expect(textureOf(createStore(), asset, 70)).rejects.toThrow(
    /^Video sample \d+ is marked as a keyframe but is not an IDR frame; open-GOP H.264 is not supported$/,
  )
})
