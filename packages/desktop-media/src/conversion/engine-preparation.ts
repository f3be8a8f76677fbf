import type { MediaProbe } from '../probing/ffprobe-output.ts'
import { engineSupport, isMp4DecodableAudio, isMp4DecodableVideo } from './engine-support.ts'

export type StreamTreatment = 'copy' | 'encode'

export type EngineConversion = { video: StreamTreatment; audio: StreamTreatment }

export type EnginePreparation =
  | { kind: 'ready' }
  | { kind: 'convert'; conversion: EngineConversion }

/** The containers whose streams can be carried over into an MP4 one by one. */
const REMUXABLE_CONTAINERS = ['mp4', 'mov', 'matroska']

const FULL_TRANSCODE: EnginePreparation = {
  kind: 'convert',
  conversion: { video: 'encode', audio: 'encode' },
}

const treatmentOf = <Stream>(
  stream: Stream | undefined,
  isDecodable: (stream: Stream) => boolean,
): StreamTreatment => (!stream || isDecodable(stream) ? 'copy' : 'encode')

/** What it takes to make the file one that the editor engine decodes. */
export const enginePreparation = (probe: MediaProbe): EnginePreparation => {
  if (engineSupport(probe).isSupported) return { kind: 'ready' }
  // Copied streams would bring back the frames that the edit leaves out.
  if (probe.edits === 'pieces') return FULL_TRANSCODE
  if (!REMUXABLE_CONTAINERS.includes(probe.container)) return FULL_TRANSCODE
  return {
    kind: 'convert',
    conversion: {
      video: treatmentOf(probe.video, isMp4DecodableVideo),
      audio: treatmentOf(probe.audio, isMp4DecodableAudio),
    },
  }
}
