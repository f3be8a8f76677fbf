import { clipsJoinedIn, partsTogether } from '@kavrix/service-records'
import { expect, test } from 'vitest'

import type { Part } from '../../../choosing/index.ts'
import type { ShownPart } from '../../../runs/record/taken.ts'
import type { Facts } from '../facts.ts'
import { BAKERS, finishedClips } from '../testing/finished-clips.ts'
import { withText } from '../text-wish.ts'
import type { Wish } from '../wish.ts'

const SINGLES = {
  ...BAKERS,
  goat: ['We bought a goat for the orchard.', 'She ate the laundry first.', 'Then the hat.'],
  loaf: ['My first loaf was hard as a brick.', 'The neighbour built a wall with it.'],
}
const TOGETHER = ['ring', 'roof', 'goat'] as const

const { made: MADE, facts: known } = finishedClips({
  ...SINGLES,
  long: TOGETHER.flatMap((id) => SINGLES[id]),
})
const LONG = partsTogether(TOGETHER.map((id) => known.partsOf(id)))
const shownIn = (id: string): ShownPart[] => (id === 'long' ? LONG : known.partsOf(id))
const singleOf = ({ startMs }: Part): string | undefined =>
  Object.keys(SINGLES).find((id) => known.partsOf(id)[0]!.startMs === startMs)
const saidWithin = (part: Part): string => {
  const single = singleOf(part)
  return single ? known.saidIn(single) : known.saidWithin(part)
}
const FACTS: Facts = { ...known, shownIn, partsOf: shownIn, saidWithin }

const storyOf = ([part]: [ShownPart?]): string =>
  part ? (singleOf(part) ?? saidWithin(part)) : 'any'

/** What becomes of the clips: of one that was put together, what it shows, its shape and its length */
function planTold({ clips = [], made = [], aspect: ofAll }: Wish): string {
  const told = clips.flatMap((clip) => {
    const { projectId, becomes, aspect = ofAll, lasting, isBeside, cut, joins } = clip
    if (becomes === 'kept') return []
    const pieces =
      joins?.map(({ parts }) => parts) ?? clipsJoinedIn((cut?.parts ?? []) as ShownPart[])
    const shows = pieces.map((own) => storyOf(own as [ShownPart])).join(' + ')
    const look = [aspect !== '9:16' && aspect, lasting, isBeside && 'beside']
    const isJoined = projectId === 'long' || joins
    const name = isJoined ? shows || `long ${becomes}` : `${projectId ?? 'another'} ${becomes}`
    return [[name, ...look].filter(Boolean).join(' ')]
  })
  return clips.length > 0 ? told.join(', ') : made.join(' ')
}

const after = (texts: string[]): string =>
  planTold(texts.reduce((wish, text) => withText({ ...wish, open: undefined }, text, FACTS), MADE))

const NOTHING: Wish = { request: '', links: [] }
const { made: FOUR, facts: ofFour } = finishedClips(SINGLES)
/** What the film tells once nobody has made a clip of it */
const UNSEEN: Facts = {
  ...ofFour,
  saidWithin,
  titleWithin: (part) => saidWithin(part).split('.')[0]!,
  storiesTold: () => [
    ...Object.keys(SINGLES).map((id) => known.partsOf(id)[0]!),
    ...known.storiesTold(),
  ],
}

/** What is put together after some messages, where that is only planned */
const planned = (texts: string[], there: Wish, facts: Facts): string =>
  planTold(texts.reduce((wish, text) => withText({ ...wish, open: undefined }, text, facts), there))

test.each([
  ['in the long one please put the goat before the roof', 'ring + goat + roof'],
  ['the goat first in the joined one', 'goat + ring + roof'],
  ['could the long video end with the ring?', 'roof + goat + ring'],
  ['in the best-of: goat, then ring, then roof', 'goat + ring + roof'],
  ['swap the ring and the goat in the long one', 'goat + roof + ring'],
  ['reverse the order in the joined clip', 'goat + roof + ring'],
  ['the goat first in the combi', 'goat + ring + roof'],
  ['the goat first in the mix', 'goat + ring + roof'],
  ['take the roof out of the long one', 'ring + goat'],
  ['too long, drop the roof from the long one', 'ring + goat'],
  ["drop the roof from the long one, it's too long", 'ring + goat'],
  ["hm, it's still way too long for facebook. take the roof out of the long one", 'ring + goat'],
  ["the best-of shouldn't begin with the ring, start with the goat", 'goat + ring + roof'],
  ['for the long one i want roof -> goat -> ring', 'roof + goat + ring'],
  ['the goat should come right after the ring in the long one', 'ring + goat + roof'],
  ['the last two stories of the long one can go, add the loaf to it', 'ring + loaf'],
  ['put the loaf at the end of the long one please', 'ring + roof + goat + loaf'],
  ['in the long one the loaf instead of the roof', 'ring + loaf + goat'],
  ['throw out the roof part of the long one', 'ring + goat'],
  ['the long one is too long, drop the goat', 'ring + roof'],
  ['attach the loaf to the end of the long one', 'ring + roof + goat + loaf'],
])(
  '“%s” changes it alike whether it is finished, planned, or the first plan at all',
  (text, plan) => {
    expect(after([text])).toBe(plan)
    expect(planned(['join the ring, the roof and the goat', text], FOUR, ofFour)).toBe(plan)
    expect(planned(['one video of the ring, the roof and the goat', text], NOTHING, UNSEEN)).toBe(
      plan,
    )
  },
)

test.each([
  ['the other way round please', 'goat + roof + ring'],
  ['the middle one first', 'roof + ring + goat'],
  ['ring second', 'roof + ring + goat'],
  ['everything except the roof', 'ring + goat'],
  ['the order should be roof goat ring', 'roof + goat + ring'],
  ['in the order 3, 1, 2', 'goat + ring + roof'],
  ['first and last the other way round', 'goat + roof + ring'],
  ['the loaf, not the goat', 'ring + roof + loaf'],
  ['you forgot the loaf', 'ring + roof + goat + loaf'],
  ['too long, drop the roof', 'ring + goat'],
  ['roof out, and end on the ring. under 20 seconds', 'goat + ring up to 20 seconds'],
  ['a bit shorter', 'ring + roof + goat about 45 seconds'],
  ['for youtube', 'ring + roof + goat 16:9'],
])('where nothing else is planned, “%s” is said of it', (text, plan) => {
  expect(planned(['join the ring, the roof and the goat', text], FOUR, ofFour)).toBe(plan)
  expect(planned(['one video of the ring, the roof and the goat', text], NOTHING, UNSEEN)).toBe(
    plan,
  )
})

test('“the same” is one more of what was put together last', () => {
  const there = { ...MADE, newest: ['long'] }
  expect(planned(['the same with the loaf instead of the ring'], there, FACTS)).toBe(
    'loaf + roof + goat beside',
  )
})

test.each([
  [['take the goat out of it', 'no, put it back'], 'ring + roof + goat'],
  [['the goat is boring, something else for it'], 'ring + roof + any'],
  [['the long one without the roof, and the loaf one wide'], 'loaf changed 16:9, ring + goat'],
  [['the long one also in square'], 'ring + roof + goat, ring + roof + goat 1:1'],
])('after %j, a plan beside finished clips has %s', (texts, plan) => {
  expect(planned(['join the ring, the roof and the goat', ...texts], FOUR, ofFour)).toBe(plan)
})

test.each([
  ['clip 5: goat first, then the ring. nothing else changes', 'goat + ring + roof'],
  ['put clip 4 into clip 5, right at the start', 'loaf + ring + roof + goat'],
  ['same as the long one but with the loaf instead of the ring', 'loaf + roof + goat beside'],
  [
    'the clip w the ring and the goat: take the roof out, put the loaf in instead',
    'ring + loaf + goat',
  ],
  [
    'without the roof it is better after all. Take it out of the long one again, and I need the long one in wide too, for the website',
    'ring + goat, ring + goat 16:9',
  ],
  [
    'reel: roof out, and end on the ring. under 20 seconds. same again in 1:1',
    'goat + ring up to 20 seconds, goat + ring 1:1 up to 20 seconds',
  ],
  [
    'the long one again, but goat first and wide. keep the upright one',
    'goat + ring + roof 16:9 beside',
  ],
  ['the long one also wide, but under 20 seconds', 'long changed 16:9 up to 20 seconds beside'],
])('“%s” changes what was put together, and nothing else', (text, plan) => {
  expect(after([text])).toBe(plan)
})

test.each([
  ['the roof out of the long one, the trumpet in instead', 'ring + TRUMPET + goat'],
  [
    'the trumpet is still missing in the long one, put it in at the end',
    'ring + roof + goat + TRUMPET',
  ],
  ['put the trumpet story into the long one, before the roof', 'ring + TRUMPET + roof + goat'],
  [
    'now the same long one in wide for the website, with the trumpet at the end',
    'ring + roof + goat + TRUMPET 16:9 beside',
  ],
  ['could the long one begin with the trumpet?', 'TRUMPET + ring + roof + goat'],
])('“%s” brings a story in that no clip shows', (text, plan) => {
  const trumpet =
    'A man once paid with a trumpet. I have never played it, but it hangs above the till.'
  expect(after([text])).toBe(plan.replace('TRUMPET', trumpet))
})

test('a story comes in by what it is called, also where another one tells more of that', () => {
  const titleWithin = (part: Part): string => known.saidWithin(part)
  const toldOf: Facts['toldOf'] = (_, stories) => stories.map((_each, at) => (at === 0 ? 0.9 : 0))
  const own = { ...FACTS, titleWithin, toldOf }
  const { clips } = withText(MADE, 'in the long one swap the roof part for the trumpet', own)
  const { cut } = clips!.find(({ projectId }) => projectId === 'long') ?? {}
  expect(cut?.told).toMatch(/trumpet/)
})

test.each([
  [
    'keep only the goat and the ring in the long one, and the short ones all wide',
    'ring changed 16:9, roof changed 16:9, goat changed 16:9, loaf changed 16:9, goat + ring',
  ],
  [
    'best of is too long, throw out the roof part. and do me clips 1 and 4 in wide too',
    'ring changed 16:9 beside, loaf changed 16:9 beside, ring + goat',
  ],
  [
    'clips 1 and 5 wide, and take the roof out of the long one',
    'ring changed 16:9, ring + goat 16:9',
  ],
  [
    'make the first two wide, and swap the order in the fifth: first the goat, then the ring',
    'ring changed 16:9, roof changed 16:9, goat + ring + roof',
  ],
  [
    'the long one without the roof pls, and the goat one also square',
    'goat changed 1:1 beside, ring + goat',
  ],
  [
    'the goat should come first in the long one after all and the ring at the end. And the loaf is too sad, please drop it',
    'loaf replaced, goat + roof + ring',
  ],
  [
    "the long one without the roof. the single clips aren't needed any more then, apart from the loaf",
    'ring replaced, roof replaced, goat replaced, ring + goat',
  ],
  [
    'put the goat first in the long one, and lose the first clip',
    'ring replaced, goat + ring + roof',
  ],
])('“%s” does each for its own clip', (text, plan) => {
  expect(after([text])).toBe(plan)
})

test.each([
  [
    'roof first, then the goat, ring last. and the loaf in wide',
    'loaf changed 16:9, roof + goat + ring',
  ],
  ['the long one first, then the loaf', 'long loaf'],
  ['loaf first', 'loaf long'],
])('“%s” orders what no clip shows by itself where it is shown', (text, plan) => {
  const left = ['loaf', 'long']
  const there = { ...MADE, made: left, results: known.resultsOf(left) }
  expect(planTold(withText(there, text, FACTS))).toBe(plan)
})

test.each([
  ['too long. split it up again, 3 clips', 'ring roof goat'],
  ['now these three stories as single clips, too', 'ring roof goat'],
  ['the same parts on their own please, square', 'ring roof goat'],
])('“%s” makes a clip of each story that is shown there', (text, stories) => {
  const left = ['loaf', 'long']
  const there = { ...MADE, made: left, results: known.resultsOf(left) }
  const { clips = [], shows = [], aspect } = withText(there, text, FACTS)
  expect(shows.map((told) => storyOf([told])).join(' ')).toBe(stories)
  expect(clips.map(({ becomes }) => becomes)).toEqual(['kept', 'kept', 'new', 'new', 'new'])
  expect(aspect).toBe(text.includes('square') ? '1:1' : '9:16')
})

test.each([
  ['put the long one first', 'long ring roof goat loaf'],
  ['goat first, then the roof', 'goat roof ring loaf long'],
  ['drop the loaf one, and the long one last', 'ring roof goat long'],
  ['keep the long one, drop the loaf', 'ring roof goat long'],
])('“%s” is said of the clips, and not of what they show', (text, order) => {
  expect(after([text])).toBe(order)
})

test.each([
  [
    ['in the long one the goat first', 'no, the ring should be last in there'],
    'goat + roof + ring',
  ],
  [['in the long one the goat first', 'roof, then goat, then ring'], 'roof + goat + ring'],
  [['in the long one the goat first', 'and without the roof'], 'goat + ring'],
  [
    ['in the long one the goat first', 'also in square'],
    'goat + ring + roof, goat + ring + roof 1:1',
  ],
  [
    ['in the long one the goat first', 'the goat one square'],
    'goat changed 1:1, goat + ring + roof',
  ],
])('after %j it shows %s', (texts, plan) => {
  expect(after(texts)).toBe(plan)
})
