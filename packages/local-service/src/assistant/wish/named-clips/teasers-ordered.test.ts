/*
 * Checks what a teaser ordered beside finished clips turns into, from the text through withText to
 * the clips of the next plan. A teaser about one story that no clip tells is a new clip, one of
 * the whole film is joined, and one about the story of a clip is a version beside that clip.
 */
import { expect, test } from 'vitest'

import { BAKERS, finishedClips } from '../testing/finished-clips.ts'
import { withText } from '../text-wish.ts'
import type { Wish } from '../wish.ts'

const { made, facts } = finishedClips(BAKERS)
/**
 * Shapes and lengths go by the place of a clip: “like that one” is to take 1:1 and 14 seconds from
 * the second, not 16:9 and 30 seconds from the first.
 */
const WITH_TEASER: Wish = {
  ...made,
  compilations: { roof: 'teaser' },
  results: { ...made.results!, shapes: ['16:9', '1:1'], lengthsMs: [30_000, 14_000] },
}

/** The new clips of a plan, each with its shape and length, and the shape of all */
function newTold({ clips = [], aspect, request }: Wish): string {
  // A clip's own shape and length come before those of the plan, whose length is read from the
  // rest of the “Lasting:” line in its request.
  const lasting = /\bLasting: (.*)/.exec(request)?.[1]
  return clips
    .filter(({ becomes }) => becomes !== 'kept')
    .map((each) => [each.becomes, each.aspect ?? aspect, each.lasting ?? lasting].join(' '))
    .join(', ')
}

test.each([
  ['and now an 8 second teaser of the oven on the horse cart', made, 'new 9:16 about 8 seconds'],
  ['can you also do a teaser about the painted van', made, 'new 9:16 about 10 seconds'],
  ['and now a teaser of the whole film', made, 'joined 9:16 15 to 30 seconds'],
  ['a 10 second teaser as well, please', made, 'joined 9:16 about 10 seconds'],
  ['and a short trailer for YouTube', made, 'joined 16:9 15 to 30 seconds'],
  [
    'two more teasers like that one, please',
    WITH_TEASER,
    'joined 1:1 about 14 seconds, joined 1:1 about 14 seconds',
  ],
])('beside finished clips, %j orders short ones', (text, there, news) => {
  expect(newTold(withText(there, text, facts))).toBe(news)
})

test.each(['a teaser of the ring story, 8 seconds', 'and an 8 second teaser about the ring'])(
  '%j is a short version beside the clip that tells it',
  (text) => {
    const { clips = [] } = withText(made, text, facts)
    const [own] = clips.filter(({ becomes }) => becomes !== 'kept')
    // Only the first clip that is not kept is looked at. Where there is none, this compares two
    // undefined values and fails as a plain mismatch.
    expect([own?.projectId, own?.isBeside]).toEqual(['ring', true])
  },
)

test('beside a finished summary, a teaser is a clip that has nothing of its length and shape', () => {
  // The finished plan is wide and 60 seconds long, so either of these showing up in the new clip
  // would mean that it was carried over.
  const there: Wish = { ...made, request: 'A summary, 60 seconds, wide', aspect: '16:9' }
  const next = withText(there, 'And now the short teaser for Instagram, 10 to 15 seconds', facts)
  expect(newTold(next)).toBe('joined 9:16 10 to 15 seconds')
})
