/*
 * Opens generated clips and sounds through the index functions and checks what comes back, using
 * the browser's own file storage and audio decoder. Each test makes a fixture, wraps it as a byte
 * source and uses the id of that source as the media key, which ties it to one opening in memory
 * and one stored entry. The audio tests go a step further and decode the packets with decodeAll,
 * because an index with wrong offsets or sizes could still report a plausible duration.
 */
import { TICKS_PER_SECOND } from '@kavrix/editor-document'
import { describe, expect, test, vi } from 'vitest'

import { createRangeRuntime, disposeRangeRuntime } from '../bytes/index.ts'
import type { ByteSource } from '../bytes/index.ts'
import { collectCacheUsage } from '../device/index.ts'
import { media, sourceOf } from '../testing/browser-media.ts'
import { audioSourceOfIndex, openAudioAsset } from './audio-files/audio-sample-source.ts'
import { metadataFileName } from './metadata-cache/metadata-directory.ts'
import { frameIndexAtTicks, openMediaIndex, openVideoIndex } from './open-media-index.ts'
import { readVideoMetadata } from './read-video-metadata.ts'
import { AUDIO_SEGMENT_BYTES } from './sample-tables.ts'

/**
 * The key comes from the source and not from the asset, so two calls with one source share an
 * index whatever asset ids they pass.
 */
const open = (source: ByteSource, assetId = 'clip') =>
  openVideoIndex({ assetId, key: source.id, source })

const seconds = (ticks: number): number => ticks / TICKS_PER_SECOND

test('one file is opened once, whoever waits for it', async () => {
  const source = sourceOf(await media.videoFixture())
  const controller = new AbortController()
  const leaving = openVideoIndex({
    assetId: 'leaving',
    key: source.id,
    source,
    signal: controller.signal,
  })
  const staying = open(source)
  // Both callers are already waiting for the same opening at this point. The abort may reject the
  // first only; the second still needs the result.
  controller.abort(new Error('closed the panel'))
  await expect(leaving).rejects.toThrow('closed the panel')
  const asset = await staying
  expect(asset).toMatchObject({ container: 'mp4', assetId: 'clip', key: source.id })
  // Each call returns a new outer object, but the video part inside is shared, so identity shows
  // that nothing was opened again.
  expect((await open(source, 'again')).video).toBe(asset.video)
  // The expected frames fit one second at 30 frames per second: 0.5 s is frame 15, 0.99 s falls in
  // frame 29, and 7 s is past the end and stays on the last frame.
  expect([0, 0.5, 0.99, 7].map((at) => frameIndexAtTicks(asset, at * TICKS_PER_SECOND))).toEqual([
    0, 15, 29, 29,
  ])
})

describe('a stored index is used again', () => {
  // The handles are requested without the create option, so this rejects while there is no entry,
  // which whenStored turns into another round of waiting.
  const entryOf = async (key: string): Promise<FileSystemFileHandle> => {
    const root = await navigator.storage.getDirectory()
    const directory = await root.getDirectoryHandle('kavrix-mp4-metadata')
    return directory.getFileHandle(await metadataFileName(key))
  }
  const bytesOnDisk = (): number | undefined =>
    collectCacheUsage().find(({ cache }) => cache === 'videoMetadata')?.bytes
  // readVideoMetadata does not wait for its entry to be written, so a test that needs the entry
  // has to. An existing file may still be empty, hence the check of its size.
  const whenStored = (key: string) =>
    vi.waitUntil(
      () =>
        entryOf(key).then(
          async (entry) => (await entry.getFile()).size > 0,
          () => false,
        ),
      10_000,
    )

  test('by a page that cannot reach the file any more', async () => {
    const source = sourceOf(await media.videoFixture({ extension: '.webm' }))
    const built = await readVideoMetadata(source.id, source, 'video')
    await whenStored(source.id)
    // Every read fails, so the second call can succeed only if it takes the whole index from the
    // stored entry.
    const unreachable = { ...source, read: () => Promise.reject(new Error('offline')) }
    const usedBefore = bytesOnDisk()
    const stored = await readVideoMetadata(source.id, unreachable, 'video')
    // Using an entry must not count its bytes a second time.
    expect(bytesOnDisk()).toBe(usedBefore)
    // The two sources wrap different read functions and cannot be equal, so they are left out here
    // and only their sizes are compared below.
    expect({ ...stored, source: undefined }).toEqual({ ...built, source: undefined })
    expect(stored.source.size).toBe(built.source.size)
  })

  test('unless it is damaged', async () => {
    const source = sourceOf(await media.videoFixture())
    await readVideoMetadata(source.id, source, 'video')
    await whenStored(source.id)
    // Without keepExistingData the file would start out empty, and the test would damage far more
    // than the two characters it means to.
    const writable = await (await entryOf(source.id)).createWritable({ keepExistingData: true })
    // The length of the configuration text stays, its first characters do not.
    await writable.write({ type: 'write', position: 56 + 80 + 4, data: 'xx' })
    await writable.close()
    // The error is expected, so it is kept out of the test output and counted instead.
    const logged = vi.spyOn(console, 'error').mockImplementation(() => {})
    // A damaged entry costs one logged error, after which the index is built from the file as if
    // nothing had been stored.
    expect((await readVideoMetadata(source.id, source, 'video')).container).toBe('mp4')
    expect(logged).toHaveBeenCalledOnce()
    logged.mockRestore()
  })
})

describe('WebM files are opened with what the decoder said', () => {
  test('old recordings get the colours of standard definition', async () => {
    const asset = await open(sourceOf(await media.videoFixture({ extension: '.webm' })))
    expect(asset.video.decoderConfig.colorSpace).toMatchObject({ matrix: 'smpte170m' })
    expect(asset.audio).toMatchObject({ codec: 'opus', sampleRate: 48_000 })
    expect(asset.audio!.offsetTicks).toBeLessThanOrEqual(0)
  })

  test('declared colours stay', async () => {
    // These options write BT.709 into the file, which must win over the smpte170m that the test
    // above expects for a file without them.
    const colours = '-colorspace bt709 -color_primaries bt709 -color_trc bt709'.split(' ')
    const options = { extension: '.webm', videoCodec: 'libvpx-vp9', options: colours }
    const asset = await open(sourceOf(await media.videoFixture(options)))
    expect(asset.video.codec).toMatch(/^vp09/)
    expect(asset.video.decoderConfig.colorSpace).toMatchObject({ matrix: 'bt709' })
  })

  test('a type that is padded with zero bytes is the type', async () => {
    const source = sourceOf(await media.videoFixture({ extension: '.webm' }))
    const read: ByteSource['read'] = async (range, options) => {
      // The change is made on a copy, so the bytes that the source handed out stay as they were.
      const bytes = (await source.read(range, options)).slice()
      // The type stands at the start of the file, so reads from further on pass through unchanged.
      if (range.offset > 0) return bytes
      // 0x42 0x82 is the EBML id of the document type, and the byte after it holds the length. The
      // new length byte 0x88 means 8 bytes: four letters and four zeros.
      const typeAt = bytes.findIndex((byte, at) => byte === 0x42 && bytes[at + 1] === 0x82)
      // The four bytes of the element that follows become padding.
      bytes.set([0x88, ...new TextEncoder().encode('webm'), 0, 0, 0, 0], typeAt + 2)
      return bytes
    }
    expect((await open({ ...source, read })).container).toBe('webm')
  })
})

describe('audio files are indexed packet by packet', () => {
  test.each([
    ['.mp3', 'mp3', []],
    ['.wav', 'pcm-s16', []],
    ['.ogg', 'vorbis', ['-c:a', 'libvorbis']],
    ['.opus', 'opus', ['-b:a', '256k', '-frame_duration', '60']],
    ['.flac', 'flac', []],
    ['.m4a', 'mp4a.40.2', []],
  ])('%s', async (extension, codec, options) => {
    const source = sourceOf(await media.soundFixture({ extension, seconds: 3, options }))
    const asset = await openAudioAsset({ assetId: 'song', key: source.id, source })
    expect(asset.decoderConfig.codec).toBe(codec)
    // With a precision of 0 the duration may be off by less than half a second, which leaves room
    // for the padding that codecs add.
    expect(seconds(asset.durationTicks)).toBeCloseTo(3, 0)
    const last = asset.firstSampleAtTicks(2.5 * TICKS_PER_SECOND)
    // The end is exclusive, so this reads packets 0 to last and must return last + 1 chunks.
    const read = await asset.readSamples(0, last + 1)
    expect(read.chunks?.length).toBe(last + 1)
    const decoded = await decodeAll(asset.decoderConfig, read.chunks!)
    // The packets reach to about 2.5 s; the lower bound leaves some slack for what a decoder does
    // not put out.
    expect(decoded).toBeGreaterThan(2.3)
  })

  test('also those that go over several pages', async () => {
    const options = '-b:a 256k -frame_duration 60 -page_duration 20000000'.split(' ')
    const source = sourceOf(await media.soundFixture({ extension: '.opus', seconds: 8, options }))
    const { audio } = await openMediaIndex({ key: source.id, source }, 'audio')
    const { segments, length } = audio!.samples
    // More segments than packets proves that at least one packet lies in several pieces, the case
    // this test is about.
    expect(segments.byteLength / AUDIO_SEGMENT_BYTES).toBeGreaterThan(length)
    const asset = await openAudioAsset({ assetId: 'song', key: source.id, source })
    const { chunks } = await asset.readSamples(0, Infinity)
    expect(await decodeAll(asset.decoderConfig, chunks!)).toBeCloseTo(8, 0)
  })

  test('of a half-downloaded file, what is there', async () => {
    // faststart moves the movie box in front of the media data, so the first 40,000 bytes still
    // hold the tables that describe the sound.
    const options = ['-movflags', '+faststart']
    const whole = await media.soundFixture({ extension: '.m4a', seconds: 8, options })
    const source = sourceOf(await media.truncatedFixture(whole, 40_000))
    const asset = await openAudioAsset({ assetId: 'song', key: source.id, source })
    expect(seconds(asset.durationTicks)).toBeGreaterThan(1)
  })

  test('a file that is not sound, and sound opened as a video, are refused', async () => {
    const picture = sourceOf(await media.pictureFixture())
    await expect(
      openAudioAsset({ assetId: 'x', key: picture.id, source: picture }),
    ).rejects.toThrow()
    const song = sourceOf(await media.soundFixture())
    // This puts an audio index under the key. The video request after it finds that index and
    // fails on its kind, without looking at the file.
    await openMediaIndex({ key: song.id, source: song }, 'audio')
    await expect(open(song)).rejects.toThrow('was opened as an audio file, not a video')
    const other = sourceOf(await media.soundFixture())
    // No index is open for this source, so its first bytes are examined; 49 44 33 spells ID3, the
    // tag at the start of many MP3 files.
    await expect(open(other)).rejects.toThrow(/is not MP4, MOV or WebM \(first bytes 494433/)
  })
})

test('sound that outlasts its picture ends where the file ends it', async () => {
  const url = await media.videoFixture({ seconds: 3, options: ['-vf', 'trim=end=0.5'] })
  const index = await open(sourceOf(url))
  // A precision of 1 allows 0.05 s either way, and the 3 below allows only 0.0005 s, much less
  // than one packet.
  expect(seconds(index.durationTicks)).toBeCloseTo(0.5, 1)
  // The last packet of 21 ms holds a few frames more than the sound, which the edit list cuts off.
  expect(seconds(audioSourceOfIndex(index)!.durationTicks)).toBeCloseTo(3, 3)
})

test('the sound of a video ends with its last packet, not with the picture', async () => {
  const short = ['-af', 'atrim=end=1', '-t', '3']
  const index = await open(sourceOf(await media.videoFixture({ seconds: 3, options: short })))
  const sound = audioSourceOfIndex(index)!
  expect(seconds(index.durationTicks)).toBeCloseTo(3, 1)
  expect(seconds(sound.durationTicks)).toBeCloseTo(1, 1)
  const runtime = createRangeRuntime()
  // A request returns at once, with or without chunks, so it is repeated until they have arrived.
  const request = () => sound.requestSamples(runtime, 0, 5, performance.now())
  await vi.waitUntil(() => request().chunks, 15_000)
  expect(request().chunks!.map(({ sample }) => sample.index)).toEqual([0, 1, 2, 3, 4])
  disposeRangeRuntime(runtime)
})

const decodeAll = async (
  config: AudioDecoderConfig,
  chunks: readonly { sample: { timestampTicks: number }; data: Uint8Array }[],
): Promise<number> => {
  let decoded = 0
  const decoder = new AudioDecoder({
    output: (data) => {
      // The decoder gives durations in microseconds.
      decoded += data.duration / 1_000_000
      // Decoded sound holds memory outside the garbage collector's view until it is closed.
      data.close()
    },
    error: (error) => expect.fail(error.message),
  })
  decoder.configure(config)
  for (const { sample, data } of chunks) {
    const timestamp = seconds(sample.timestampTicks) * 1_000_000
    // A decoder accepts only a key chunk after it is configured, and here every packet is passed
    // as one.
    decoder.decode(new EncodedAudioChunk({ type: 'key', timestamp, data }))
  }
  // Output arrives asynchronously; the sum is complete only after the flush.
  await decoder.flush()
  decoder.close()
  return decoded
}
