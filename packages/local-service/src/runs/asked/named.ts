/** What the latest message names by itself: whatever else holds is from before. */
export type Named = {
  topic: boolean
  place: boolean
  length?: boolean
  /** Its topics, in its own words, and with what may describe them */
  wanted?: string[]
  /** How many clips it names */
  count?: number
  descriptions?: string[]
}
