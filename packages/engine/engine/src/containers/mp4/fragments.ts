/*
 * Appends the samples of one movie fragment to the tracks that the movie box has already
 * described. `addFragment` walks the track fragments, merges each header with the track's
 * defaults, and has `addRun` turn each run into rows of the track's columns. Two running positions
 * carry state: the file offset `next`, which lives for one fragment, and `nextDecodeTime` on the
 * track, which goes on from one fragment to the next. Fragments therefore have to be added in file
 * order.
 */
import { childrenOf, findBox } from './boxes.ts'
import type { FragmentDefaults, Movie, MovieTrack } from './movie.ts'

/** Samples that follow the movie box in pieces, as browsers and live recorders write them. */

const TRACK_BASE_OFFSET = 0x1
const TRACK_DESCRIPTION = 0x2
const TRACK_DURATION = 0x8
const TRACK_SIZE = 0x10
const TRACK_FLAGS = 0x20
const BASE_IS_MOVIE_FRAGMENT = 0x2_0000

const RUN_DATA_OFFSET = 0x1
const RUN_FIRST_FLAGS = 0x4
const RUN_DURATION = 0x100
const RUN_SIZE = 0x200
const RUN_FLAGS = 0x400
const RUN_TIME_OFFSET = 0x800

const IS_NO_KEYFRAME = 0x1_0000

/**
 * The first four bytes hold one version byte and three flag bytes; the mask drops the version, so
 * 0x01000205 becomes 0x000205.
 */
const flagsOf = (content: DataView): number => content.getUint32(0) & 0xff_ffff

/** Reads the fields that the flags announce, in their fixed order. */
const createFieldReader = (view: DataView, start: number) => {
  // All methods share this position and move it on, so the order of calls decides which field is
  // read. Reading past the end raises a RangeError, which `findMovie` reports as a damaged box.
  let at = start
  return {
    u32: (): number => {
      at += 4
      return view.getUint32(at - 4)
    },
    i32: (): number => {
      at += 4
      return view.getInt32(at - 4)
    },
    u64: (): number => {
      at += 8
      return Number(view.getBigUint64(at - 8))
    },
    skip: (bytes: number): void => {
      at += bytes
    },
    remaining: (): number => view.byteLength - at,
  }
}

type TrackFragment = FragmentDefaults & {
  trackId: number
  baseOffset: number | undefined
}

const readTrackHeader = (
  header: DataView,
  fragmentOffset: number,
  defaults: Map<number, FragmentDefaults>,
): TrackFragment => {
  const flags = flagsOf(header)
  const fields = createFieldReader(header, 4)
  const trackId = fields.u32()
  // A track without an entry among the defaults falls back to zeros instead of failing.
  const fallback = defaults.get(trackId) ?? { duration: 0, size: 0, flags: 0 }
  const explicitBase = flags & TRACK_BASE_OFFSET ? fields.u64() : undefined
  if (flags & TRACK_DESCRIPTION) fields.skip(4)
  // The property order matters: each `u32()` moves the reader, so duration, size and flags must be
  // read in this sequence. An explicit base wins over the fragment's own offset; with neither,
  // `baseOffset` stays undefined and `addFragment` goes on where the track before ended.
  return {
    trackId,
    baseOffset: explicitBase ?? (flags & BASE_IS_MOVIE_FRAGMENT ? fragmentOffset : undefined),
    duration: flags & TRACK_DURATION ? fields.u32() : fallback.duration,
    size: flags & TRACK_SIZE ? fields.u32() : fallback.size,
    flags: flags & TRACK_FLAGS ? fields.u32() : fallback.flags,
  }
}

const checkRunLength = (
  count: number,
  entryBytes: number,
  available: number,
  file: { size: number; defaultSize: number },
): void => {
  // Ten samples with two fields each need 80 bytes of entries. A run without fields per sample
  // costs no bytes, so its count is held against the file size instead, with a default size of 0
  // counted as 1.
  const isPossible =
    entryBytes > 0
      ? count * entryBytes <= available
      : count * Math.max(1, file.defaultSize) <= file.size
  if (!isPossible) throw new Error(`MP4 trun claims ${count} samples in ${available} bytes`)
}

/** Adds the samples of one run and says where its data ends. */
const addRun = (
  run: DataView,
  track: MovieTrack,
  fragment: TrackFragment,
  position: { base: number; next: number; fileSize: number },
): number => {
  const flags = flagsOf(run)
  const fields = createFieldReader(run, 4)
  const count = fields.u32()
  let offset = flags & RUN_DATA_OFFSET ? position.base + fields.i32() : position.next
  const firstFlags = flags & RUN_FIRST_FLAGS ? fields.u32() : undefined
  const announced = [RUN_DURATION, RUN_SIZE, RUN_FLAGS, RUN_TIME_OFFSET].filter((f) => flags & f)
  const file = { size: position.fileSize, defaultSize: fragment.size }
  // This has to come before the loop, which trusts `count`, and after the run's own fields, so
  // that `remaining()` covers the entries alone.
  checkRunLength(count, announced.length * 4, fields.remaining(), file)
  for (let index = 0; index < count; index += 1) {
    const duration = flags & RUN_DURATION ? fields.u32() : fragment.duration
    const size = flags & RUN_SIZE ? fields.u32() : fragment.size
    const ownFlags = flags & RUN_FLAGS ? fields.u32() : fragment.flags
    // The run's first flags replace those of sample 0 only, even where that sample has flags of
    // its own.
    const sampleFlags = index === 0 ? (firstFlags ?? ownFlags) : ownFlags
    const timeOffset = flags & RUN_TIME_OFFSET ? fields.i32() : 0
    const isKeyframe = (sampleFlags & IS_NO_KEYFRAME) === 0
    // The time offset moves the shown time, never the decode time. From decode time 0, two samples
    // of duration 512 with offsets 1024 and 0 are stored at 1024 and 512.
    track.columns.add(offset, size, track.nextDecodeTime + timeOffset, duration, isKeyframe)
    track.nextDecodeTime += duration
    offset += size
  }
  return offset
}

const readDecodeTime = (content: DataView): number =>
  content.getUint8(0) === 1 ? Number(content.getBigUint64(4)) : content.getUint32(4)

/** Adds the samples of one movie fragment, whose box begins at `fragmentOffset` of the file. */
export const addFragment = (
  movie: Movie,
  fragment: DataView,
  fragmentOffset: number,
  fileSize: number,
): void => {
  // Without a base of its own, a track's data follows those of the track before it.
  let next = fragmentOffset
  for (const { type, content } of childrenOf(fragment)) {
    const header = type === 'traf' ? findBox(content, 'tfhd') : undefined
    if (!header || header.byteLength < 8) continue
    const described = readTrackHeader(header, fragmentOffset, movie.fragmentDefaults ?? new Map())
    const track = movie.tracks.find(({ id }) => id === described.trackId)
    if (!track) continue
    const base = described.baseOffset ?? next
    // A first run without a data offset starts at this base; later ones start where the run before
    // them ended.
    next = base
    const decodeTime = findBox(content, 'tfdt')
    // A stated decode time replaces the running one; without it the track goes on from its last
    // sample.
    if (decodeTime) track.nextDecodeTime = readDecodeTime(decodeTime)
    for (const box of childrenOf(content)) {
      if (box.type !== 'trun') continue
      next = addRun(box.content, track, described, { base, next, fileSize })
    }
  }
}
