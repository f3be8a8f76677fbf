import type {
  Aspect,
  Compilation,
  EditStyleChoice,
  Level,
  Successors,
} from '@kavrix/service-records'

import type { Part } from '../../choosing/index.ts'
import { type Act, askedOf, type Form, type Reading } from '../../requests/index.ts'
import type { Brief, Goal, PlannedClip, ToldStory } from '../../runs/brief.ts'
import type { Titled } from './clip-titles/titled.ts'
import type { Results, Stop } from './facts.ts'
import type { Offer, OtherWay } from './offer.ts'
import type { Placing } from './sequence/placing.ts'

/** The clips that a message speaks of, where it doesn't speak of all of them. */
export type Spoken = {
  isOfSome: boolean
  /** Their places, as far as anybody can tell: "the one with the hat" may be any. */
  places: number[]
  count: number
}

export const NOBODY: Spoken = { isOfSome: false, places: [], count: 0 }

/** The latest message, and what it does beside changing the plan. */
export type Latest = {
  text: string
  acts: Act[]
  said: Reading
  /** The clips that it speaks of, once there are any. */
  spoken: Spoken
  /** What counts in it, though nobody can tell what it means. */
  doubted: string[]
  /** Whether it changes what is asked for. */
  isChange: boolean
  /** What else is wanted, of another kind. */
  beside?: Form
  /** Words that may mean something else, and would then lead to another plan. */
  inDoubt?: string
  /** It orders something, and doesn't say what the video is to become. */
  isAssumed?: boolean
  /** What somebody misses in finished results, with the places of those that tell it */
  missed?: { topic: string; places: number[] }
  /** It wants something done to finished clips that no plan does. */
  isByHand?: boolean
  /** Nobody can tell which of the finished clips it means. */
  isOfUnknown?: boolean
  /** Some clips are to go, and it doesn't say which. */
  isOfSomeGoing?: boolean
  /** It speaks of what is planned, and of nothing else. */
  isOfPlanned?: boolean
  /** It wants all back that the last run changed, but what it leaves as it is. */
  isOfAll?: boolean
  /** It is known which clips it wants back, whatever tells that. */
  isOfKnownBack?: boolean
  /** It tells of clips that are put together, and whatever else it orders is done with these. */
  isTogether?: boolean
  /** It keeps the old ones of clips that the plan changes, and wants nothing else to be different. */
  isOfOldOnes?: boolean
  /** It tells in which order all clips of a plan are to stand, and they do. */
  isInSequence?: boolean
  /** It wants what is said in a clip in another order, and says this beside that. */
  besideOrderWithin?: string
  /** It keeps the other clips than those that it speaks of, and may say nothing of these. */
  isKeeping?: boolean
  /** What it orders beside all that was done, in its own words */
  undone?: string[]
  /** Sentences of which it wants only some */
  parted?: string[]
  /** It wants some of these back, and nobody can tell which. */
  gone?: Results
  /** It only asks after a clip that went, with which the set would be this one. */
  askedFor?: { id: string; set: string[] }
  /** It wants these back, and they are there. */
  stillThere?: string[]
}

/** What a result was made by, beside its shape. */
export type Making = Pick<Wish, 'request' | 'level' | 'family' | 'color' | 'media'>

/** What a person has asked for so far. */
export type Wish = {
  request: string
  goal?: Goal
  count?: number
  /** Nobody has said so many: there may be fewer. */
  isCountOpen?: boolean
  /** Or the shape that the video has. */
  aspect?: Aspect | 'own'
  level?: Level
  family?: EditStyleChoice
  color?: string
  /** The latest text speaks of colour and names none. */
  wantsColor?: boolean
  links: string[]
  /** It was carried out: what is said now is said of its results. */
  isDone?: boolean
  /** Its run has stopped, and made nothing: it is as open as before. */
  stopped?: Stop
  /** All that belong together, whichever run has made them, also those that were deleted since. */
  made?: string[]
  /** Those that are still there. */
  results?: Results
  /** What belonged together before, the latest last: somebody may want it back. */
  sets?: string[][]
  successors?: Successors
  /** A message has put these together anew, and nothing has to be made for it. */
  isArranged?: boolean
  /** Clips go by that, and the message says not plainly that it means these: there is a plan first. */
  isSeenFirst?: boolean
  /** The message that has done so last, if nothing was written since */
  arrangedBy?: string
  /** What there was before that: one click leads back there */
  arrangedFrom?: Wish
  /** The message tells by itself which of them are to go: what comes back takes the place of none. */
  isNamingGone?: boolean
  /** Those of them that came last. */
  newest?: string[]
  makings?: Record<string, Making>
  /** Clips that show the best of many stories, by what each is called */
  compilations?: Record<string, Compilation>
  /** What was written since clips were made last, and which there were then */
  talk?: { texts: string[]; from: string[] }
  /** What else the last message may mean, as buttons say it, and what there was when it was written */
  ways?: {
    from: Wish
    text: string
    others: OtherWay[]
  }
  /** The places of the clips that the last message was about. */
  spokenOf?: number[]
  /** The plan that a run was started with, until there is something of it: it may make nothing, and ask. */
  unmade?: Wish
  /** What the last message calls clips */
  titled?: Titled
  /** The last plan, which somebody has called off: its card is still there. */
  off?: Wish
  /** What was wanted before the last change of this plan. */
  last?: Wish
  /** What there was before this plan, or results of another kind: somebody may still speak of them. */
  before?: Wish
  /** What the plan does with the clips that are there. */
  clips?: PlannedClip[]
  /** Those that it changes, as they are. */
  from?: Wish
  /** What was ordered last for finished clips: others may get the same. */
  order?: Reading
  /** What the last message said of the sentences of finished clips, without naming these */
  saidOfCut?: string
  /** Nobody talks about what was wanted, and nothing else has been named since. */
  isTopicLost?: boolean
  /** What the film was asked about last, where that was answered */
  asked?: string
  /** What the last question offers to choose from */
  options?: Partial<Offer>[]
  /** All that was offered since anything was made */
  offered?: Partial<Offer>[]
  /** It was changed, and no plan shown since: there was a question, or nobody says what it is about. */
  open?: 'changed' | 'asked' | 'unheard'
  media?: string[]
  /** Those that came since anything was made, and of which there is nothing yet */
  newFilms?: string[]
  /** What each result of an open plan will show */
  foreseen?: Brief['results']
  /** What an open plan has told of its new clips, and what of that nobody wants */
  shows?: ToldStory[]
  refused?: Part[]
  /** All that plans have told since anything was made, the latest last */
  told?: ToldStory[]
  baseProject?: Brief['baseProject']
  /** What was asked for before a change of a single result: whoever wants more goes on from there. */
  beside?: Wish
  latest?: Latest
  /** Where the last message wants clips of which nobody knows yet what they will tell */
  placings?: Placing[]
}

/** Nobody means more. */
export const MAX_OUTPUTS = 30

const GOALS = { clips: 'CLIPS', summary: 'CLIPS', teaser: 'TEASER', edit: 'EDIT' } as const

export const goalOf = (form: Form): Goal => GOALS[form]

export function formOf({ goal, request }: Pick<Wish, 'goal' | 'request'>): Form | undefined {
  if (goal === 'CLIPS') return askedOf(request).isSummary ? 'summary' : 'clips'
  return goal && (goal === 'EDIT' ? 'edit' : 'teaser')
}

const CHANGES = new Set<Act>([
  'change',
  'more',
  'others',
  'order',
  'clips',
  'summary',
  'teaser',
  'edit',
])

export const changesPlan = (acts: Act[]): boolean => acts.some((act) => CHANGES.has(act))

/** Whether it wants other moments than those that were shown. */
export const wantsOthers = (latest?: Pick<Latest, 'acts'>): boolean =>
  latest?.acts.some((act) => act === 'more' || act === 'others') ?? false

/** What is said of some clips only, or can only be done by hand, changes no plan. */
export const isOfTools = ({ isByHand = false }: Latest, isDone: boolean): boolean =>
  isDone && isByHand

/** The shape is known by now. */
export type ShapedWish = Wish & { aspect?: Aspect }
