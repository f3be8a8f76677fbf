import { expect, test } from 'vitest'

import type { Part } from '../../../choosing/index.ts'
import type { Facts } from '../facts.ts'
import { finishedClips } from '../testing/finished-clips.ts'
import type { Wish } from '../wish.ts'
import { wishOfClips } from './clips-wanted.ts'

const { facts } = finishedClips({})
const [van, stars, oven, trumpet] = facts.storiesTold() as [Part, Part, Part, Part]

const planOf = (stories: [topic: string, part: Part][]): Wish => ({
  request: `${stories.length} clips`,
  goal: 'CLIPS',
  count: stories.length,
  aspect: '9:16',
  links: [],
  shows: stories.map(([topic, part]) => ({ ...part, title: '', score: null, topics: [topic] })),
})

/** What each clip of a plan tells once a message was sent, with its look */
function toldAfter(plan: Wish, text: string, known: Facts = facts): string {
  const { shows = [], clips = [], aspect } = wishOfClips(plan, text, known)!
  const names = new Map([van, stars, oven, trumpet].map(({ startMs }, at) => [startMs, at]))
  const nameOf = (startMs: number) => ['van', 'stars', 'oven', 'trumpet'][names.get(startMs)!]
  return shows
    .map(({ startMs }, at) => {
      const shape = clips[at]?.aspect ?? aspect
      return [nameOf(startMs), shape !== '9:16' && shape, clips[at]?.lasting && 'lasting']
    })
    .map((told) => told.filter(Boolean).join(' '))
    .join(', ')
}

test.each([
  [
    'the first and the last are too long, make those two shorter',
    'van lasting, stars, oven lasting',
  ],
  ['perfect, but 2 and 3 wide', 'van, stars 16:9, oven 16:9'],
  ['the oven one square', 'van, stars, oven 1:1'],
  ['No, two clips: the van and the trumpet', 'van, trumpet'],
  ['No. I said 2 clips. The van and the oven. Nothing else.', 'van, oven'],
  ['two, but not the van', 'stars, oven'],
  [
    'Now instead of the oven the trumpet, and all of them wide',
    'van 16:9, stars 16:9, trumpet 16:9',
  ],
  ["That's too many. Two, and the oven must be one", 'van, oven'],
])('of a plan that nobody has started, %j means the clips that it names', (text, told) => {
  const plan = planOf([
    ['the van', van],
    ['the stars', stars],
    ['the oven', oven],
  ])
  expect(toldAfter(plan, text)).toBe(told)
})

test('who says more of what they have asked for corrects that clip, and no other one', () => {
  const plan = planOf([
    ['Christmas', stars],
    ['my daughter', oven],
  ])
  const toldOf = (_: string, stories: Part[]) =>
    stories.map(({ startMs }) => (startMs === van.startMs ? 2 : 0.1))
  const text = 'no, the one where my daughter paints the van'
  expect(toldAfter(plan, text, { ...facts, toldOf })).toBe('stars, van')
})
