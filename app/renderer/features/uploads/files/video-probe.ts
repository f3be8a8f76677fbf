/*
 * Loads a file into a video element just far enough to read its facts, then tears the element
 * down. Both probes go through withMetadata, which owns the element and its object URL, and both
 * pass the duration they read through correctProbedDuration, so a registered recording's own clock
 * can replace it. Each sets its own time limit and turns a failure into null values instead of
 * throwing.
 */
import { isVideoFile } from './media-formats.ts'
import { correctProbedDuration } from './recorded-duration.ts'
import { createSilentVideo, releaseVideo, videoEvent } from './video-element.ts'

const METADATA_LIMIT_MS = 12_000
const DURATION_LIMIT_MS = 10_000

export type VideoProbe = {
  ratio: number | null
  durationSecs: number | null
  width: number | null
  height: number | null
  hasAudio: boolean | null
}

const UNKNOWN_VIDEO: VideoProbe = {
  ratio: null,
  durationSecs: null,
  width: null,
  height: null,
  hasAudio: null,
}

type VideoWithAudioFacts = HTMLVideoElement & {
  audioTracks?: { length: number }
  mozHasAudio?: boolean
}

function loadFailureOf({ error }: HTMLVideoElement, file: Blob): Error {
  const facts = [
    `code=${error?.code ?? 'none'}`,
    `message=${error?.message || 'none'}`,
    `type=${file.type || 'unknown'}`,
    `size=${file.size}`,
  ]
  return new Error(`Failed to load video metadata (${facts.join(', ')})`)
}

async function withMetadata<Facts>(
  file: Blob,
  signal: AbortSignal | undefined,
  read: (video: VideoWithAudioFacts) => Facts | Promise<Facts>,
): Promise<Facts> {
  const video = createSilentVideo('metadata')
  const url = URL.createObjectURL(file)
  try {
    video.src = url
    await videoEvent(video, 'loadedmetadata', () => loadFailureOf(video, file), signal)
    // The await is needed: without it the finally block would release the element while an
    // asynchronous read is still seeking.
    return await read(video)
  } finally {
    releaseVideo(video)
    URL.revokeObjectURL(url)
  }
}

function probeVideoDurationMs(file: Blob, signal?: AbortSignal): Promise<number> {
  return withMetadata(file, signal, async (video) => {
    if (!Number.isFinite(video.duration)) {
      // A recording states no duration; the element learns it by seeking to the very end.
      video.currentTime = Number.MAX_SAFE_INTEGER
      // The signal is the one that bounded the metadata wait, so loading and seeking share a
      // single time limit.
      await videoEvent(video, 'seeked', () => loadFailureOf(video, file), signal)
    }
    const probed = Number.isFinite(video.duration) ? video.duration : null
    // An unknown duration becomes 0 here, which probeDurationMsOrNull turns into null.
    return Math.round((correctProbedDuration(file, probed) ?? 0) * 1000)
  })
}

/** For checks that must not hold a file back: null when the duration is not known in ten seconds. */
export function probeDurationMsOrNull(file: Blob): Promise<number | null> {
  return probeVideoDurationMs(file, AbortSignal.timeout(DURATION_LIMIT_MS)).then(
    (durationMs) => durationMs || null,
    () => null,
  )
}

/** Never fails: what cannot be learnt is null. */
export async function probeVideoMetadata(file: File): Promise<VideoProbe> {
  if (!isVideoFile(file)) return UNKNOWN_VIDEO
  return withMetadata(file, AbortSignal.timeout(METADATA_LIMIT_MS), (video) => {
    const { videoWidth: width, videoHeight: height, duration, audioTracks, mozHasAudio } = video
    // No seek to the end here: a recording that states an infinite duration counts as null, and
    // gets a figure only if its recorder registered one.
    const probed = Number.isFinite(duration) && duration > 0 ? duration : null
    return {
      ...UNKNOWN_VIDEO,
      ...(width > 0 && height > 0 && { ratio: width / height, width, height }),
      durationSecs: correctProbedDuration(file, probed),
      hasAudio: audioTracks ? audioTracks.length > 0 : (mozHasAudio ?? null),
    }
  }).catch(() => UNKNOWN_VIDEO)
}
