import { expect, test } from 'vitest'

import { converse } from '../../../judged/converse.ts'
import { looksOf } from '../../../runs/brief.ts'

/** What becomes of each clip: "1 wide, 2 gone, 1 new upright". */
function becomesIn(texts: string[]): string {
  const { brief } = converse(texts)
  if (!brief) return 'nothing'
  const shapes = { '9:16': 'upright', '16:9': 'wide', '1:1': 'square' }
  const looks = looksOf(brief).map(({ aspect }) => shapes[aspect as keyof typeof shapes])
  const there = (brief.clips ?? []).flatMap(({ projectId, becomes }) => {
    if (!projectId || becomes === 'kept') return []
    const number = Number(projectId.replace('result-', '')) + 1
    return `${number} ${becomes === 'changed' ? looks.shift() : 'gone'}`
  })
  return [...there, ...looks.map((look) => `new ${look}`)].join(', ')
}

test.each([
  // Titles: The first day, The long way, The sea, The letter
  ['replace the first one then, and the third one wide', '1 gone, 3 wide, new upright'],
  ['the sea in widescreen and the letter square please', '3 wide, 4 square'],
  ['Bin that last one and give me two new ones', '4 gone, new upright, new upright'],
  ['the second one is dull, get me another', '2 gone, new upright'],
  ['the third one square please, and I’d like one more', '3 square, new upright'],
  ['one more in landscape and the first one as a square', '1 square, new wide'],
  [
    'first one square, second one wide, and swap the third',
    '1 square, 2 wide, 3 gone, new upright',
  ],
  ['I need the second one square and wide', '2 square, 2 wide'],
  ['the second as a square and a wide one please', '2 square, 2 wide'],
  [
    'the last one makes no sense. Bin that one and give me two new ones',
    '4 gone, new upright, new upright',
  ],
  ['the last one in all three shapes', '4 square, 4 wide'],
  [
    'make them all wide and add two more',
    '1 wide, 2 wide, 3 wide, 4 wide, new upright, new upright',
  ],
  [
    'one more, and then put everything in square',
    '1 square, 2 square, 3 square, 4 square, new square',
  ],
  ['square for the first one, and the rest in landscape', '1 square, 2 wide, 3 wide, 4 wide'],
  ['the first one wide, the second one square, leave the others', '1 wide, 2 square'],
  ['These are great. Do the first one and the last one in square as well', '1 square, 4 square'],
  [
    'One more for the family: the cats. And something with the old dog, my father liked him',
    'new upright, new upright',
  ],
  // One order each
  ['the first and the third in widescreen', '1 wide, 3 wide'],
  ['the second one is boring, replace it', '2 gone, new upright'],
  ['two more, one about the cats and one about the dogs', 'new upright, new upright'],
  ['make all of them square but leave the last one as it is', '1 square, 2 square, 3 square'],
])('of 4 clips, “%s” makes %s', (text, becomes) => {
  expect(becomesIn(['4 clips', 'start', text])).toBe(becomes)
})

test.each([
  [['replace the first one', 'and the third one wide'], '1 gone, 3 wide, new upright'],
  [['one more', 'oh and the first one square'], '1 square, new upright'],
  [['make them all square', 'but the last one wide'], '1 square, 2 square, 3 wide'],
  [['the first one wide', 'no, the second one'], '2 wide'],
  [['one more', 'the first one wide and the second one square'], '1 wide, 2 square, new upright'],
  // What names other clips, or something new, is added.
  [['the first one wide', 'please add one more clip to that'], '1 wide, new upright'],
  [
    ['the first two wide', 'and one more about the cake, 20 seconds'],
    '1 wide, 2 wide, new upright',
  ],
  [['replace the second one', 'and drop the third'], '2 gone, 3 gone, new upright'],
  // What names the same is changed, and nothing else.
  [['the first one wide and one more', 'the first one square'], '1 square, new upright'],
  [['the first one wide and one more', 'the new one 20 seconds'], '1 wide, new upright'],
  [['the first one wide and one more', 'no new one please'], '1 wide'],
  [['the first one wide, and 2 more', 'just 1 new one not 2'], '1 wide, new upright'],
  [['3 others', 'nooo keep 1 and 2'], '3 gone, new upright'],
  [['one more', 'one more about the cake'], 'new upright'],
  [['the first two wide', 'just the first one, the second is fine as it is'], '1 wide'],
  [['replace the first two', 'keep the first, it is good'], '2 gone, new upright'],
  [
    ['one more about the dogs', 'I would like this clip in the place of the third'],
    '3 gone, new upright',
  ],
  // A refusal, or a plan that is whole by itself, comes in its place.
  [['replace the first two', 'REPLACE THE SECOND ONE'], '2 gone, new upright'],
  [['replace the second one', 'never mind. One more about the cake'], 'new upright'],
  [
    ['all square', 'swap the last one, and one more about the tandem'],
    '1 square, 2 square, 3 gone, new upright, new upright',
  ],
])('%j make one plan: %s', (texts, becomes) => {
  expect(becomesIn(['3 clips', 'start', ...texts])).toBe(becomes)
})

test.each([
  // What stays, in whatever words, is in no plan any more, and what else was planned still is.
  [['one about the cake instead of the sea', 'not in place of the sea'], 'new upright'],
  [['one about the cake instead of the sea', 'keep the others. just add the cake'], 'new upright'],
  [
    ['one about the cake instead of the sea', "Don't touch the sea! One extra, about the dog"],
    'new upright, new upright',
  ],
  [
    ['make the letter wide and one more about the cake', 'the letter is fine dont change it'],
    'new upright',
  ],
  [
    ['make the letter wide and one more about the cake', 'only the cake, without the letter'],
    'new upright',
  ],
  [
    [
      'make the letter wide and one more about the cake',
      'No new ones! Number 3 and number 4, wide',
    ],
    '3 wide, 4 wide',
  ],
  [['replace the last two', 'No no, the sea stays as it is'], '4 gone, new upright'],
  [['replace the last two', 'only the letter goes'], '4 gone, new upright'],
  [
    [
      'make the sea wide and one about the cake instead of the letter',
      'Right, but the letter stays',
    ],
    '3 wide, new upright',
  ],
  [['swap the letter for the cake', 'the first one wide'], '1 wide, 4 gone, new upright'],
])('of 4 clips, %j leave what they do not speak of: %s', (texts, becomes) => {
  expect(becomesIn(['4 clips', 'start', ...texts])).toBe(becomes)
})

test.each([
  // Nothing goes unless somebody says so.
  ["that's 4. where's the cake", 'new upright'],
  ['One more: the cake, but the second try. Not the one where it burns', 'new upright'],
  ['I need one for the very end, about the cake. That one can be longer', 'new upright'],
  // What was named before is what it points at.
  ['they must not hear of the letter, so swap that one', '4 gone, new upright'],
  [
    "the sea stays as it is! It's the letter that has to go, and I'd like another story in its place",
    '4 gone, new upright',
  ],
])('of 4 clips, “%s” takes no other one away: %s', (text, becomes) => {
  expect(becomesIn(['4 clips', 'start', text])).toBe(becomes)
})

test('others in the shape that some have are made so in their places', () => {
  const wide = ['4 clips', 'start', 'the first two wide', 'start']
  const { plan } = converse([...wide, 'make the others wide as well, so they are all the same'])
  expect(plan).toBe('“The sea” and “The letter”, horizontal, in place of those that you have')
})
