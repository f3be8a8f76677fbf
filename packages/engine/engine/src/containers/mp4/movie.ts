/*
 * Turns the content of a movie box into plain track records that later steps select from and
 * refuse by name. `readMovie` walks the tracks, and `readTrack` gathers the header, media times,
 * codec facts, edits and listed samples of each. Sample tables are expanded only for playable
 * codecs, and only for the first such track of a handler; other tracks stay in the list without
 * that work. The column builders and `nextDecodeTime` are handed on open, because fragments may
 * append to them.
 */
import { parseAvcDescription } from '../../h264/index.ts'
import type { AvcConfiguration } from '../../h264/index.ts'
import type { SampleColumnsBuilder } from '../sample-columns.ts'
import { readAacSpecificInfo } from './audio-configuration.ts'
import type { AacConfiguration } from './audio-configuration.ts'
import { bytesOf, childrenOf, findBox, readTable, textAt, viewOf } from './boxes.ts'
import { readListedSamples } from './track-samples.ts'

/**
 * `segmentDuration` counts in the movie's timescale, `mediaTime` in the track's own. A `mediaTime`
 * of -1 marks an empty edit, which only delays the track.
 */
export type EditEntry = {
  segmentDuration: number
  mediaTime: number
  rateInteger: number
  rateFraction: number
}

export type MovieTrack = {
  id: number
  handler: string
  /** As a decoder takes it; for unknown kinds, the name of the sample entry. */
  codec: string
  /**
   * Units per second; 0 when the media header is missing or too short, which `readMp4Index`
   * refuses for the tracks it uses.
   */
  timescale: number
  /** In units of `timescale`. */
  declaredDuration: number
  /** The coded picture. */
  width: number
  height: number
  /** Clockwise, in degrees. */
  rotation: number
  sampleRate: number
  channels: number
  avc?: AvcConfiguration
  aac?: AacConfiguration
  edits: EditEntry[]
  columns: SampleColumnsBuilder
  /** Samples that the movie box itself lists; the others lie in fragments. */
  listedSamples: number
  /**
   * Decode time, in units of `timescale`, at which the next sample would begin; a fragment without
   * a time of its own starts here.
   */
  nextDecodeTime: number
}

export type FragmentDefaults = { duration: number; size: number; flags: number }

export type Movie = {
  timescale: number
  tracks: MovieTrack[]
  /** By track id; present when the rest of the file holds fragments. */
  fragmentDefaults?: Map<number, FragmentDefaults>
}

/**
 * Tested against the finished codec string: `avc1.64001f` passes, while a sound entry that stayed
 * a bare `mp4a` does not.
 */
const PLAYED_CODEC = /^(avc[13]|mp4a\.40)/
const UNKNOWN_DURATION = 0xffff_ffff
/** Lists of more than two are refused with every entry named, which must stay readable. */
const MOST_EDITS = 1000
const DESCRIPTIONS_HEADER_BYTES = 8
const VISUAL_ENTRY_BYTES = 78
/** By version of the sound description. */
const SOUND_ENTRY_BYTES = [28, 44, 64]

const readLongOrShort = (view: DataView, at: number, isLong: boolean): number =>
  isLong ? Number(view.getBigUint64(at)) : view.getUint32(at)

const readMediaHeader = (media: DataView): { timescale: number; declaredDuration: number } => {
  const header = findBox(media, 'mdhd')
  // Twenty bytes cover the short layout, whose last field read is at 16. A shorter header yields
  // zeros instead of an error.
  if (!header || header.byteLength < 20) return { timescale: 0, declaredDuration: 0 }
  const isLong = header.getUint8(0) === 1
  const duration = readLongOrShort(header, isLong ? 24 : 16, isLong)
  // All bits set means that the duration is unknown. In the long layout that value becomes about
  // 2^64, which is no safe integer, so one test covers it along with other durations too large to
  // count exactly.
  const isKnown = isLong ? Number.isSafeInteger(duration) : duration !== UNKNOWN_DURATION
  return {
    timescale: header.getUint32(isLong ? 20 : 12),
    declaredDuration: isKnown ? duration : 0,
  }
}

/** The display matrix of phones is a quarter or half turn; anything else counts as upright. */
const readRotation = (header: DataView, isLong: boolean): number => {
  const matrixAt = isLong ? 52 : 40
  if (header.byteLength < matrixAt + 20) return 0
  // The matrix is stored row by row, so 0, 4, 12 and 16 pick the four factors of the turn and step
  // over the perspective value at 8. Signs are enough, as scaling does not change the direction:
  // 0, 1, -1, 0 is a quarter turn clockwise.
  const [a, b, c, d] = [0, 4, 12, 16].map((at) => Math.sign(header.getInt32(matrixAt + at)))
  if (a === 0 && d === 0 && b === 1 && c === -1) return 90
  if (a === -1 && d === -1 && b === 0 && c === 0) return 180
  return a === 0 && d === 0 && b === -1 && c === 1 ? 270 : 0
}

const readEdits = (track: DataView): EditEntry[] => {
  const list = findBox(track, 'edts/elst')
  if (!list) return []
  const isLong = list.getUint8(0) === 1
  const entryBytes = isLong ? 20 : 12
  const { count, view, start } = readTable(list, { name: 'elst', countAt: 4, entryBytes })
  // Checked before the entries are built, so a huge count never becomes an array of objects.
  if (count > MOST_EDITS) throw new Error(`MP4 elst table lists ${count} edits`)
  return Array.from({ length: count }, (_, index) => {
    const at = start + index * entryBytes
    // The rate takes the last four bytes of either layout: at 8 of a 12-byte entry, at 16 of a
    // 20-byte one. The media time before it is read as signed, because -1 has a meaning.
    const rateAt = at + entryBytes - 4
    return {
      segmentDuration: readLongOrShort(view, at, isLong),
      mediaTime: isLong ? Number(view.getBigInt64(at + 8)) : view.getInt32(at + 4),
      rateInteger: view.getInt16(rateAt),
      rateFraction: view.getInt16(rateAt + 2),
    }
  })
}

/**
 * Padding keeps each byte at two digits: 100, 0 and 31 join to `64001f`, where a bare 0 would
 * shorten the string.
 */
const hex = (byte: number): string => byte.toString(16).padStart(2, '0')

type EntryFacts = Pick<
  MovieTrack,
  'codec' | 'width' | 'height' | 'sampleRate' | 'channels' | 'avc' | 'aac'
>

const NO_FACTS = { width: 0, height: 0, sampleRate: 0, channels: 0 }

const readVisualEntry = (type: string, entry: DataView): EntryFacts => {
  // An entry without room for its fixed fields keeps its name, so that a refusal can still say
  // what was found.
  if (entry.byteLength < VISUAL_ENTRY_BYTES) return { ...NO_FACTS, codec: type }
  const record = findBox(viewOf(entry, VISUAL_ENTRY_BYTES), 'avcC')
  const avc = record && parseAvcDescription(bytesOf(record))
  const profile = avc && [avc.profile, avc.profileCompatibility, avc.level].map(hex).join('')
  return {
    ...NO_FACTS,
    codec: profile ? `${type}.${profile}` : type,
    width: entry.getUint16(24),
    height: entry.getUint16(26),
    avc,
  }
}

const readSoundEntry = (type: string, entry: DataView): EntryFacts => {
  // An entry that is too short gets index -1 below, which finds no header length. It then keeps
  // only its name, as do versions above 2.
  const version = entry.byteLength < 28 ? undefined : entry.getUint16(8)
  const headerBytes = SOUND_ENTRY_BYTES[version ?? -1]
  if (headerBytes === undefined || entry.byteLength < headerBytes) {
    return { ...NO_FACTS, codec: type }
  }
  const boxes = viewOf(entry, headerBytes)
  // QuickTime files may wrap the decoder description in a `wave` box, so that place is tried
  // second.
  const esds = findBox(boxes, 'esds') ?? findBox(boxes, 'wave/esds')
  const aac = type === 'mp4a' && esds ? readAacSpecificInfo(esds) : undefined
  // The rate is a 16.16 fixed-point number, so 0xAC440000 gives 44100. The unsigned shift matters:
  // `>>` would turn rates above 32767 negative.
  return {
    ...NO_FACTS,
    codec: aac?.codec ?? type,
    channels: entry.getUint16(16),
    sampleRate: entry.getUint32(24) >>> 16,
    aac,
  }
}

const readSampleEntry = (samples: DataView, handler: string): EntryFacts => {
  const descriptions = findBox(samples, 'stsd')
  // Only the first description counts. The eight bytes before it hold version, flags and the
  // number of entries, and a box with nothing after them leads to the codec `unknown`.
  const [entry] =
    descriptions && descriptions.byteLength > DESCRIPTIONS_HEADER_BYTES
      ? childrenOf(viewOf(descriptions, DESCRIPTIONS_HEADER_BYTES))
      : []
  if (!entry) return { ...NO_FACTS, codec: 'unknown' }
  if (handler === 'vide') return readVisualEntry(entry.type, entry.content)
  if (handler === 'soun') return readSoundEntry(entry.type, entry.content)
  return { ...NO_FACTS, codec: entry.type }
}

const readTrack = (
  track: DataView,
  fileSize: number,
  isFirstOf: (handler: string) => boolean,
): MovieTrack | undefined => {
  const header = findBox(track, 'tkhd')
  const media = findBox(track, 'mdia')
  const handlerBox = media && findBox(media, 'hdlr')
  const samples = media && findBox(media, 'minf/stbl')
  // A track without these boxes is left out by `readMovie`, not reported. The 24 bytes reach the
  // end of the track id in both layouts.
  if (!header || header.byteLength < 24 || !samples || !handlerBox) return undefined
  const isLong = header.getUint8(0) === 1
  const handler = handlerBox.byteLength < 12 ? '' : textAt(handlerBox, 8, 4)
  const entry = readSampleEntry(samples, handler)
  // Files with others are refused, and these could list millions of samples before.
  const isPlayable = PLAYED_CODEC.test(entry.codec) && isFirstOf(handler)
  // An empty view keeps the tables of an unplayed track from being expanded, while the track
  // itself remains to be counted and named.
  const listed = readListedSamples(
    isPlayable ? samples : new DataView(new ArrayBuffer(0)),
    fileSize,
  )
  return {
    id: header.getUint32(isLong ? 20 : 12),
    handler,
    ...readMediaHeader(media),
    ...entry,
    rotation: readRotation(header, isLong),
    edits: readEdits(track),
    columns: listed.columns,
    listedSamples: listed.columns.length,
    nextDecodeTime: listed.nextDecodeTime,
  }
}

const readFragmentDefaults = (extends_: DataView): Map<number, FragmentDefaults> => {
  // Each entry holds the track id at 4 and a description index at 8 that is not used here. If an
  // id occurs twice, the later entry wins in the map.
  const defaults = childrenOf(extends_)
    .filter(({ type, content }) => type === 'trex' && content.byteLength >= 24)
    .map(({ content }): [number, FragmentDefaults] => [
      content.getUint32(4),
      {
        duration: content.getUint32(12),
        size: content.getUint32(16),
        flags: content.getUint32(20),
      },
    ])
  return new Map(defaults)
}

export const readMovie = (movie: DataView, fileSize: number): Movie => {
  const header = findBox(movie, 'mvhd')
  const timescale = header && header.byteLength >= 24 ? header : undefined
  // The presence of this box decides whether `findMovie` reads on: without it `fragmentDefaults`
  // is undefined and the search ends, while even an empty map keeps it going.
  const announced = findBox(movie, 'mvex')
  // Shared by all tracks of this movie. `readTrack` asks only after the codec has passed, so an
  // unplayable track does not use up its handler's turn.
  const seen = new Set<string>()
  const isFirstOf = (handler: string): boolean => {
    const isFirst = !seen.has(handler)
    seen.add(handler)
    return isFirst
  }
  return {
    timescale: timescale?.getUint32(timescale.getUint8(0) === 1 ? 20 : 12) ?? 0,
    tracks: childrenOf(movie).flatMap(({ type, content }) => {
      const track = type === 'trak' ? readTrack(content, fileSize, isFirstOf) : undefined
      return track ? [track] : []
    }),
    fragmentDefaults: announced && readFragmentDefaults(announced),
  }
}
