/** Samples a second of every sound that is listened to: one channel, from -1 to 1. */
export const SAMPLE_RATE = 16_000
