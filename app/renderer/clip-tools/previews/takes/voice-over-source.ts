/**
 * Narrows an unknown value to a voice-over source by strict match with the list.
 */
const VOICE_OVER_SOURCES = ['voice', 'camera'] as const

export type VoiceOverSource = (typeof VOICE_OVER_SOURCES)[number]

export const isVoiceOverSource = (value: unknown): value is VoiceOverSource =>
  VOICE_OVER_SOURCES.some((source) => source === value)
