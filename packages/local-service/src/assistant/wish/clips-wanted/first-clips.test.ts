import { expect, test } from 'vitest'

import { shapedIn } from '../open-plan/new-in-shape.ts'
import { finishedClips } from '../testing/finished-clips.ts'
import { wishOfFirstClips, withoutOwnClips } from './first-clips.ts'

const { facts } = finishedClips({})

test.each([
  ['the van story and the one with the trumpet please, square. and maybe a third one u like', 3],
  ['the van story, the trumpet, plus another one of your choice', 3],
  ['the van story please. and one for you to choose', 2],
  ['one about the van and another one about the trumpet', 2],
])('beside the stories that it names, %j orders what makes %d', (text, count) => {
  const plan = wishOfFirstClips({ request: '', links: [] }, text, facts)
  expect(plan?.count).toBe(count)
})

test.each([
  ['2 upright for tiktok, 1 wide for the website. the van story has to be in', '9:16 9:16 16:9'],
  ['3 upright, 2 wide, the trumpet must be one of them', '9:16 9:16 9:16 16:9 16:9'],
  ['the van in both formats, and two more upright', '9:16 16:9 9:16 9:16'],
  ['the van upright, and two others in both formats', '9:16 9:16 16:9 9:16 16:9'],
  ['the van upright and wide, the trumpet only wide', '9:16 16:9 16:9'],
  ['the van story, one square, one wide', '1:1 16:9'],
  ['the van, the trumpet, and 2 more you like, all square', '1:1 1:1 1:1 1:1'],
  ['10 clips, one of them about the van, square', '1:1 '.repeat(10).trim()],
])('%j orders clips in %s', (text, shapes) => {
  const plan = wishOfFirstClips({ request: '', links: [] }, text, facts)!
  expect(shapedIn(plan).map(({ aspect }) => aspect)).toEqual(shapes.split(' '))
})

test.each([
  ['The best before crystal as a clip of its own.', 'The best before crystal.'],
  ['the oven as its own clip, upright', 'the oven, upright'],
  ['just the last sentence of the oven story as a separate clip', undefined],
])('%j says nothing of what its story tells', (text, left = text) => {
  expect(withoutOwnClips(text)).toBe(left)
})
