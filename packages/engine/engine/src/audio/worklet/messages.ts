/** Between the page and the processors on the audio thread. Frames count from the context's start. */

export type VoiceMessage =
  | {
      type: 'chunk'
      startFrame: number
      frameCount: number
      /** 32-bit floats of each channel. */
      channels: ArrayBuffer[]
      requiredEndFrame?: number
    }
  /** The voice must sound from one frame to another. */
  | { type: 'owe'; startFrame: number; endFrame: number }
  /** What is queued from a frame on moves. */
  | { type: 'rebase'; fromFrame: number; delta: number; requiredEndFrame: number }
  | { type: 'release'; beforeFrame: number }
  | { type: 'end' }

/** All go to the transport's port, so that they are handled in the order in which they were sent. */
export type TransportMessage =
  | { type: 'play'; frame: number; sequence: number; rampFrames: number }
  | { type: 'stop'; frame: number }
  | { type: 'wake'; frame: number }
  | { type: 'voice'; voiceIndex: number; message: VoiceMessage }

export type SilenceBreach = {
  voiceIndex: number
  atFrame: number
  coveredUntil: number
  requiredUntil: number
}

export type TransportReply =
  | { type: 'woken' }
  | { type: 'starved'; frame: number; voiceIndex: number; sequence: number }
  | { type: 'played' }
  | { type: 'trace-batch'; buffer: ArrayBuffer }

export type VoiceReply =
  | { type: 'trace-batch'; buffer: ArrayBuffer }
  | { type: 'trace-breach'; name: 'SILENCE_BEGIN'; data: SilenceBreach }

export type MasterTapReply =
  | { type: 'capture-batch'; startFrame: number; frameCount: number; channels: ArrayBuffer[] }
  | { type: 'capture-done' }

export const VOICE_PLAYER_NAME = 'kavrix-voice-player'
export const TRANSPORT_NAME = 'kavrix-transport'
export const MASTER_TAP_NAME = 'kavrix-master-tap'
