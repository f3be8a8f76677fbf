import { isDeepStrictEqual } from 'node:util'

import type { Clip } from './clip.ts'
import type { Wanted, WantedClip } from './notation.ts'
import type { Outcome } from './outcome.ts'

/** Other questions only end an answer that changes nothing. */
const ASKS_WHICH = /Which ones? (?:do you mean|would you like)|I'm not sure which part/

/** "About 20 seconds" may last so much longer or shorter. */
const SHARE_BESIDE_LENGTH = 0.35
/** Between these shares of what it was, a length counts as the same. */
const [SHORTER, LONGER] = [0.93, 1.04]

const isOfStory =
  (story?: number) =>
  (clip: Clip): boolean =>
    clip.story === story

const isNew = (before: Clip[]): boolean => before.length === 0

function isOfLength(length: '<' | '>' | number, { lengthMs }: Clip, before: Clip[]): boolean {
  if (typeof length === 'number') {
    const beside = lengthMs / 1_000 - length
    // Nobody wants a short story to be longer.
    return (
      beside < length * SHARE_BESIDE_LENGTH &&
      (isNew(before) || -beside < length * SHARE_BESIDE_LENGTH)
    )
  }
  const wasMs = Math.max(...before.map((clip) => clip.lengthMs))
  return length === '<' ? lengthMs < wasMs * SHORTER : lengthMs > wasMs * LONGER
}

function isMet({ story, aspect, length, lines }: WantedClip, clip: Clip, there: Clip[]): boolean {
  if (aspect !== clip.aspect) return false
  if (lines) return isDeepStrictEqual(lines, clip.lines)
  if (story !== clip.story) return false
  const before = there.filter(isOfStory(story))
  if (length) return isOfLength(length, clip, before)
  // What was there stays as it was, and what has been cut since is whole again.
  const isAsBefore = before.some(
    (each) => !each.isCutLater && isDeepStrictEqual(each.lines, clip.lines),
  )
  const isBack = clip.isWhole && before.some((each) => each.isCutLater)
  return clip.isOfOneStory && (before.length === 0 || isAsBefore || isBack)
}

/** Those that only few clips can meet choose first. */
const choiceOf = ({ length, lines }: WantedClip): number => (lines ? 0 : length ? 1 : 2)

function areMet(wanted: WantedClip[], clips: Clip[], there: Clip[]): boolean {
  if (wanted.length !== clips.length || clips.some(isOfStory(undefined))) return false
  const left = [...clips]
  const named = wanted.filter(({ story }) => story !== undefined)
  for (const want of named.toSorted((a, b) => choiceOf(a) - choiceOf(b))) {
    const at = left.findIndex((clip) => isMet(want, clip, there))
    if (at < 0) return false
    left.splice(at, 1)
  }
  const known = new Set([...there, ...named].map(({ story }) => story))
  const others = new Set(left.map(({ story }) => story))
  return others.size === left.length && others.isDisjointFrom(known)
}

function changesNothing({ kind, text, clips }: Outcome, there: Clip[]): boolean {
  if (kind === 'question') return !ASKS_WHICH.test(text)
  return kind === 'answer' || (kind === 'clips' && areMet(there, clips, there))
}

/** Whether an answer leads to one of the things that are right */
export function isRight(wanted: Wanted[], outcome: Outcome, there: Clip[]): boolean {
  const isQuestion = outcome.kind === 'question'
  return wanted.some((each) => {
    if (each === 'ask') return isQuestion
    if (each === 'same') return changesNothing(outcome, there)
    return !isQuestion && areMet(each, outcome.clips, there)
  })
}
