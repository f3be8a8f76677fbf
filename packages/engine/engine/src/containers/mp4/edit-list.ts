import { unitsToTicks } from '@kavrix/editor-document'
import type { Tick } from '@kavrix/editor-document'

import type { SampleColumns } from '../sample-columns.ts'
import { WHOLE_MEDIA } from '../video-order.ts'
import type { MediaWindow } from '../video-order.ts'
import type { Movie, MovieTrack } from './movie.ts'

export type TrackEdit = MediaWindow & {
  /** Added to the track's presentation times. */
  offsetTicks: Tick
}

const EMPTY_EDIT = -1

/** Only edits that shift a track in time are played; players disagree about all others. */
export const readMp4EditList = (
  track: Pick<MovieTrack, 'id' | 'edits' | 'timescale'>,
  movie: Pick<Movie, 'timescale' | 'fragmentDefaults'>,
): TrackEdit => {
  const { id, edits, timescale } = track
  const [first] = edits
  if (!first) return { offsetTicks: 0, ...WHOLE_MEDIA }
  const delay = first.mediaTime === EMPTY_EDIT ? first : undefined
  const media = edits[delay ? 1 : 0]
  // Recorders that write fragments do not know the length yet and leave it at 0.
  const isOpenEnded = media?.segmentDuration === 0 && movie.fragmentDefaults !== undefined
  const isPlayable =
    media !== undefined &&
    edits.length === (delay ? 2 : 1) &&
    media.mediaTime >= 0 &&
    media.rateInteger === 1 &&
    media.rateFraction === 0 &&
    (media.segmentDuration > 0 || isOpenEnded) &&
    movie.timescale > 0
  if (!isPlayable) {
    const entries = edits.map(
      ({ segmentDuration, mediaTime, rateInteger }) =>
        `${segmentDuration}@${mediaTime}x${rateInteger}`,
    )
    throw new Error(
      `Unsupported edit list on MP4 track ${id} (${entries.join(', ')}); expected an optional empty edit followed by one media segment at normal rate`,
    )
  }
  const delayTicks = delay ? unitsToTicks(delay.segmentDuration, movie.timescale) : 0
  const shownUnits = (media.segmentDuration * timescale) / movie.timescale
  return {
    offsetTicks: delayTicks - unitsToTicks(media.mediaTime, timescale),
    mediaStart: media.mediaTime,
    mediaEnd: isOpenEnded ? Infinity : media.mediaTime + shownUnits,
  }
}

/** Tables hold no negative times; where offsets make some, all move and the edit moves with them. */
export const withoutNegativeTimes = (
  samples: SampleColumns,
  edit: TrackEdit,
  timescale: number,
): { samples: SampleColumns; edit: TrackEdit } => {
  const lowest = samples.times.reduce((least, time) => Math.min(least, time), 0)
  if (lowest === 0) return { samples, edit }
  return {
    samples: { ...samples, times: samples.times.map((time) => time - lowest) },
    edit: {
      offsetTicks: edit.offsetTicks - unitsToTicks(-lowest, timescale),
      mediaStart: edit.mediaStart - lowest,
      mediaEnd: edit.mediaEnd - lowest,
    },
  }
}
