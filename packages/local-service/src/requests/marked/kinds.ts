import type { MarkedPassage } from '@kavrix/request-reader'

import { wordsWithTagsIn } from '../../english/grammar.ts'
import { NUMBER_WORDS, tellingStemsIn } from '../../english/words.ts'
import { isClause, isOnlyMood, moodNamed } from '../words/moods.ts'

const NUMBER = String.raw`(?:${NUMBER_WORDS.slice(1).join('|')}|\d+|half|something)\b`
/** "One funny and one serious", "them serious and half of them light" */
const PART = new RegExp(
  String.raw`(?:[\s,;&+]|\b(?:and|n|some)\b)*(?:\b(?<number>${NUMBER}) )?(?:of )?(?:(?:them|these|those) )?(?<like>\S.*?)(?=[,;&+]?(?: (?:and|n))? (?:${NUMBER}|some\b)|$)`,
  'giu',
)

/** Whoever says more of them than "quiet" or "dead serious" wants something done. */
const isLike = (text: string): boolean => {
  const words = wordsWithTagsIn(text)
  return words.length < 4 && !words.some((word) => word.is('Preposition', 'Determiner', 'Pronoun'))
}

/** "3 funny, 1 serious": what so many of them are like counts as what they are about. */
export function asKinds(passage: MarkedPassage, at: number, all: MarkedPassage[]): MarkedPassage[] {
  const { mark, text, start } = passage
  if (mark !== 'other' && !(mark === 'wanted' && isOnlyMood(text))) return [passage]
  // "Is" is no wish.
  if (tellingStemsIn(text).length === 0) return []
  const isCounted = all[at - 1]?.mark === 'some'
  const parts = [...text.matchAll(PART)].map(({ index, groups }) => {
    return { start: start + index, number: groups!.number, like: groups!.like! }
  })
  const areKinds = parts.every(
    ({ number, like }) => isOnlyMood(like) || ((number || isCounted) && isLike(like)),
  )
  if (!areKinds) return [passage]
  return parts.flatMap(({ start, number, like }): MarkedPassage[] => [
    ...(number ? [{ ...passage, mark: 'some' as const, text: number, start }] : []),
    {
      ...passage,
      mark: 'wanted',
      text: isClause(like) ? like : moodNamed(like),
      start: start + (number?.length ?? 0),
    },
  ])
}
