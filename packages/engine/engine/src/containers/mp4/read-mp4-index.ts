import { unitsToTicks } from '@kavrix/editor-document'
import type { Tick } from '@kavrix/editor-document'

import { createRangeRuntime, disposeRangeRuntime, readRange } from '../../bytes/index.ts'
import type { ByteSource, RangeRuntime } from '../../bytes/index.ts'
import type { AudioTrack, VideoMediaIndex, VideoTrack } from '../media-index.ts'
import type { SampleColumns } from '../sample-columns.ts'
import { packAudioSamples } from '../sample-tables.ts'
import { endPacketsAtHoles } from '../sound-holes.ts'
import { orderVideoSamples, packOrderedVideo, shownUnitsOf } from '../video-order.ts'
import { buildAvcDescription, decoderHoldFromSps, nalUnitsOfSample } from '../../h264/index.ts'
import { readMp4EditList } from './edit-list.ts'
import type { TrackEdit } from './edit-list.ts'
import { findMovie } from './find-movie.ts'
import type { Movie, MovieTrack } from './movie.ts'

type Span = { start: Tick; end: Tick }
export type Mp4Index = Omit<VideoMediaIndex, 'container' | 'source'>

const AAC_LC = 'mp4a.40.2'

export const selectMp4VideoTrack = ({ tracks }: Pick<Movie, 'tracks'>): MovieTrack => {
  const videos = tracks.filter(({ handler }) => handler === 'vide')
  const [video] = videos
  if (!video || videos.length > 1) throw new Error(`Expected one video track, got ${videos.length}`)
  if (!/^avc[13]/.test(video.codec)) {
    throw new Error(`Expected avc1 or avc3 codec, got ${video.codec}`)
  }
  return video
}

export const selectMp4AudioTrack = ({ tracks }: Pick<Movie, 'tracks'>): MovieTrack | undefined => {
  const sounds = tracks.filter(({ handler }) => handler === 'soun')
  const [audio] = sounds
  if (sounds.length > 1) throw new Error(`Expected at most one audio track, got ${sounds.length}`)
  if (audio && audio.codec !== AAC_LC) {
    throw new Error(`Expected AAC-LC ${AAC_LC} audio, got ${audio.codec}`)
  }
  return audio
}

/** Tables hold no negative times; where offsets make some, all move and the edit moves with them. */
const withoutNegativeTimes = (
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

const readDecoderHold = async (
  track: MovieTrack,
  description: Uint8Array,
  source: ByteSource,
  runtime: RangeRuntime,
): Promise<number> => {
  if (!track.codec.startsWith('avc3')) {
    return decoderHoldFromSps({ codec: track.codec, description })
  }
  const { offsets, sizes } = track.columns.finish()
  const range = { offset: offsets[0]!, length: sizes[0]! }
  const sample = await readRange(runtime, source, range)
  return decoderHoldFromSps({ codec: track.codec }, nalUnitsOfSample(description, sample, true))
}

const readVideo = async (
  track: MovieTrack,
  movie: Movie,
  source: ByteSource,
  runtime: RangeRuntime,
): Promise<{ video: VideoTrack; span: Span }> => {
  const { id, codec, timescale, width, height, rotation } = track
  const listed = track.columns.finish()
  if (listed.keyframes[0] !== 1) throw new Error('Expected the first video sample to be a keyframe')
  const ownEdit = readMp4EditList(track, movie)
  const { samples, edit } = withoutNegativeTimes(listed, ownEdit, timescale)
  const ordered = orderVideoSamples(samples, edit)
  const isAvc3 = codec.startsWith('avc3')
  const description = buildAvcDescription(track.avc, isAvc3)
  const isSideways = rotation % 180 !== 0
  const video: VideoTrack = {
    id,
    codec,
    width: isSideways ? height : width,
    height: isSideways ? width : height,
    timescale,
    decoderConfig: {
      codec,
      codedWidth: width,
      codedHeight: height,
      ...(!isAvc3 && { description }),
      ...(rotation !== 0 && { rotation }),
    },
    ...packOrderedVideo(samples, ordered, timescale),
    offsetTicks: edit.offsetTicks,
    reorderDepth: ordered.reorderDepth,
    decoderHold: await readDecoderHold(track, description, source, runtime),
    planes: { kind: 'colour' },
    ...(isAvc3 && { avc3Configuration: description }),
  }
  const firstTime = samples.times[ordered.order[ordered.first]!]!
  const start = unitsToTicks(firstTime, timescale) + edit.offsetTicks
  const shownEnd = start + unitsToTicks(shownUnitsOf(samples, ordered), timescale)
  const hasFragments = samples.length > track.listedSamples
  const declared = hasFragments ? unitsToTicks(track.declaredDuration, timescale) : 0
  return { video, span: { start, end: Math.max(shownEnd, declared) } }
}

const readAudio = (track: MovieTrack, movie: Movie): { audio: AudioTrack; span?: Span } => {
  const { id, codec, timescale, aac } = track
  if (!aac?.description) throw new Error('Expected AAC decoder specific info')
  const listed = track.columns.finish()
  const { samples, edit } = withoutNegativeTimes(listed, readMp4EditList(track, movie), timescale)
  const { times, durations, offsets, sizes } = samples
  const packets = Array.from(times, (cts, index) => ({
    cts,
    duration: durations[index]!,
    segments: [{ offset: offsets[index]!, size: sizes[index]! }],
  })).filter(({ cts }) => cts < edit.mediaEnd)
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
    samples: packAudioSamples(endPacketsAtHoles(packets, timescale), timescale),
    offsetTicks: edit.offsetTicks,
  }
  const [first, last] = [packets[0], packets.at(-1)]
  if (!first || !last) return { audio }
  const ticksOf = (units: number): Tick => unitsToTicks(units, timescale) + edit.offsetTicks
  const end = Math.min(last.cts + last.duration, edit.mediaEnd)
  return {
    audio,
    span: { start: ticksOf(Math.max(first.cts, edit.mediaStart)), end: ticksOf(end) },
  }
}

/** Everything but the samples' bytes, from the movie box and, where there are any, the fragments. */
export const readMp4Index = async (source: ByteSource): Promise<Mp4Index> => {
  const { size } = source
  if (size === undefined) throw new Error(`MP4 source ${source.id} must expose size`)
  const runtime = createRangeRuntime()
  try {
    const movie = await findMovie({ ...source, size }, runtime)
    const videoTrack = selectMp4VideoTrack(movie)
    const audioTrack = selectMp4AudioTrack(movie)
    const { video, span } = await readVideo(videoTrack, movie, source, runtime)
    const sound = audioTrack && readAudio(audioTrack, movie)
    const starts = [span.start, ...(sound?.span ? [sound.span.start] : [])]
    return {
      durationTicks: span.end,
      mediaStartTicks: Math.max(0, Math.min(...starts)),
      mediaEndTicks: Math.max(span.end, sound?.span?.end ?? 0),
      video,
      ...(sound && { audio: sound.audio }),
    }
  } finally {
    disposeRangeRuntime(runtime)
  }
}
