/** An order for a clip that is put together, with all that a message says of it */
export type JoinOrder = {
  text: string
  isOldGoing: boolean
  /** "The single ones can go": also those of which another one was put together before */
  areSinglesGoing?: boolean
  isOnlyLeft: boolean
  /** "No new video. Put the goat behind the ring one": it comes in the place of that one. */
  isInPlace?: boolean
  /** The planned clip in whose place it comes, "the third" */
  instead?: string
}
