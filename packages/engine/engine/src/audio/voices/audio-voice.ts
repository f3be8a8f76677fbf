import type { PacketPlace } from '../decoding/decode-packets.ts'
import type { WorkerAudioDecoder } from '../decoding/worker-audio-decoder.ts'
import type { VoiceOutput } from '../output/audio-transport.ts'
import type { AudioPlanItem } from '../plan/audio-plan.ts'
import type { SoundQueue } from './decoded-sound.ts'
import type { AudioItemSpan } from './item-span.ts'
import type { VoiceDsp } from './voice-dsp.ts'

/** Plays one item of the plan. */
export type AudioVoice = {
  voiceIndex: number
  item: AudioPlanItem
  span: AudioItemSpan
  output: VoiceOutput
  dsp: VoiceDsp
  decoder?: WorkerAudioDecoder
  packetPlace: PacketPlace
  decoded: SoundQueue
  nextSampleIndex: number
  /** Packets that are being fetched. */
  sampleDemand?: { start: number; end: number }
  /** Memory set aside for them. */
  stepBytes: number
  pendingDecode: boolean
  pendingDsp: boolean
  /** What was asked for while processing ran. */
  dspAgain?: 'normal' | 'forced'
  dspFrames: number
  /** Context frames that were handed over and may still sound. */
  playerChunks: { start: number; end: number }[]
  firstScheduledFrame?: number
  nextScheduleFrame: number
  owedSequence: number
  /** No more sound will come from the source. */
  ended: boolean
  /** Its sound ends early; the next anchor gives the item a new voice. */
  hasFailed: boolean
  readError?: Error
  readRetry?: ReturnType<typeof setTimeout>
  decodeError?: Error
  envelopeError?: Error
  envelopeRetryAt: number
}
