import { expect, test } from 'vitest'

import { filmWordOf } from '../../../film-names/film-words.ts'
import type { PlannedClip } from '../../../runs/brief.ts'
import type { Facts } from '../facts.ts'
import { BAKERS_AND_MORE, finishedClips } from '../testing/finished-clips.ts'
import { withText } from '../text-wish.ts'

const SHAPES = { ring: '9:16', roof: '9:16', goat: '9:16', van: '16:9' } as const
const [BAKERY, FARM] = [filmWordOf('bakery'), filmWordOf('farm')]

const { made, facts: known } = finishedClips(BAKERS_AND_MORE)
const facts: Facts = {
  ...known,
  resultsOf: (ids) => ({
    ...known.resultsOf(ids),
    shapes: ids.map((id) => SHAPES[id as keyof typeof SHAPES]),
  }),
  filmsIn: (id) => [id === 'ring' || id === 'roof' ? BAKERY : FARM],
  // What the bakery's film is called by is also told in a story that no clip shows.
  filmCalled: ([stem]) => (stem === 'oven' ? BAKERY : undefined),
}
const there = { ...made, newest: ['ring', 'roof'], results: facts.resultsOf(made.made!) }

test.each([
  ['Give me the first two wide as well, but I still need the upright ones.', ['ring', 'roof']],
  ['the ring and the goat for youtube too. i still need the vertical ones', ['ring', 'goat']],
  ['The second one wide as well, keep the upright ones. And get rid of the goat one', ['roof']],
  ['super. now the same two again but wide for youtube, keep these ones too', ['ring', 'roof']],
  ['the same 2 clips again in widescreen please, i still need these', ['ring', 'roof']],
  ['the oven ones wide too, keep the upright ones', ['ring', 'roof']],
  ['all the upright ones in landscape too, apart from the roof', ['ring', 'goat']],
  ['Could all the Instagram clips also be delivered wide, except for the ring?', ['roof', 'goat']],
])('%j makes a further version of just %j', (text, meant) => {
  const { clips, aspect } = withText(there, text, facts)
  const made = clips!.filter(({ becomes }) => becomes === 'changed' || becomes === 'new')
  expect(made.map(({ projectId }) => projectId)).toEqual(meant)
  expect(made.every((clip) => clip.isBeside && (clip.aspect ?? aspect) === '16:9')).toBe(true)
})

test.each([
  ['One more, please. And could all the Instagram clips also be wide, except for the roof?', 2],
  ['all the upright ones also in landscape, except for the roof, and one more', 1],
])('%j makes further versions of the ring and the goat, and %d of what is new', (text, news) => {
  const { clips, count } = withText(there, text, facts)
  const ids = (end: PlannedClip['becomes']) =>
    clips!.flatMap(({ projectId, becomes }) => (becomes === end ? [projectId] : []))
  expect(ids('changed')).toEqual(['ring', 'goat'])
  expect(ids('new')).toHaveLength(news)
  expect(count).toBe(2 + news)
})

test('all but one get the shape that a message names', () => {
  for (const text of ['make them all wide except the first one', 'all wide, just not the ring']) {
    const { clips } = withText(there, text, facts)
    const changed = clips!.filter(({ becomes }) => becomes === 'changed')
    expect(changed.map(({ projectId }) => projectId)).toEqual(['roof', 'goat'])
  }
})
