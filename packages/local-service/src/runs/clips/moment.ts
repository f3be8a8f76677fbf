import { type Aspect, clipsJoinedIn, partsKeyOf } from '@kavrix/service-records'

import { lengthOf, type SpokenMoment, type Stretch } from '../../choosing/index.ts'
import type { StoredMedia } from '../../media/media-record.ts'
import { type NextPart, type Taken, takenOf } from '../record/taken.ts'

export type Moment = Stretch & {
  title: string
  /** Shown over the first seconds. */
  headline: string
  /** Nobody can judge a moment without words here. */
  score: number | null
  topicShare: number
  source: StoredMedia
  /** It keeps this one beside others of another shape. */
  aspect?: Aspect
  sequels?: NextPart[]
  /** It was there before, perhaps in another length or shape: as this clip. */
  isKept?: boolean
  projectId?: string
  /** A plan has told it before. */
  isTold?: boolean
  /** Somebody has chosen what is said in it, whatever length others are to have. */
  isExact?: true
  /** Somebody has chosen its title. */
  isNamed?: true
  /** It had no room to become as long as somebody wants it now. */
  isShort?: boolean
  /** Nor as short: of each clip that it was put together of, a whole sentence is left. */
  isLong?: boolean
  /** What it was asked for, as its plan names that */
  topics?: string[]
  /** What is said in it that may be about a topic, though it doesn't name that. */
  meant?: { topic: string; quote: string }
}

/** What is said somewhere, as a clip shows it */
export const spokenClipOf = (
  { title, startMs, endMs, score, topicShare, further = [] }: SpokenMoment,
  source: StoredMedia,
): Moment => ({
  title,
  headline: title,
  startMs,
  endMs,
  score,
  topicShare,
  source,
  ...(further.length > 0 && {
    sequels: further.map((part) => ({ source, ...part, isCut: true as const })),
  }),
})

/** A clip with what was left out of its story, or of the first one: nobody wants that as a clip of its own. */
export const storyTakenBy = (moment: Moment): Taken => {
  const [sequels = []] = clipsJoinedIn(moment.sequels ?? [])
  const cut = sequels[0]?.isJoint ? undefined : sequels.findLast(({ isCut }) => isCut)
  return { ...takenOf(moment), endMs: cut?.endMs ?? moment.endMs }
}

/** Tells what it shows from all else, in whatever shape */
export const contentOf = (moment: Moment): string =>
  partsKeyOf([moment, ...(moment.sequels ?? [])].map(takenOf))

export const shownMsOf = (moment: Moment): number =>
  [moment, ...(moment.sequels ?? [])].reduce((sum, part) => sum + lengthOf(part), 0)
