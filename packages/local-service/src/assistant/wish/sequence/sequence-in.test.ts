/*
 * Checks how sequenceIn splits a message into placings of clips and the words left over, and how
 * inSequence then turns the placings into an order. Five clips, and a fake lookup from words to
 * clips, take the place of real projects. The first table holds messages that are all order, the
 * second those that also want something else, and the third those that only sound like an order.
 * Together they fix both sides of the border: a pattern widened for one table can easily break
 * another.
 */
import { expect, test } from 'vitest'

import { inSequence } from './in-sequence.ts'
import { type Known, sequenceIn } from './sequence-in.ts'

const ALL = ['flood', 'goat', 'bell', 'hail', 'ring']
/**
 * Written by hand, as these clips have no lengths. “Sort by length, the goat last” starts from
 * this list and then moves the goat behind the bell: hail flood ring bell goat.
 */
const SHORT_FIRST = ['hail', 'flood', 'ring', 'goat', 'bell']
/**
 * The orders that a message can call for without listing clips. toSorted and toReversed return
 * copies; sorting in place would reorder ALL itself, by which numbers are counted and results are
 * built.
 */
const ORDERS = {
  filmed: ALL.toSorted(),
  restored: ALL.toReversed(),
  unmoved: ALL,
  shortFirst: SHORT_FIRST,
  longFirst: SHORT_FIRST.toReversed(),
}
/**
 * Phrases that name clips by their place, matched as a whole and not by parts. “The first two” has
 * to give two clips, which a search for ids could never find.
 */
const COUNTED: Record<string, string[]> = {
  'the first': ['flood'],
  'the second': ['goat'],
  last: ['ring'],
  'the first two': ['flood', 'goat'],
}
const KNOWN: Known = {
  all: ALL,
  // Looks at the words alone and leaves out the other two arguments that Known allows, so a name
  // means the same clips whatever else the message says.
  named: (words) => {
    // Places count from 1: “clip 3” slices from 2 to 3 and gives the bell. Without a match this is
    // NaN, which is falsy, and the words are looked up instead.
    const place = Number(/^clip (\d)$/.exec(words)?.[1])
    // Ids are found anywhere in the words, so “goats” finds the goat. Several come in the order of
    // ALL, not of the words: “the ring and hail” asked in one go gives hail, ring.
    const told = COUNTED[words] ?? ALL.filter((each) => words.includes(each))
    const clips = place ? ALL.slice(place - 1, place) : told
    // Words for no clip must give undefined and not an empty list. “The trumpet” matches no id,
    // and “clip 9” slices past the end, so both end here.
    return clips.length > 0 ? { clips, isPiece: false } : undefined
  },
}

/** The clips as a message wants them, and what else it says */
const after = (text: string) => {
  // Where sequenceIn finds no order it returns undefined, and the whole text then counts as left
  // over, so a missed order fails on `left` even if the clips happen to stand right.
  const { placings = [], left = text } = sequenceIn(text, KNOWN) ?? {}
  return { order: inSequence(ALL, placings, ORDERS).join(' '), left }
}

// Clips that are not named keep their order among themselves. After “new order! 3,2” the bell and
// goat lead, and flood, hail, ring follow. A chain such as “ring > hail > flood” only sets each
// clip behind the one before it, so goat and bell stay ahead. Some messages are reworded before
// they are read: “after the hail comes the goat” becomes “comes the goat after the hail”.
test.each([
  ['goat first, then the rest as it is.', 'goat flood bell hail ring'],
  ['the order for the week: ring on Monday, so she should be first', 'ring flood goat bell hail'],
  ['order: ring, bell, hail, flood', 'ring bell hail flood goat'],
  ['hail, bell and the flood, in that order please', 'hail bell flood goat ring'],
  ['No, the order is wrong: 3 is the hail and 4 is the bell', 'flood goat hail bell ring'],
  ['1. the ring 2. the bell', 'ring bell flood goat hail'],
  ['1. put the flood behind the bell', 'goat bell flood hail ring'],
  ['no wait 2 3 1 5 4', 'goat bell flood ring hail'],
  ['new order! 3,2', 'bell goat flood hail ring'],
  ['the remaining ones backwards', 'ring hail bell goat flood'],
  ['could we end on the goat', 'flood bell hail ring goat'],
  [
    'Number 4 and 5 the other way round: first the ring, then the hail',
    'flood goat bell ring hail',
  ],
  ['3 and 4 the other way round: first the hail, then the goat', 'flood hail bell goat ring'],
  ['swap the goat with the bell', 'flood bell goat hail ring'],
  ['swap the first and last', 'ring goat bell hail flood'],
  ['could you put the ring ahead of the goat?', 'flood ring goat bell hail'],
  ['put the flood behind the bell', 'goat bell flood hail ring'],
  ['the ring goes between the flood and the goat', 'flood ring goat bell hail'],
  [
    "the bell has to be number 1, not 3! It's a series, they watch it in order",
    'bell flood goat hail ring',
  ],
  ['make the goat the first one', 'goat flood bell hail ring'],
  ['Would it be possible for the hail to be shown before the goat?', 'flood hail goat bell ring'],
  [
    'first the goat, the bell after that, and the flood at the very end',
    'goat bell hail ring flood',
  ],
  ['the ring and hail to the front, the flood to the back', 'ring hail goat bell flood'],
  ['the first two to the end of the list', 'bell hail ring flood goat'],
  ['reverse the order', 'ring hail bell goat flood'],
  ['in the order they happen in the film', 'bell flood goat hail ring'],
  ['put the hail first and the bell after', 'hail bell flood goat ring'],
  ['ring, hail right next to each other at the top', 'ring hail flood goat bell'],
  ['the hail, and put it first', 'hail flood goat bell ring'],
  ['the ring 1, the bell 2', 'ring bell flood goat hail'],
  ['i want the hail to open and the goat to close', 'hail flood bell ring goat'],
  ['back to the old order please', 'ring hail bell goat flood'],
  ['move the hail up one', 'flood goat hail bell ring'],
  ['the goat one place later', 'flood bell goat hail ring'],
  ['the ring goes in the middle', 'flood goat ring bell hail'],
  ['the goat goes first of all', 'goat flood bell hail ring'],
  ['ring should come first tho', 'ring flood goat bell hail'],
  ['the hail would be a better opener', 'hail flood goat bell ring'],
  ['the bell a bit later please', 'flood goat hail bell ring'],
  ['1 the ring, 2 hail, 3 the goat', 'ring hail goat flood bell'],
  ['ring > hail > flood', 'goat bell ring hail flood'],
  ['the goat and the hail, switch those two around', 'flood hail bell goat ring'],
  ['alternate them: ring, goat, hail, flood', 'ring goat hail flood bell'],
  ['can you order them from short to long?', SHORT_FIRST.join(' ')],
  ['sort by length, the goat last', 'hail flood ring bell goat'],
  ['after the hail comes the goat', 'flood bell hail goat ring'],
  ['make the second the last one', 'flood bell hail ring goat'],
  [
    "The order isn't right. The one with the mill, the flood, the hail, then the goat",
    'flood hail goat bell ring',
  ],
  ['the goat and the hail should swap, nothing else please', 'flood hail bell goat ring'],
  ['I liked the order before better', 'ring hail bell goat flood'],
  ['the flood should be second to last', 'goat bell hail flood ring'],
  ['goat last would be nicer I think', 'flood bell hail ring goat'],
  ['move the hail two places up', 'flood hail goat bell ring'],
  ['the goat three places down', 'flood bell hail ring goat'],
  ["sort them so that the ring's in the middle", 'flood goat ring bell hail'],
  ['the bell should open the show', 'bell flood goat hail ring'],
  ['the ring at the front if you’d be so kind', 'ring flood goat bell hail'],
  ['ring, bell, goat, no wait, bell last', 'ring goat flood hail bell'],
  ['mix them up: ring, goat, ring, goat', 'ring goat flood bell hail'],
  ['Order for posting: Monday ring, Tuesday the bell', 'ring bell flood goat hail'],
  [
    "the hail one should end up at the very front because Juno's mum is paying half",
    'hail flood goat bell ring',
  ],
  [
    "What I meant with the other thing is that I'd like the clip with the bell to come first.",
    'bell flood goat hail ring',
  ],
  ['could the ring maybe open the evening?', 'ring flood goat bell hail'],
  ["let's have the bell kick things off", 'bell flood goat hail ring'],
  ['the goat deserves the top spot, as a kind of treat', 'goat flood bell hail ring'],
  ["she'd rather have the hail before everything else", 'hail flood goat bell ring'],
  ['Tove wants the flood after all the others', 'goat bell hail ring flood'],
  ['the ring in 2nd place', 'flood ring goat bell hail'],
  [
    "the ring goes before the bell, that's how it happened, wedding first, bell later",
    'flood goat ring bell hail',
  ],
  ['ring last. the order as it was', 'flood goat bell hail ring'],
  ['I think the bell makes a better start than the flood', 'bell flood goat hail ring'],
  ['My sister-in-law wants the ring right after the flood', 'flood ring goat bell hail'],
  ["Let's swap the goat and the ring round", 'flood ring bell hail goat'],
  ['can the ring go where the goat is now?', 'flood ring goat bell hail'],
  ['The goat has to go further down, third or so.', 'flood bell goat hail ring'],
  [
    'start my story with the ring one and end it with the flood. the others in between',
    'ring goat bell hail flood',
  ],
])('“%s” leaves the clips standing like this: %s', (text, order) => {
  // An empty `left` matters as much as the order: any words that remained would be taken for a
  // further wish, even a mere reason or a polite phrase.
  expect(after(text)).toEqual({ order, left: '' })
})

// What is left must read as a message of its own, so commas and spaces at its end are cut while
// full stops stay. A clip listed in the order that does not exist yet comes back as a wish for
// one: “the trumpet” leaves “One more about the trumpet.”
test.each([
  ['the goat out please, and the hail first', 'hail', 'the goat out please'],
  ['make the goat square, and put the hail one first', 'hail', 'make the goat square'],
  [
    'ring first, because that is how it began. And the bell is too long',
    'ring',
    'And the bell is too long',
  ],
  ['one more. hail first. and drop the goat', 'hail', 'one more. and drop the goat'],
  ['call clip 3 Salt. ring first', 'ring', 'call clip 3 Salt.'],
  ['The flood and the ring are fine. Just swap them', 'ring', 'The flood and the ring are fine.'],
  [
    'All of them are about the hail, and the first one should be about the ring',
    'ring',
    'All of them are about the hail.',
  ],
  ['Only 2 things: 1. the ring first. 2. the goat shorter', 'ring', '2. the goat shorter'],
  [
    '1. ring before the flood. 2. the goat under 20 seconds',
    'ring',
    '2. the goat under 20 seconds',
  ],
  ['make the first two wide and put them last', 'bell', 'make the first two wide'],
  ['drop the goat. the ring: and that should open it', 'ring', 'drop the goat.'],
  [
    '1. the ring first. 2. the goat with the whole story. 3. the bell in full',
    'ring',
    '2. the goat with the whole story. 3. the bell in full',
  ],
  [
    "ring first because it's the funniest, and the goat a bit shorter",
    'ring',
    'and the goat a bit shorter',
  ],
  ['new order: ring, hail, the trumpet, goat', 'ring', 'One more about the trumpet.'],
  ['the goat out, ring first. No music', 'ring', 'the goat out. No music'],
  ['the hail in front, and the goats go', 'hail', 'and the goats go'],
])('beside what else “%s” wants, it puts the %s first', (text, first, left) => {
  // Only the front is compared. It need not be a clip that was named: “put them last” sends flood
  // and goat to the end, which brings the bell forward.
  expect(after(text).order.split(' ')[0]).toBe(first)
  expect(after(text).left).toBe(left)
})

// Each has words that tell an order elsewhere. “Swap the goat for the bell” exchanges a clip,
// where “with” would move it, and “goat first 15 seconds” is about length. “In the first one the
// goat should come last” speaks of the inside of a clip, which INSIDE catches before its clauses
// are searched.
test.each([
  'the goat should start with the bell',
  'the first three are enough',
  'first the good news: the goat is great',
  'swap the goat for the bell',
  'goat first 15 seconds',
  'first and third: square',
  'the last third of the goat',
  'the others can go, only the ring',
  'make it wide like the first',
  'just one new one, not 2',
  'make the goat shorter, at the end',
  'leave it as it is',
  'Other way round: the goat goes, and the ring stays',
  '1. the goat, square 2. the ring as it is',
  'in the first one the goat should come last',
  'other way round in the long one, goat first',
  'the ring should stop before the bell',
  'clip 5 is called Salt',
  "the order isn't right: only those two swap places",
  'two more: the goat nobody may open, and the bell',
  'the flood loses me at the end',
  '1 wide, 2 upright, 3 square',
  'swap the parts in both the goat and the ring',
])('“%s” tells no order', (text) => {
  // The answer must be undefined rather than a Sequence without placings, as that is how
  // sequenceIn says that the message is for others to read.
  expect(sequenceIn(text, KNOWN)).toBeUndefined()
})
