/*
 * Checks that words for the shorts turn into clip numbers beside a wide clip, and that a text
 * stays as it is where they may mean something else.
 */
import { expect, test } from 'vitest'

import type { NamedClips } from './clip-names.ts'
import { withShortsNumbered } from './shorts-numbered.ts'

/**
 * Place 0 is the wide one, so the shorts are places 1 to 3: “the first short” is clip 2, and “the
 * last reel” clip 4.
 */
const CLIPS: NamedClips = {
  titles: ['joined', 'The ring', 'The roof', 'The goat'],
  shapes: ['16:9', '9:16', '9:16', '9:16'],
}

test.each([
  [
    'the first short without the last sentence, and all the shorts also square for the insta feed',
    'clip 2 without the last sentence, and clips 2, 3 and 4 also square for the insta feed',
  ],
  ['drop the last reel', 'drop clip 4'],
  ['the shorts all max 15 seconds', 'clips 2, 3 and 4 all max 15 seconds'],
  ['my shorts in square too', 'clips 2, 3 and 4 in square too'],
])('beside a wide clip, “%s” means “%s”', (text, told) => {
  expect(withShortsNumbered(text, CLIPS)).toBe(told)
})

// Of three shorts there is no fifth, so nothing is found for it and the words are put back.
test.each([
  'two more shorts for tiktok',
  'the one with the shorts can go',
  'the first short clip wide',
  'the shorts ones can go',
  'the fifth short can go',
])('“%s” stays as it was written', (text) => {
  expect(withShortsNumbered(text, CLIPS)).toBe(text)
})

test('where no clip is wide, nothing sets the shorts apart', () => {
  const text = 'all the shorts also square'
  expect(withShortsNumbered(text, { ...CLIPS, shapes: Array(4).fill('9:16') })).toBe(text)
})
