/*
 * Runs `readMp4Index` on generated videos and compares the result with what ffprobe lists for the
 * same file. `indexOf` and `expectSameSamples` carry the comparisons, while the later tests patch,
 * cut or flip bytes in memory and expect a clear error or a usable index. Running them takes
 * ffprobe on the path as well as the fixture helpers.
 */
import { execFile } from 'node:child_process'
import { readFile } from 'node:fs/promises'
import { promisify } from 'node:util'

import { editedFixture, ffmpegFixture, videoFixture } from '@kavrix/desktop-media/testing'
import { TICKS_PER_SECOND } from '@kavrix/editor-document'
import { describe, expect, test } from 'vitest'

import { bytesSource, fileSource } from '../../testing/file-source.ts'
import { audioSampleAt, frameTicks } from '../media-index.ts'
import type { VideoMediaIndex } from '../media-index.ts'
import { readAudioSample, readVideoSample } from '../sample-tables.ts'
import { flippedCopies } from '../testing/flipped-copies.ts'
import { readMp4EditList } from './edit-list.ts'
import { readMp4Index } from './read-mp4-index.ts'

const run = promisify(execFile)

/**
 * ffprobe writes these numbers as strings in its JSON, so each use converts them first.
 */
type Packet = { pts_time: string; size: string; pos: string; flags: string }

/** The same facts from a reader that is not ours. */
const packetsOf = async (path: string, stream: string): Promise<Packet[]> => {
  const args = ['-v', 'error', '-select_streams', stream, '-show_packets', '-of', 'json', path]
  // The listing has an entry for every packet and can outgrow the default limit of `execFile`,
  // which would end the process and reject.
  const { stdout } = await run('ffprobe', args, { maxBuffer: 64 * 1_048_576 })
  return JSON.parse(stdout).packets
}

const indexOf = async (path: string): Promise<VideoMediaIndex> => {
  const source = await fileSource(path)
  // The index leaves out the container and the source, which the media helpers used below expect
  // beside it.
  return { container: 'mp4', source, ...(await readMp4Index(source)) }
}

const seconds = (ticks: number): number => ticks / TICKS_PER_SECOND

const expectSameSamples = async (path: string, index: VideoMediaIndex): Promise<void> => {
  const { video, audio } = index
  const videoPackets = await packetsOf(path, 'v:0')
  expect(video.samples.length).toBe(videoPackets.length)
  // Packets arrive in decode order, which is also the order of the stored samples, so both sides
  // can be compared by number.
  videoPackets.forEach((packet, number) => {
    const { offset, size, isKeyframe } = readVideoSample(video.samples, number)
    const keyFlag = packet.flags.startsWith('K')
    expect([offset, size, isKeyframe]).toEqual([Number(packet.pos), Number(packet.size), keyFlag])
  })
  // Frames are numbered as they are shown. With reordered frames the packet times are not
  // ascending, so they are sorted before the comparison, which allows 0.00005 seconds.
  const times = videoPackets.map(({ pts_time }) => Number(pts_time)).toSorted((a, b) => a - b)
  times.forEach((time, frame) => expect(seconds(frameTicks(index, frame))).toBeCloseTo(time, 4))
  // Without sound ffprobe is not asked, and both counts have to be 0.
  const audioPackets = audio ? await packetsOf(path, 'a:0') : []
  expect(audio?.samples.length ?? 0).toBe(audioPackets.length)
  audioPackets.forEach((packet, number) => {
    const { segments } = readAudioSample(audio!.samples, number)
    expect(segments).toEqual([{ offset: Number(packet.pos), size: Number(packet.size) }])
    const { timestampTicks } = audioSampleAt(index, number)!
    expect(seconds(timestampTicks)).toBeCloseTo(Number(packet.pts_time), 4)
  })
}

describe('a file is indexed as other readers see it', () => {
  // The rows vary where the movie box lies, whether samples are listed or come in fragments, how a
  // track fragment finds its base, and the sign of the time offsets.
  test.each([
    ['with reordered frames and its movie box at the end', {}],
    ['with its movie box first', { options: ['-movflags', '+faststart'] }],
    ['without reordered frames', { options: ['-bf', '0'], keyframeInterval: 10 }],
    ['in fragments', { options: ['-movflags', '+frag_keyframe+empty_moov'], keyframeInterval: 8 }],
    [
      'in fragments whose tracks share a base',
      { options: ['-movflags', '+frag_keyframe+default_base_moof+delay_moov'] },
    ],
    ['with offsets below zero', { options: ['-movflags', '+negative_cts_offsets'] }],
    ['as a QuickTime file', { extension: '.mov' }],
    ['without sound', { soundTracks: 0 }],
  ])('%s', async (_, fixture) => {
    const path = await videoFixture({ seconds: 1, ...fixture })
    const index = await indexOf(path)
    await expectSameSamples(path, index)
    expect(index.video).toMatchObject({ width: 320, height: 180, offsetTicks: expect.any(Number) })
    // `durationTicks` is the end on the timeline, not a length, so the time of the first frame is
    // taken off. One decimal allows 0.05 seconds either way.
    expect(seconds(index.durationTicks - frameTicks(index, 0))).toBeCloseTo(1, 1)
  })
})

test('sound facts come from the decoder description, not from the sample entry', async () => {
  // Neither layout has two channels, so a reader that assumed stereo would fail on both.
  const layouts = [
    ['mono', 1],
    ['5.1', 6],
  ] as const
  for (const [layout, channels] of layouts) {
    const filter = `aformat=channel_layouts=${layout}`
    const path = await videoFixture({ options: ['-af', filter, '-ar', '44100'] })
    const { audio } = await indexOf(path)
    expect(audio).toMatchObject({ sampleRate: 44_100, channels, codec: 'mp4a.40.2' })
    expect(audio!.decoderConfig.numberOfChannels).toBe(channels)
  }
})

test('a phone video is as wide as it is shown', async () => {
  const index = await indexOf(await videoFixture({ rotation: 90 }))
  // A quarter turn swaps the shown size, while the decoder is still told the size as coded.
  expect(index.video).toMatchObject({
    width: 180,
    height: 320,
    decoderConfig: { codedWidth: 320, codedHeight: 180, rotation: 90 },
  })
})

test('sound that begins later keeps its distance from the picture', async () => {
  const video = await videoFixture({ soundTracks: 0 })
  const sound = await videoFixture()
  // The offset applies to the input named after it, so only the sound is delayed. Splitting at
  // spaces requires fixture paths without any.
  const later = `-i ${video} -itsoffset 0.48 -i ${sound} -map 0:v -map 1:a -c copy`
  const path = await ffmpegFixture('.mp4', later.split(' '))
  const index = await indexOf(path)
  // The tolerance of 0.05 seconds leaves room for the length of an AAC frame, about 0.02 seconds.
  expect(seconds(audioSampleAt(index, 0)!.timestampTicks)).toBeCloseTo(0.48, 1)
})

test.each([
  ['two sound tracks', { soundTracks: 2 }, 'Expected at most one audio track, got 2'],
  ['two pictures', { videoTracks: 2 }, 'Expected one video track, got 2'],
  ['another video codec', { videoCodec: 'mpeg4' }, 'Expected avc1 or avc3 codec, got mp4v'],
  ['another sound codec', { audioCodec: 'libopus' }, 'Expected AAC-LC mp4a.40.2 audio, got Opus'],
])('%s is refused', async (_, fixture, message) => {
  // A fixture that could not be made would reject here too; matching the message ties the failure
  // to the refusal.
  await expect(videoFixture(fixture).then(indexOf)).rejects.toThrow(message)
})

test('several pieces of one track are refused with all of them named', async () => {
  const path = await editedFixture(await videoFixture(), [
    { mediaTime: 0, durationMs: 400 },
    { mediaTime: 6000, durationMs: 300 },
  ])
  // The pattern wants two entries inside the parentheses, so a message that named only the first
  // would fail.
  await expect(indexOf(path)).rejects.toThrow(/Unsupported edit list on MP4 track 1 \(.+, .+\)/)
})

test('a list of very many pieces is refused by their number', async () => {
  // One more than `MOST_EDITS`, so the count is refused while the movie box is read, before the
  // rule on several pieces is reached.
  const pieces = Array.from({ length: 1001 }, () => ({ mediaTime: 0, durationMs: 1 }))
  const path = await editedFixture(await videoFixture(), pieces)
  await expect(indexOf(path)).rejects.toThrow('MP4 elst table lists 1001 edits')
})

test('an edit shifts a track by its delay and its media time', () => {
  // The empty edit lasts 1000 units of the movie's 1000 per second, a delay of 1 second. The media
  // starts at 512 of 1024, or 0.5 seconds in, which leaves an offset of 0.5 seconds. One second of
  // media from 512 ends at 1536.
  const media = { segmentDuration: 1000, mediaTime: 512, rateInteger: 1, rateFraction: 0 }
  const empty = { ...media, mediaTime: -1 }
  const track = { id: 1, timescale: 1024, edits: [empty, media] }
  expect(readMp4EditList(track, { timescale: 1000 })).toEqual({
    offsetTicks: TICKS_PER_SECOND / 2,
    mediaStart: 512,
    mediaEnd: 1536,
  })
})

test('a file that ends inside its movie box does not open without its sound', async () => {
  // The copy has a buffer of its own that starts at 0, so positions found through `bytes.buffer`
  // are valid in `bytes` as well.
  const bytes = new Uint8Array(await readFile(await videoFixture()))
  const soundAt = Buffer.from(bytes.buffer).lastIndexOf('trak')
  // The cut falls just inside the last track. `findMovie` steps over a movie box that runs past
  // the end, so the video track, though complete, is not used.
  const cutOff = bytesSource('cut-off', bytes.slice(0, soundAt + 20))
  await expect(readMp4Index(cutOff)).rejects.toThrow('MP4 metadata was not found in cut-off')
})

test('a file that ends inside its media data says where it should go on', async () => {
  const bytes = new Uint8Array(await readFile(await videoFixture()))
  // The type follows the four bytes of the size, so the box begins 4 bytes before its name.
  // Cutting 1000 bytes ahead of it ends inside the media data, whose header still announces
  // `movieAt` as its end.
  const movieAt = Buffer.from(bytes.buffer).lastIndexOf('moov') - 4
  const cutOff = bytesSource('cut-off', bytes.slice(0, movieAt - 1000))
  await expect(readMp4Index(cutOff)).rejects.toThrow(
    `Invalid next MP4 metadata offset ${movieAt} in cut-off`,
  )
})

describe('hostile files fail fast', () => {
  // `at` counts from the first letter of the box type: -4 is the size of the box, 4 its version
  // and flags, 8 the first field after them. Only the first occurrence of the type is changed.
  const patched = async (type: string, at: number, value: number): Promise<Uint8Array> => {
    const bytes = new Uint8Array(await readFile(await videoFixture()))
    const position = Buffer.from(bytes.buffer).indexOf(type)
    new DataView(bytes.buffer).setUint32(position + at, value)
    return bytes
  }

  // In `stsz` the constant size is at 8 and the number of samples at 12; in `stts` and `stco` the
  // number of entries is at 8.
  test.each([
    ['a size table that claims billions of samples', 'stsz', 12],
    ['a constant size with billions of samples', 'stsz', 8],
    ['a time table that claims billions of runs', 'stts', 8],
    ['a chunk table that claims billions of chunks', 'stco', 8],
  ])('%s', async (_, type, at) => {
    const bytes = await patched(type, at, 0xffff_fff0)
    await expect(readMp4Index(bytesSource('hostile', bytes))).rejects.toThrow()
  })

  test.each(['elst', 'esds'])('an empty %s box is named as damage of its file', async (type) => {
    // A size of 8 covers the header alone, so the content is empty. For `elst` the very first read
    // then raises the RangeError that `findMovie` turns into this message.
    const bytes = await patched(type, -4, 8)
    const opening = readMp4Index(bytesSource('hostile', bytes))
    await expect(opening).rejects.toThrow('MP4 moov box of hostile is damaged')
  })

  test('a fragment whose sound begins after all time', async () => {
    const options = ['-movflags', '+frag_keyframe+empty_moov']
    const bytes = new Uint8Array(await readFile(await videoFixture({ options })))
    // The last `tfdt` belongs to the sound, and its time begins after the type and four bytes of
    // version and flags. In a 64-bit time, 0x40 in the top byte means at least 2^62, far above the
    // largest safe integer.
    const soundTime = Buffer.from(bytes.buffer).lastIndexOf('tfdt') + 8
    bytes[soundTime] = 0x40
    const opening = readMp4Index(bytesSource('hostile', bytes))
    await expect(opening).rejects.toThrow(/^audio sample cts \d+ exceeds Number.MAX_SAFE_INTEGER$/)
  })

  test('a movie box full of empty boxes', async () => {
    const emptyBox = [0, 0, 0, 8, ...Buffer.from('free')]
    // The 1,048,576 bytes hold 131,072 boxes of 8 bytes. The first becomes a movie box around the
    // rest, which leaves 131,071 children, more than the limit of 100000.
    const bytes = new Uint8Array(Buffer.alloc(1_048_576, Uint8Array.from(emptyBox)))
    new DataView(bytes.buffer).setUint32(0, bytes.length)
    bytes.set(Buffer.from('moov'), 4)
    const opening = readMp4Index(bytesSource('hostile', bytes))
    await expect(opening).rejects.toThrow('More than 100000 boxes in one box of an MP4 file')
  })

  test('flipped bytes open or fail, and never hang', async () => {
    const original = new Uint8Array(await readFile(await videoFixture({ seconds: 0.2 })))
    const start = Buffer.from(original.buffer).indexOf('moov')
    const outcomes = new Set<string>()
    for (const bytes of flippedCopies(original, { count: 400, start })) {
      const outcome = readMp4Index(bytesSource('flipped', bytes))
      // A rejection is a valid outcome here, so the error is dropped and only the kind of outcome
      // is recorded.
      const index = await outcome.catch(() => undefined)
      outcomes.add(index ? 'opened' : 'failed')
      if (!index) continue
      const { durationTicks, mediaStartTicks, mediaEndTicks, video } = index
      const times = [durationTicks, mediaStartTicks, mediaEndTicks, video.offsetTicks]
      // A copy that opens must not carry NaN, an infinity or a missing value into its times.
      expect(times.filter((time) => !Number.isFinite(time))).toEqual([])
    }
    // Both outcomes have to occur; if all copies failed, the check on times would never have run.
    expect([...outcomes].toSorted()).toEqual(['failed', 'opened'])
  })
})
