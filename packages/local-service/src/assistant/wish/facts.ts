import type { Aspect } from '@kavrix/service-records'

import type { ClipSentence, Part, Stretch } from '../../choosing/index.ts'
import type { ShownPart } from '../../runs/record/taken.ts'

/** Finished results that are still there, in the order in which they are shown. */
export type Results = {
  projectIds: string[]
  titles: string[]
  shapes: Aspect[]
  lengthsMs?: number[]
  scores?: number[]
  /** What each was asked for */
  topics?: string[]
}

export type Stop = 'failed' | 'cancelled'

/** What a message means depends on it. */
export type Facts = {
  videoMs: number
  videoCount: number
  mediaIds: string[]
  /** But not a clip that is to be shown within others. */
  isVideo: (mediaId: string) => boolean
  resultsOf: (projectIds: string[]) => Results
  /**
   * For each passage that speaks of something, the likeliest first: the results that show it. None where
   * it may as well be another passage, unless a result is named so.
   */
  showing: (phrase: string, isNamed: boolean) => string[][]
  /** What of its films a result shows */
  partsOf: (projectId: string) => Part[]
  /** The same to the last pause */
  shownIn: (projectId: string) => ShownPart[]
  /** Names what its owner has changed in a result, in whichever clip they did so first; nothing in one that is as it was made */
  ownWorkIn: (projectId: string) => string | undefined
  /** What is said in a result, once somebody has listened to its video. */
  saidIn: (projectId: string) => string
  /** What is said in a part of a film, once somebody has listened to that. */
  saidWithin: (part: Part) => string
  /** What a clip of a part of a film would be called */
  titleWithin: (part: Part) => string
  /** All lines that would do for that, the best first, where only some are open */
  titlesWithin: (part: Part, isOpen?: (title: string) => boolean) => string[]
  /** What is said in the story that a result tells, also where it is planned to show other parts of it; nothing of several */
  spokenNear: (projectId: string, planned?: Stretch[]) => ClipSentence[] | undefined
  /** What is said in the story of which these parts are to show some */
  spokenAround: (parts: Part[]) => ClipSentence[] | undefined
  /** How near each phrase is to what is said in these parts; nothing while that is being looked for */
  nearnessOf: (phrases: string[], parts: Part[]) => Record<string, number> | undefined
  /** What kind of thing is told in these parts; nothing while that is being looked for */
  kindsOf: (parts: Part[]) => Float32Array | undefined
  /** Every story that its films tell, as far as somebody has listened to them */
  storiesTold: () => Part[]
  /** How much each result has to do with a name that nobody says; nothing where that isn't known */
  meantIn: (name: string, projectIds: string[]) => number[]
  /** How much each of these stories tells of what somebody names; nothing while that is being looked for */
  toldOf: (name: string, stories: Part[]) => number[] | undefined
  /** The films that a result shows, by their words */
  filmsIn: (projectId: string) => string[]
  /** The only film whose name holds these stems, by its word, where there are several */
  filmCalled: (stems: string[]) => string | undefined
  /** A run that was cancelled may have delivered clips that no message lists. */
  isDelivered: boolean
  /** How a run has stopped that has made nothing */
  stopOf: (runId: string) => Stop | undefined
}
