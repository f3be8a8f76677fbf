/*
 * Checks the WebM index against two kinds of file. Files encoded by ffmpeg are compared with what
 * ffprobe and the demuxer toolkit report for them, while files built byte by byte cover lacing,
 * broken ends and malformed elements. The byte builders nest: blocks go into a cluster, clusters
 * and tracks into a segment, and the segment follows a small header in a byte source. A
 * handwritten file that should open needs a picture track whose first indexed frame is a keyframe,
 * since the index is refused without one.
 */
import { execFile } from 'node:child_process'
import { readFile } from 'node:fs/promises'
import { promisify } from 'node:util'

import { ffmpegFixture, videoFixture } from '@kavrix/desktop-media/testing'
import { describe, expect, test } from 'vitest'

import { bytesSource, fileSource } from '../../testing/file-source.ts'
import { openDemuxer, WEBM_FORMATS } from '../demuxer.ts'
import { alphaSampleOf } from '../sample-tables.ts'
import { flippedCopies } from '../testing/flipped-copies.ts'
import { readWebmIndex } from './read-webm-index.ts'
import type { WebmIndex } from './read-webm-index.ts'

const run = promisify(execFile)

const indexOf = async (path: string): Promise<WebmIndex> => {
  const source = await fileSource(path)
  return readWebmIndex(source, source.size)
}

/**
 * ffprobe writes these numbers as strings, so the tests convert them before comparing.
 */
type Packet = { pts_time: string; size: string; flags: string }

const packetsOf = async (path: string, stream: string): Promise<Packet[]> => {
  const args = ['-v', 'error', '-select_streams', stream, '-show_packets', '-of', 'json', path]
  // A packet list in JSON can outgrow the default output limit of execFile, at which the call
  // would fail, so 64 MiB are allowed.
  return JSON.parse((await run('ffprobe', args, { maxBuffer: 2 ** 26 })).stdout).packets
}

describe('a file is indexed as other readers see it', () => {
  test.each([
    ['VP8 with Opus', {}, 'vp8', 'opus'],
    ['VP9 with Vorbis', { videoCodec: 'libvpx-vp9', audioCodec: 'libvorbis' }, 'vp09', 'vorbis'],
    ['a recording of unknown length', { options: ['-live', '1'] }, 'vp8', 'opus'],
  ])('%s', async (_, fixture, codec, audioCodec) => {
    const path = await videoFixture({ extension: '.webm', ...fixture })
    const index = await indexOf(path)
    expect(index).toMatchObject({ codec, timescale: 1000, audio: { codec: audioCodec } })
    const [video, audio] = [await packetsOf(path, 'v:0'), await packetsOf(path, 'a:0')]
    expect([...index.samples.sizes]).toEqual(video.map(({ size }) => Number(size)))
    // ffprobe gives seconds and the index milliseconds; rounding removes the floating-point
    // remainder of the product.
    const times = video.map(({ pts_time }) => Math.round(Number(pts_time) * 1000))
    expect([...index.samples.times]).toEqual(times)
    // At 30 frames a second the starts round to 0, 33, 67 and 100 ms, so a frame lasts 33 or 34.
    expect([...index.samples.durations].every((units) => units === 33 || units === 34)).toBe(true)
    const sound = index.audio!.samples
    expect(sound.map(({ segments }) => segments[0]!.size)).toEqual(
      audio.map(({ size }) => Number(size)),
    )
  })
})

test('transparent frames carry the place of their alpha picture', async () => {
  const transparent = `-f lavfi -i color=red@0.5:size=64x64:duration=0.3,format=yuva420p`
  // libvpx does not encode transparency together with alternate reference frames, so these are
  // turned off.
  const options = `-c:v libvpx -pix_fmt yuva420p -auto-alt-ref 0`
  const path = await ffmpegFixture('.webm', `${transparent} ${options}`.split(' '))
  const { alpha, samples } = await indexOf(path)
  for (let sample = 0; sample < samples.length; sample += 1) {
    // The alpha picture is stored behind the main picture in the same block group, so its offset
    // must be the greater one.
    expect(alphaSampleOf(alpha!, sample)!.offset).toBeGreaterThan(samples.offsets[sample]!)
  }
})

test('the toolkit finds the same sound also behind subtitles', async () => {
  // Base64 keeps the spaces and line breaks of the subtitles out of the command, which is split at
  // spaces below.
  const subtitles = `data:text/vtt;base64,${btoa('WEBVTT\n\n00:00.000 --> 00:00.100\nHello\n')}`
  const inputs = `-f lavfi -i color=red:size=64x64:duration=0.2 -f webvtt -i ${subtitles}`
  const sounds = '-f lavfi -i sine=duration=0.2 -f lavfi -i anullsrc=cl=stereo:d=0.2'
  const tracks = '-map 0 -map 1 -map 2 -map 3 -ac:a:0 1 -ac:a:1 2 -c:v libvpx -c:a libvorbis'
  const path = await ffmpegFixture('.webm', `${inputs} ${sounds} ${tracks}`.split(' '))
  const source = await fileSource(path)
  const { audio } = await readWebmIndex(source, source.size)
  const read = (offset: number, end: number) => source.read({ offset, length: end - offset })
  const input = openDemuxer(source.size, read, WEBM_FORMATS)
  // The file holds picture, subtitles, mono sound and stereo sound in that order. Subtitles do not
  // count, so the position is 1 and leads to the mono track; counting them would give 2 and lead
  // to the stereo track.
  const track = (await input.getTracks())[audio!.position]
  expect(track?.isAudioTrack() && (await track.getNumberOfChannels())).toBe(1)
  input.dispose()
})

/** Elements written by hand, for what no encoder here produces. */
const element = (id: number, ...content: (number | number[])[]): number[] => {
  const bytes = content.flat()
  const idBytes = id
    .toString(16)
    .match(/../g)!
    .map((pair) => Number.parseInt(pair, 16))
  // The size takes two bytes: 0x40 marks that width and the other 14 bits hold the length, so 300
  // bytes give 0x41 0x2c. Content must stay below 16383 bytes, because 14 set bits stand for an
  // unknown size.
  return [...idBytes, 0x40 | (bytes.length >> 8), bytes.length & 0xff, ...bytes]
}
const text = (value: string): number[] => [...new TextEncoder().encode(value)]
const trackOf = (number: number, type: number, codec: string): number[] =>
  element(0xae, element(0xd7, number), element(0x83, type), element(0x86, text(codec)))
/**
 * 0x80 marks a track number of one byte. The time is a 16-bit offset from the cluster's time, high
 * byte first.
 */
const simpleBlock = (track: number, time: number, flags: number, data: number[]): number[] =>
  element(0xa3, 0x80 | track, time >> 8, time & 0xff, flags, data)
/**
 * The default flag makes a keyframe; passing 0 makes a delta frame.
 */
const frame = (time: number, flags = 0x80): number[] => simpleBlock(1, time, flags, [1, 2, 3])
const TRACKS = element(0x1654ae6b, trackOf(1, 1, 'V_VP8'), trackOf(2, 2, 'A_OPUS'))

const fileOfSegment = (...children: number[][]): Uint8Array<ArrayBuffer> =>
  Uint8Array.from([...element(0x1a45dfa3, 0), ...element(0x18538067, ...children)])
const indexOfFile = (bytes: Uint8Array<ArrayBuffer>): Promise<WebmIndex> =>
  readWebmIndex(bytesSource('written', bytes), bytes.length)
const indexOfSegment = (...children: number[][]): Promise<WebmIndex> =>
  indexOfFile(fileOfSegment(...children))
/**
 * The cluster starts at time 0, so the times given to its blocks are also their times in the file.
 */
const cluster = (...blocks: number[][]): number[] =>
  element(0x1f43b675, element(0xe7, 0), ...blocks)

test('laced sound is cut into its frames', async () => {
  const zeros = (count: number): number[] => Array.from({ length: count }, () => 0)
  // The first data byte is the number of frames less one, and the last frame takes what the other
  // sizes leave. Sums: 255 + 45 gives 300, which leaves 10 of 310. Differences: 0x84 is a size of
  // 4, and 0xc1 holds 65, less a bias of 63, so the next is 2 larger at 6, which leaves 1 of 11.
  // Equal shares: 9 bytes over 3 frames give 3 each.
  const laces: [string, number, number[], number[]][] = [
    ['sums of bytes', 0x02, [1, 255, 45, ...zeros(310)], [300, 10]],
    ['differences', 0x06, [2, 0x81 + 3, 0xbf + 2, ...zeros(11)], [4, 6, 1]],
    ['equal shares', 0x04, [2, ...zeros(9)], [3, 3, 3]],
  ]
  for (const [name, flags, data, sizes] of laces) {
    // The picture frame is needed for the index to open at all, and the second sound block ends
    // the laced one at 30 ms.
    const { audio } = await indexOfSegment(
      TRACKS,
      cluster(frame(0), simpleBlock(2, 0, flags, data), simpleBlock(2, 30, 0, [9])),
    )
    const packets = audio!.samples.slice(0, -1)
    expect([name, packets.map(({ segments }) => segments[0]!.size)]).toEqual([name, sizes])
    const lastPacket = packets.at(-1)!
    // The frames share the time up to the next block, so the last must end at exactly 30 ms, with
    // nothing lost to rounding.
    expect(lastPacket.cts + lastPacket.duration).toBe(30_000)
  }
})

test('frames before the tracks are not indexed, and the last one lasts as long as the one before', async () => {
  // The first cluster comes while no track is known, so its frame at 7 is passed over. The frame
  // at 50 has no successor and takes the 40 of the one before.
  const { samples } = await indexOfSegment(cluster(frame(7)), TRACKS, cluster(frame(10), frame(50)))
  expect([[...samples.times], [...samples.durations]]).toEqual([
    [10, 50],
    [40, 40],
  ])
})

test('a recording that broke off, wherever it did, plays to its last whole frame', async () => {
  const segment = [
    cluster(frame(0), simpleBlock(2, 0, 0, [9]), frame(40)),
    cluster(frame(80), simpleBlock(2, 80, 0, [9, 9, 9]), frame(120)),
  ]
  const bytes = fileOfSegment(TRACKS, ...segment)
  // Taking off both clusters and adding back one with just the first frame gives the size at which
  // that frame is complete. One byte less leaves no whole frame to play.
  const firstEnd = bytes.length - segment.flat().length + cluster(frame(0)).length
  const timesUpTo = async (size: number): Promise<number[]> => [
    ...(await indexOfFile(bytes.slice(0, size))).samples.times,
  ]
  await expect(timesUpTo(firstEnd - 1)).rejects.toThrow()
  const found: string[] = []
  for (let size = firstEnd; size <= bytes.length; size += 1) {
    found.push((await timesUpTo(size)).join(' '))
  }
  // A set keeps the order of first appearance, so the growing file yields these four lists in turn
  // and no other.
  expect([...new Set(found)]).toEqual(['0', '0 40', '0 40 80', '0 40 80 120'])
})

test('frames that a stuttering camera gave the same time keep their order, each with its own', async () => {
  const blocks = [0, 33, 33, 34, 34, 70].map((time) => frame(time))
  const { samples } = await indexOfSegment(TRACKS, cluster(...blocks))
  // The second 33 moves to 34, which pushes the two frames at 34 on to 35 and 36; 70 is still free
  // and stays.
  expect([...samples.times]).toEqual([0, 33, 34, 35, 36, 70])
  expect([...samples.durations]).toEqual([33, 1, 1, 1, 34, 34])
})

// Each row gives a name, the children of the segment and a part of the expected message. The rows
// with broken sound blocks begin with a good picture frame, after which a WebmEndError would be
// swallowed, so they must fail with another kind of error.
test.each([
  [
    'another codec',
    [element(0x1654ae6b, trackOf(1, 1, 'V_MPEG4'))],
    'codec V_MPEG4 is not supported',
  ],
  ['no picture', [element(0x1654ae6b, trackOf(1, 2, 'A_OPUS'))], 'no video track entry'],
  [
    'a delta frame first',
    [TRACKS, cluster(frame(0, 0))],
    'first WebM video frame to be a keyframe',
  ],
  ['a laced picture', [TRACKS, cluster(frame(0, 0x82))], 'is laced; a video block holds one frame'],
  ['an invisible picture', [TRACKS, cluster(frame(0, 0x88))], 'is invisible'],
  ['a scale of 0', [element(0x1549a966, element(0x2ad7b1, 0))], 'TimestampScale is 0'],
  [
    'a huge number',
    [element(0x1654ae6b, element(0xae, element(0xd7, text('123456789'))))],
    'holds 9 bytes',
  ],
  ['an element cut off by the end', [TRACKS, [0x1a]], "runs past the file's end"],
  [
    'uneven fixed lacing',
    [TRACKS, cluster(frame(0), simpleBlock(2, 0, 4, [2, ...text('0123456789')]))],
    'not a multiple of 3 frames',
  ],
  [
    'lace sizes past the end',
    [TRACKS, cluster(frame(0), simpleBlock(2, 0, 2, [1, 99, 0]))],
    'lace sizes past its end',
  ],
  [
    'a block that ends inside its header',
    [TRACKS, cluster(element(0xa3, [0x81, 0]))],
    'ends inside its header',
  ],
  [
    'a block that ends inside its lace sizes',
    [TRACKS, cluster(frame(0), simpleBlock(2, 0, 2, [9, 255]))],
    'ends inside its header',
  ],
])('%s is refused', async (_, children, message) => {
  await expect(indexOfSegment(...children)).rejects.toThrow(message)
})

test('flipped bytes open or fail, and never hang', async () => {
  const path = await videoFixture({ extension: '.webm', seconds: 0.2, width: 64, height: 36 })
  const original = new Uint8Array(await readFile(path))
  const outcomes = new Set<string>()
  for (const bytes of flippedCopies(original.subarray(0, 4000), { count: 400 })) {
    // A refusal is a valid result here and becomes undefined, while a hang would run into the time
    // limit of the test.
    const index = await readWebmIndex(bytesSource('flipped', bytes), bytes.length).catch(() => {})
    outcomes.add(index ? 'opened' : 'failed')
  }
  // Both outcomes must occur, or the flips would prove too little; sorting makes their order
  // irrelevant.
  expect([...outcomes].toSorted()).toEqual(['failed', 'opened'])
})
