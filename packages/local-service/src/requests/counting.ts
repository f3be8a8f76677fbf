import type { Word } from '../english/grammar.ts'

/** A number of clips, as one phrase tells it. */
export type Counted = {
  count: number
  /** The first word of its phrase. */
  at: Word
  /** "3 clips", and not only "3" */
  isOfForm: boolean
  /** "3 moments" may be what one clip is made of. */
  isOfMoments: boolean
  /** It says what these are for or about: "one for YouTube". */
  isOwn: boolean
  /** They come on top: "and another one". */
  isMore: boolean
}

const CORRECTION = /^(?:rather|actually|no|nope|sorry|wait|instead|better|meant?|scratch|oops)$/
const JOINT = /^(?:and|plus|&)$/
/** Nobody wants more clips than this; it says something else. */
const MOST_BARE = 50

const isCorrecting = ({ plain }: Word): boolean => CORRECTION.test(plain)

/**
 * How many clips all numbers of a message make together: "3 about bread and 2 about the school" are
 * 5, "3 clips, one of them funny" are 3, and "3, or rather 2" are 2. Only numbers that are tied to
 * clips count them, unless there is no such number.
 */
export function countOf(all: Counted[], words: Word[]): number | undefined {
  const hasForm = all.some(({ isOfForm }) => isOfForm)
  const hasClips = all.some(({ isOfForm, isOfMoments }) => isOfForm && !isOfMoments)
  let total: number | undefined
  // What was counted before belongs to something of its own, so the next ones come on top.
  let isShared = false
  let hasParts = false
  let start = 0
  for (const each of all) {
    if (hasClips && each.isOfMoments) continue
    const at = words.indexOf(each.at)
    const lead = words.slice(start, at)
    start = at + 1
    const isJoined = JOINT.test(lead.at(-1)?.plain ?? '') && !hasParts
    const isCorrection = lead.some(isCorrecting)
    const isAdding = each.isMore || (isJoined && total !== undefined)
    const isBareCount = !hasForm || each.isOwn || isAdding || isCorrection
    if (!each.isOfForm && (each.count > MOST_BARE || !isBareCount)) {
      hasParts ||= total !== undefined
      continue
    }
    const isNewSentence = [...lead, each.at].some(({ mark }) => /[.!?]/.test(mark))
    const isSharing = isShared && each.isOwn && (each.isOfForm || !isNewSentence)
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
