import { expect, test } from 'vitest'

import { BAKERS_AND_MORE, finishedClips } from '../testing/finished-clips.ts'
import { withText } from '../text-wish.ts'

const { made, facts } = finishedClips(BAKERS_AND_MORE)

test.each([
  'now 2 others for the first 2, but keep these in the list, i just want to see if theres somthing better',
  'two different ones instead of the goat and the van. But leave those in please.',
  'get me two others for the ring and the roof, these should stay too',
  'two others instead of the ring and the roof but leave those where they are',
  "2 others for the first 2, but don't delete anything",
  'two others for the first two but keep the old ones too',
  'replace the last two with new ones, but the goat and the van stay in the list',
])('%j only brings two new clips', (text) => {
  const { clips, count, isArranged } = withText(made, text, facts)
  expect(isArranged).toBeUndefined()
  expect(count).toBe(2)
  expect(clips!.map(({ projectId, becomes }) => [projectId, becomes])).toEqual([
    ...made.made!.map((id) => [id, 'kept']),
    [undefined, 'new'],
    [undefined, 'new'],
  ])
})

test.each([
  'I love the ring and the roof, keep those. Swap the goat and the van for two others.',
  'the first two stay, swap the others for new ones',
  'swap the goat and the van for something funny, so that people stay awake',
])('%j still puts two in the place of the last two', (text) => {
  const ends = withText(made, text, facts).clips!.map(({ becomes }) => becomes)
  expect(ends.slice(0, 4)).toEqual(['kept', 'kept', 'replaced', 'replaced'])
})

test.each([
  ['keep these, but throw out the goat', ['ring', 'roof', 'van']],
  ['only keep the first two', ['ring', 'roof']],
  ['the goat one out, the others stay', ['ring', 'roof', 'van']],
])('%j leaves %j', (text, left) => {
  expect(withText(made, text, facts).made).toEqual(left)
})
