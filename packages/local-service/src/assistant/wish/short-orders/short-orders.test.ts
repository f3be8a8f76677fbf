/*
 * Runs whole messages through withShortOrdersTold against small sets of clips, and checks that
 * brief wishes are written out as full orders, with clips called by number where a name may be
 * missed. Two groups call one rewriting step directly instead, withTakenFromTold and
 * withWithoutTold. The rows that must come back unchanged matter as much as the others, since a
 * pattern that matches too readily would delete or change a clip that nobody meant.
 */
import { expect, test } from 'vitest'

import { presentOf } from '../clips-spoken-of/present.ts'
import { finishedClips } from '../testing/finished-clips.ts'
import { withWithoutTold } from './remarks.ts'
import { withShortOrdersTold } from './short-orders.ts'
import { withTakenFromTold } from './taken-from.ts'

/**
 * The order here gives the numbers in the expected texts: teeth is clip 1, gull 2, wedding 3 and
 * zadie 4.
 */
const { made, facts } = finishedClips({
  teeth: ['The windmill had swallowed a set of teeth.', 'An old gentleman put them in.'],
  gull: ['Gordon is a seagull.', 'He only steals yellow balls.'],
  wedding: ['Two people had their wedding here.', 'The bride kicked the ring in.'],
  zadie: ['Zadie is sixteen.', 'She packs the balloon faster than I do.'],
})

/**
 * Keep this in the order of the clips above, since the position of a likeness is read as the place
 * of a clip.
 */
const ABOUT = ['teeth', 'gull', 'wedding', 'zadie']
/**
 * "Wedding" scores 0, 0, 5, 0, and 5 is more than 1.5 times the next best, so clip 3 is clearly
 * meant. A name with two of these words in it scores 5 twice, and then none is.
 */
const meantIn = (name: string): number[] => ABOUT.map((each) => (name.includes(each) ? 5 : 0))
const CLIPS = presentOf(made, { ...facts, meantIn })

const toldOf = (text: string): string => withShortOrdersTold(text, CLIPS)

// "Balloon" scores 0 for every clip, so "no more balloon" alone would not be sure enough; "none of
// them" behind it makes it mean all clips about the balloon, here clip 4. "Like the gull" is
// dropped from the wide order, as it only likens one clip to another.
test.each([
  ['uncle lorenz in, zadie goes', 'one more about uncle lorenz, delete clip 4'],
  ['the gull wide, and no more wedding please', 'the gull wide, delete clip 3'],
  ['the gull wide, no more balloon, none of them', 'the gull wide, delete clip 4'],
  ['the balloon thing can go, both versions. the gull wide', 'delete clip 4. the gull wide'],
  ['make zadie wide too, like the gull', 'make clip 4 wide'],
  ['zadie upright again', 'clip 4 upright'],
  ['one more about zadie in square', 'one more about zadie in square'],
  ['i need the gull in square besides the upright one', 'i need the gull in square as well'],
  ['hmm square looks odd, back to how it was', 'hmm it looks odd, back to how it was'],
  ["hmm upright doesn't work, wide one back", "hmm it doesn't work, wide one back"],
  ['replace the gull one with a shorter version', 'make the gull one shorter'],
  [
    'instead of the gull one the balloon story, please',
    'swap the gull one for the balloon story, please',
  ],
  ['the gull looks silly in square, undo that', 'the gull looks silly, undo that'],
  [
    'and the others i like. one more with a parrot',
    'and leave the others as they are. one more with a parrot',
  ],
  [
    'one more with a parrot, i really love the rest',
    'one more with a parrot, leave the rest as they are',
  ],
])('%j is written out', (text, told) => {
  expect(toldOf(text)).toBe(told)
})

test('whoever keeps some clips of several that tell of the same wants the others gone', () => {
  const { made: all, facts: known } = finishedClips({
    tailor: ['Ilka is a tailor.', 'She kept all the cloth.'],
    gull: ['Gordon is a seagull.', 'He only steals yellow balls.'],
    curtain: ['Ilka sewed a curtain.', 'It would not open.'],
    buttons: ['Ilka knows each button.', 'There are six thousand.'],
  })
  const clips = presentOf(all, known)
  // Three clips tell of Ilka, at 1, 3 and 4. Which two stay is left open, but just one of them may
  // go, and never the gull at 2.
  expect(withShortOrdersTold('keep two of ilka and do the piano instead', clips)).toMatch(
    /^delete clip [134] and do the piano instead$/,
  )
  // Without a count of how many stay, nothing tells that others should go.
  expect(withShortOrdersTold('keep the gull and do the piano instead', clips)).toMatch(/^keep/)
})

// The first list with exactly one clip decides: those spoken of, then the newest, then all. Place
// 2 is told as clip 3.
test('“the same one” in another shape is the one that came last', () => {
  const told = withShortOrdersTold('the same one in wide as well, plus one about the van', {
    ...CLIPS,
    newest: [2],
  })
  expect(told).toBe('clip 3 in wide as well, plus one about the van')
})

// "Drop the gentleman" may want him out of a clip where he is only seen, and no likeness points to
// one clip, so nothing is deleted. "Square looks great" is praise, and its shape is not taken for
// a fault.
test.each([
  'the gull and the wedding out, and the teeth square',
  "lose the gentleman's line, and the seagull a bit shorter",
  'the gull wide, and drop the gentleman',
  'captions out, music in',
  'great. now the same two upright as well, keep the wide ones',
  'one more about the van, once upright and once wide',
  'put the seagull back in, and leave the wedding in',
  'the gull also wide, also square',
  'one more with the couple who fall out, and the wedding wide',
  'square looks great, all of them please',
  "i'd like the others wide, and the gull square",
  'i like the others better in square, make them so',
])('%j stays as it is', (text) => {
  expect(toldOf(text)).toBe(text)
})

// In the last two rows the gull itself is to go, and no clip is named that it should be taken out
// of.
test.each([
  [
    'throw number 3 away and take the gentleman out of teeth',
    'throw number 3 away and teeth without the gentleman',
  ],
  ['leave the ring out of the wedding, please', 'the wedding without the ring, please'],
  ['take the gull out of the plan', 'take the gull out of the plan'],
  ['take the gull out', 'take the gull out'],
])('beside an open plan, %j is told as %j', (text, told) => {
  expect(withTakenFromTold(text, CLIPS)).toBe(told)
})

// "Stays as it is" is rewritten only behind "only" or "just". "Without" must end its clause, or be
// followed by no more than "it", "that" or "one", so "without music" remains a wish about the
// music.
test.each([
  ['all wide. only the gull stays without', 'all wide. leave the gull as it is'],
  [
    'the gull wide and the wedding stays without it',
    'the gull wide and leave the wedding as it is',
  ],
  ['all wide, just the gull stays as it is', 'all wide, leave the gull as it is'],
  ['the gull wide and the wedding stays as it is', undefined],
  ['the gull and the wedding stay without', undefined],
  ['the gull goes without music', undefined],
])('%j leaves a clip as it is', (text, told = text) => {
  expect(withWithoutTold(text)).toBe(told)
})
