import { expect, test } from 'vitest'

import { stepIn } from './steps-said.ts'

test.each([
  ['Back to the plan before', -1],
  ["No, that's worse. Back to the plan before the last two.", -2],
  ['Now the rucksack has gone! Can I have the previous plan back please?', -1],
  ['hmm no. the plan before that pls', -1],
  ['wait, previous plan', -1],
  ['the earlier plan was better, it was perfect', -1],
  ['the first plan was best', -Infinity],
  ['undo', -1],
  ['nope, undo that', -1],
  ['undo the last two changes', -2],
  ['two steps back', -2],
  ['take that back', -1],
  ['sorry, ignore my last message', -1],
  ['nah, back to the older version of the plan', -1],
  ['Forward to the later plan', 1],
  ['redo', 1],
  ['no, the newest plan was the right one', Infinity],
])('%j leads to another plan', (text, by) => {
  expect(stepIn(text)).toEqual({ by, rest: '' })
})

test.each([
  ['back to the plan before, but with the goose', 'but with the goose'],
  ['Undo that. Make the first one wide', 'Make the first one wide'],
])('%j wants something else of it, too', (text, rest) => {
  expect(stepIn(text)).toEqual({ by: -1, rest })
})

test.each([
  'undo the square thing',
  'put the grinder back to how it was',
  'bring the last two back',
  'I want it back',
  'take the last one back out',
  'the clip before was better',
  'the plan is great',
  'the last plan is great',
  'what does the plan cost?',
  'make the last one the first',
  'a clip about the plan to go back to the island',
  'forget the plan',
  'one step forward would be too close to the edge, so cut that',
])('%j is said of clips, or of this plan', (text) => {
  expect(stepIn(text)).toBeUndefined()
})
