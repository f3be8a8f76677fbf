/** A recorded take, or one being recorded, at a glance. */

export { CameraTakePreview } from './camera-take-preview.tsx'
export { MicrophoneMeter } from './microphone-meter.tsx'
export { TakeWaveform, useTakeWaveform } from './take-waveform.tsx'
export { isVoiceOverSource, type VoiceOverSource } from './voice-over-source.ts'
