/**
 * Ideal values are wishes: a camera that offers less still opens. A max is a firm limit.
 */
const FULL_HD = { width: { ideal: 1920 }, height: { ideal: 1080 } }

/**
 * Full HD is still preferred here; the max only keeps larger screens within 4K.
 */
const UP_TO_4K = { width: { ideal: 1920, max: 3840 }, height: { ideal: 1080, max: 2160 } }

/** The filters made for calls pump and muffle a voice that is being recorded. */
export const UNFILTERED_AUDIO = {
  echoCancellation: false,
  noiseSuppression: false,
  autoGainControl: false,
}

export const PROPOSAL_CAMERA_CONSTRAINTS = { ...FULL_HD, frameRate: { ideal: 30, max: 30 } }

export const RECORD_CAMERA_CONSTRAINTS = { ...FULL_HD, frameRate: { ideal: 30, max: 60 } }

export const MOBILE_CAMERA_CONSTRAINTS = { ...FULL_HD, frameRate: { ideal: 30 } }

export const RECORD_SCREEN_CONSTRAINTS = { ...UP_TO_4K, frameRate: { ideal: 60, max: 60 } }

export const TUNED_SCREEN_CONSTRAINTS = { ...UP_TO_4K, frameRate: { ideal: 30, max: 60 } }

/**
 * A bare number counts as ideal, so a microphone with another sample rate is still accepted.
 */
export const RECORD_AUDIO_CONSTRAINTS = { ...UNFILTERED_AUDIO, sampleRate: 48_000 }
