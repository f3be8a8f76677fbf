import { createRangeRuntime, disposeRangeRuntime } from '../../bytes/index.ts'
import type { ByteSource } from '../../bytes/index.ts'
import { createSampleColumns } from '../sample-columns.ts'
import type { SampleColumns } from '../sample-columns.ts'
import { ALPHA_SAMPLE_BYTES } from '../sample-tables.ts'
import type { AlphaSampleTable, AudioPacketFacts, ByteSpan } from '../sample-tables.ts'
import { loadBlock, readBlock, readBlockGroup } from './blocks.ts'
import type { Block } from './blocks.ts'
import { SEGMENT_LEVEL_IDS, WEBM_ELEMENT_IDS as ID } from './element-ids.ts'
import { createElementReader, isSized } from './element-reader.ts'
import type { Element, ElementReader, SizedElement } from './element-reader.ts'
import { isLaced, readLacedFrames } from './lacing.ts'
import { readTracks } from './tracks.ts'
import type { WebmAudioTrack, WebmTracks } from './tracks.ts'
import { packetsOfBlocks } from './webm-audio.ts'
import type { AudioBlock } from './webm-audio.ts'

export type WebmIndex = {
  trackNumber: number
  codec: string
  /** Units of the video samples' times per second. */
  timescale: number
  samples: SampleColumns
  /** Present when any frame has an alpha picture. */
  alpha?: AlphaSampleTable
  /** In microseconds, by time. */
  audio?: WebmAudioTrack & { samples: AudioPacketFacts[] }
}

type VideoBlock = { block: Block; time: number; duration?: number; isKeyframe: boolean }

type AddBlock = (element: SizedElement, clusterTime: number) => Promise<void> | undefined

const DEFAULT_TIMESTAMP_SCALE = 1_000_000
const KEYFRAME_FLAG = 0x80
const LACING_FLAGS = 0x06
const INVISIBLE_FLAG = 0x08
/** More than a day of sound. */
const MOST_AUDIO_FRAMES = 5_000_000
/** Stands for a duration that the blocks do not give. */
const UNTIL_NEXT = 0xffff_ffff

const recordWebmVideoBlock = (
  columns: ReturnType<typeof createSampleColumns>,
  { block, time, duration, isKeyframe }: VideoBlock,
): void => {
  const subject = `WebM video block at ${block.data}`
  if (block.flags & LACING_FLAGS) {
    throw new Error(`${subject} is laced; a video block holds one frame`)
  }
  if (block.flags & INVISIBLE_FLAG) {
    throw new Error(
      `${subject} is invisible (a VP8 alternate reference frame stored on its own), which is not supported`,
    )
  }
  if (time < 0) throw new Error(`${subject} has a negative timestamp ${time}`)
  columns.add(block.data, block.end - block.data, time, duration ?? UNTIL_NEXT, isKeyframe)
}

const alphaTableOf = (
  alphas: ReadonlyMap<number, ByteSpan>,
  length: number,
): AlphaSampleTable | undefined => {
  if (alphas.size === 0) return undefined
  const view = new DataView(new ArrayBuffer(length * ALPHA_SAMPLE_BYTES))
  for (const [sample, { offset, size }] of alphas) {
    view.setBigUint64(sample * ALPHA_SAMPLE_BYTES, BigInt(offset), true)
    view.setUint32(sample * ALPHA_SAMPLE_BYTES + 8, size, true)
  }
  return { view, length }
}

/** A frame without a duration lasts until the next one is shown, the last as long as the one before. */
const withDurations = (samples: SampleColumns): SampleColumns => {
  const { times, length } = samples
  const durations = samples.durations.slice()
  const order = Uint32Array.from({ length }, (_, index) => index)
  order.sort((a, b) => times[a]! - times[b]! || a - b)
  order.forEach((number, place) => {
    if (durations[number] !== UNTIL_NEXT) return
    const isLast = place + 1 === length
    const [from, to] = isLast ? [order[place - 1], number] : [number, order[place + 1]]
    durations[number] = from === undefined ? 0 : times[to!]! - times[from]!
  })
  return { ...samples, durations }
}

const createIndexBuilder = (reader: ElementReader) => {
  const columns = createSampleColumns(0)
  const alphas = new Map<number, ByteSpan>()
  const audioBlocks: AudioBlock[] = []
  let audioFrames = 0
  let tracks: WebmTracks = {}
  let timestampScale = DEFAULT_TIMESTAMP_SCALE

  const addFrames = (frames: ByteSpan[], time: number, duration?: number): void => {
    audioFrames += frames.length
    if (audioFrames > MOST_AUDIO_FRAMES) {
      throw new Error(`More than ${MOST_AUDIO_FRAMES} sound frames in one WebM track`)
    }
    audioBlocks.push({ time, duration, frames })
  }

  /** Like all that is done for every block, gives something to wait for only where it must. */
  const addAudio = (block: Block, time: number, duration?: number): Promise<void> | undefined => {
    if (isLaced(block)) {
      return readLacedFrames(reader, block).then((frames) => addFrames(frames, time, duration))
    }
    addFrames([{ offset: block.data, size: block.end - block.data }], time, duration)
    return undefined
  }

  const addLoadedBlock = (
    element: SizedElement,
    clusterTime: number,
  ): Promise<void> | undefined => {
    const block = readBlock(reader, element)
    const time = clusterTime + block.time
    if (block.trackNumber === tracks.video?.trackNumber) {
      const isKeyframe = (block.flags & KEYFRAME_FLAG) !== 0
      recordWebmVideoBlock(columns, { block, time, isKeyframe })
    }
    return block.trackNumber === tracks.audio?.trackNumber ? addAudio(block, time) : undefined
  }

  const addSimpleBlock = (
    element: SizedElement,
    clusterTime: number,
  ): Promise<void> | undefined => {
    const loading = loadBlock(reader, element)
    if (!loading) return addLoadedBlock(element, clusterTime)
    return loading.then(() => addLoadedBlock(element, clusterTime))
  }

  const addBlockGroup = async (element: SizedElement, clusterTime: number): Promise<void> => {
    const { block, duration, isKeyframe, alpha } = await readBlockGroup(reader, element)
    const time = clusterTime + block.time
    if (block.trackNumber === tracks.audio?.trackNumber) await addAudio(block, time, duration)
    if (block.trackNumber !== tracks.video?.trackNumber) return
    if (alpha) alphas.set(columns.length, alpha)
    recordWebmVideoBlock(columns, { block, time, duration, isKeyframe })
  }

  const blockReaders = new Map<number, AddBlock>([
    [ID.simpleBlock, addSimpleBlock],
    [ID.blockGroup, addBlockGroup],
  ])

  /** Gives the offset after the last element that belonged to the cluster. */
  const addCluster = async (cluster: Element, limit: number): Promise<number> => {
    const end = Math.min(limit, cluster.end ?? limit)
    let at = cluster.data
    let time: number | undefined
    while (at < end) {
      const child = reader.elementInWindow(at) ?? (await reader.element(at))
      if (cluster.end === undefined && SEGMENT_LEVEL_IDS.has(child.id)) return at
      if (!isSized(child)) {
        throw new Error(`WebM cluster element ${child.id.toString(16)} at ${at} has no size`)
      }
      if (child.id === ID.timestamp) time = await reader.integer(child)
      const add = blockReaders.get(child.id)
      if (add && tracks.video) {
        if (time === undefined) {
          throw new Error(`WebM cluster at ${cluster.offset} has a block before its timestamp`)
        }
        const adding = add(child, time)
        if (adding) await adding
      }
      at = child.end
    }
    return at
  }

  const readInfo = async (info: SizedElement): Promise<void> => {
    for await (const child of reader.children(info, 'info element')) {
      if (child.id === ID.timestampScale) timestampScale = await reader.integer(child)
    }
    if (timestampScale === 0) throw new Error('WebM TimestampScale is 0')
  }

  return {
    addCluster,
    async addOther(element: SizedElement): Promise<void> {
      if (element.id === ID.info) await readInfo(element)
      if (element.id === ID.tracks) tracks = await readTracks(reader, element)
    },
    async finish(): Promise<WebmIndex> {
      const { video, audio } = tracks
      if (!video) throw new Error('WebM has no video track entry')
      const listed = columns.finish()
      if (listed.length === 0) throw new Error('WebM video has no frames')
      if (listed.keyframes[0] !== 1) {
        throw new Error('Expected the first WebM video frame to be a keyframe')
      }
      const videoSamples = withDurations(listed)
      const timing = { timestampScale, defaultDuration: audio?.defaultDuration }
      const samples = await packetsOfBlocks(audioBlocks, timing)
      return {
        ...video,
        timescale: 1_000_000_000 / timestampScale,
        samples: videoSamples,
        alpha: alphaTableOf(alphas, listed.length),
        ...(audio && samples.length > 0 && { audio: { ...audio, samples } }),
      }
    },
  }
}

const findSegment = async (reader: ElementReader): Promise<Element> => {
  const header = await reader.element(0)
  if (header.end === undefined) throw new Error('WebM EBML header has no size')
  const segment = header.end < reader.size ? await reader.element(header.end) : undefined
  if (segment?.id !== ID.segment) throw new Error('WebM has no segment after its EBML header')
  return segment
}

/** Where every frame, every alpha picture and every sound packet of a WebM file lies. */
export const readWebmIndex = async (source: ByteSource, size: number): Promise<WebmIndex> => {
  const runtime = createRangeRuntime()
  try {
    const reader = createElementReader(runtime, source, size)
    const builder = createIndexBuilder(reader)
    const segment = await findSegment(reader)
    const limit = Math.min(size, segment.end ?? size)
    let at = segment.data
    while (at < limit) {
      const child = await reader.element(at)
      if (child.id === ID.cluster) {
        at = await builder.addCluster(child, limit)
        continue
      }
      if (!isSized(child)) {
        throw new Error(`WebM segment element ${child.id.toString(16)} at ${at} has no size`)
      }
      await builder.addOther(child)
      at = child.end
    }
    return await builder.finish()
  } finally {
    disposeRangeRuntime(runtime)
  }
}
