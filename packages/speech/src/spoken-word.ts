/** Times in milliseconds of the sound. */
export type SpokenWord = {
  text: string
  start: number
  end: number
  /** Of two voices, it is said by the one that asks, and hears the answers. */
  isOfAsker?: boolean
}
