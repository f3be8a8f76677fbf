import { expect, test } from 'vitest'

import { newClipsIn } from '../films-meant/films-of-new.ts'
import { finishedClips } from '../testing/finished-clips.ts'
import { withText } from '../text-wish.ts'

const { facts } = finishedClips({})

test.each([
  [
    '2 tips for tiktok + 1 funny story for youtube (wide) pls',
    'tips upright, tips upright, funny stories wide',
  ],
  [
    '1 funny story for YouTube and 2 tips for TikTok',
    'funny stories wide, tips upright, tips upright',
  ],
  ['two square tips and one about the oven in wide', 'the oven wide, tips square, tips square'],
])('of the clips that "%s" counts, each has the shape of its kind', (text, shapes) => {
  const plan = withText({ request: '', links: [] }, text, facts)
  const told = newClipsIn(plan).map(({ told: { topics }, shape }) => `${topics![0]} ${shape}`)
  expect(told.join(', ')).toBe(shapes)
})
