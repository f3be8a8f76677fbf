import type { Part } from './film.ts'

/** A sentence that is probably about a topic. */
export type LikelyPassage = Part & {
  quote: string
  /** Below 1, it hardly has to do with the topic. */
  likeness: number
  /** Most of what tells the topic apart is said there, and not only meant. */
  isSaid?: boolean
  /** So much more of the topic is told there than anywhere else that there is no doubt about it. */
  isSure?: boolean
  /** The sentence with those that mostly belong to it. */
  around: Part
  /** Each of these by itself */
  sentences?: { startMs: number; likeness: number }[]
  /** What belongs to it is all that somebody has told, however long that is. */
  isRange?: true
  /** It is the film's welcome or goodbye, which touches all that the film is about. */
  isAtEdge?: boolean
}
