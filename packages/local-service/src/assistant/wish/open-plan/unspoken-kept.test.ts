import { expect, test } from 'vitest'

import type { PlannedClip, ToldStory } from '../../../runs/brief.ts'
import { changedWish } from '../message/changed-wish.ts'
import { BAKERS, finishedClips } from '../testing/finished-clips.ts'
import type { Wish } from '../wish.ts'
import { withUnspokenKept } from './unspoken-kept.ts'

const { facts } = finishedClips(BAKERS)
const [van, stars, oven, trumpet] = facts.storiesTold().map((part, at): ToldStory => {
  const topics = [['the painted van', 'the Christmas stars', 'the oven', 'the trumpet'][at]!]
  return { ...part, title: facts.saidWithin(part), score: 50, topics }
}) as [ToldStory, ToldStory, ToldStory, ToldStory]

const planOf = (shows: ToldStory[], clips?: PlannedClip[]): Wish => ({
  request: '3 clips',
  goal: 'CLIPS',
  count: shows.length,
  aspect: '9:16',
  links: [],
  shows,
  clips,
})

/** An open plan tells of the van, the stars and the oven. */
test.each([
  // What was lost by a message that doesn't speak of it is there again, in its place.
  ['one more about the trumpet', [van, stars, trumpet], [van, stars, oven, trumpet]],
  [
    'the van is right, keep that. I want the trumpet instead of the oven',
    [stars, trumpet],
    [van, stars, trumpet],
  ],
  [
    'now the stars are gone! First the van, then the stars, then the oven',
    [van, oven],
    [van, stars, oven],
  ],
  ['not the trumpet. the van, the stars and the oven', [stars, oven], [van, stars, oven]],
  // What a message means goes.
  ['drop the oven', [van, stars], [van, stars]],
  ['only the van', [van], [van]],
  ['no, the trumpet instead of the stars', [van, oven, trumpet], [van, oven, trumpet]],
])('after %j, a plan tells these stories', (text, read, told) => {
  const plan = planOf([van, stars, oven])
  const { latest } = changedWish(plan, text, facts)
  const next = { ...planOf(read), latest: { ...latest!, isChange: true } }
  const { shows, count } = withUnspokenKept(plan, next, text, facts)
  expect(shows!.map(({ title }) => title)).toEqual(told.map(({ title }) => title))
  expect(count).toBe(told.length)
})

test('a look that is said of one story changes no other', () => {
  const text = 'the oven is a bit long'
  const plan = planOf([van, stars, oven])
  const { latest } = changedWish(plan, text, facts)
  const lasting = 'about 10 seconds'
  const clips = plan.shows!.map((): PlannedClip => ({ becomes: 'new', lasting }))
  const next = { ...planOf(plan.shows!, clips), latest: { ...latest!, isChange: true } }
  const kept = withUnspokenKept(plan, next, text, facts).clips!
  expect(kept.map((clip) => clip.lasting)).toEqual([undefined, undefined, lasting])
})
