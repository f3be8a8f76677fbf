/** Times in milliseconds of the sound. */
export type SpokenWord = { text: string; start: number; end: number }
