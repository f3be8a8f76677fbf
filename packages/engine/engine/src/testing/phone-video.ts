import type { ByteSource } from '../bytes/index.ts'
import { readVideoSample } from '../containers/index.ts'
import type { VideoAsset } from '../containers/index.ts'
import {
  buildAvcDescription,
  bytesOfSource,
  parseAvcDescription,
  splitNalUnits,
} from '../h264/index.ts'

/** How x264 ends its parameter sets: with how far it reorders frames. */
const STATED_DEPTH = /1111(0*1\d{3})\1\d+$/
const SLICE_HEADER_BYTES = 8
const IDR_PICTURE = 5

const bitsOf = (bytes: Uint8Array): string =>
  Array.from(bytes, (byte) => byte.toString(2).padStart(8, '0')).join('')

const bytesOf = (bits: string): Uint8Array =>
  Uint8Array.from(bits.match(/.{1,8}/g)!, (byte) => Number.parseInt(byte.padEnd(8, '0'), 2))

/** Reads Exp-Golomb codes and plain numbers out of a text of bits. */
const createReader = (bits: string, start: number) => {
  const reader = {
    at: start,
    bits(count: number): number {
      reader.at += count
      return Number.parseInt(bits.slice(reader.at - count, reader.at), 2)
    },
    code(): number {
      const zeros = bits.indexOf('1', reader.at) - reader.at
      reader.at += zeros
      return reader.bits(zeros + 1) - 1
    },
  }
  return reader
}

/** Phones number their pictures in steps of one, x264 in steps of two. The numbers must not wrap. */
const halvePictureOrder = (slice: Uint8Array, frameBits: number, orderBits: number): void => {
  const header = slice.subarray(0, SLICE_HEADER_BYTES)
  const bits = bitsOf(header)
  const read = createReader(bits, 8)
  for (let field = 0; field < 3; field += 1) read.code()
  read.bits(frameBits)
  if ((slice[0]! & 31) === IDR_PICTURE) read.code()
  const order = read.bits(orderBits) / 2
  const written = order.toString(2).padStart(orderBits, '0')
  header.set(bytesOf(bits.slice(0, read.at - orderBits) + written + bits.slice(read.at)))
}

/**
 * A short video of x264 in its main profile, changed into what phones write. Software decoders leave
 * out its first reordered frame, unless they are told how far it reorders.
 */
export const asPhoneVideo = async (asset: VideoAsset): Promise<VideoAsset> => {
  const { source, video } = asset
  const configuration = parseAvcDescription(bytesOfSource(video.decoderConfig.description!))
  const set = bitsOf(configuration.sequenceSets[0]!)
  const read = createReader(set, 32)
  const [, frameBits, , orderBits] = [read.code(), read.code() + 4, read.code(), read.code() + 4]
  const bytes = (await source.read({ offset: 0, length: source.size! })).slice()
  for (let number = 0; number < video.samples.length; number += 1) {
    const { offset, size } = readVideoSample(video.samples, number)
    const units = splitNalUnits(bytes.subarray(offset, offset + size), configuration.lengthSize)
    for (const unit of units) {
      if ([1, IDR_PICTURE].includes(unit[0]! & 31)) halvePictureOrder(unit, frameBits, orderBits)
    }
  }
  const sequenceSets = [bytesOf(set.replace(STATED_DEPTH, '01'))]
  const description = buildAvcDescription({ ...configuration, sequenceSets }, false)
  const decoderConfig = { ...video.decoderConfig, description }
  const readBytes: ByteSource['read'] = async ({ offset, length }) =>
    bytes.slice(offset, offset + length)
  return { ...asset, source: { ...source, read: readBytes }, video: { ...video, decoderConfig } }
}
