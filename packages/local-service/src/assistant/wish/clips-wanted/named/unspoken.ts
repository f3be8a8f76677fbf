import type { KnownStory } from '@kavrix/request-reader'

import { isLength, type Reading } from '../../../../requests/index.ts'
import { ALL, REST } from '../../clips-spoken-of/clips-meant.ts'
import { speaksOfSeveral } from '../../clips-spoken-of/number-words.ts'
import type { NamedClips } from '../../named-clips/clip-names.ts'
import { placesTelling } from '../../named-clips/clips-about.ts'

/** "Only her" takes back what was planned of all others. */
const ONLY = /\b(?:only|just)\b/i

/** Whether a message may mean clips that it doesn't name: "the wide one", "both", "the thieves", of whom nobody says so */
const mayMeanAny = ({ text, passages }: Reading, clips: NamedClips): boolean =>
  [ALL, REST, ONLY].some((others) => others.test(text)) ||
  speaksOfSeveral(text) ||
  passages.some((each) => !isLength(each) && placesTelling(each.text, clips).length === 0)

/**
 * What a correction of an open plan may change: where it speaks of finished clips by what they tell, all others stay as
 * they are planned.
 */
export function withUnspokenPlanned(known: KnownStory[], said: Reading): KnownStory[] {
  const clips: NamedClips = {
    titles: known.map(({ topic = '' }) => topic),
    said: () => known.map((each) => each.said),
  }
  if (mayMeanAny(said, clips)) return known
  const spokenOf = placesTelling(said.text, clips)
  const isFinished = ({ there }: KnownStory): boolean => there.length > 0
  if (!spokenOf.some((at) => isFinished(known[at]!))) return known
  return known.map((each, at) =>
    isFinished(each) && !spokenOf.includes(at) ? { ...each, fate: 'stays' } : each,
  )
}
