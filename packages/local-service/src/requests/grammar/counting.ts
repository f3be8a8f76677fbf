import type { Word } from '../../english/grammar.ts'
import type { Ability } from '../words/abilities.ts'

/** A number of clips, as one phrase tells it. */
export type Counted = {
  count: number
  /** The first word of its phrase. */
  at: Word
  /** What is counted: clips in "3 clips", and nothing in "3, please". */
  form?: Ability
  /** It says what these are for or about: "one for YouTube". */
  isOwn: boolean
  /** They come on top: "and another one". */
  isMore: boolean
}

const CORRECTION = /^(?:rather|actually|no|nope|sorry|wait|instead|better|meant?|scratch|oops)$/
const JOINT = /^(?:and|plus|&)$/
/** Nobody wants more clips than this; it says something else. */
const MOST_BARE = 50

/** "One clip of the 3 best moments" is one, and "3 clips and a summary" are 3. */
const STRONGEST_FIRST: (Ability | undefined)[][] = [
  ['clip', 'video'],
  ['teaser', 'summary'],
  ['moment'],
]

/** "3 clips and a teaser": what is made at another time. */
export function uncountedFormOf(all: Counted[], words: Word[]): 'teaser' | 'summary' | undefined {
  const isJoined = ({ at }: Counted): boolean =>
    JOINT.test(words[words.indexOf(at) - 1]?.plain ?? '')
  const isClip = ({ form }: Counted): boolean => form === 'clip'
  const joined = all.some((each, at) => at > 0 && isJoined(each))
  const other = (['teaser', 'summary'] as const).find((kind) =>
    all.some(({ form }) => form === kind),
  )
  return joined && all.some(isClip) ? other : undefined
}

/** "No more than 3 in total" */
const isTotal = (words: Word[]): boolean =>
  words.some(({ plain }) => /^(?:total|altogether|overall)$/.test(plain))

const isCorrecting = ({ plain }: Word): boolean => CORRECTION.test(plain)

/**
 * How many clips all numbers of a message make together: "3 about bread and 2 about the school" are
 * 5, "3 clips, one of them funny" are 3, and "3, or rather 2" are 2. Only numbers that are tied to
 * clips count them, unless there is no such number.
 */
export function countOf(all: Counted[], words: Word[]): number | undefined {
  const hasForm = all.some(({ form }) => form !== undefined)
  const counted = STRONGEST_FIRST.find((forms) => all.some(({ form }) => forms.includes(form)))
  let total: number | undefined
  // What was counted before belongs to something of its own, so the next ones come on top.
  let isShared = false
  let hasParts = false
  let start = 0
  for (const each of all) {
    if (each.form !== undefined && !counted?.includes(each.form)) continue
    const at = words.indexOf(each.at)
    const lead = words.slice(start, at)
    start = at + 1
    const isJoined = JOINT.test(lead.at(-1)?.plain ?? '') && !hasParts
    const isCorrection = lead.some(isCorrecting) || isTotal(words.slice(at + 1, at + 4))
    const isAdding = each.isMore || (isJoined && total !== undefined)
    const isBareCount = !hasForm || each.isOwn || isAdding || isCorrection
    if (!each.form && (each.count > MOST_BARE || !isBareCount)) {
      hasParts ||= total !== undefined
      continue
    }
    const isNewSentence = [...lead, each.at].some(({ mark }) => /[.!?]/.test(mark))
    const isSharing = isShared && each.isOwn && (each.form !== undefined || !isNewSentence)
    if (total === undefined || isCorrection) {
      total = each.count
      isShared = each.isOwn
      hasParts = false
    } else if (isAdding || isSharing) total += each.count
    else {
      total = Math.max(total, each.count)
      hasParts = true
    }
  }
  return total
}
