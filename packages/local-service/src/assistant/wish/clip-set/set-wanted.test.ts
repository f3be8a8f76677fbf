/*
 * Plays whole conversations through `converse` and looks at what the last message does to a set of
 * clips: which ones leave, which return, and in what order they then stand. Earlier messages only
 * build the state, so their order matters. The large table covers removals, returns and undos that
 * need no new clip; the tests after it cover wishes for what is already there, and a return that
 * is asked for together with a new clip.
 */
import { expect, test } from 'vitest'

import { converse } from '../../../judged/converse.ts'
import { clipsThat } from '../../../runs/brief.ts'

/**
 * Leaves result-0, result-3 and result-2 in the set: the first run makes 0 to 2, and the clip made
 * for the second one gets the next number and takes its place. Rows that go on from here expect 1
 * in front of 3 where both stay, and no 3 where the old one takes its place again.
 */
const REPLACED = ['3 clips', 'start', 'replace the second one', 'start']

// The numbers follow the order in which clips were made, not their places in the present set, and
// a plan that is not started uses none. After "number 2 square instead, and one more", result-3 is
// the square version and result-4 the extra clip, so the set is 0, 3, 2, 4; undoing only the
// square one gives 0, 1, 2, 4. An empty list is a valid outcome: the last clips have gone.
test.each([
  [
    [...REPLACED, 'put the old one back'],
    [0, 1, 2],
  ],
  [
    [...REPLACED, 'bring back the clip about the long way'],
    [0, 1, 3, 2],
  ],
  [
    [...REPLACED, 'get me the long way one back too'],
    [0, 1, 3, 2],
  ],
  [
    [...REPLACED, 'undo', 'undo'],
    [0, 3, 2],
  ],
  [
    [...REPLACED, '2 more', 'start', 'back to the three I had at the start'],
    [0, 1, 2],
  ],
  [
    ['3 clips', 'start', 'make them shorter', 'start', 'longer again'],
    [0, 1, 2],
  ],
  [
    ['4 clips', 'start', 'the last two are not for me, take them out'],
    [0, 1],
  ],
  [
    ['4 clips', 'start', 'keep 1 and 3, the rest can go'],
    [0, 2],
  ],
  [
    ['4 clips', 'start', 'drop the second', 'sorry, put it back'],
    [0, 1, 2, 3],
  ],
  [
    [
      '3 clips',
      'start',
      'number 2 square instead, and one more',
      'start',
      'undo that square thing',
    ],
    [0, 1, 2, 4],
  ],
  [
    ['3 clips', 'start', 'kick the first out, and 2 new ones', 'start', 'restore the first one'],
    [0, 1, 2, 3, 4],
  ],
  [
    ['3 clips', 'start', 'drop the first', '2 more', 'start', 'bring back the first one'],
    [0, 1, 2, 3, 4],
  ],
  [
    [
      ...REPLACED,
      'replace the second one',
      'start',
      'one more',
      'start',
      'bring the long way back',
    ],
    [0, 1, 4, 2, 5],
  ],
  [
    ['4 clips', 'start', 'drop the last two', 'hm, bring back the last one'],
    [0, 1, 3],
  ],
  [
    ['4 clips', 'start', 'drop the last two', 'bring back the third one'],
    [0, 1, 2],
  ],
  [['3 clips', 'start', 'delete “The sea”', 'get rid of the second'], [0]],
  [
    ['5 clips', 'start', '1 and 4 are the same, drop one of them'],
    [0, 1, 2, 4],
  ],
  [['1 clip', 'start', 'lose the last one'], []],
  [['1 clip', 'start', 'delete it', 'oh no, bring it back'], [0]],
  [['2 clips', 'start', 'both can go'], []],
  [
    ['3 clips', 'start', 'put the third one first'],
    [2, 0, 1],
  ],
  [
    ['3 clips', 'start', 'the second one 10 seconds', 'start', 'too short, back to the old one'],
    [0, 1, 2],
  ],
  [
    ['3 clips', 'start', 'move number 1 to the end'],
    [1, 2, 0],
  ],
  [
    ['4 clips', 'start', 'the letter has to go, legal says'],
    [0, 1, 2],
  ],
  [
    ['6 clips', 'start', 'the last three: throw away, except the fifth'],
    [0, 1, 2, 4],
  ],
  [
    ['6 clips', 'start', 'the last three can go, except “The letter”'],
    [0, 1, 2, 3],
  ],
  [['6 clips', 'start', 'delete all of them except the second'], [1]],
  [['6 clips', 'start', 'get rid of all of them but keep the last one'], [5]],
  [
    ['6 clips', 'start', 'throw away the first two but not the second'],
    [1, 2, 3, 4, 5],
  ],
  [
    ['3 clips', 'start', 'drop the first', 'drop the first', 'give me everything back'],
    [0, 1, 2],
  ],
  [
    ['3 clips', 'start', 'make them square', 'drop the second'],
    [0, 2],
  ],
  [
    [...REPLACED, 'make it wide', 'bring back the long way instead'],
    [0, 1, 2],
  ],
  [
    ['2 clips', 'start', '1 more', 'start', 'drop the first', 'undo', 'undo'],
    [1, 2],
  ],
  [
    ['2 clips', 'start', '2 more', 'start', 'the old ones can go now'],
    [2, 3],
  ],
  [
    ['6 clips', 'start', 'bin number 5', 'wait, keep 5'],
    [0, 1, 2, 3, 4, 5],
  ],
  [
    ['5 clips', 'start', "I'll take two and four, rest can go", 'hmm and the first one actually'],
    [0, 1, 3],
  ],
  [
    ['3 clips', 'start', 'too many now, keep the first two'],
    [0, 1],
  ],
  [
    [...REPLACED, 'one more', 'start', 'put everything back how it was at the start'],
    [0, 1, 2],
  ],
  [
    ['2 clips', 'start', 'all square', 'start', 'all wide', 'start', 'undo', 'undo that too'],
    [0, 1],
  ],
  [
    ['2 clips', 'start', 'all square', 'start', 'all shorter', 'start', 'undo the square thing'],
    [0, 1],
  ],
  [
    ['4 clips', 'start', 'replace the second', 'start', 'the long way back, and drop the letter'],
    [0, 1, 4, 2],
  ],
  [
    [
      '4 clips',
      'start',
      'all square',
      'start',
      'throw out number 2 and bring the old sea one back',
    ],
    [4, 2, 6, 7],
  ],
  [
    ['5 clips', 'start', 'delete the first one', 'delete the first one', 'bring them back'],
    [0, 1, 2, 3, 4],
  ],
  [
    ['5 clips', 'start', 'drop the sea', 'actually no, keep it'],
    [0, 1, 2, 3, 4],
  ],
  [
    ['6 clips', 'start', 'delete only the sea, the others stay'],
    [0, 1, 3, 4, 5],
  ],
  [
    ['6 clips', 'start', 'delete all of them', 'no, only the sea should go, keep the others'],
    [0, 1, 3, 4, 5],
  ],
  [
    ['3 clips', 'start', 'all square', 'start', 'the old sea one back, and drop the square one'],
    [3, 4, 2],
  ],
  [
    ['3 clips', 'start', 'the first two in square too', 'start', 'drop the tall versions of those'],
    [2, 3, 4],
  ],
  [['4 clips', 'start', 'take the "letter" one out', 'I only need the sea'], [2]],
  [
    [...REPLACED, 'bring the one about the moon back', 'Number 4'],
    [0, 1, 3, 2],
  ],
  // Who leaves one as it is throws no others away.
  [
    [
      '3 clips',
      'start',
      'one more',
      'start',
      "That's a boy who stutters, I never asked for him. Take him out and leave the violin lady as she was.",
    ],
    [0, 1, 2],
  ],
  [
    ['4 clips', 'start', 'so we can do without the sea and the letter. The others stay.'],
    [0, 1],
  ],
  [
    [
      '4 clips',
      'start',
      'the sea shorter',
      'No, those two should go altogether, the sea one and the letter one',
    ],
    [0, 1],
  ],
  [
    [
      '3 clips',
      'start',
      'the first day 10 seconds',
      'start',
      'the first day 15 seconds',
      'start',
      'i want the old version of the first day clip back, the 10 second one',
    ],
    [3, 1, 2],
  ],
  [
    [
      '3 clips',
      'start',
      'the first day 10 seconds',
      'start',
      'nooo. just bring back the first day one from before, nothing new',
    ],
    [0, 1, 2],
  ],
  [
    [...REPLACED, 'no i want both'],
    [0, 1, 3, 2],
  ],
  [
    [
      '3 clips',
      'start',
      'About «The long way» (project result-1, version 1):\nget rid of this one',
    ],
    [0, 2],
  ],
])('%j leaves the clips %j in the set, and costs nothing', (messages, clips) => {
  const { card, brief, text } = converse(messages)
  // Messages count from one and ids from zero, so "number 2" of a fresh set is result-1.
  const projectIds = clips.map((at) => `result-${at}`)
  // Where a message may mean others, a plan shows first which ones go.
  const isSeenFirst = brief?.outputs === 0
  // Both forms are compared in order, so a clip that returns to the wrong place fails just like
  // one that is missing. A plan tells what stays by its kept entries, while a card carries the
  // same ids twice, as projects and as clips.
  expect(isSeenFirst ? clipsThat(brief, 'kept') : card).toEqual(
    isSeenFirst
      ? projectIds
      : { type: 'projects', projectIds, collectionId: null, clips: projectIds },
  )
  // The wording is checked only for a set put together at once; for a plan, the 0 outputs already
  // show that nothing would be made.
  if (!isSeenFirst) expect(text).toMatch(/costs nothing|Nothing is deleted/)
})

// All four clips are there again before either wish is sent, so a card here would mean that the
// set had been put together anew, perhaps with fewer of them.
test('whoever wants clips back that are there loses none of them', () => {
  const made = ['4 clips', 'start', 'drop the last two', 'give me those two back']
  for (const wish of ['give me those two back', 'bring the sea back please'])
    expect(converse([...made, wish]).card).toBeUndefined()
})

test('whoever wants the old one of a clip that is the old one loses none', () => {
  // The swap puts result-4 and result-5 in the places of 1 and 2, and the next message brings 1
  // and 2 back. Number 3 is then result-2, the old one itself, so asking for it once more must
  // leave the set alone.
  const made = ['4 clips', 'start', 'swap 2 and 3 for new ones', 'start', 'bring the old ones back']
  expect(converse([...made, 'and the old 3 too']).card).toBeUndefined()
})

// A message that also orders something new cannot be answered with a set alone: the return has to
// travel in the plan, beside the clip to be made.
test('a clip comes back beside a plan for another one', () => {
  const made = [
    '3 clips',
    'start',
    'drop the second',
    'put it back, and make one about the moon too',
  ]
  const { plan, brief } = converse(made)
  expect(plan).toBe('1 more clip about the moon; “The long way” comes back')
  // Dropping the second clip took out result-1, so its entry must be marked as coming back. The
  // other entries are left open.
  expect(brief!.clips!.map(({ projectId, isBack }) => [projectId, isBack])).toContainEqual([
    'result-1',
    true,
  ])
})
