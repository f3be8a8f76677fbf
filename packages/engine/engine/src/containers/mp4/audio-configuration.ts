import { bytesOf, viewOf } from './boxes.ts'

/** What the decoder description of an AAC track says; sample entries often lie about it. */
export type AacConfiguration = {
  codec: string
  description?: Uint8Array<ArrayBuffer>
  sampleRate?: number
  channels?: number
}

const DECODER_CONFIGURATION_TAG = 4
const DECODER_SPECIFIC_TAG = 5
const ES_TAG = 3
const MPEG4_AUDIO = 0x40

const SAMPLE_RATES = [
  96_000, 88_200, 64_000, 48_000, 44_100, 32_000, 24_000, 22_050, 16_000, 12_000, 11_025, 8000,
  7350,
]
const EXPLICIT_RATE = 15

/** By channel configuration; 0 says that the stream itself tells. */
const CHANNEL_COUNTS: Record<number, number> = {
  1: 1,
  2: 2,
  3: 3,
  4: 4,
  5: 5,
  6: 6,
  7: 8,
  11: 7,
  12: 8,
  14: 8,
}

type Descriptor = { tag: number; content: DataView }

const descriptorsOf = (view: DataView): Descriptor[] => {
  const descriptors: Descriptor[] = []
  let at = 0
  while (at + 2 <= view.byteLength) {
    const tag = view.getUint8(at)
    let length = 0
    let byte: number
    do {
      at += 1
      if (at >= view.byteLength) return descriptors
      byte = view.getUint8(at)
      length = length * 128 + (byte & 0x7f)
    } while (byte & 0x80)
    at += 1
    if (at + length > view.byteLength) return descriptors
    descriptors.push({ tag, content: viewOf(view, at, length) })
    at += length
  }
  return descriptors
}

const childOf = (view: DataView, tag: number): DataView | undefined =>
  descriptorsOf(view).find((descriptor) => descriptor.tag === tag)?.content

/** Bytes before the descriptors inside an ES descriptor: its id, then what its flags announce. */
const esHeaderBytes = (content: DataView): number => {
  const flags = content.getUint8(2)
  const urlBytes = flags & 0x40 ? 1 + content.getUint8(3 + (flags & 0x80 ? 2 : 0)) : 0
  return 3 + (flags & 0x80 ? 2 : 0) + urlBytes + (flags & 0x20 ? 2 : 0)
}

const createBitReader = (bytes: Uint8Array) => {
  let position = 0
  return (count: number): number => {
    let value = 0
    for (let bit = 0; bit < count; bit += 1) {
      const byte = bytes[position >> 3] ?? 0
      value = value * 2 + ((byte >> (7 - (position & 7))) & 1)
      position += 1
    }
    return value
  }
}

/** Layouts without a number of their own, such as quad or 2.1, list their speakers one by one. */
const channelsOfProgram = (read: (bits: number) => number): number | undefined => {
  // The frame length, a core coder's delay, the extension flag; the element's tag, profile and rate.
  read(1)
  if (read(1)) read(14)
  read(1 + 4 + 2 + 4)
  const elements = read(4) + read(4) + read(4)
  let channels = read(2)
  // Data and coupling elements, then the three kinds of mix-down.
  read(3 + 4)
  for (const bits of [4, 4, 3]) if (read(1)) read(bits)
  for (let element = 0; element < elements; element += 1) {
    const isPair = read(1) === 1
    channels += isPair ? 2 : 1
    read(4)
  }
  return channels || undefined
}

/** The rate is that of the core coder; what it decodes to may have twice as many frames. */
export const readAacDescription = (description: Uint8Array) => {
  const read = createBitReader(description)
  const shortType = read(5)
  const objectType = shortType === 31 ? 32 + read(6) : shortType
  const rateIndex = read(4)
  const sampleRate = rateIndex === EXPLICIT_RATE ? read(24) : SAMPLE_RATES[rateIndex]
  const layout = read(4)
  const channels = layout === 0 ? channelsOfProgram(read) : CHANNEL_COUNTS[layout]
  return { objectType, sampleRate, channels }
}

/** From the content of an `esds` box: the codec and, for AAC, its decoder description. */
export const readAacSpecificInfo = (esds: DataView): AacConfiguration => {
  const es = childOf(viewOf(esds, 4), ES_TAG)
  const configuration =
    es && es.byteLength > 3
      ? childOf(viewOf(es, Math.min(esHeaderBytes(es), es.byteLength)), DECODER_CONFIGURATION_TAG)
      : undefined
  if (!configuration || configuration.byteLength < 13) return { codec: 'mp4a' }
  const objectTypeIndication = configuration.getUint8(0)
  const codec = `mp4a.${objectTypeIndication.toString(16)}`
  const specific = childOf(viewOf(configuration, 13), DECODER_SPECIFIC_TAG)
  if (objectTypeIndication !== MPEG4_AUDIO || !specific) return { codec }
  const description = new Uint8Array(bytesOf(specific))
  const { objectType, sampleRate, channels } = readAacDescription(description)
  return { codec: `${codec}.${objectType}`, description, sampleRate, channels }
}
