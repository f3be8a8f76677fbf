import type { MediaProbe } from '../probing/ffprobe-output.ts'
import { probeMedia } from '../probing/probe-media.ts'
import { FfprobeFailedError } from '../processes/ffmpeg-errors.ts'
import type { FfmpegProgress } from '../processes/ffmpeg-progress.ts'
import { frameTimingOf } from '../processes/frame-timing.ts'
import { reachDisk, removeUnfinished } from '../processes/partial-file.ts'
import { ffmpegFailureOf, runFfmpeg } from '../processes/run-ffmpeg.ts'
import { toneMappingOf } from '../processes/tone-mapping.ts'
import { createTurns } from '../processes/turns.ts'
import type { ToolPaths } from '../resolve-binaries.ts'
import { withAmrSound } from './amr-sound.ts'
import type { SoundFile } from './amr-sound.ts'
import { engineMp4Args } from './engine-mp4-args.ts'
import type { EngineConversion } from './engine-preparation.ts'
import { isMp4DecodableVideo } from './engine-support.ts'

export type EngineConversionRequest = {
  input: string
  output: string
  conversion: EngineConversion
  binaries: Pick<ToolPaths, 'ffmpeg' | 'ffprobe'>
  onProgress?: (progress: FfmpegProgress) => void
  signal?: AbortSignal
}

/** Encoding a video of 4K takes 2 GiB of memory, and all processors that there are. */
const takeEncodingTurn = createTurns(2)

/**
 * Undefined when the file cannot be read: a disk that is full for its last bytes leaves no index,
 * and ffmpeg may still report success.
 */
const probeOutput = async (request: EngineConversionRequest): Promise<MediaProbe | undefined> => {
  const { output: path, binaries, signal } = request
  try {
    return await probeMedia({ path, binaries, signal })
  } catch (error) {
    if (error instanceof FfprobeFailedError) return undefined
    throw error
  }
}

/** Writes an MP4 that the editor engine decodes; a failed conversion leaves no file. */
export const convertToEngineMp4 = async (request: EngineConversionRequest): Promise<void> => {
  const { input, output, conversion, binaries, onProgress, signal } = request
  const { ffmpeg } = binaries
  const { durationSeconds, video, audio } = await probeMedia({ path: input, binaries, signal })
  const toneMapping = await toneMappingOf(video?.hdrColours, ffmpeg, signal)
  const frameTiming = await frameTimingOf(video?.hasNoAverageRate, ffmpeg, signal)
  const convertWith = async (sound?: SoundFile) => {
    await removeUnfinished(output)
    const treatment = { conversion, video, frameTiming, toneMapping, sound }
    const args = engineMp4Args({ input, output, ...treatment })
    return runFfmpeg({ ffmpeg, args, signal, durationSeconds, onProgress })
  }
  const convertNow = () => withAmrSound({ input, ffmpeg, signal }, audio, convertWith)
  try {
    const result = await (conversion.video === 'encode'
      ? takeEncodingTurn(convertNow, signal)
      : convertNow())
    const made = await probeOutput(request)
    if (!made) throw ffmpegFailureOf(result)
    // Some faults of a stream only show in the tables of an MP4.
    const isPlayable =
      conversion.video === 'encode' || !made.video || isMp4DecodableVideo(made.video)
    if (!isPlayable) {
      return await convertToEngineMp4({
        ...request,
        conversion: { ...conversion, video: 'encode' },
      })
    }
    await reachDisk(output)
  } catch (error) {
    await removeUnfinished(output)
    throw error
  }
}
