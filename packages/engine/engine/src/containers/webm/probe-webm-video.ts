/*
 * Probes a WebM file with two readers: the demuxer gives the tracks' decoder configurations and
 * display size, `readWebmIndex` the samples. `probeWebmVideo` reads video first and then sound, if
 * there is any, and joins their time ranges. `readVideo` also decodes the first frame to settle
 * the colours, while `readAudio` shortens packets that stand before holes. Both check that the two
 * readers mean the same codec.
 */
import { unitsToTicks } from '@kavrix/editor-document'
import type { Input, InputAudioTrack, InputVideoTrack } from 'mediabunny'

import { createRangeRuntime, disposeRangeRuntime, readRange } from '../../bytes/index.ts'
import type { ByteSource, RangeRuntime } from '../../bytes/index.ts'
import { decoderHoldFromSps } from '../../h264/index.ts'
import { createPauses } from '../../tasks/index.ts'
import { createWindowedReader, openDemuxer, WEBM_FORMATS } from '../demuxer.ts'
import type { AudioTrack, VideoMediaIndex, VideoTrack } from '../media-index.ts'
import { createAudioSamplePacker } from '../sample-tables.ts'
import { durationsWithoutHoles } from '../sound-holes.ts'
import { orderVideoSamples, packOrderedVideo, shownUnitsOf, WHOLE_MEDIA } from '../video-order.ts'
import { probeDecoder } from './probe-decoder.ts'
import { readWebmIndex } from './read-webm-index.ts'
import type { WebmIndex } from './read-webm-index.ts'
import { vp9ColorSpaceCode } from './vp9-header.ts'

/**
 * Units per second of the sound packets' times and durations.
 */
const MICROSECONDS = 1_000_000

/** Vorbis has short packets for beats and clicks, and others that last many times as long. */
const LONGEST_VORBIS_FRAMES = 4096

/** Unspecified, BT.601 and SMPTE 170: what small and old recordings are in without saying so. */
const STANDARD_DEFINITION_CODES = new Set([0, 1, 3])

const colorSpaceCodeOf = (codec: string, keyframe: Uint8Array): number | undefined => {
  // VP8 gets the unspecified code, so `settleColorSpace` treats it as standard definition.
  if (codec === 'vp8') return 0
  return codec.startsWith('vp09') ? vp9ColorSpaceCode(keyframe) : undefined
}

/**
 * Without the empty fields, which would overwrite the defaults when spread over them.
 */
const declaredFields = (colorSpace: VideoColorSpaceInit | undefined): VideoColorSpaceInit =>
  Object.fromEntries(
    Object.entries(colorSpace ?? {}).filter(([, value]) => value !== null && value !== undefined),
  )

/**
 * With a standard definition code, declared fields win over SMPTE 170M, and that over the probe.
 * If only a BT.709 matrix is declared, the matrix stays BT.709, primaries and transfer become
 * SMPTE 170M, and the range is the probe's. With any other code, or none, the probe's colours hold
 * as a whole, and the declared ones only if it gave none.
 */
const settleColorSpace = (
  code: number | undefined,
  declared: VideoColorSpaceInit | undefined,
  probed: VideoColorSpaceInit | undefined,
): VideoColorSpaceInit | undefined => {
  if (code === undefined || !STANDARD_DEFINITION_CODES.has(code)) return probed ?? declared
  return {
    ...probed,
    primaries: 'smpte170m',
    transfer: 'smpte170m',
    matrix: 'smpte170m',
    ...declaredFields(declared),
  }
}

const checkSameTrack = (kind: string, number: number, own: string, other: string): void => {
  if (own === other) return
  throw new Error(
    `WebM ${kind} track ${number} is ${own}, the demuxer's primary ${kind} track ${other}`,
  )
}

const familyOf = (codec: string): string => codec.split('.')[0]!

const readVideo = async (
  track: InputVideoTrack,
  index: WebmIndex,
  source: ByteSource,
  runtime: RangeRuntime,
): Promise<{ video: VideoTrack; start: number; end: number }> => {
  const declared = await track.getDecoderConfig()
  if (!declared) throw new Error('WebM video codec has no decoder configuration')
  checkSameTrack('video', index.trackNumber, index.codec, familyOf(declared.codec))
  const { samples, timescale, alpha } = index
  // The first sample in decode order. It has to be a keyframe, since the probe hands it to the
  // decoder as one.
  const first = { offset: samples.offsets[0]!, length: samples.sizes[0]! }
  const keyframe = await readRange(runtime, source, first)
  const code = colorSpaceCodeOf(declared.codec, keyframe)
  const { configuration, colorSpace } = await probeDecoder(source.id, declared, keyframe)
  const settled = settleColorSpace(code, declared.colorSpace, colorSpace)
  const decoderConfig = { ...configuration, ...(settled && { colorSpace: settled }) }
  const ordered = orderVideoSamples(samples, WHOLE_MEDIA)
  // From the frame shown first, which need not be the one decoded first.
  const start = unitsToTicks(samples.times[ordered.order[0]!]!, timescale)
  return {
    start,
    end: start + unitsToTicks(shownUnitsOf(samples, ordered), timescale),
    video: {
      codec: declared.codec,
      width: await track.getDisplayWidth(),
      height: await track.getDisplayHeight(),
      timescale,
      decoderConfig,
      ...packOrderedVideo(samples, ordered, timescale),
      offsetTicks: 0,
      reorderDepth: ordered.reorderDepth,
      decoderHold: decoderHoldFromSps(decoderConfig),
      planes: alpha ? { kind: 'alpha', samples: alpha } : { kind: 'colour' },
    },
  }
}

type FoundAudio = { audio: AudioTrack; start: number; end: number }

const readAudio = async (
  track: InputAudioTrack,
  audio: WebmIndex['audio'],
): Promise<FoundAudio> => {
  const decoderConfig = await track.getDecoderConfig()
  if (!decoderConfig) throw new Error('WebM audio codec has no decoder configuration')
  if (!audio) throw new Error('WebM audio track has no blocks in the file')
  // Without a codec from the index there is nothing to compare.
  if (audio.codec) {
    checkSameTrack('audio', audio.trackNumber, audio.codec, familyOf(decoderConfig.codec))
  }
  const packets = audio.samples
  const start = packets.reduce((least, { cts }) => Math.min(least, cts), Infinity)
  const end = packets.reduce((most, { cts, duration }) => Math.max(most, cts + duration), 0)
  // Negative only if sound begins before zero. A start of -6500 is stored as 0, all other packets
  // move by the same amount, and `offsetTicks` carries the -6500 so that the true time can be had
  // back.
  const shift = Math.min(0, start)
  const durations = Float64Array.from(packets, ({ duration }) => duration)
  const { codec, sampleRate } = decoderConfig
  // At 48 kHz this is about 0.085 seconds, so with the 0.02 of tolerance a packet counts as
  // followed by a hole from about 0.105 on. For other codecs the usual duration alone sets the
  // limit: with 20 ms packets, one of 40 ms is kept and one of 60 ms becomes 20 ms.
  const longestPacket = codec === 'vorbis' ? LONGEST_VORBIS_FRAMES / sampleRate : 0
  const durationOf = durationsWithoutHoles(durations, MICROSECONDS, longestPacket)
  const packer = createAudioSamplePacker(packets.length, packets.length)
  // Each packet announces its number of segments, and exactly these have to follow before the next
  // packet. The durations stored here are shortened, while `end` above comes from those in the
  // index.
  for (const { cts, duration, segments } of packets) {
    packer.addPacket(cts - shift, durationOf(duration), segments.length)
    for (const { offset, size } of segments) packer.addSegment(offset, size)
  }
  return {
    start: unitsToTicks(start, MICROSECONDS),
    end: unitsToTicks(end, MICROSECONDS),
    audio: {
      codec,
      sampleRate,
      channels: decoderConfig.numberOfChannels,
      timescale: MICROSECONDS,
      decoderConfig,
      samples: packer.finish(MICROSECONDS),
      offsetTicks: unitsToTicks(shift, MICROSECONDS),
    },
  }
}

/** The toolkit may call another track its first; the own reader's choice holds. */
const chosenAudioTrack = async (
  input: Input,
  audio: WebmIndex['audio'],
): Promise<InputAudioTrack | null> => {
  // The position counts tracks of all kinds, as `getTracks` lists them, not just those with sound.
  const track = audio && (await input.getTracks())[audio.position]
  // Without sound in the index this may still find a track; `readAudio` then throws, so the sound
  // is not dropped in silence.
  return track?.isAudioTrack() ? track : input.getPrimaryAudioTrack()
}

/** The index of a WebM file, with a decoder configuration that has decoded its first frame. */
export const probeWebmVideo = async (
  source: ByteSource,
  size: number,
): Promise<Omit<VideoMediaIndex, 'container' | 'source'>> => {
  const runtime = createRangeRuntime()
  const input = openDemuxer(size, createWindowedReader(runtime, source, size), WEBM_FORMATS)
  try {
    const videoTrack = await input.getPrimaryVideoTrack()
    if (!videoTrack) throw new Error('WebM has no video track')
    const index = await readWebmIndex(source, size)
    const pauseIfDue = createPauses()
    const found = await readVideo(videoTrack, index, source, runtime)
    await pauseIfDue()
    const audioTrack = await chosenAudioTrack(input, index.audio)
    const sound = audioTrack ? await readAudio(audioTrack, index.audio) : undefined
    // The duration is the video's end alone, while the media range covers sound too and never
    // starts below 0. Video from 0 to 100 with sound from -5 to 120 gives a duration of 100 and a
    // range of 0 to 120.
    return {
      durationTicks: found.end,
      mediaStartTicks: Math.max(0, Math.min(found.start, sound?.start ?? Infinity)),
      mediaEndTicks: Math.max(found.end, sound?.end ?? 0),
      video: found.video,
      ...(sound && { audio: sound.audio }),
    }
  } finally {
    // Also after a failure. The input holds a reader made on the runtime, so it goes first.
    input.dispose()
    disposeRangeRuntime(runtime)
  }
}
