import type { KnownStory } from '@kavrix/request-reader'

import { isLength } from '../../requests/index.ts'
import { ALL, REST } from '../later-message/clips-meant.ts'
import { presentOf } from '../later-message/present.ts'
import { placesAbout } from '../named-clips.ts'
import type { Facts, Latest, Wish } from '../wish.ts'
import type { Story } from './stories-known.ts'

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
  if (isOfOthers || said.subjects.includes('back') || ALL.test(text) || REST.test(text)) return []
  const clips = presentOf(there, facts)
  const places = things.map((each) => placesAbout(each.text, clips))
  return places.every(({ length }) => length === 1)
    ? places.flat().map((at) => there.results!.projectIds[at]!)
    : []
}

/** What an open plan does with any other clips stays so. */
export const withCorrected = (
  known: KnownStory[],
  stories: Story[],
  corrected: string[],
): KnownStory[] =>
  known.map((each, at) => {
    const { clips } = stories[at]!
    const isOther = !clips.some(({ projectId }) => corrected.includes(projectId))
    return corrected.length > 0 && clips.length > 0 && isOther ? { ...each, fate: 'stays' } : each
  })
