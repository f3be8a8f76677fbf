import { expect, test } from 'vitest'

import type { PlannedClip } from '../../../../runs/brief.ts'
import { earlierIn } from '../../clip-set/clips-gone.ts'
import type { Facts } from '../../facts.ts'
import { clipsShowing } from '../../testing/clips-showing.ts'
import { withText } from '../../text-wish.ts'
import type { Wish } from '../../wish.ts'
import { wishOfChosenBack, wishOfClips } from '../clips-wanted.ts'

/** The ring and the roof were cut after they were made, and the trumpet went. */
const { made: MADE, facts: FACTS } = clipsShowing({
  ring: [0, 3],
  roof: [4, 6],
  trumpet: [7, 8],
  'short ring': [0, 1],
  'short roof': [4, 5],
})
const SET = ['short ring', 'short roof']
const THERE: Wish = {
  ...MADE,
  made: SET,
  results: FACTS.resultsOf(SET),
  sets: [
    ['trumpet', 'ring', 'roof'],
    ['trumpet', 'short ring', 'short roof'],
  ],
  successors: { ring: 'short ring', roof: 'short roof' },
  newest: ['short roof'],
}

/** The clips that are there at once, or else what a plan does */
function after(text: string, there = THERE, facts: Facts = FACTS): string[] {
  const { isArranged, made, clips = [] } = wishOfClips(there, text, facts)!
  if (isArranged) return made!
  return clips.map(({ projectId, becomes, isBack }) =>
    [projectId ?? 'another', isBack ? 'comes back' : becomes].join(' '),
  )
}

test.each([
  ['the ring one back to how it was', ['ring', 'short roof']],
  ['ring was better long. put it back how it was', ['ring', 'short roof']],
  ["Old version back for the ring. The roof one's fine.", ['ring', 'short roof']],
  ['the ring one was better b4, misses the lady in Canada. put it back', ['ring', 'short roof']],
  ['bring back the long roof one with the beam', ['short ring', 'roof']],
  ['ring + roof back to full length', ['ring', 'roof']],
  ['both shortened ones back to what they were', ['ring', 'roof']],
  ['i want the ring back long, and the trumpet one stays binned', ['ring', 'short roof']],
  ['put the ring back how it was, and lose the roof one, everyones heard it', ['ring']],
  [
    'I want to send the one about the beam to my aunt. Could she have it how it was before?',
    ['short ring', 'roof'],
  ],
  [
    'My aunt loved the ring clip, with the roof and all. Can she have it as it was? I still want mine.',
    ['ring', 'short ring', 'short roof'],
  ],
  ['bring the trumpet back', ['trumpet', 'short ring', 'short roof']],
  ['bring back the long version of the ring as well', ['ring', 'short ring', 'short roof']],
  ['i want the long ring back next to the short one', ['ring', 'short ring', 'short roof']],
])('%j leaves %j', (text, left) => {
  expect(after(text)).toEqual(left)
})

test.each([
  'the ring one back to the long one, and make the roof one square',
  'make the roof one square, and the ring one back to the long one',
])('what else is ordered is planned with the clip that comes back: %j', (text) => {
  expect(after(text)).toEqual(['ring comes back', 'short roof changed', 'short ring replaced'])
})

test('what is said of all is said of a clip that comes back, too', () => {
  const { clips } = withText(THERE, 'bring the trumpet back, and everything square please', FACTS)
  const changed = clips!.filter(({ becomes }) => becomes === 'changed')
  expect(changed.map(({ projectId }) => projectId)).toEqual(['trumpet', 'short ring', 'short roof'])
})

test('a clip that went is wanted again by its name alone, whatever else is ordered', () => {
  expect(after('the trumpet too please, and the roof one shorter')).toEqual([
    'trumpet comes back',
    'short ring kept',
    'short roof changed',
  ])
})

test.each(['the trumpet one back, and make it square', 'the trumpet one back in, but in square'])(
  'a clip that comes back changed stands in its old place, and changes no other: %j',
  (text) => {
    expect(after(text)).toEqual(['trumpet changed', 'short ring kept', 'short roof kept'])
  },
)

/** The roof was made in the place of the trumpet. */
const SWAPPED: Wish = { ...THERE, successors: { ...THERE.successors, trumpet: 'short roof' } }

test.each([
  ['the trumpet back please, the one from the start', ['trumpet', 'short roof']],
  ['the trumpet one was better, bring it back', ['trumpet', 'short roof']],
  ['the trumpet back instead of the roof', ['trumpet']],
  ['back to the trumpet, how it was before', ['trumpet']],
])('what came for a clip of another story only gives way if that is said: %j', (text, left) => {
  expect(after(text, SWAPPED)).toEqual(['short ring', ...left])
})

test.each([
  [
    'the trumpet was better after all. put that back instead of the ring',
    ['trumpet', 'short roof'],
  ],
  ['the ring one is boring. i want the trumpet back in its place', ['trumpet', 'short roof']],
])('a clip comes back to the place that is named for it, and to no other one: %j', (text, left) => {
  expect(after(text, SWAPPED)).toEqual(left)
})

test.each([
  'lose the ring clip, I want the trumpet back instead',
  'i want the trumpet back instead, the ring one can go',
  'I want the trumpet back. Put it in instead of the ring.',
])('who names the clip that goes for one that comes back loses no other: %j', (text) => {
  expect(withText(SWAPPED, text, FACTS).made).toEqual(['trumpet', 'short roof'])
})

test('who says what a clip has lost gets it back as it was, and loses none by that', () => {
  const text = 'the ring one has lost its ending. could i have it back the way it was? and one more'
  expect(after(text)).toEqual([
    'ring comes back',
    'short roof kept',
    'another new',
    'short ring replaced',
  ])
})

test('what another wish plans beside takes nothing out, either', () => {
  const text =
    'now the trumpet back please, the one from the start. and the ring square for facebook'
  expect(after(text, SWAPPED)).toEqual([
    'short ring changed',
    'trumpet comes back',
    'short roof kept',
  ])
})

test.each([
  ['the trumpet was nice, bring it back at the end', ['short ring', 'short roof', 'trumpet']],
  [
    'actually the trumpet one was nice, bring it back at the end and kick the roof',
    ['short ring', 'trumpet'],
  ],
])('a clip comes back at the end: %j leaves %j', (text, left) => {
  expect(withText(THERE, text, FACTS).made).toEqual(left)
})

/** The ring was there upright and wide: the upright one was cut, and the wide one went. */
const SHAPED: Facts = {
  ...FACTS,
  resultsOf: (ids) => ({
    ...FACTS.resultsOf(ids),
    shapes: ids.map((id) => (id === 'trumpet' ? '16:9' : '9:16')),
  }),
  partsOf: (id) => FACTS.partsOf(id === 'trumpet' ? 'ring' : id),
  saidIn: (id) => FACTS.saidIn(id === 'trumpet' ? 'ring' : id),
}
const SHAPES_THERE = { ...THERE, results: SHAPED.resultsOf(SET) }

test.each([
  ['the ring one was better before, can i have the long version again', ['ring', 'short roof']],
  ['bring the wide ring one back', ['trumpet', 'short ring', 'short roof']],
  ['hey where did the wide ring one go?? i want it back', ['trumpet', 'short ring', 'short roof']],
  ['the ring back to how it was, and throw out the roof one', ['ring']],
])('of an upright and a wide clip of one story, %j leaves %j', (text, left) => {
  expect(after(text, SHAPES_THERE, SHAPED)).toEqual(left)
})

test.each([
  ['trumpet', ['trumpet', 'short ring', 'short roof']],
  ['ring', ['ring', 'short roof']],
])('whoever was asked which one they want back, and chooses the %s, gets just that', (id, left) => {
  const { said } = wishOfClips(SHAPES_THERE, 'bring the old one back', SHAPED)!.latest!
  const all = [...SET, ...earlierIn(SHAPES_THERE)]
  const next = wishOfChosenBack({ ...SHAPES_THERE, order: said }, [all.indexOf(id)], SHAPED)
  expect(next?.made).toEqual(left)
})

test('“that one”, before another clip is called back, is the one that came last', () => {
  const text =
    'i need that one wide as well. and the ring one was better before, can i have the long one again?'
  expect(after(text)).toEqual(['ring comes back', 'short roof changed', 'short ring replaced'])
})

/** The long ring came back beside the short one. */
const BOTH_THERE: Wish = {
  ...THERE,
  made: ['ring', ...SET],
  results: FACTS.resultsOf(['ring', ...SET]),
  successors: { roof: 'short roof' },
}

test.each<[string, string[] | undefined]>([
  ['now bring back the long ring one', ['ring']],
  ['can i have the short ring back', ['short ring']],
  ['bring the long roof back', undefined],
])('of clips that are there, %j wants %j back', (text, ids) => {
  expect(wishOfClips(BOTH_THERE, text, FACTS)!.latest!.stillThere).toEqual(ids)
})

test('what a clip that is there lacks is no clip that is still there', () => {
  const { made, facts } = clipsShowing({ ring: [0, 1], roof: [4, 6] })
  const next = wishOfClips(made, 'the ring one needs the lady in Canada back', facts)
  expect(next?.latest?.stillThere).toBeUndefined()
  const { latest } = wishOfClips(made, 'i want the ring one back', facts)!
  expect(latest!.stillThere).toEqual(['ring'])
})

const kept = (projectId: string): PlannedClip => ({ projectId, becomes: 'kept' })
/** One more was ordered, and is not made yet. */
const PLAN: Wish = {
  ...THERE,
  isDone: undefined,
  before: THERE,
  count: 1,
  clips: [...SET.map(kept), { becomes: 'new' }],
}

test('what somebody wants back beside an open plan joins it, and only once', () => {
  const text = 'you forgot the long ring, i want that one back next to the short one'
  const plan = wishOfClips(PLAN, text, FACTS)!
  const clips = [{ ...kept('ring'), isBack: true }, ...SET.map(kept), { becomes: 'new' }]
  expect(plan.clips).toMatchObject(clips)
  const again = wishOfClips({ ...plan, isDone: undefined, open: undefined }, text, FACTS)!
  expect(again.clips).toEqual(plan.clips)
  expect(again.latest!.isOfPlanned).toBe(true)
})

test('a clip that comes back does so in its own shape, whatever becomes of the new ones', () => {
  const clips: PlannedClip[] = [{ ...kept('trumpet'), isBack: true }, ...PLAN.clips!]
  const next = wishOfClips({ ...PLAN, aspect: '16:9', clips }, 'make the new one square', FACTS)!
  expect(next.clips).toContainEqual({ ...kept('trumpet'), isBack: true })
})

/** All three were cut by the last run. */
const SHORT = ['short ring', 'short roof', 'short trumpet']
const ALL_CUT = clipsShowing({
  ring: [0, 3],
  roof: [4, 6],
  trumpet: [7, 8],
  'short ring': [0, 1],
  'short roof': [4, 5],
  'short trumpet': [7, 7],
})
const ALL_SHORT: Wish = {
  ...ALL_CUT.made,
  made: SHORT,
  results: ALL_CUT.facts.resultsOf(SHORT),
  sets: [['ring', 'roof', 'trumpet'], SHORT],
  successors: { ring: 'short ring', roof: 'short roof', trumpet: 'short trumpet' },
  newest: SHORT,
}

test.each([
  [
    'How it was before, longer was nicer after all. Only the ring one stays short.',
    ['short ring', 'roof', 'trumpet'],
  ],
  [
    'longer was better, go back to that. keep the ring one short',
    ['short ring', 'roof', 'trumpet'],
  ],
  ['put them back how they were, except the ring one', ['short ring', 'roof', 'trumpet']],
  ['How it was before, longer was nicer after all.', ['ring', 'roof', 'trumpet']],
  [
    'The ring one too please, and the roof back to exactly the version I had.',
    ['ring', 'roof', 'short trumpet'],
  ],
  [
    'the ring one back how it was, the roof one stays short',
    ['ring', 'short roof', 'short trumpet'],
  ],
])('after all were cut, %j leaves %j at once, and nothing undone', (text, left) => {
  const { isArranged, made, latest } = withText(ALL_SHORT, text, ALL_CUT.facts)
  expect([isArranged, made, latest!.undone ?? []]).toEqual([true, left, []])
})

/** The first two were made wide by the last run. */
const WIDE_SET = ['wide ring', 'wide roof', 'trumpet']
const RESHAPED = clipsShowing({
  ring: [0, 3],
  roof: [4, 6],
  trumpet: [7, 8],
  'wide ring': [0, 3],
  'wide roof': [4, 6],
})
const WIDE_FACTS: Facts = {
  ...RESHAPED.facts,
  resultsOf: (ids) => ({
    ...RESHAPED.facts.resultsOf(ids),
    shapes: ids.map((id) => (id.startsWith('wide') ? '16:9' : '9:16')),
  }),
}
const WIDE_THERE: Wish = {
  ...RESHAPED.made,
  made: WIDE_SET,
  results: WIDE_FACTS.resultsOf(WIDE_SET),
  sets: [['ring', 'roof', 'trumpet'], WIDE_SET],
  successors: { ring: 'wide ring', roof: 'wide roof' },
  newest: ['wide ring', 'wide roof'],
}

test.each([
  [
    'dad says the wide ones look rubbish, put them back how they were. and throw out the last one',
    [],
  ],
  [
    'dad says the first two look rubbish, put them back how they were. and throw out the last one',
    [],
  ],
  ['the first 2 looked better before, put those back. and lose the trumpet', []],
  ['the wide ones look rubbish. Can I have them back as they were?', ['trumpet']],
])('%j brings back what “them” were, whatever tells which these are', (text, others) => {
  expect(withText(WIDE_THERE, text, WIDE_FACTS).made).toEqual(['ring', 'roof', ...others])
})

test('what is wanted of several clips is made of the one that comes back, and leaves it there', () => {
  const text =
    'The ring clip was better before, could you please restore it? I also need all the upright ones as square videos.'
  const { clips, aspect } = withText(THERE, text, FACTS)
  expect(aspect).toBe('1:1')
  expect(clips!.map(({ projectId, becomes, isBeside }) => [projectId, becomes, isBeside])).toEqual([
    ['ring', 'changed', true],
    ['short roof', 'changed', true],
    ['short ring', 'replaced', undefined],
  ])
})

test.each([
  [
    'the ring one back to how it was, and the roof one square',
    'and the roof wide, too',
    'ring kept',
  ],
  [
    'the ring one back to how it was, and the roof one square',
    'the ring square too',
    'ring changed',
  ],
  ['the ring back to how it was, and all of them also square', 'the roof shorter', 'ring changed'],
])('a clip that comes back by %j still does after %j', (order, text, ofRing) => {
  const first = withText(THERE, order, FACTS)
  const plan = { ...first, open: undefined, latest: undefined }
  const { clips } = withText(plan, text, FACTS)
  const fates = clips!.map(({ projectId, becomes }) => `${projectId} ${becomes}`)
  expect(fates).toEqual(expect.arrayContaining([ofRing, 'short ring replaced']))
})

test.each(['one more', 'and the roof one square', 'make the roof a bit shorter'])(
  'an old version that somebody has brought back beside the new one stays there after “%s”',
  (text) => {
    const first = withText(THERE, 'one more', FACTS)
    const clips = [{ projectId: 'ring', becomes: 'kept' as const, isBack: true }, ...first.clips!]
    const plan = { ...first, clips, open: undefined, latest: undefined }
    const fates = withText(plan, text, FACTS).clips!.map(
      (clip) => `${clip.projectId} ${clip.becomes}`,
    )
    expect(fates).toEqual(expect.arrayContaining(['ring kept', 'short ring kept']))
  },
)
