/*
 * Plays whole conversations through converse and checks which shape or length each planned clip
 * gets, and how the plan tells it. A look that holds for all clips is not repeated on each, so
 * undefined in an expected list means that the clip has none of its own. Later messages build on
 * earlier ones, so the order of the texts matters.
 */
import { expect, test } from 'vitest'

import { converse } from '../../../judged/converse.ts'

// Looks stand in the order of the clips. “3 clips of 20 seconds, one of them square” gives only
// the first a look, as the length is common to all, while 20 seconds twice and a minute once are
// set clip by clip.
test.each([
  [
    ['2 clips of 20 seconds and one of a minute'],
    ['about 20 seconds', 'about 20 seconds', 'about 60 seconds'],
  ],
  [['2 for TikTok, 1 for YouTube'], ['9:16', '9:16', undefined]],
  [['2 for instagram and 1 for youtube, normal video format'], ['9:16', '9:16', undefined]],
  [
    ['3 clips', 'make number 1 longer, around 25 seconds'],
    ['about 25 seconds', undefined, undefined],
  ],
  [['one square, one landscape, one vertical'], ['1:1', '16:9', '9:16']],
  [['3 clips of 20 seconds, one of them square'], ['1:1', undefined, undefined]],
  [['The ski hill and the moose. The moose in landscape'], [undefined, '16:9']],
  [
    ['The hill, the moose and the cod', 'the hill and the cod square'],
    ['1:1', undefined, '1:1'],
  ],
  [
    ['The hill, the moose and the cod', 'the hill square, the moose and the cod wide'],
    ['1:1', '16:9', '16:9'],
  ],
  [
    ['3 clips', 'first two square rest stays'],
    ['1:1', '1:1', undefined],
  ],
  [
    ['3 clips', 'the last one forty seconds'],
    [undefined, undefined, 'about 40 seconds'],
  ],
])('%j gives planned clips these looks: %j', (texts, looks) => {
  const { clips } = converse(texts).brief!
  // A clip with both a shape and a length shows only its shape here.
  expect(clips!.map(({ aspect, lasting }) => aspect ?? lasting)).toEqual(looks)
})

// A shape for all clears those of single clips: after “all of them wide”, two square ones are gone
// from both the plan's words and the clips.
test.each([
  [['3 clips', 'one of them square'], ', one of them square', ['1:1', undefined, undefined]],
  [
    ['3 clips', 'make them wide', 'the last one square'],
    ', one of them square',
    [undefined, undefined, '1:1'],
  ],
  [['3 clips', 'make 2 of them square', 'all of them wide'], '', [undefined, undefined, undefined]],
  [
    ['3 clips, one as a square, one landscape and one for TikTok'],
    ', one of them square, one of them horizontal, one of them vertical',
    ['1:1', '16:9', '9:16'],
  ],
  [
    ['3 clips, a square one and two wide ones'],
    ', one of them square, 2 of them horizontal',
    ['1:1', '16:9', '16:9'],
  ],
])('the plan of %j ends with “%s”', (texts, told, shapes) => {
  const { brief, plan } = converse(texts)
  // The whole plan is compared, so an empty ending means that nothing may follow “moments”.
  expect(plan).toBe(`3 clips of the strongest moments${told}`)
  expect(brief!.clips!.map(({ aspect }) => aspect)).toEqual(shapes)
})

test('clips of two topics each get their shape', () => {
  // Each shape has to stay with the topic it was said with: wide with the moose, vertical with the
  // cod.
  const { brief, plan } = converse(['a wide clip about the moose and one for tiktok about the cod'])
  expect(plan).toBe(
    '2 clips, one each about the moose and the cod, one of them horizontal, one of them vertical',
  )
  expect(brief!.clips!.map(({ aspect }) => aspect)).toEqual(['16:9', '9:16'])
})

// Clips of the same shape are told together, and those that keep theirs go unmentioned, as “The
// long way” does in the second case.
test.each([
  [
    ['make them wide', 'the first one square'],
    '“The first day”, square; “The long way” and “The sea”, horizontal, in place of those that you have',
    'All 3 clips, vertical, in place of those that you have',
  ],
  [
    ['make the first one square and the last one wide'],
    '“The first day”, square; “The sea”, horizontal, in place of those that you have',
    '“The first day” and “The long way” (horizontal), vertical, in place of those that you have',
  ],
])(
  'of clips that are there, %j gives each the shape that the plan tells',
  (wishes, told, toldBack) => {
    expect(converse(['3 clips', 'start', ...wishes]).plan).toBe(told)
    // The second “start” comes before the last wish, so “upright” meets clips already made in
    // their new shapes. Where all three were reshaped the plan names all 3, and where two were, it
    // names two.
    const upright = ['3 clips', 'start', ...wishes, 'start', 'make them all upright']
    expect(converse(upright).plan).toBe(toldBack)
  },
)
