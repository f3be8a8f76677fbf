/*
 * Checks what becomes of a message that names clips and may also ask for something else. The names
 * are taken out of the text first, and only what is left goes to a callback, which gives back the
 * wish or plan that the titles are then attached to. Names for finished clips come out under their
 * project ids, while the others are held as unknown or planned. Some tests pass their own callback
 * to see that step alone, others send the message through the whole reading.
 */
import { expect, test } from 'vitest'

import { planSeenFirst } from '../clip-set/seen-first.ts'
import { BAKERS, finishedClips } from '../testing/finished-clips.ts'
import { withText } from '../text-wish.ts'
import type { Wish } from '../wish.ts'
import { withTitlesGiven } from './given-titles.ts'

/**
 * The ring is at place 0 and the roof at place 1, so "clip 2" in a text is the roof.
 */
const { made, facts } = finishedClips(BAKERS)

/** What each clip is called by a message, and all of it that anybody reads who cuts clips */
function calledBy(text: string, there: Wish) {
  const read: string[] = []
  // The callback runs only if letters are left once the names are out, so an empty `read` means
  // that nothing else was asked.
  const wish = withTitlesGiven(there, text, facts, (rest) => {
    read.push(rest)
    return there
  })
  const { titles = [], ofUnknown = [], ofPlanned = [] } = wish?.titled ?? {}
  // `open` puts unknown and planned names together, so these tests can't tell one from the other.
  return {
    titles: titles.map(({ projectId, title }) => `${projectId}: ${title}`),
    open: [...ofUnknown, ...ofPlanned.map(({ name }) => name)],
    read,
  }
}

test.each([
  ['title for the ring one: "Salt". and drop the roof one', 'ring'],
  ['the roof first, and call the ring one "Salt"', 'roof ring'],
  ["two little things: the roof isn't needed any more, and call the ring one Salt", 'ring'],
])('“%s” does both', (text, left) => {
  const { titled, clips, made: set } = planSeenFirst(withText(made, text, facts))
  // A plan lists what becomes of each clip, and only the kept ones count here. Without such a
  // list, `made` tells what is left.
  const staying = clips?.flatMap(({ projectId, becomes }) => (becomes === 'kept' ? projectId : []))
  expect(titled?.titles).toMatchObject([{ projectId: 'ring', title: 'Salt' }])
  expect((staying ?? set)!.join(' ')).toBe(left)
})

// The columns are the message, the titles of finished clips, the names that found none, and the
// text passed on. "Make it square" becomes "make clip 2 square", as the name that "it" leaned on
// is no longer in that text.
test.each([
  ['rename the roof one to "The stollen was dry" pls', ['roof: The stollen was dry'], [], []],
  ['The ring one is great. Call it Lost in Canada', ['ring: Lost in Canada'], [], []],
  ['call the second one Cake, and make it square', ['roof: Cake'], [], ['make clip 2 square']],
  ['call it Cake', [], ['Cake'], []],
  ['yes and change the name of the ring one to Lost and found', ['ring: Lost and found'], [], []],
  [
    'no, the ring one that is already finished should be called How to lose a ring, not the roof one!',
    ['ring: How to lose a ring'],
    [],
    [],
  ],
])('“%s” touches nothing that clips say', (text, titles, open, read) => {
  expect(calledBy(text, made)).toEqual({ titles, open, read })
})

test('“it” behind a name is the clip that got it, and before a name the one that was spoken of', () => {
  expect(calledBy('call the roof one "Salt" and put it first', made).read).toEqual([
    'put clip 2 first',
  ])
  const text = 'move the roof one up, rename it "Salt", and add one about the van'
  const clips = [{ becomes: 'new' as const }]
  // With `isDone` unset this counts as a plan with one clip to come. "It" could then mean that new
  // clip, but "the roof one" stands before the name and wins.
  const plan = { ...made, isDone: undefined, before: made, count: 1, clips }
  const { titled } = withTitlesGiven(made, text, facts, () => plan)!
  expect(titled!.titles).toMatchObject([{ projectId: 'roof', title: 'Salt' }])
})

test('of two stories that are called alike, only the one that is meant gets a name', () => {
  // Equal titles alone don't make two clips one story: what is said in them must match too, or
  // Pepper would also go to the ring.
  const results = { ...made.results!, titles: ['Salt', 'Salt'] }
  const read = calledBy('call the roof one Pepper', { ...made, results })
  expect(read.titles).toEqual(['roof: Pepper'])
})

// An order given in mere talk still moves clips, but the "First" of a greeting must not.
test.each([
  ['My sister gets the ring one, so call that one Salt; it can stand at the back', 'roof ring'],
  ['rename 1 to Salt, 2 to Pepper and swap them', 'roof ring'],
  ['First of all, thanks! Call the ring one Salt', 'ring roof'],
])('beside its titles, “%s” leaves the clips like this: %s', (text, order) => {
  expect(withText(made, text, facts).made!.join(' ')).toBe(order)
})

test('“it” is the clip that was spoken of last, and what is to be made where nothing is', () => {
  // `spokenOf` holds places counted from zero, so 1 is the roof.
  expect(calledBy('call it Cake', { ...made, spokenOf: [1] }).titles).toEqual(['roof: Cake'])
  // Without results there is no finished clip to look up, so the name stays open.
  const first = { request: '1 clip', goal: 'CLIPS' as const, count: 1, links: [] }
  expect(calledBy('call it Cake', first).open).toEqual(['Cake'])
})

test('the number by which a clip is to be called is the one that it has once all are moved', () => {
  const text = 'the roof one has to be the first one, and give the ring one a better title'
  // Places are carried over by project id only where `isArranged` is set: the ring goes from 0 to
  // 1 here, and stays 0 in the wish that nobody arranged.
  const moved = { ...made, made: made.made!.toReversed(), isArranged: true as const }
  expect(withTitlesGiven(made, text, facts, () => made)!.titled!.asking).toEqual([0])
  expect(withTitlesGiven(made, text, facts, () => moved)!.titled!.asking).toEqual([1])
})

/**
 * Four clips in the order ring, roof, upright, van. The upright one tells the roof's story again,
 * so a name for that story goes to both, while "clip 3" means the upright one alone.
 */
const SHOWN = finishedClips({ ...BAKERS, upright: BAKERS.roof, van: ['We painted the van.'] })

test.each([
  ['call clip 1 and clip 4 Cake', ['ring: Cake', 'van: Cake']],
  ['call the first Salt and the last one Pepper', ['ring: Salt', 'van: Pepper']],
  ["call the first two 'Salt' and 'Pepper'", ['ring: Salt', 'roof: Pepper']],
  // One story in two shapes is called alike.
  ['call the beam one Cake', ['roof: Cake', 'upright: Cake']],
  ['call clip 3 Cake', ['upright: Cake']],
  ['the last one first, and call it Cake. and the ring one also wide', ['van: Cake']],
  ['call them all Cake', ['ring: Cake', 'roof: Cake', 'upright: Cake', 'van: Cake']],
])('“%s” gives each clip its own name', (text, titles) => {
  const { made: there, facts: known } = SHOWN
  const wish = withTitlesGiven(there, text, known, () => there)
  expect(wish?.titled?.titles.map(({ projectId, title }) => `${projectId}: ${title}`)).toEqual(
    titles,
  )
})

// With two clips to come, "the first one" and "the second one" together count the new ones. A
// place whose title is spoken of counts the finished ones, as in "the title of the first one is
// odd".
test.each([
  ["swap the second for two others. the last one: title should be 'Cake'", ['van: Cake'], []],
  ['two more, call the first one Salt and the second one Pepper', [], ['Salt', 'Pepper']],
  [
    'two others for the second, call the first one Salt and the second one Pepper',
    [],
    ['Salt', 'Pepper'],
  ],
  ['two more, and call the van one Cake', ['van: Cake'], []],
  ['the title of the first one is odd, call it Cake. and two more', ['ring: Cake'], []],
  ['two more, call the new ones Cake', [], ['Cake']],
  ['put the ring one and the van one together, and call it Cake', [], ['Cake']],
])(
  'of what “%s” leads to, finished clips get %j at once, and new ones %j',
  (text, titles, planned) => {
    const { made: there, facts: known } = SHOWN
    // Only new or joined clips count as coming, so the four kept ones add nothing to the two.
    const plan: Wish = {
      ...there,
      isDone: undefined,
      before: there,
      count: 2,
      clips: [
        ...there.made!.map((projectId) => ({ projectId, becomes: 'kept' as const })),
        { becomes: 'new' },
        { becomes: 'new' },
      ],
    }
    const { titled } = withTitlesGiven(there, text, known, () => plan)!
    expect([
      titled!.titles.map(({ projectId, title }) => `${projectId}: ${title}`),
      titled!.ofPlanned.map(({ name }) => name),
    ]).toEqual([titles, planned])
  },
)
