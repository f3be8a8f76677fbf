/*
 * Tells the trace how to read the records of the audio thread: a name for each event, names for
 * its arguments in the order they are written, and a clock that counts audio frames. Values of
 * `cause` are positions in the listed enum.
 */
import { declareExternalTraceLane } from '../../trace/index.ts'

export const WORKLET_LANE = 'audio-worklet'

/** The order of the events is their code in the records of the audio thread. */
export const declareWorkletTrace = (): void => {
  declareExternalTraceLane(
    WORKLET_LANE,
    { clock: 'audio-frames' },
    {
      SILENCE_BEGIN: {
        args: ['voiceIndex', 'atFrame', 'coveredUntil', 'requiredUntil'],
        breach: 'performance',
      },
      SILENCE_END: {
        args: ['voiceIndex', 'silentFrames', 'cause'],
        enums: { cause: ['late_chunk', 'starved', 'ended'] },
      },
      CHUNK_RECV: { args: ['voiceIndex', 'startFrame', 'frameCount'] },
      END_RECV: { args: ['voiceIndex'] },
      RENDER_GAP: { args: ['voiceIndex', 'atFrame', 'frames'] },
      HOLD: { args: ['voiceIndex', 'atFrame', 'fadeFrames'] },
      RESUME: { args: ['atFrame', 'heldFrames'] },
    },
  )
}
