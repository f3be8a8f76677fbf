import type { Act, MarkedPassage, Subject } from '@kavrix/request-reader'

import type { AskedColor, Looks } from './words/looks.ts'
import type { OtherShape } from './words/other-shapes.ts'

/** What a message says: what its words count for, and nothing else. */
export type Reading = {
  text: string
  /** What it does to what there is. */
  acts: Act[]
  /** What it is about beside that: a shape, a way to make it, captions, sound… */
  subjects: Subject[]
  /** Words that count for something, with where they stand in the text. */
  passages: MarkedPassage[]
  /** What the plan is no longer about */
  struck: string[]
  looks: Looks & AskedColor
  /** How many they may cost */
  credits?: number
  /** A shape that there isn't, with the one that is taken for it */
  otherShape?: OtherShape
  /** What it wants of some clips only, each with the words for these. */
  ofSome?: Reading[]
  /** Each question by itself, where a message asks several: its text, its acts and its subjects. */
  questions?: Reading[]
  isForeign: boolean
  /** Words that may well count for something else, with what the message marks then. */
  inDoubt?: { words: string; passages: MarkedPassage[] }
  /** What was to stay out, by its name in the plan, and need no longer */
  letIn?: string[]
  /** The same plan is wanted once more, whether it was carried out or not. */
  isAgain?: true
}
