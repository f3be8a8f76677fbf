/*
 * Finds the index of a media file, from the metadata cache if an entry fits and otherwise from the
 * file itself. A new index needs the size first; a video is then told apart by its first bytes and
 * handed to the MP4 or the WebM reader, while sound goes straight to the audio indexer. Entries
 * are stored without a source, so one is attached on every return, wrapped in the block cache
 * under the media key.
 */
import {
  createRangeRuntime,
  disposeRangeRuntime,
  readRange,
  withBlockCache,
} from '../bytes/index.ts'
import type { ByteSource } from '../bytes/index.ts'
import { indexAudioFile } from './audio-files/index-audio-file.ts'
import type { MediaIndex, VideoMediaIndex } from './media-index.ts'
import { decodeMetadataEntry, encodeMetadataEntry } from './metadata-cache/entry-format.ts'
import type { IndexContent, MetadataEntry } from './metadata-cache/entry-format.ts'
import {
  logDamagedEntry,
  readMetadataFile,
  recordMetadataUse,
  writeMetadataFile,
} from './metadata-cache/metadata-directory.ts'
import { readMp4Index } from './mp4/read-mp4-index.ts'
import { probeWebmVideo } from './webm/probe-webm-video.ts'

export type MediaFileKind = 'video' | 'audio'

/** A container that the engine does not play, as opposed to a damaged file of one that it does. */
export class MediaUnsupportedError extends Error {
  override readonly name = 'MediaUnsupportedError'
  /** What the file is instead. */
  readonly container: string

  constructor(key: string, container: string) {
    super(`Video ${key} is not MP4, MOV or WebM (${container}), the containers the engine plays`)
    this.container = container
  }
}

const SNIFFED_BYTES = 64
const SIZE_PROBE_TIMEOUT_MS = 30_000
const EBML_START = '1a45dfa3'
const MP4_BOX_TYPES = new Set([
  'ftyp',
  'styp',
  'moov',
  'moof',
  'sidx',
  'mdat',
  'free',
  'skip',
  'wide',
  'pnot',
  'uuid',
])

const docTypeOf = (start: Uint8Array): string => {
  // Looks for the id 42 82 followed by a length of one byte, which EBML marks with the top bit. In
  // 42 82 84 77 65 62 6d the length is 0x84 & 0x7f = 4 and the text is "webm".
  const at = start.findIndex(
    (byte, index) => byte === 0x42 && start[index + 1] === 0x82 && start[index + 2]! >= 0x80,
  )
  if (at === -1) return 'unknown'
  const length = start[at + 2]! & 0x7f
  const text = new TextDecoder().decode(start.subarray(at + 3, at + 3 + length))
  // Texts may be padded, so that a writer can change them in place.
  return text.replace(/\0+$/, '')
}

const containerOf = (key: string, start: Uint8Array): 'mp4' | 'webm' => {
  if (start.subarray(0, 4).toHex() === EBML_START) {
    // Matroska files start with the same four bytes as WebM, so only the document type can decide.
    const docType = docTypeOf(start)
    if (docType === 'webm') return 'webm'
    throw new MediaUnsupportedError(key, `EBML DocType ${docType}`)
  }
  // A box starts with four bytes of size and then its type. A file too short to hold a type
  // matches nothing and is refused below.
  if (MP4_BOX_TYPES.has(String.fromCharCode(...start.subarray(4, 8)))) return 'mp4'
  throw new MediaUnsupportedError(key, `first bytes ${start.subarray(0, 8).toHex()}`)
}

const readStart = async (source: ByteSource, size: number): Promise<Uint8Array> => {
  // The runtime serves this one read and is disposed of even when the read fails.
  const runtime = createRangeRuntime()
  try {
    const length = Math.min(size, SNIFFED_BYTES)
    return await readRange(runtime, source, { offset: 0, length })
  } finally {
    disposeRangeRuntime(runtime)
  }
}

const buildVideoIndex = async (
  key: string,
  source: ByteSource,
  size: number,
): Promise<Omit<VideoMediaIndex, 'source'>> => {
  const container = containerOf(key, await readStart(source, size))
  const read = container === 'webm' ? probeWebmVideo : readMp4Index
  return { container, ...(await read(source, size)) }
}

const findSize = async (source: ByteSource): Promise<number> => {
  const signal = AbortSignal.timeout(SIZE_PROBE_TIMEOUT_MS)
  // A size that the source already knows costs no request; a probe is given up after the timeout.
  const size = source.size ?? (await source.probeSize?.({ signal }))
  if (size === undefined) throw new Error(`Video source ${source.id} must expose or probe its size`)
  return size
}

/**
 * A damaged entry is logged and then treated like a missing one, so it never keeps a file from
 * opening.
 */
const decodeStored = (key: string, stored: Uint8Array): MetadataEntry | undefined => {
  try {
    return decodeMetadataEntry(stored)
  } catch (error) {
    logDamagedEntry(key, error)
    return undefined
  }
}

/** The same bytes under the media key and with the size that the index was built for. */
export const withKey = (source: ByteSource, key: string, size: number): ByteSource =>
  withBlockCache({ ...source, id: key, size })

const withSource = (content: IndexContent, source: ByteSource): MediaIndex => ({
  ...content,
  source,
})

/** The index of a file: the stored one when it fits, else a new one, which is then stored. */
export const readVideoMetadata = async (
  key: string,
  source: ByteSource,
  kind: MediaFileKind,
): Promise<MediaIndex> => {
  const stored = await readMetadataFile(key)
  const entry = stored && decodeStored(key, stored)
  // A source that does not know its size accepts the entry unchecked, which avoids a probe and
  // works without a connection.
  const isOfFile = source.size === undefined || source.size === entry?.size
  // One key can have been stored as the other kind; such an entry is passed over and the file is
  // indexed again.
  const isOfKind = (entry?.content.container === 'audio') === (kind === 'audio')
  if (entry && isOfFile && isOfKind) {
    await recordMetadataUse(key, stored.length)
    // The size comes from the entry, since the source may not have one.
    return withSource(entry.content, withKey(source, key, entry.size))
  }
  const size = await findSize(source)
  // The index is built through the same wrapped source that is returned, with its id and size
  // already set.
  const cached = withKey(source, key, size)
  const content =
    kind === 'audio'
      ? await indexAudioFile(cached, size, key)
      : await buildVideoIndex(key, cached, size)
  // The caller does not wait for the write, so the index is returned before the entry is on disk.
  void writeMetadataFile(key, encodeMetadataEntry(size, content, Date.now()))
  return withSource(content, cached)
}
