/*
 * Decides whether the editor engine can take a probed file untouched, and names the first obstacle
 * if not. The container and the state of the file select a set of codec rules, or none at all; the
 * rules are then applied to the video and after it to the sound. The two MP4 checks are exported
 * because they also decide which streams a conversion may copy.
 */
import { WEBM_AUDIO_CODECS, WEBM_VIDEO_CODECS } from '../probing/ffprobe-output.ts'
import type { MediaProbe, ProbedAudio, ProbedVideo } from '../probing/ffprobe-output.ts'

export type EngineSupport =
  | { isSupported: true }
  | { isSupported: false; reason: 'container' | 'video-codec' | 'audio-codec' }

const EIGHT_BIT_420_PIXEL_FORMATS = ['yuv420p', 'yuvj420p']

/**
 * The flags refuse only when they are set, but an unknown pixel format refuses as well.
 */
export const isMp4DecodableVideo = ({
  codec,
  pixelFormat,
  hasOpenKeyframes,
  hasEqualTimes,
  hasOblongPixels,
  hdrColours,
}: ProbedVideo): boolean =>
  codec === 'h264' &&
  !hdrColours &&
  !hasOpenKeyframes &&
  !hasEqualTimes &&
  !hasOblongPixels &&
  pixelFormat !== undefined &&
  EIGHT_BIT_420_PIXEL_FORMATS.includes(pixelFormat)

/**
 * A profile that is not given counts as LC.
 */
export const isMp4DecodableAudio = ({ codec, profile = 'LC' }: ProbedAudio): boolean =>
  codec === 'aac' && profile === 'LC'

/** Recordings begin a few frames late; a file that begins later stands still before it plays. */
const LATEST_START_SECONDS = 0.25

type Rules = { video: (video: ProbedVideo) => boolean; audio: (audio: ProbedAudio) => boolean }

const MP4_RULES: Rules = { video: isMp4DecodableVideo, audio: isMp4DecodableAudio }

const WEBM_RULES: Rules = {
  video: ({ codec, hdrColours }) => !hdrColours && WEBM_VIDEO_CODECS.includes(codec),
  audio: ({ codec }) => WEBM_AUDIO_CODECS.includes(codec),
}

const rulesOf = (probe: MediaProbe): Rules | undefined => {
  const { container, hasSpareTracks, edits = 'plain', startSeconds = 0, isCutOff } = probe
  // Comes before the choice by container, so it holds for WebM too. A start at 0.25 seconds still
  // passes, one at 0.3 does not.
  if (isCutOff || startSeconds > LATEST_START_SECONDS) return undefined
  if (container === 'webm') return WEBM_RULES
  const isPlainMp4 = container === 'mp4' && !hasSpareTracks && edits === 'plain'
  return isPlainMp4 ? MP4_RULES : undefined
}

/** Whether the editor engine decodes the file as it is. */
export const engineSupport = (probe: MediaProbe): EngineSupport => {
  const rules = rulesOf(probe)
  if (!rules) return { isSupported: false, reason: 'container' }
  // A missing stream is no obstacle, so sound alone or video alone can pass.
  if (probe.video && !rules.video(probe.video)) {
    return { isSupported: false, reason: 'video-codec' }
  }
  if (probe.audio && !rules.audio(probe.audio)) {
    return { isSupported: false, reason: 'audio-codec' }
  }
  return { isSupported: true }
}
