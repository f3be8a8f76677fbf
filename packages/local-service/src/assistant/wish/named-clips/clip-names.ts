import type { Aspect } from '@kavrix/service-records'

import type { Facts, Results } from '../facts.ts'

/** Clips in their order, by all that people call them by */
export type NamedClips = {
  titles: string[]
  /** What each was asked for */
  topics?: string[]
  shapes?: Aspect[]
  lengthsMs?: number[]
  scores?: number[]
  /** The films that each shows, by their words */
  films?: string[][]
  /** The film whose name holds all these stems, by its word, where there are several and no other one is called so */
  filmCalled?: (stems: string[]) => string | undefined
  said?: () => string[]
  /** How much each has to do with a name, also if nobody says it; nothing where that isn't known */
  meant?: (name: string) => number[]
  /** The places of those that came last, where others were there before. */
  newest?: number[]
  /** The places of those that "the new ones" are, also where they took the place of others */
  added?: number[]
  /** Of those that are called alike, the last one is meant. */
  areVersions?: boolean
  /** The places of those that the last message was about; none where nobody could tell which it meant */
  spokenOf?: number[]
  /** The places of those that an open plan changes or adds */
  touched?: number[]
}

/** Finished clips with all that is known of them */
export const withNames = (results: Results, facts: Facts): Results & NamedClips => ({
  ...results,
  films: results.projectIds.map(facts.filmsIn),
  filmCalled: facts.filmCalled,
  said: () => results.projectIds.map(facts.saidIn),
  meant: (name) => facts.meantIn(name, results.projectIds),
})
