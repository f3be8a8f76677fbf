/*
 * Checks how messages reorder clips that are already finished, alone or together with other wishes
 * such as more clips, fewer clips or another format. Most cases go through withText, one message
 * after the other, each on the wish that the one before it left. What comes out is either an open
 * plan with `clips` or a finished set in `made`, and `standing` reads both as one line of ids. One
 * case calls withSequence itself, to control what the rest of the message turns into.
 */
import { expect, test } from 'vitest'

import type { PlannedClip } from '../../../runs/brief.ts'
import { finishedClips } from '../testing/finished-clips.ts'
import { withText } from '../text-wish.ts'
import type { Wish } from '../wish.ts'
import { withSequence } from './with-sequence.ts'

/**
 * The keys serve as project ids, and the clips stand as ring, goat, hail. Numbers in the messages
 * count from there: “make the order 3 1 2” gives hail ring goat.
 */
const { made, facts } = finishedClips({
  ring: ['He lost his wedding ring in the dough.', 'It came back from Canada.'],
  goat: ['We bought a goat for the orchard.', 'She ate the laundry first.'],
  hail: ['Then came the hail storm.', 'Not a single pane was left.'],
})

/** Each message is written beside the card of the plan before it. */
const after = (texts: string[]): Wish =>
  texts.reduce((wish, text) => withText({ ...wish, open: undefined }, text, facts), made)

/** The clips as they stand once that is carried out */
const standing = ({ clips, made: set = [] }: Wish): string[] =>
  clips?.flatMap(({ projectId = 'new', becomes }) => (becomes === 'replaced' ? [] : projectId)) ??
  set

// A new clip takes the place of the one it replaces before the order is applied: swapping the goat
// for the trumpet leaves ring new hail, and “put that first” makes it new ring hail. Clips that
// are only added stand at the end until they are placed, so “two more, and the hail first” goes
// from ring goat hail new new to hail ring goat new new.
test.each([
  [['goat first, then the hail'], 'goat hail ring'],
  [['and the order? hail first, then the ring, then the goat'], 'hail ring goat'],
  [['the ring should come last please'], 'goat hail ring'],
  [['reverse the order'], 'hail goat ring'],
  [['make the order 3 1 2'], 'hail ring goat'],
  [['2, 3, 1 please'], 'goat hail ring'],
  [['clip 3 at the top, the rest as it is'], 'hail ring goat'],
  [['switch 1 and 3'], 'hail goat ring'],
  [['swap the first and last'], 'hail goat ring'],
  [['hail first, and the goat out please'], 'hail ring'],
  [["the goat isn't that funny, swap it for the trumpet. and put the hail first"], 'hail ring new'],
  [['Hail FIRST, then ring, goat.'], 'hail ring goat'],
  [['put the ring after the goat'], 'goat ring hail'],
  [['one more, and put it first'], 'new ring goat hail'],
  [['one more please, right at the beginning'], 'new ring goat hail'],
  [['drop the goat one and put the ring last'], 'hail ring'],
  [['swap the goat for the trumpet, and put that first'], 'new ring hail'],
  [['add the trumpet story right after the ring'], 'ring new goat hail'],
  [['the hail first, and the trumpet story as number 2'], 'hail new ring goat'],
  [['two more, and the hail first'], 'hail ring goat new new'],
  [['one more, between the ring and the goat'], 'ring new goat hail'],
  [['one more', 'put it first', 'actually put it second'], 'ring new goat hail'],
  [['trumpet story too, it should be the opener'], 'new ring goat hail'],
  [['the trumpet as an extra one, it belongs between goat and hail'], 'ring goat new hail'],
  [['the last two are for me, so put them at the front'], 'goat hail ring'],
  [
    ['My boss says that three are too many, so the first two are enough. And the ring last.'],
    'goat ring',
  ],
  [['one more, please. And the hail one first'], 'hail ring goat new'],
  [['2 more please, and the hail at the top'], 'hail ring goat new new'],
  [['i need the last one square as well, and the trumpet. goat first'], 'goat ring hail new'],
  [['make the first two wide and put them at the end'], 'hail ring goat'],
  [['replace the goat one', 'put the ring one last'], 'new hail ring'],
  [['one more', 'and the order? hail first, then the goat, then the ring'], 'hail goat ring new'],
  [['the goat one square', 'put the hail one first'], 'hail ring goat'],
  [['one more', 'make the goat one square, and put the hail one first'], 'hail ring goat new'],
  [['Then came the hail storm opens the evening, please'], 'hail ring goat'],
  [['the goat square, and the order stays as it is'], 'ring goat hail'],
  [["The hail's clip is the best, could we kick off with it?"], 'hail ring goat'],
  [['the trumpet story too, as the very first clip'], 'new ring goat hail'],
  [['make the ring one wide. they should come right before the end'], 'goat ring hail'],
])('after %j the clips stand like this: %s', (texts, order) => {
  expect(standing(after(texts)).join(' ')).toBe(order)
})

test.each([
  ['and the hail first', 'hail ring goat'],
  ['this one at the top please', 'goat ring hail'],
  ['the goat last', 'ring hail goat'],
  ['start with the laundry', 'ring goat hail'],
])('beside the open clip about the goat, “%s” leaves all of them like this: %s', (text, order) => {
  // The first line ties the message to the goat clip, so “this one” is the goat. “Start with the
  // laundry” speaks of what is said inside that clip and must leave the set in its order.
  const next = after([`About «We bought a goat» (project goat, version 1):\n${text}`])
  // A wish with a baseProject is about a single clip, so the finished set it began from is what
  // still stands.
  expect(standing(next.baseProject ? made : next).join(' ')).toBe(order)
})

test('what nobody understands beside an order is told, and holds that up for nobody', () => {
  // Marks whatever it is handed as not understood, on top of the usual reading. wishInSequence
  // gives up on such a wish, so the order has to be carried out without a plan for the rest.
  const asking = (there: Wish, text: string): Wish => {
    const latest = withText(there, text, facts).latest!
    return { ...there, latest: { ...latest, isOfUnknown: true } }
  }
  const next = withSequence(made, 'the odd one shorter, 1 + 2 swapped', facts, asking)
  const { made: set, latest } = next!
  // Clips 1 and 2 change places in the finished set itself, and the words nobody understood are
  // kept in `undone` so that they can still be told.
  expect([set?.join(' '), latest?.undone]).toEqual(['goat ring hail', ['the odd one shorter']])
})

test('what else is ordered is done as if it stood alone', () => {
  const { clips, latest } = after(['the goat one square, please. And the hail one first'])
  // Whole clips are moved, so `becomes` travels with its projectId: the goat is still the changed
  // one after the hail has gone ahead of it.
  expect(clips?.map(({ projectId, becomes }) => `${projectId} ${becomes}`)).toEqual([
    'hail kept',
    'ring kept',
    'goat changed',
  ])
  expect(latest).toMatchObject({ isInSequence: true })
})

test('whoever wants all that a plan takes out to stay wants nothing of it', () => {
  const clips = ['ring', 'goat', 'hail'].map((projectId): PlannedClip => ({
    projectId,
    becomes: projectId === 'ring' ? 'replaced' : 'kept',
  }))
  // With a count of 0 and no new clip, the ring is taken out and nothing comes in its place.
  // `before` holds the finished set that the plan started from.
  const plan = { ...made, isDone: undefined, clips, count: 0, before: made }
  const { isDone, made: set, latest } = withText(plan, 'keep the ring one', facts)
  // Keeping the ring leaves the plan nothing to do, so the message is read as a stop: the wish is
  // done again and the set is the one from before.
  expect([isDone, set, latest?.said.subjects]).toEqual([true, made.made, ['stop']])
})
