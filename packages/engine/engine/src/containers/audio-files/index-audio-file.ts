/*
 * Finds the byte position, time and length of each packet in an audio file and packs them into an
 * index. The demuxer yields packets without their place, so `readIndex` picks a collector: Ogg
 * files are matched against their scanned pages, uncompressed sound is computed from its first
 * packet, and other sound is located packet by packet. A collector returns undefined when packets
 * cannot be placed, which becomes an `AudioUndecodableError`. Times are then shifted so that none
 * is negative, and the shift is stored as `offsetTicks`.
 */
import { microsecondsToTicks } from '@kavrix/editor-document'
import { EncodedPacketSink } from 'mediabunny'
import type { EncodedPacket, Input } from 'mediabunny'

import { createRangeRuntime, disposeRangeRuntime } from '../../bytes/index.ts'
import type { ByteSource } from '../../bytes/index.ts'
import { createPauses } from '../../tasks/index.ts'
import { createWindowedReader, openDemuxer } from '../demuxer.ts'
import type { ReadBytes } from '../demuxer.ts'
import type { AudioMediaIndex } from '../media-index.ts'
import { packAudioSamples } from '../sample-tables.ts'
import type { AudioPacketFacts, ByteSpan } from '../sample-tables.ts'
import { durationsWithoutHoles } from '../sound-holes.ts'
import { AudioUndecodableError } from './audio-undecodable-error.ts'
import { isOggStart, readPacket, scanOggPages } from './ogg-pages.ts'
import type { OggPacket } from './ogg-pages.ts'
import { createPacketLocator, haveSameBytes } from './packet-locator.ts'
import type { PacketLocator } from './packet-locator.ts'

const MICROSECONDS = 1_000_000
const PCM_CODEC = /^(pcm-|ulaw$|alaw$)/

/** Its packets are all of one length, so one that seems longer stands before a hole. */
const isAac = (codec: string): boolean => codec.startsWith('mp4a.40')

/**
 * Seconds become whole microseconds: a packet at 0.0261224 is stored at 26122.
 */
const factsOf = (packet: EncodedPacket, segments: ByteSpan[]): AudioPacketFacts => ({
  segments,
  cts: Math.round(packet.timestamp * MICROSECONDS),
  duration: Math.round(packet.duration * MICROSECONDS),
})

/**
 * Walks the track in order and pauses between packets when one is due, so that a long file does
 * not hog the thread. A track without packets yields nothing.
 */
async function* packetsOf(
  sink: EncodedPacketSink,
  options: { metadataOnly?: boolean } = {},
): AsyncGenerator<EncodedPacket> {
  const pauseIfDue = createPauses()
  let packet = await sink.getFirstPacket(options)
  while (packet) {
    yield packet
    const pause = pauseIfDue()
    if (pause) await pause
    packet = await sink.getNextPacket(packet, options)
  }
}

const collectLocated = async (
  sink: EncodedPacketSink,
  locator: PacketLocator,
): Promise<AudioPacketFacts[] | undefined> => {
  const facts: AudioPacketFacts[] = []
  for await (const packet of packetsOf(sink)) {
    const segment = locator.locate(packet.data)
    // One packet that cannot be placed gives up the whole file, as an index with a gap would be of
    // no use.
    if (!segment) return undefined
    facts.push(factsOf(packet, [segment]))
  }
  return facts
}

/** Uncompressed sound lies back to back, so the first and the last packet settle all of them. */
const collectPcm = async (
  sink: EncodedPacketSink,
  locator: PacketLocator,
): Promise<AudioPacketFacts[] | undefined> => {
  const first = await sink.getFirstPacket()
  if (!first) return []
  // Only the first packet is searched for by its bytes. With it at 44 and 4096 bytes long, the
  // next is taken to start at 4140.
  let offset = locator.locate(first.data)?.offset
  if (offset === undefined) return undefined
  const facts: AudioPacketFacts[] = []
  // Sizes and times suffice here, so the sound itself is not loaded.
  for await (const packet of packetsOf(sink, { metadataOnly: true })) {
    facts.push(factsOf(packet, [{ offset, size: packet.byteLength }]))
    offset += packet.byteLength
  }
  const last = await sink.getPacket(Infinity)
  const expected = facts.at(-1)?.segments[0]?.offset
  const lastFound = last && locator.locate(last.data, expected)
  // If the last packet lies where the sum of the sizes puts it, the ones between are taken to be
  // back to back; otherwise the result is undefined.
  return lastFound?.offset === expected ? facts : undefined
}

/**
 * Skips the header packets that the demuxer does not hand out, by looking through the streams for
 * the packet equal to its first one. Sizes are compared before bytes, so few candidates have to be
 * read.
 */
const findOggStart = async (
  first: EncodedPacket,
  streams: readonly { packets: OggPacket[] }[],
  read: (packet: OggPacket) => Promise<Uint8Array>,
): Promise<OggPacket[] | undefined> => {
  for (const { packets } of streams) {
    for (const [place, packet] of packets.entries()) {
      const size = packet.reduce((sum, piece) => sum + piece.size, 0)
      if (size === first.data.length && haveSameBytes(await read(packet), first.data)) {
        return packets.slice(place)
      }
    }
  }
  return undefined
}

const collectOgg = async (
  sink: EncodedPacketSink,
  readBytes: ReadBytes,
  size: number,
): Promise<AudioPacketFacts[] | undefined> => {
  const streams = await scanOggPages(readBytes, size)
  const first = await sink.getFirstPacket()
  if (!first) return []
  const read = (packet: OggPacket): Promise<Uint8Array> => readPacket(readBytes, packet)
  const stored = await findOggStart(first, streams, read)
  const facts: AudioPacketFacts[] = []
  for await (const packet of packetsOf(sink)) {
    // The number of facts so far is also the place of the current packet in the stored list.
    const segments = stored?.[facts.length]
    // Every packet is compared by its bytes, so a list that falls out of step is refused instead
    // of giving wrong places. A start that was not found ends here too.
    if (!segments || !haveSameBytes(await read(segments), packet.data)) return undefined
    facts.push(factsOf(packet, segments))
  }
  return facts
}

type OpenFile = { input: Input; locator: PacketLocator; read: ReadBytes; size: number }

const readIndex = async (
  { input, locator, read, size }: OpenFile,
  key: string,
): Promise<Omit<AudioMediaIndex, 'source'>> => {
  const track = await input.getPrimaryAudioTrack()
  if (!track) throw new AudioUndecodableError(key, 'no-audio-track')
  const decoderConfig = await track.getDecoderConfig()
  if (!decoderConfig) {
    const codec = (await track.getCodec()) ?? undefined
    throw new AudioUndecodableError(key, 'unsupported-codec', codec)
  }
  const { codec } = decoderConfig
  const sink = new EncodedPacketSink(track)
  const collectPlain = PCM_CODEC.test(codec) ? collectPcm : collectLocated
  // Decided by the file's first bytes and ahead of the codec, so uncompressed sound inside Ogg
  // also takes the Ogg path. A file shorter than four bytes is read only as far as it goes.
  const isOgg = isOggStart(await read(0, Math.min(size, 4)))
  const packets = isOgg ? await collectOgg(sink, read, size) : await collectPlain(sink, locator)
  // Undefined means that packets could not be placed, an empty list that there were none.
  if (!packets) throw new AudioUndecodableError(key, 'packets-not-contiguous', codec)
  if (packets.length === 0) throw new AudioUndecodableError(key, 'no-packets', codec)
  // Starts from 0, so only negative times cause a shift: a first packet at -25000 gives -25000 and
  // moves to 0, while one at 5000 stays put.
  const shift = packets.reduce((least, { cts }) => Math.min(least, cts), 0)
  const durationOf = isAac(codec)
    ? durationsWithoutHoles(
        packets.map(({ duration }) => duration),
        MICROSECONDS,
      )
    : (duration: number) => duration
  const shifted = packets.map((packet) => ({
    ...packet,
    cts: packet.cts - shift,
    duration: durationOf(packet.duration),
  }))
  // Of a file that is cut off, the toolkit knows no end.
  const lastEnd = packets.reduce((most, { cts, duration }) => Math.max(most, cts + duration), 0)
  // A computed duration of 0 or NaN falls back to the end of the last packet.
  const duration = Math.round((await input.computeDuration()) * MICROSECONDS) || lastEnd
  return {
    container: 'audio',
    durationTicks: microsecondsToTicks(duration),
    audio: {
      codec,
      sampleRate: decoderConfig.sampleRate,
      channels: decoderConfig.numberOfChannels,
      timescale: MICROSECONDS,
      decoderConfig,
      samples: packAudioSamples(shifted, MICROSECONDS),
      offsetTicks: microsecondsToTicks(shift),
    },
  }
}

/** Where every packet of an audio file lies, so that the engine can fetch and decode them itself. */
export const indexAudioFile = async (
  source: ByteSource,
  size: number,
  key: string,
): Promise<Omit<AudioMediaIndex, 'source'>> => {
  const runtime = createRangeRuntime()
  // The demuxer reads through `locator.read`, which is how the locator gets to see the bytes that
  // packets come from.
  const locator = createPacketLocator(createWindowedReader(runtime, source, size))
  const input = openDemuxer(size, locator.read)
  try {
    // A reader of its own, so that Ogg scanning does not pass through the locator; both share one
    // runtime.
    const read = createWindowedReader(runtime, source, size)
    // The `await` matters: without it, `finally` would dispose of the input while it is still
    // being read.
    return await readIndex({ input, locator, read, size }, key)
  } finally {
    input.dispose()
    disposeRangeRuntime(runtime)
  }
}
