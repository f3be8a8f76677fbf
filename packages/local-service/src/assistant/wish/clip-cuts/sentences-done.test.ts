import { expect, test } from 'vitest'

import type { ClipSentence, Part } from '../../../choosing/index.ts'
import { withPlanLines } from '../../../requests/index.ts'
import type { Facts } from '../facts.ts'
import { clipsShowing, SAID } from '../testing/clips-showing.ts'
import { BAKERS, finishedClips, SENTENCE_MS } from '../testing/finished-clips.ts'
import { withText } from '../text-wish.ts'
import type { Wish } from '../wish.ts'

const { made: MADE, facts } = finishedClips({
  ...BAKERS,
  goat: [
    'What did the goat do to you?',
    'She ate the laundry first, and then she ate my hat.',
    'My wife still laughs about it.',
  ],
})

/** With what a plan shows of a clip */
const FACTS: Facts = {
  ...facts,
  spokenNear: (id, planned) =>
    facts.spokenNear(id)!.map((each) => {
      const isIn = planned?.some(
        ({ startMs, endMs }) => each.startMs >= startMs && each.endMs <= endMs,
      )
      return { ...each, isShown: isIn ?? true }
    }),
}

/** What each clip that a message changes loses of what it shows, and which of its wishes nobody can do */
function cutsBy(message: string): { cuts: Record<string, string>; latest: Wish['latest'] } {
  const { clips = [], latest } = withText(MADE, message, FACTS)
  const cuts = clips.flatMap(({ projectId, cut }) => (cut ? [[projectId!, cut.told]] : []))
  return { cuts: Object.fromEntries(cuts), latest }
}

test.each([
  [
    'The goat in landscape as well, please. The remark about my wife need not be in it.',
    { clip: 'goat', told: 'without “My wife still laughs about it.”' },
  ],
  [
    "one more about the van, and the ring one doesn't need the bit about the sign in the window",
    { clip: 'ring', told: 'without “We put a sign in the window.”' },
  ],
])('“%s” also cuts what it says of a sentence', (message, { clip, told }) => {
  expect(cutsBy(message).cuts).toEqual({ [clip]: told })
})

test('what counts sentences speaks of the clip that is named beside it', () => {
  const message = 'only the last third of the ring, and the roof without its first sentence'
  expect(cutsBy(message).cuts).toEqual({
    ring: 'with only “It came back from a lady in Canada, who wrote that the…”',
    roof: 'without “Yeah, well, it was a long year.”',
  })
})

test('what no clip says of a sentence that is to go is told', () => {
  const { cuts, latest } = cutsBy(
    'The goat one wide please. Nobody needs the line about the heater.',
  )
  expect(cuts).toEqual({})
  expect(latest?.undone).toEqual(['Nobody needs the line about the heater.'])
})

test('a clip of which somebody misses a sentence stays in the plan', () => {
  const plan = withText(MADE, 'all of them 12 seconds', FACTS)
  const { clips } = withText(
    { ...plan, open: undefined },
    'the goat one is missing the last line',
    FACTS,
  )
  expect(clips?.map(({ becomes }) => becomes)).toEqual(['changed', 'changed', 'changed'])
})

test('a sentence of which half is to go stays, and is told', () => {
  const { cuts, latest } = cutsBy(
    'Please keep "She ate the laundry first" in the goat one. Only the second half, about my hat, should go.',
  )
  expect(cuts).toEqual({})
  expect(latest?.parted).toEqual(['She ate the laundry first, and then she ate my hat.'])
})

test('what was said of one clip is done for another one by “same for”', () => {
  const first = withText(MADE, 'the goat one without the last sentence', FACTS)
  const { clips } = withText({ ...first, open: undefined }, 'same for the ring one', FACTS)
  expect(clips?.map(({ cut }) => cut?.told)).toEqual([
    'without “It came back from a lady in Canada, who wrote that the…”',
    undefined,
    'without “My wife still laughs about it.”',
  ])
})

test('a length alone says nothing of sentences', () => {
  const plan = withText(MADE, 'up to 12 seconds each', FACTS)
  expect(plan.clips?.map(({ cut, lasting }) => cut ?? lasting)).toEqual(
    Array(3).fill('up to 12 seconds'),
  )
})

const LAST = { goat: /My wife still laughs/, roof: /like cake/, ring: /It came back/ }

test.each([
  ['make the goat one 12 seconds but keep the last sentence', ['goat']],
  ['all of them 12 seconds max. but keep the punchlines!', ['ring', 'roof', 'goat']],
  ['the goat one max 12 sec, and it has to end with my wife laughing', ['goat']],
] satisfies [string, (keyof typeof LAST)[]][])(
  '“%s” shortens clips to what they keep and something else',
  (message, ids) => {
    const { cuts } = cutsBy(message)
    expect(Object.keys(cuts)).toEqual(ids)
    for (const id of ids) expect(cuts[id]).not.toMatch(LAST[id])
  },
)

test('the ending that somebody misses in an open plan comes back in the length that this has', () => {
  const plan = withText(MADE, 'all of them 12 seconds', FACTS)
  const next = withText(
    { ...plan, open: undefined },
    'no, the last sentence must stay in all of them',
    FACTS,
  )
  const partsMs = next.clips!.map(({ cut }) =>
    cut!.parts.reduce((sum, { startMs, endMs }) => sum + endMs - startMs, 0),
  )
  expect(partsMs).toEqual([12_000, 12_000, 12_000])
})

test('a sentence that is to go from two shapes of a clip goes from both, and however often that is said, no other', () => {
  const first = withText(
    MADE,
    'the goat one without the last sentence, and a wide version of it for youtube',
    FACTS,
  )
  const again = withText(
    { ...first, open: undefined },
    'the goat one without the last sentence in both, vertical and wide',
    FACTS,
  )
  for (const { clips = [], aspect } of [first, again]) {
    const goats = clips.filter(({ projectId }) => projectId === 'goat')
    expect(goats.map((clip) => [clip.aspect ?? aspect, clip.cut?.told])).toEqual([
      ['9:16', 'without “My wife still laughs about it.”'],
      ['16:9', 'without “My wife still laughs about it.”'],
    ])
  }
})

test('who takes out a clip takes no sentence out of another one that says the same word', () => {
  const { made, facts: ofMeals } = finishedClips({
    shark: ['They bury a shark and eat it after half a year.', 'My friend said, just chew.'],
    soup: ['Never order the soup of the day.', 'I got to know the hospital very well.'],
    noodles: ['For three weeks I only washed bowls.', 'On the first day of the fourth he spoke.'],
  })
  const topics = made.results!.projectIds.map(() => '')
  const there = { ...made, results: { ...made.results!, topics } }
  const facts = {
    ...ofMeals,
    resultsOf: (ids: string[]) => ({ ...ofMeals.resultsOf(ids), topics }),
  }
  const { clips = [] } = withText(
    there,
    'the shark also wide, and take out the soup of the day',
    facts,
  )
  expect(clips.map(({ projectId, becomes }) => [projectId, becomes])).toEqual([
    ['shark', 'changed'],
    ['soup', 'replaced'],
    ['noodles', 'kept'],
  ])
})

test.each([
  "you're cutting off the punchlines! leave the endings in, rather drop something from the middle",
  'the last sentence of each story has to be in the clip',
])('“%s” puts the endings into a first plan, and takes something else out for them', (message) => {
  const { facts: ofStories } = clipsShowing({})
  // Other stories lie within reach of each clip.
  const spokenAround = (parts: Part[]): ClipSentence[] => {
    const own = ofStories.spokenAround(parts)!
    const around = own.map(({ startMs }) => startMs)
    return SAID.map((each) => {
      const isBeyond = !around.includes(each.startMs)
      const isShown = own.some(({ startMs, isShown: is }) => is && startMs === each.startMs)
      return { ...each, isBeyond, isShown, isThere: isShown }
    })
  }
  const ofFilm = { ...ofStories, spokenAround }
  const [ring, roof] = ofFilm.storiesTold() as [Part, Part]
  const told = [ring, roof].map((story) => ({
    ...story,
    endMs: story.endMs - SENTENCE_MS,
    title: '',
    score: null,
    topics: ['1'],
  }))
  const plan: Wish = {
    request: withPlanLines('2 clips', [['Lasting', 'up to 18 seconds']]),
    goal: 'CLIPS',
    count: 2,
    aspect: '9:16',
    links: [],
    shows: told,
  }
  const { shows = [] } = withText(plan, message, ofFilm)
  expect(shows.map(({ parts }) => parts)).toEqual([
    [{ startMs: ring.startMs + SENTENCE_MS, endMs: ring.endMs }],
    [{ startMs: roof.startMs, endMs: roof.endMs }],
  ])
})

const { made: OWN, facts: ofOwn } = finishedClips({
  torch: [
    'The worst mistake of my life cost eleven thousand euros.',
    'I had left a torch in the wing, a little yellow one.',
    'I noticed at home, at two in the morning, in my pyjamas.',
    "I called the duty manager, Mrs Achterberg, and said, stop the six o'clock flight.",
    "She didn't shout, she said, thank you for calling.",
    'They opened the wing and the torch was there, and it was still on.',
    'I tell that to every apprentice: the call is the cheapest part.',
  ],
  flood: [
    'We had the flood in the year of the two Easters, that is what we call it.',
    'The Lauter came over the road at noon, and at one it was in my shop.',
    'I saved the cash box and the cat, and then I saw the shelves with the jam float out of the door.',
    'Four hundred jars, they sailed down the valley like a little fleet.',
    'For weeks people brought them back, from as far as Nettelbruck, thirty kilometres away.',
    'A fisherman sent one jar back by post, empty, with a note that said, more please.',
  ],
  queen: [
    'I was the wine queen, for exactly one day.',
    'They crowned me at noon, with a crown from the year nineteen fifty-one.',
    'The fire brigade came with a bolt cutter, and the captain was called Severin.',
    'Severin and I have two daughters, and each of them has one half.',
  ],
})

test.each([
  [
    "One more wish: the torch one starts with the sentence about the money, that's perfect, but throw out the bit with the pyjamas",
    ['torch', [0, 1, 3, 4, 5, 6]],
  ],
  [
    'make the queen one shorter, just the crown thing and that they have two daughters',
    ['queen', [1, 3]],
  ],
] satisfies [string, [string, number[]]][])('“%s” leaves just that', (message, [id, left]) => {
  const { clips = [] } = withText(OWN, message, ofOwn)
  const [{ projectId, cut } = {}] = clips.filter((clip) => clip.cut)
  const isIn = ({ startMs }: ClipSentence): boolean =>
    cut!.parts.some((part) => part.startMs <= startMs && startMs < part.endMs)
  const shown = ofOwn.spokenNear(id)!.flatMap((each, at) => (isIn(each) ? at : []))
  expect([projectId, shown]).toEqual([id, left])
})

test.each([
  'in the flood clip I only need the jam floating away and the note',
  'in the flood clip just keep the jam floating away and the note',
])('“%s” takes out others', (message) => {
  const { clips = [] } = withText(OWN, message, ofOwn)
  const { cut } = clips.find(({ projectId }) => projectId === 'flood')!
  expect(cut!.told).toMatch(/^without /)
  expect(cut!.told).not.toMatch(/jam|note/)
})
