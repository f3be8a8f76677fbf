import { expect, test } from 'vitest'

import type { NamedClips } from './clip-names.ts'
import { withGroupsNumbered } from './groups-listed.ts'

const CLIPS: NamedClips = {
  titles: ['The goat', 'The wedding', 'The oven', 'The goat', 'The wedding', 'The ferry', 'joined'],
  shapes: ['9:16', '9:16', '9:16', '16:9', '16:9', '9:16', '9:16'],
  together: [6],
}
const SINGLES: NamedClips = {
  titles: ['The goat', 'The wedding', 'The oven', 'joined'],
  together: [3],
}

test.each([
  ['the single goat and oven can go', 'clips 1 and 3 can go', SINGLES],
  ['drop the separate ones of the wedding and the oven', 'drop clips 2 and 3', SINGLES],
  ['the wide goat and wedding can go', 'clips 4 and 5 can go', CLIPS],
  [
    'the wide ones of the goat and the wedding can go, and the other two upright, too',
    'clips 4 and 5 can go, and the other two upright, too',
    CLIPS,
  ],
  [
    'the upright clips of the goat, the oven and the wedding can go, the other two wide too please',
    'clips 1, 2 and 3 can go, clips 6 and 7 wide please',
    CLIPS,
  ],
])('“%s” names each of them in its group', (text, told, clips) => {
  expect(withGroupsNumbered(text, clips)).toBe(told)
})

test.each([
  'the single goat and make it wide',
  'the upright goat and a new one about the storm',
  'the wide oven and goat can go',
  'the wide ones and the oven can go',
])('“%s” stays as it was written', (text) => {
  expect(withGroupsNumbered(text, CLIPS)).toBe(text)
})
