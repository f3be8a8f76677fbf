/*
 * Turns a finished recording into a clip for the timeline. Both paths check the length, store the
 * media through record and refer to the returned asset id, but treat the lead differently. A voice
 * take is decoded and rewritten as WAV with the lead cut away, while a camera take is stored as
 * recorded and skips the lead through contentInTicks. Either gives undefined when the take is too
 * short.
 */
import {
  type AudioClip,
  type Composition,
  frameDurationTicks,
  secondsToTicks,
  type Tick,
  type VideoClip,
} from '@kavrix/editor-document'
import { isOpenedVideo, type OpenedMedia } from '@kavrix/engine'

import {
  cameraCornerRadius,
  cameraRectOf,
  cameraShapeAspects,
  cropInsetsForAspect,
  recordingExtensionOf,
} from '../../../features/capture/index.ts'
import { mixToMono } from '../../timeline/takes/index.ts'
import { nearestFrameTicks } from '../../timeline/time/index.ts'
import { audioPeaks, peakBucketCount, setTakePeaks } from '../../timeline/waveform/index.ts'
import { encodeWav } from './encode-wav.ts'
import type { VoiceOverSettings } from './stored-settings.ts'

const SHORTEST_TAKE_SECONDS = 0.3
/**
 * Used for decoding, for the WAV header and for working out the duration. All three must agree, or
 * the voice would play at the wrong speed or length.
 */
const VOICE_SAMPLE_RATE = 48_000

export type RecordedTake = {
  recording: Blob
  startTicks: Tick
  /** How long the video played. */
  seconds: number
  /** The seconds recorded before it began to. */
  lead: number
}

/**
 * What a take needs from the editor. mediaOf is asked only after record has resolved, with the id
 * that record gave.
 */
export type TakeSurroundings = {
  project: Composition
  settings: VoiceOverSettings
  record: (file: File) => Promise<string>
  mediaOf: (assetId: string) => OpenedMedia | undefined
}

/** In whole frames; nothing for a take that is too short to keep. */
function takeDurationTicks({ timeline }: Composition, seconds: number): Tick | undefined {
  const frameTicks = frameDurationTicks(timeline.fps)
  // Rounded down so that the clip never outlasts its content. At 30 frames a second, 1.05 seconds
  // is 31.5 frames and becomes 31; 0.29 seconds becomes 8 frames, which is under the minimum and
  // gives undefined.
  const ticks = Math.floor(secondsToTicks(seconds) / frameTicks) * frameTicks
  return ticks < secondsToTicks(SHORTEST_TAKE_SECONDS) ? undefined : ticks
}

function takeFile(bytes: BlobPart, extension: string, type: string): File {
  // Colons and dots become dashes, since some systems forbid colons in file names and the only dot
  // should be the one before the extension.
  const stamp = new Date().toISOString().replaceAll(/[:.]/g, '-')
  return new File([bytes], `voice-over-${stamp}.${extension}`, { type })
}

export async function voiceClipOf(
  { recording, startTicks, seconds, lead }: RecordedTake,
  { project, record }: TakeSurroundings,
): Promise<AudioClip | undefined> {
  // A recording of almost nothing does not even decode.
  if (!takeDurationTicks(project, seconds)) return undefined
  // Serves only to decode and never renders, so its length of one frame does not matter. Its
  // sample rate does: decodeAudioData resamples to it.
  const decoder = new OfflineAudioContext(1, 1, VOICE_SAMPLE_RATE)
  const decoded = await decoder.decodeAudioData(await recording.arrayBuffer())
  const samples = mixToMono(decoded, { skipSeconds: lead, maxSeconds: seconds })
  const duration = samples.length / VOICE_SAMPLE_RATE
  // Measured again from the samples, since a recording may hold less than the video played once
  // the lead is gone. The first check used the played time alone.
  const durationTicks = takeDurationTicks(project, duration)
  if (!durationTicks) return undefined
  const assetId = await record(takeFile(encodeWav(samples, VOICE_SAMPLE_RATE), 'wav', 'audio/wav'))
  setTakePeaks(assetId, { peaks: audioPeaks(samples, peakBucketCount(duration)), duration })
  const id = crypto.randomUUID()
  return { kind: 'audio', id, startTicks, durationTicks, contentInTicks: 0, audio: { assetId } }
}

export async function cameraClipOf(
  { recording, startTicks, seconds, lead }: RecordedTake,
  { project, settings, record, mediaOf }: TakeSurroundings,
): Promise<VideoClip | undefined> {
  const durationTicks = takeDurationTicks(project, seconds)
  if (!durationTicks) return undefined
  const { type } = recording
  const assetId = await record(takeFile(recording, recordingExtensionOf(type), type))
  const media = mediaOf(assetId)
  // A camera clip needs the picture's true size for its crop, so a take without video is an error
  // here rather than an undefined result.
  if (!media || !isOpenedVideo(media)) {
    throw new Error(`The camera take ${assetId} opened without a picture`)
  }
  return {
    kind: 'video',
    id: crypto.randomUUID(),
    startTicks,
    durationTicks,
    contentInTicks: nearestFrameTicks(lead, project.timeline.fps),
    wrap: 'clamp',
    ...cameraLookOf(project, settings, media.video),
    video: { assetId },
    audio: { assetId },
  }
}

function cameraLookOf(
  { display }: Composition,
  settings: VoiceOverSettings,
  picture: { width: number; height: number },
): Pick<VideoClip, 'transform' | 'crop' | 'cornerRadius'> {
  const aspect = cameraShapeAspects[settings.cameraShape]
  const { x, y, width, height } = cameraRectOf(
    display.width,
    display.height,
    settings.cameraFrame,
    aspect,
  )
  // Insets come in pixels of the recorded picture, while crop wants shares of it: 280 pixels off a
  // width of 1280 become 0.21875.
  const insets = cropInsetsForAspect(picture.width, picture.height, aspect)
  // Worked out on a 1 by 1 square, so the result does not depend on the pixel size of the clip.
  // When it is 0, cornerRadius is left out of the clip altogether.
  const corner = cameraCornerRadius(1, 1, settings)
  return {
    transform: { x: x + width / 2, y: y + height / 2, width, height },
    crop: {
      left: insets.left / picture.width,
      top: insets.top / picture.height,
      right: insets.right / picture.width,
      bottom: insets.bottom / picture.height,
    },
    ...(corner > 0 && { cornerRadius: [corner, corner, corner, corner] }),
  }
}
