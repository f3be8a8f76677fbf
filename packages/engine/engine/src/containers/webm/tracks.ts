/*
 * Reads the track list of a WebM file and picks the first picture track and the first sound track.
 * Each entry is read in full before it is judged, since its fields may come in any order. An
 * unsupported picture codec is an error, whereas an unknown sound codec merely leaves the codec
 * undefined.
 */
import { WEBM_ELEMENT_IDS as ID } from './element-ids.ts'
import type { ElementReader, SizedElement } from './element-reader.ts'

const WEBM_VIDEO_CODECS: Record<string, string> = {
  V_VP8: 'vp8',
  V_VP9: 'vp09',
  V_AV1: 'av01',
}
const WEBM_AUDIO_CODECS: Record<string, string> = { A_OPUS: 'opus', A_VORBIS: 'vorbis' }

const VIDEO_TYPE = 1
const AUDIO_TYPE = 2

export type WebmVideoTrack = { trackNumber: number; codec: string }

export type WebmAudioTrack = {
  trackNumber: number
  /** The place among the pictures and sounds of the file, by which the toolkit finds the track. */
  position: number
  codec?: string
  /** Nanoseconds of one frame. */
  defaultDuration?: number
}

export type WebmTracks = { video?: WebmVideoTrack; audio?: WebmAudioTrack }

type TrackEntry = { number: number; type: number; codecId: string; defaultDuration?: number }

const readEntry = async (reader: ElementReader, entry: SizedElement): Promise<TrackEntry> => {
  // A number of 0 stands for a missing one, and readTracks does not pick such an entry.
  const track: TrackEntry = { number: 0, type: 0, codecId: '' }
  for await (const field of reader.children(entry, 'track field')) {
    if (field.id === ID.trackNumber) track.number = await reader.integer(field)
    if (field.id === ID.trackType) track.type = await reader.integer(field)
    if (field.id === ID.codecId) track.codecId = await reader.text(field)
    if (field.id === ID.defaultDuration) track.defaultDuration = await reader.integer(field)
  }
  return track
}

const videoTrackOf = ({ number, codecId }: TrackEntry): WebmVideoTrack => {
  // The own-property check keeps a codec id such as "constructor" from finding something
  // inherited.
  const codec = Object.hasOwn(WEBM_VIDEO_CODECS, codecId) ? WEBM_VIDEO_CODECS[codecId] : undefined
  if (!codec) throw new Error(`WebM video codec ${codecId} is not supported`)
  return { trackNumber: number, codec }
}

/** The first track with a picture and the first with sound. */
export const readTracks = async (
  reader: ElementReader,
  tracks: SizedElement,
): Promise<WebmTracks> => {
  const found: WebmTracks = {}
  let position = 0
  for await (const child of reader.children(tracks, 'track entry')) {
    if (child.id !== ID.trackEntry) continue
    const entry = await readEntry(reader, child)
    // The assignment does not evaluate its right side once a track is found, so a second picture
    // track with an unsupported codec does no harm.
    if (entry.number > 0 && entry.type === VIDEO_TYPE) found.video ??= videoTrackOf(entry)
    // The position is taken before it is raised: picture, subtitles, sound gives the sound
    // position 1.
    if (entry.number > 0 && entry.type === AUDIO_TYPE) {
      found.audio ??= {
        trackNumber: entry.number,
        position,
        codec: WEBM_AUDIO_CODECS[entry.codecId],
        defaultDuration: entry.defaultDuration,
      }
    }
    // The toolkit leaves subtitles and the like out of its list.
    if (entry.type === VIDEO_TYPE || entry.type === AUDIO_TYPE) position += 1
    if (found.video && found.audio) break
  }
  return found
}
