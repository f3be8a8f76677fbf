/*
 * Builds the audio track of an MP4 file from its sample columns, edit list and AAC description.
 * Times are first shifted so that none is negative, then packets up to the end of the edit are
 * packed into a table. The span is worked out from that table and the same shifted edit, so the
 * three steps must keep this order.
 */
import { unitsToTicks } from '@kavrix/editor-document'
import type { Tick } from '@kavrix/editor-document'

import type { AudioTrack } from '../media-index.ts'
import type { SampleColumns } from '../sample-columns.ts'
import { createAudioSamplePacker, readAudioSample } from '../sample-tables.ts'
import type { AudioSampleTable } from '../sample-tables.ts'
import { durationsWithoutHoles } from '../sound-holes.ts'
import { readMp4EditList, withoutNegativeTimes } from './edit-list.ts'
import type { Movie, MovieTrack } from './movie.ts'

/**
 * In ticks with the edit's offset applied, unlike the packet times, which are in units of the
 * track's timescale.
 */
export type Span = { start: Tick; end: Tick }

/** The packets that begin before the end of the edit. */
const packAudio = (
  { times, durations, offsets, sizes }: SampleColumns,
  mediaEnd: number,
  timescale: number,
): AudioSampleTable => {
  // The packer is given its size up front, so this test must agree with the one in the loop. With
  // an end of 2048, packets at 0, 1024 and 2048 give a length of 2.
  const length = times.reduce((sum, time) => (time < mediaEnd ? sum + 1 : sum), 0)
  const durationOf = durationsWithoutHoles(durations, timescale)
  const packer = createAudioSamplePacker(length, length)
  times.forEach((time, sample) => {
    if (time >= mediaEnd) return
    packer.addPacket(time, durationOf(durations[sample]!), 1)
    // One segment for each packet, in the same order.
    packer.addSegment(offsets[sample]!, sizes[sample]!)
  })
  return packer.finish(timescale)
}

/** The sound of the file, and the time that its packets fill. */
export const readMp4Audio = (
  track: MovieTrack,
  movie: Movie,
): { audio: AudioTrack; span?: Span } => {
  const { id, codec, timescale, aac } = track
  if (!aac?.description) throw new Error('Expected AAC decoder specific info')
  const listed = track.columns.finish()
  // When the lowest time is -1024, times and edit bounds all rise by 1024 and the offset falls by
  // as much, so the sound stays in place.
  const { samples, edit } = withoutNegativeTimes(listed, readMp4EditList(track, movie), timescale)
  const packets = packAudio(samples, edit.mediaEnd, timescale)
  // Writers put 2 channels into every sample entry, and 0 for rates it cannot hold.
  const sampleRate = aac.sampleRate ?? track.sampleRate
  const channels = aac.channels ?? track.channels
  const audio: AudioTrack = {
    id,
    codec,
    sampleRate,
    channels,
    timescale,
    decoderConfig: {
      codec,
      sampleRate,
      numberOfChannels: channels,
      description: aac.description,
    },
    samples: packets,
    offsetTicks: edit.offsetTicks,
  }
  // Without packets there is nothing to measure, so the span is left out.
  if (packets.length === 0) return { audio }
  const first = readAudioSample(packets, 0)
  const last = readAudioSample(packets, packets.length - 1)
  const ticksOf = (units: number): Tick => unitsToTicks(units, timescale) + edit.offsetTicks
  // The last packet may run past the edit: one that ends at 3072 under an edit end of 2500 gives
  // 2500.
  const end = Math.min(last.cts + last.duration, edit.mediaEnd)
  return {
    audio,
    span: { start: ticksOf(Math.max(first.cts, edit.mediaStart)), end: ticksOf(end) },
  }
}
