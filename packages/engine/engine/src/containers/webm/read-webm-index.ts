/*
 * Walks the top-level elements of a WebM segment once, from front to back, and builds an index of
 * where its frames lie. Clusters hand their blocks to a picture and a sound collector, chosen by
 * track number, while the info and track elements set the state that both depend on. The tracks
 * must come before a cluster for its blocks to count, but the timestamp scale is needed only at
 * the end, because block times are kept in file units until then. Finishing turns the collected
 * blocks into sample tables.
 */
import { createRangeRuntime, disposeRangeRuntime } from '../../bytes/index.ts'
import type { ByteSource } from '../../bytes/index.ts'
import type { SampleColumns } from '../sample-columns.ts'
import type { AlphaSampleTable, AudioPacketFacts } from '../sample-tables.ts'
import { loadBlock, readBlock, readBlockGroup } from './blocks.ts'
import { readCluster } from './clusters.ts'
import type { TakeBlock } from './clusters.ts'
import { WEBM_ELEMENT_IDS as ID } from './element-ids.ts'
import { createElementReader, isSized, WebmEndError } from './element-reader.ts'
import type { Element, ElementReader, SizedElement } from './element-reader.ts'
import { readTracks } from './tracks.ts'
import type { WebmAudioTrack, WebmTracks } from './tracks.ts'
import { createAudioFrames } from './webm-audio.ts'
import { createVideoFrames } from './webm-video.ts'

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

/**
 * Nanoseconds per unit of block times, used when the file states none: one unit is a millisecond,
 * and the timescale becomes 1000.
 */
const DEFAULT_TIMESTAMP_SCALE = 1_000_000
/**
 * Applies to simple blocks only; for a block in a group, readBlockGroup says whether it is a
 * keyframe.
 */
const KEYFRAME_FLAG = 0x80

const createIndexBuilder = (reader: ElementReader) => {
  const videoFrames = createVideoFrames()
  const audioFrames = createAudioFrames(reader)
  let tracks: WebmTracks = {}
  let timestampScale = DEFAULT_TIMESTAMP_SCALE

  const addLoadedBlock = (element: SizedElement, clusterTime: number) => {
    const block = readBlock(reader, element)
    const { trackNumber } = block
    const time = clusterTime + block.time
    // Without such a track the right side is undefined, which equals no track number, so the block
    // is dropped.
    if (trackNumber === tracks.video?.trackNumber) {
      const isKeyframe = (block.flags & KEYFRAME_FLAG) !== 0
      videoFrames.add({ block, time, isKeyframe })
    }
    return trackNumber === tracks.audio?.trackNumber ? audioFrames.add(block, time) : undefined
  }

  // Makes a promise only when bytes have to be loaded first; otherwise the block is added at once,
  // and the caller waits only if its sound frames must be read.
  const addSimpleBlock: TakeBlock = (element, clusterTime) => {
    const loading = loadBlock(reader, element)
    if (!loading) return addLoadedBlock(element, clusterTime)
    return loading.then(() => addLoadedBlock(element, clusterTime))
  }

  const addBlockGroup: TakeBlock = async (element, clusterTime) => {
    const { block, duration, isKeyframe, alpha } = await readBlockGroup(reader, element)
    const { trackNumber } = block
    const time = clusterTime + block.time
    if (trackNumber === tracks.audio?.trackNumber) await audioFrames.add(block, time, duration)
    if (trackNumber !== tracks.video?.trackNumber) return
    videoFrames.add({ block, time, duration, isKeyframe, alpha })
  }

  const blockTakers = new Map([
    [ID.simpleBlock, addSimpleBlock],
    [ID.blockGroup, addBlockGroup],
  ])

  const readInfo = async (info: SizedElement): Promise<void> => {
    for await (const child of reader.children(info, 'info element')) {
      if (child.id === ID.timestampScale) timestampScale = await reader.integer(child)
    }
    // A scale of 0 would make the timescale infinite, as finish divides by it.
    if (timestampScale === 0) throw new Error('WebM TimestampScale is 0')
  }

  return {
    /** Gives the offset after the cluster. Without a picture its blocks are of no use. */
    addCluster: (cluster: Element, limit: number): Promise<number> =>
      readCluster(reader, cluster, limit, tracks.video ? blockTakers : new Map()),
    async addOther(element: SizedElement): Promise<void> {
      if (element.id === ID.info) await readInfo(element)
      if (element.id === ID.tracks) tracks = await readTracks(reader, element)
    },
    // Counts pictures only, so a broken file with nothing but sound read so far is still refused.
    hasFrames: () => videoFrames.count() > 0,
    async finish(): Promise<WebmIndex> {
      const { video, audio } = tracks
      if (!video) throw new Error('WebM has no video track entry')
      const { samples, alpha } = videoFrames.finish()
      const packets = await audioFrames.finish({
        timestampScale,
        defaultDuration: audio?.defaultDuration,
      })
      return {
        ...video,
        timescale: 1_000_000_000 / timestampScale,
        samples,
        alpha,
        ...(audio && packets.length > 0 && { audio: { ...audio, samples: packets } }),
      }
    },
  }
}

const findSegment = async (reader: ElementReader): Promise<Element> => {
  const header = await reader.element(0)
  if (header.end === undefined) throw new Error('WebM EBML header has no size')
  // A header that reaches the end of the file leaves nothing to read, which gives the same error
  // as a wrong element.
  const segment = header.end < reader.size ? await reader.element(header.end) : undefined
  if (segment?.id !== ID.segment) throw new Error('WebM has no segment after its EBML header')
  return segment
}

const readSegment = async (
  reader: ElementReader,
  builder: ReturnType<typeof createIndexBuilder>,
): Promise<void> => {
  const segment = await findSegment(reader)
  // A live recording may state no end, and a file that broke off states one beyond its last byte,
  // so the file's size is the upper bound.
  const limit = Math.min(reader.size, segment.end ?? reader.size)
  let at = segment.data
  while (at < limit) {
    const child = await reader.element(at)
    if (child.id === ID.cluster) {
      // A cluster may have no size of its own, so the reader of its blocks tells where the next
      // element starts.
      at = await builder.addCluster(child, limit)
      continue
    }
    // Without a size there is no way to tell where the next element begins.
    if (!isSized(child)) {
      throw new Error(`WebM segment element ${child.id.toString(16)} at ${at} has no size`)
    }
    await builder.addOther(child)
    at = child.end
  }
}

/** Where every frame, every alpha picture and every sound packet of a WebM file lies. */
export const readWebmIndex = async (source: ByteSource, size: number): Promise<WebmIndex> => {
  const runtime = createRangeRuntime()
  try {
    const reader = createElementReader(runtime, source, size)
    const builder = createIndexBuilder(reader)
    // Only the walk is forgiven, and only for running out of bytes after at least one picture;
    // errors from finish still reach the caller.
    await readSegment(reader, builder).catch((error: unknown) => {
      // A recording or download that broke off plays to its last whole frame.
      if (!(error instanceof WebmEndError && builder.hasFrames())) throw error
    })
    // The await matters: without it the runtime would be disposed while finish was still working.
    return await builder.finish()
  } finally {
    disposeRangeRuntime(runtime)
  }
}
