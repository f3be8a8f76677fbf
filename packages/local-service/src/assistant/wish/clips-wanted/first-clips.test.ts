import { expect, test } from 'vitest'

import { finishedClips } from '../testing/finished-clips.ts'
import { wishOfFirstClips } from './first-clips.ts'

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
