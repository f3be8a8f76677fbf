/*
 * Builds the index of an MP4 file: one H.264 video track, at most one AAC-LC track, and the span
 * of time they cover. `findMovie` supplies the tracks, the two select functions refuse files
 * outside these limits, and `readVideo` and `readMp4Audio` turn the collected samples into timed
 * tables. One range runtime serves the reads of the movie and of the first video sample, and it is
 * disposed of on success and failure alike. Selection and timescale checks come before any
 * conversion to ticks.
 */
import { unitsToTicks } from '@kavrix/editor-document'

import { createRangeRuntime, disposeRangeRuntime, readRange } from '../../bytes/index.ts'
import type { ByteSource, RangeRuntime } from '../../bytes/index.ts'
import { buildAvcDescription, decoderHoldFromSps, nalUnitsOfSample } from '../../h264/index.ts'
import { createPauses } from '../../tasks/index.ts'
import type { VideoMediaIndex, VideoTrack } from '../media-index.ts'
import { orderVideoSamples, packOrderedVideo, shownUnitsOf } from '../video-order.ts'
import { readMp4Audio } from './audio-track.ts'
import type { Span } from './audio-track.ts'
import { readMp4EditList, withoutNegativeTimes } from './edit-list.ts'
import { findMovie } from './find-movie.ts'
import type { Movie, MovieTrack } from './movie.ts'

export type Mp4Index = Omit<VideoMediaIndex, 'container' | 'source'>

const AAC_LC = 'mp4a.40.2'

const selectMp4VideoTrack = ({ tracks }: Pick<Movie, 'tracks'>): MovieTrack => {
  const videos = tracks.filter(({ handler }) => handler === 'vide')
  const [video] = videos
  if (!video || videos.length > 1) throw new Error(`Expected one video track, got ${videos.length}`)
  // The pattern is open at its end, because the codec normally carries its profile, as in
  // `avc1.64001f`.
  if (!/^avc[13]/.test(video.codec)) {
    throw new Error(`Expected avc1 or avc3 codec, got ${video.codec}`)
  }
  return video
}

const selectMp4AudioTrack = ({ tracks }: Pick<Movie, 'tracks'>): MovieTrack | undefined => {
  const sounds = tracks.filter(({ handler }) => handler === 'soun')
  const [audio] = sounds
  if (sounds.length > 1) throw new Error(`Expected at most one audio track, got ${sounds.length}`)
  if (audio && audio.codec !== AAC_LC) {
    throw new Error(`Expected AAC-LC ${AAC_LC} audio, got ${audio.codec}`)
  }
  return audio
}

const checkTimescale = ({ id, timescale }: MovieTrack): void => {
  // Times are divided by the timescale when they become ticks, so 0 would spread infinities or NaN
  // through the index.
  if (timescale === 0) throw new Error(`MP4 track ${id} has no timescale`)
}

const readDecoderHold = async (
  track: MovieTrack,
  description: Uint8Array,
  source: ByteSource,
  runtime: RangeRuntime,
): Promise<number> => {
  // The `avc3` form may keep its parameter sets inside the samples, so the first sample has to be
  // fetched; for `avc1` the description is enough. `readVideo` has already made sure that a first
  // sample exists.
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
  // Decoding can only start at a keyframe. A track without samples fails here as well, since its
  // first entry is undefined.
  if (listed.keyframes[0] !== 1) throw new Error('Expected the first video sample to be a keyframe')
  const ownEdit = readMp4EditList(track, movie)
  // The returned samples and edit belong together, so the code below uses `edit` and no longer
  // `ownEdit`.
  const { samples, edit } = withoutNegativeTimes(listed, ownEdit, timescale)
  const ordered = orderVideoSamples(samples, edit)
  const isAvc3 = codec.startsWith('avc3')
  const description = buildAvcDescription(track.avc, isAvc3)
  // Turns of 90 and 270 degrees leave a remainder of 90 and swap the shown sides; 0 and 180 do
  // not.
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
  // `order` leads from a place in shown order to a sample number, so this is the time of the first
  // frame shown, which need not be sample 0.
  const firstTime = samples.times[ordered.order[ordered.first]!]!
  const start = unitsToTicks(firstTime, timescale) + edit.offsetTicks
  const shownEnd = start + unitsToTicks(shownUnitsOf(samples, ordered), timescale)
  // More samples than the movie box listed means that some came from fragments. Only then can the
  // declared duration extend the end: frames shown until 1.0 seconds with 1.2 declared give 1.2.
  const hasFragments = samples.length > track.listedSamples
  const declared = hasFragments ? unitsToTicks(track.declaredDuration, timescale) : 0
  return { video, span: { start, end: Math.max(shownEnd, declared) } }
}

/** Everything but the samples' bytes, from the movie box and, where there are any, the fragments. */
export const readMp4Index = async (source: ByteSource): Promise<Mp4Index> => {
  const { size } = source
  // The size is needed to walk the boxes, since it ends the loop and bounds each box.
  if (size === undefined) throw new Error(`MP4 source ${source.id} must expose size`)
  const runtime = createRangeRuntime()
  const pauseIfDue = createPauses()
  try {
    const movie = await findMovie({ ...source, size }, runtime)
    const videoTrack = selectMp4VideoTrack(movie)
    const audioTrack = selectMp4AudioTrack(movie)
    for (const track of [videoTrack, audioTrack]) if (track) checkTimescale(track)
    await pauseIfDue()
    const { video, span } = await readVideo(videoTrack, movie, source, runtime)
    await pauseIfDue()
    const sound = audioTrack && readMp4Audio(audioTrack, movie)
    await pauseIfDue()
    // The earliest start counts but is held at 0 or later: a picture at 0.1 and sound at -0.02
    // seconds give 0. Sound can extend the end of the media, whereas `durationTicks` follows the
    // picture alone.
    const starts = [span.start, ...(sound?.span ? [sound.span.start] : [])]
    return {
      durationTicks: span.end,
      mediaStartTicks: Math.max(0, Math.min(...starts)),
      mediaEndTicks: Math.max(span.end, sound?.span?.end ?? 0),
      video,
      ...(sound && { audio: sound.audio }),
    }
  } finally {
    // The reads are awaited inside the `try`, so none of them is still using the runtime at this
    // point on the successful path.
    disposeRangeRuntime(runtime)
  }
}
