/** Times in milliseconds of the sound. */
export type SpokenWord = {
  text: string
  start: number
  end: number
  /** How likely it was heard right, from 0 to 1; missing where nobody had to listen */
  sureness?: number
  /** Of two voices, it is said by the one that asks, and hears the answers. */
  isOfAsker?: boolean
}
