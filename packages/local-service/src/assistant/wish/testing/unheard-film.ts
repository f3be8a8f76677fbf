import type { Facts } from '../facts.ts'

/** What is known of a film of ten minutes that nobody has listened to, and of which nothing is made */
export const UNHEARD_FILM: Facts = {
  videoMs: 600_000,
  videoCount: 1,
  isVideo: () => true,
  isDelivered: false,
  stopOf: () => undefined,
  ownWorkIn: () => undefined,
  saidIn: () => '',
  mediaIds: [],
  titleWithin: () => '',
  titlesWithin: () => [],
  saidWithin: () => '',
  spokenNear: () => undefined,
  spokenAround: () => undefined,
  storiesTold: () => [],
  nearnessOf: () => ({}),
  kindsOf: () => new Float32Array(),
  partsOf: () => [],
  shownIn: () => [],
  meantIn: () => [],
  toldOf: () => [],
  filmsIn: () => [],
  filmCalled: () => undefined,
  showing: () => [],
  resultsOf: () => ({ projectIds: [], titles: [], shapes: [] }),
}
