import { expect, test } from 'vitest'

import { BAKERS, finishedClips } from '../testing/finished-clips.ts'
import { withMissedInClip } from './missed-in-clip.ts'

const { made, facts } = finishedClips(BAKERS)
/** The last sentence of each story is told, and not shown. */
const known = {
  ...facts,
  spokenNear: (id: string) =>
    facts.spokenNear(id)?.map((each, at) => ({ ...each, isThere: at < 2 })),
}

test.each([
  [
    'ah no, the ring needs the old lady in Canada, bring that back. rest is fine',
    'ah no, put the old lady in Canada back in clip 1. rest is fine',
  ],
  [
    'the roof one is missing the rotten beam. please put it back in',
    'put the rotten beam back in clip 2',
  ],
  // It is shown, or told nowhere in that clip.
  ['the ring one needs the sign, bring that back', undefined],
  ['the roof one misses the lady in Canada, I want her back', undefined],
  ['the ring one needs to be wide, bring it back', undefined],
])('%j', (text, meant = text) => {
  expect(withMissedInClip(text, made, known)).toBe(meant)
})
