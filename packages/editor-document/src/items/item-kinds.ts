import type { TimelineItem } from './timeline.ts'

type Traits = {
  /** Drawn as a picture of its own. */
  isVisual: boolean
  /** Shows a picture through a crop, with corners, colours and a layout. */
  isFramed: boolean
  /** Plays at a speed. */
  isPlayed: boolean
  /** May carry a sound track. */
  isHeard: boolean
}

/** What each kind is to code that treats several alike; a new kind has to answer here first. */
const ITEM_KINDS = {
  video: { isVisual: true, isFramed: true, isPlayed: true, isHeard: true },
  image: { isVisual: true, isFramed: true, isPlayed: false, isHeard: false },
  gif: { isVisual: true, isFramed: true, isPlayed: true, isHeard: false },
  lottie: { isVisual: true, isFramed: false, isPlayed: true, isHeard: false },
  text: { isVisual: true, isFramed: false, isPlayed: false, isHeard: false },
  audio: { isVisual: false, isFramed: false, isPlayed: true, isHeard: true },
  group: { isVisual: false, isFramed: false, isPlayed: false, isHeard: false },
  effect: { isVisual: false, isFramed: false, isPlayed: false, isHeard: false },
} as const satisfies Record<TimelineItem['kind'], Traits>

type KindThat<Trait extends keyof Traits> = {
  [Kind in TimelineItem['kind']]: (typeof ITEM_KINDS)[Kind][Trait] extends true ? Kind : never
}[TimelineItem['kind']]

const guardOf =
  <Trait extends keyof Traits>(trait: Trait) =>
  (item: TimelineItem | undefined): item is Extract<TimelineItem, { kind: KindThat<Trait> }> =>
    item !== undefined && ITEM_KINDS[item.kind][trait]

export const isVisualClip = guardOf('isVisual')
export const isFramedClip = guardOf('isFramed')
export const isPlayedClip = guardOf('isPlayed')
export const isHeardClip = guardOf('isHeard')
