import type { KnownStory } from '@kavrix/request-reader'

import { isLength } from '../../requests/index.ts'
import { ALL, REST } from '../later-message/clips-meant.ts'
import { presentOf } from '../later-message/present.ts'
import { placesAbout, placesNamed } from '../named-clips.ts'
import type { Facts, Latest, Wish } from '../wish.ts'
import { isOfClip } from './parts-said.ts'
import type { Story } from './stories-known.ts'

const NEW = /\bnew\b/i
/** "Only the last sentence about his daughter" */
const ONLY_PART = /\b(?:sentences?|bits?|parts?|lines?|words?)\b/i

/**
 * The clips of which a correction of a plan says something, each by what only that one tells. Nothing where it may
 * speak of others, too.
 */
export function correctedIn(there: Wish, { acts, said }: Latest, facts: Facts): string[] {
  const { text, passages } = said
  const things = passages.filter((each) => !isLength(each))
  const isOfOthers = acts.some((act) => act === 'more' || act === 'others') && !ONLY_PART.test(text)
  const isOfAny = ALL.test(text) || REST.test(text) || NEW.test(text)
  if (isOfOthers || said.subjects.includes('back') || isOfAny) return []
  const clips = presentOf(there, facts)
  const places = things.map((each) =>
    (isOfClip(each) ? placesNamed : placesAbout)(each.text, clips),
  )
  return places.every(({ length }, at) => length === 1 || (length > 1 && isOfClip(things[at]!)))
    ? places.flat().map((at) => there.results!.projectIds[at]!)
    : []
}

/** "I meant that the last one should go altogether" */
const isOut = ({ acts, said: { subjects, passages } }: Latest): boolean =>
  acts.every((act) => act === 'tool') &&
  subjects.includes('delete') &&
  !subjects.includes('cut') &&
  passages.every(({ mark }) => mark === 'results')

/** What an open plan does with any other clips stays so. */
export const withCorrected = (
  known: KnownStory[],
  stories: Story[],
  corrected: string[],
  latest: Latest,
): KnownStory[] =>
  known.map((each, at) => {
    const { clips } = stories[at]!
    const isOther = !clips.some(({ projectId }) => corrected.includes(projectId))
    if (corrected.length === 0 || clips.length === 0) return each
    // Whoever says again that a clip is to go doesn't want it back.
    const isGoing = each.planned.length === 0 && isOut(latest)
    return isOther || isGoing ? { ...each, fate: 'stays' } : each
  })
