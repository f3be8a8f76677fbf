import type { Word } from '../../english/grammar.ts'
import type { Ability, Order } from '../words/abilities.ts'
import type { Phrase } from '../words/phrases.ts'
import type { AskedTopic } from '../words/topics.ts'
import type { Counted } from './counting.ts'

/** What one clause asks for. */
export type ClauseReading = {
  isList: boolean
  /** What is to be made: clips, a summary, an edit. */
  forms: Ability[]
  counts: Counted[]
  isMore: boolean
  /** "Cut the part about bread" wants that part, or wants it gone. */
  isCutting: boolean
  /** It tells only of some of those that are planned. */
  isPart: boolean
  about: (AskedTopic & { count?: number })[]
  /** What is only named: "the oven, please". */
  named: AskedTopic[]
  without: AskedTopic[]
  isWhole: boolean
  isPauseless: boolean
  isRetakeless: boolean
  /** It wants captions or another frame, which every edit has. */
  isDressed: boolean
  /** It speaks of a logo. */
  isBranded: boolean
  /** It is to be shown where videos are upright: "as a Reel". */
  isUpright: boolean
  /** What the editor does, or nobody. */
  beyond: string[]
  /** Everything that names no topic. */
  rest: Word[]
}

/** What has been said before the next piece. */
export type State = {
  order?: Order
  /** A verb that Kavrix does not follow. */
  isStrange: boolean
  isBarred: boolean
  /** "Don't cut the joke": what follows is there already. */
  isSparing?: boolean
  /** The word that bars what follows. */
  barredBy?: Word
  /** "No music" says nothing of what is told to do next. */
  isNounBarred?: boolean
  /** How many, until it is told what they are about. */
  count?: number
}

export const nothingIn = (isList: boolean): ClauseReading => ({
  isList,
  forms: [],
  counts: [],
  isMore: false,
  isCutting: false,
  isPart: false,
  about: [],
  named: [],
  without: [],
  isWhole: false,
  isPauseless: false,
  isRetakeless: false,
  isDressed: false,
  isBranded: false,
  isUpright: false,
  beyond: [],
  rest: [],
})

export function takeOneClip({ forms, counts }: ClauseReading, at: Word): void {
  forms.push('clip')
  counts.push({ count: 1, at, form: 'clip', isOwn: true, isMore: false })
}

/** "One about bread", "one for YouTube" */
export function tellApart({ counts }: ClauseReading): void {
  const last = counts.at(-1)
  if (last) last.isOwn = true
}

export function takeTopics(
  reading: ClauseReading,
  state: State,
  topics: AskedTopic[],
  [at]: Word[],
): void {
  if (state.isBarred) reading.without.push(...topics)
  else if (topics.length === 1) reading.about.push({ ...topics[0]!, count: state.count })
  else reading.about.push(...topics)
  // "Make a video about bread" wants what is said of it, and no edit of the whole.
  const isOfNewVideo = state.order !== 'edit' && reading.forms.at(-1) === 'edit'
  if (isOfNewVideo && !state.isBarred && !reading.isWhole) takeOneClip(reading, at!)
  if (!state.isBarred) tellApart(reading)
  state.count = undefined
}

export function takeCount(
  reading: ClauseReading,
  state: State,
  { words, isMore }: Phrase,
  count: number | undefined,
  form?: Ability,
): void {
  const whole = Math.round(count ?? 0)
  if (whole < 1 || state.isBarred) return
  reading.counts.push({ count: whole, at: words[0]!, form, isOwn: false, isMore })
  state.count = whole
}
