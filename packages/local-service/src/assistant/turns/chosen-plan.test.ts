import {
  clipOfPieces,
  clipSaying,
  type ForeseenResult,
  lookShowing,
  piecesIn,
} from '@kavrix/service-records'
import { expect, test } from 'vitest'

import { askedOf } from '../../requests/index.ts'
import type { Brief } from '../../runs/brief.ts'
import { newStoriesIn } from '../../runs/foresight/foreseen-results.ts'
import { planAsChosen, withOwnClips } from './chosen-plan.ts'

const moment = (title: string, at: number, topics: string[] = []): ForeseenResult => {
  const parts = [{ mediaId: 'talk', startMs: at * 1_000, endMs: at * 1_000 + 900 }]
  return { title, headline: title, score: 50, aspect: '9:16', parts, topics }
}
const [SOUP, BREAD, CAKE] = [
  moment('Soup', 1, ['the soup']),
  moment('Bread', 2, ['the bread']),
  moment('Cake', 3),
] as const
const PLAN = {
  goal: 'CLIPS',
  request: '2 clips, one about the soup, one about the bread',
  format: { aspect: '9:16' },
  outputs: 2,
  media: ['talk'],
  results: [SOUP, BREAD],
  others: [CAKE],
  isCountOpen: true,
} as unknown as Brief

test.each<[string, Partial<Brief>, string[], string[], number[]]>([
  ['is left alone', {}, ['Soup', 'Bread'], ['the soup', 'the bread'], []],
  ['has one less', { outputs: 1, results: [BREAD] }, ['Bread'], ['the bread'], [1]],
  ['has another one', { results: [SOUP, CAKE] }, ['Soup', 'Cake'], ['the soup'], [2]],
  [
    'holds what nobody has offered',
    { results: [SOUP, moment('Stolen', 9)] },
    ['Soup'],
    ['the soup'],
    [2],
  ],
])('a plan whose card %s shows just that from then on', (_, edited, titles, about, refused) => {
  const plan = planAsChosen(PLAN, { ...PLAN, ...edited })
  expect(plan.results?.map(({ title }) => title)).toEqual(titles)
  expect(askedOf(plan.request).wanted.map(({ phrase }) => phrase)).toEqual(about)
  expect((plan.refused ?? []).map(({ startMs }) => startMs / 1_000)).toEqual(refused)
})

test('a card that was drawn before its plan was looked up starts what it said', () => {
  const { results: _told, others: _else, ...drawn } = { ...PLAN, outputs: 5 }
  const { outputs, results, isForeseen } = planAsChosen({ ...PLAN, isForeseen: true }, drawn)
  expect([outputs, results, isForeseen]).toEqual([5, undefined, undefined])
})

test('a finished clip shows what was told of it once it joins a change, also after another one has left', () => {
  const [oven, dog] = ['oven', 'dog'].map((projectId, at) => ({
    ...moment(projectId, at),
    projectId,
  })) as [ForeseenResult, ForeseenResult]
  const plan = { ...PLAN, results: [oven], joining: [dog], others: undefined }
  const { results, joining } = planAsChosen(plan, { ...plan, results: [dog] })
  expect([results, joining]).toEqual([[dog], [oven]])
})

test('a plan that is sent twice as it was chosen stays as it was kept', () => {
  const edited = { ...PLAN, outputs: 1, results: [BREAD] }
  const kept = planAsChosen(PLAN, edited)
  expect(planAsChosen(kept, edited)).toMatchObject(JSON.parse(JSON.stringify(kept)))
})

test.each([
  ['a summary about the soup', 'CLIPS', 'summary'],
  ['a trailer', 'TEASER', 'trailer'],
])(
  '%j of which a sentence was taken out is put together of the others from then on',
  (request, goal, compilation) => {
    const sentences = [1, 2, 3].map((at, clip) => {
      return { startMs: at * 1_000, endMs: at * 1_000 + 900, text: `${at}`, isSaid: true, clip }
    })
    const whole = sentences.map(({ startMs, endMs }, at) => {
      return { mediaId: 'talk', startMs, endMs, ...(at > 0 && { isJoint: true as const }) }
    })
    const story = { sentences, whole, names: ['Soup', 'Bread', 'Cake'] }
    const all = { ...SOUP, id: '1', parts: whole, story }
    const plan = {
      ...PLAN,
      goal,
      request,
      outputs: 1,
      results: [all],
      others: [],
    } as unknown as Brief
    const shorter = clipSaying(all, [0, 2])!
    const clips = [lookShowing({ becomes: 'new' }, shorter)]
    const chosen = planAsChosen(plan, { ...plan, clips, results: [shorter] })
    expect(chosen).toMatchObject({ goal: 'CLIPS', request: '1 clip', clips: [{ compilation }] })
    expect(chosen.clips![0]!.joins!.map(({ title }) => title)).toEqual(['Soup', 'Cake'])
    expect(planAsChosen(plan, plan)).toMatchObject({ goal, request })
    const without = planAsChosen(plan, { ...plan, outputs: 0, results: [], others: [all] })
    expect([without.results, without.others]).toEqual([[], [all]])
  },
)

test('what was taken out is refused until it is taken in again', () => {
  const without = planAsChosen(PLAN, { ...PLAN, outputs: 1, results: [BREAD] })
  const again = planAsChosen(without, { ...without, outputs: 2, results: [BREAD, SOUP] })
  expect([without.refused?.length, again.refused?.length]).toEqual([1, 0])
})

/** Three sentences of a story, of which a finished clip says all, and its next version the first */
const told = (id: string, projectId?: string): ForeseenResult => ({
  ...moment('Soup', 1),
  id,
  projectId,
  story: {
    sentences: ['Soup is old.', 'My aunt burnt it.', 'We ate it.'].map((text, at) => ({
      text,
      startMs: at * 3_000,
      endMs: at * 3_000 + 3_000,
      isSaid: at === 0,
      wasSaid: true,
    })),
  },
})

test('a finished clip is cut by the sentences that were chosen in it, whatever length it was to have', () => {
  const soup = told('1', 'soup')
  const clips = [
    { projectId: 'soup', becomes: 'changed' as const, lasting: 'about 3 seconds' },
    { projectId: 'bread', becomes: 'kept' as const },
  ]
  const proposed = { ...PLAN, outputs: 1, clips, results: [soup], others: undefined }
  expect(planAsChosen(proposed, proposed).clips).toEqual(clips)

  const edited = { ...proposed, results: [clipSaying(soup, [0, 2])!] }
  const [clip] = planAsChosen(proposed, edited).clips!
  expect(clip).toMatchObject({ lasting: undefined, isAsLong: true })
  expect(clip!.cut).toMatchObject({
    parts: [
      { startMs: 0, endMs: 3_000 },
      { startMs: 6_000, endMs: 9_000 },
    ],
    told: expect.stringContaining('burnt'),
  })
  // The same card may come with several messages.
  const kept = planAsChosen(proposed, edited)
  expect(planAsChosen(kept, edited).clips).toEqual(kept.clips)
})

test('a finished clip that was put together is cut to what was chosen of each of its clips', () => {
  const { plan, together } = planTogether()
  const own = { ...together, projectId: 'all' }
  const clips = [{ projectId: 'all', becomes: 'changed' as const }]
  const proposed = { ...plan, clips, results: [own] }
  const [clip] = planAsChosen(proposed, { ...proposed, results: [clipSaying(own, [0, 2])!] }).clips!
  expect(clip!.cut!.parts).toMatchObject([
    { mediaId: 'talk', startMs: 1_000 },
    { mediaId: 'talk', startMs: 3_000, isJoint: true },
  ])
})

test('a new clip tells just what was chosen, also in later plans, and nothing that its story lacks', () => {
  const plan = { ...PLAN, outputs: 1, results: [told('1')], others: [] }
  const storyAfter = (own: ForeseenResult) =>
    newStoriesIn(planAsChosen(plan, { ...plan, results: [own] }))![0]!.parts
  expect(storyAfter(plan.results[0]!)).toBeUndefined()
  const longer = clipSaying(plan.results[0]!, [0, 1])!
  expect(storyAfter(longer)).toEqual([{ startMs: 0, endMs: 6_000 }])
  const forged = { ...longer, parts: [{ mediaId: 'talk', startMs: 0, endMs: 900_000 }] }
  expect(storyAfter(forged)).toEqual([{ startMs: 0, endMs: 6_000 }])
})

/** A plan that puts the soup, the bread and the cake together */
function planTogether() {
  const joins = [SOUP, BREAD, CAKE].map(({ title, parts }) => ({ title, parts }))
  const parts = joins.flatMap((each, at) =>
    at > 0 ? each.parts.map((part) => ({ ...part, isJoint: true as const })) : each.parts,
  )
  const sentences = joins.map(({ title, parts: [part] }, clip) => {
    return { startMs: part!.startMs, endMs: part!.endMs, text: title, isSaid: true, clip }
  })
  const names = joins.map(({ title }) => title)
  const story = { sentences, whole: parts, names }
  const together = { ...moment('Soup + 2 more', 1), id: '1', parts, story }
  const clips = [{ becomes: 'joined' as const, joins }]
  const plan: Brief = { ...PLAN, outputs: 1, results: [together], others: [], clips }
  return { plan, joins, clips, together }
}

const inOrder = (clip: ForeseenResult, order: number[]): ForeseenResult =>
  clipOfPieces(
    clip,
    order.map((at) => piecesIn(clip)[at]!),
  )

test('what is put together shows its clips in the order that was chosen, however often that is sent', () => {
  const { plan, joins, clips, together } = planTogether()
  const edited = { ...plan, results: [inOrder(together, [2, 0, 1])] }
  const kept = planAsChosen(plan, edited)
  for (const { results, clips: after } of [kept, planAsChosen(kept, edited)]) {
    const [shown] = results!
    expect(shown!.parts.map(({ startMs, isJoint }) => [startMs, isJoint])).toEqual([
      [3_000, undefined],
      [1_000, true],
      [2_000, true],
    ])
    expect(shown!.story!.sentences.map(({ text }) => text)).toEqual(['Cake', 'Soup', 'Bread'])
    expect(after![0]!.joins!.map(({ title }) => title)).toEqual(['Cake', 'Soup', 'Bread'])
  }
  const forged = [{ ...clips[0]!, joins: [joins[1]!, joins[1]!, joins[0]!] }]
  const after = planAsChosen(plan, { ...plan, clips: forged })
  expect([after.results, after.clips]).toEqual([[together], clips])
})

test('a finished clip that was put together is cut to the order that was chosen', () => {
  const { plan, together } = planTogether()
  const all = { ...together, projectId: 'all' }
  const clips = [{ projectId: 'all', becomes: 'changed' as const }]
  const proposed = { ...plan, clips, results: [all] }
  const edited = { ...proposed, results: [inOrder(all, [2, 0, 1])] }
  const kept = planAsChosen(proposed, edited)
  for (const after of [kept, planAsChosen(kept, edited)]) {
    const { parts } = after.results![0]!
    expect(parts.map(({ startMs }) => startMs)).toEqual([3_000, 1_000, 2_000])
    expect(after.clips![0]!.cut!.parts).toEqual(parts)
  }
})

test('a finished clip that was to stay changes in nothing but what was chosen of it as it is', () => {
  const { plan, together } = planTogether()
  const all = { ...together, projectId: 'all' }
  const shorter = { ...told('2', 'all'), title: 'All, but shorter' }
  const kept = [{ projectId: 'all', becomes: 'kept' as const }]
  const proposed = {
    ...plan,
    outputs: 0,
    clips: kept,
    results: [],
    joining: [shorter],
    further: [all],
  }
  const opened = [{ projectId: 'all', becomes: 'changed' as const, isAsLong: true }]
  const results = [inOrder(all, [1, 0, 2])]
  const edited = { ...proposed, outputs: 1, clips: opened, results, joining: [] }
  const after = planAsChosen(proposed, edited)
  expect(after.results).toEqual(results)
  expect(after.clips![0]!.cut!.parts).toEqual(results[0]!.parts)
  expect(planAsChosen(after, edited).results).toEqual(results)
})

test('what is put together shows just those clips that were left in, also in later plans', () => {
  const { plan, together } = planTogether()
  const edited = { ...plan, results: [clipSaying(together, [0, 2])!] }
  const kept = planAsChosen(plan, edited)
  for (const after of [kept, planAsChosen(kept, edited)]) {
    const [shown] = after.results!
    expect(shown!.parts.map(({ startMs }) => startMs)).toEqual([1_000, 3_000])
    expect(shown!.title).toBe('Soup + 1 more')
    expect(after.clips![0]!.joins!.map(({ title }) => title)).toEqual(['Soup', 'Cake'])
  }
  // With all of them again, it is as it was.
  const back = { ...plan, results: [clipSaying(kept.results![0]!, [0, 1, 2])!] }
  expect(planAsChosen(kept, back).results![0]!.parts).toEqual(together.parts)
})

test('a clip gets just what its plan has told behind it, however often that is sent', () => {
  const sentence = { text: 'Cake is sweet.', startMs: 3_000, endMs: 3_900, isSaid: true }
  const cake = { ...CAKE, id: '9', story: { sentences: [sentence] } }
  const plan: Brief = { ...PLAN, results: [told('1'), BREAD], others: [], further: [cake] }
  const behind = (next: ForeseenResult): Brief => {
    const [soup] = plan.results!
    const clip = clipOfPieces(soup!, [...piecesIn(soup!), ...piecesIn(next)])
    const clips = [lookShowing({ becomes: 'new' }, clip), { becomes: 'new' as const }]
    return { ...plan, clips, results: [clip, BREAD] }
  }
  const edited = behind(cake)
  const kept = planAsChosen(plan, edited)
  for (const after of [kept, planAsChosen(kept, edited)]) {
    expect(after.results![0]).toEqual(edited.results![0])
    // Later plans start from what it says, and not from all that its stories hold.
    const joins = [
      { title: 'Soup', parts: [{ startMs: 0, endMs: 3_000 }] },
      { title: 'Cake', parts: cake.parts },
    ]
    expect(after.clips).toMatchObject([{ becomes: 'joined', joins }, { becomes: 'new' }])
    // Of what is left, only the bread is a clip by itself.
    expect(askedOf(after.request).wanted.map(({ phrase }) => phrase)).toEqual(['the bread'])
  }
  const forged = { ...cake, story: { sentences: [{ ...sentence, endMs: 900_000 }] } }
  expect(planAsChosen(plan, behind(forged)).results).toEqual(plan.results)
})

test('a card makes up nothing that a clip is cut to, or put together of', () => {
  const parts = [{ mediaId: 'talk', startMs: 0, endMs: 1_000 }]
  const stolen = [{ ...parts[0]!, mediaId: 'stolen' }]
  const joins = ['Soup', 'Bread'].map((title) => ({ title, parts }))
  const sought = [{ title: 'soup', parts: [], sought: 1 }]
  const soup = { projectId: 'soup', becomes: 'changed' as const }
  const clips = [
    { ...soup, cut: { parts, told: 'the soup' } },
    { becomes: 'joined' as const, joins },
  ]
  const proposed = { ...PLAN, clips, results: undefined, others: undefined }
  const clipsAfter = (edited: Brief['clips']) =>
    planAsChosen(proposed, { ...proposed, clips: edited }).clips
  const forged = [
    { ...soup, cut: { parts: stolen, told: 'all' } },
    { ...clips[1]!, joins: sought },
  ]
  for (const edited of [clips, forged]) expect(clipsAfter(edited)).toEqual(clips)
  expect(clipsAfter(clips.toReversed())).toEqual(clips.toReversed())
  const other = { ...soup, projectId: 'bread' }
  expect(clipsAfter([{ ...forged[0]!, ...other }])).toEqual([other])
})

test('a finished clip whose shape alone was chosen is cut by nothing', () => {
  const clips = [{ projectId: 'soup', becomes: 'changed' as const, lasting: 'about 3 seconds' }]
  const proposed = { ...PLAN, outputs: 1, clips, results: [told('1', 'soup')], others: undefined }
  const wide = { aspect: '16:9' as const }
  const edited = {
    ...proposed,
    clips: [{ ...clips[0]!, ...wide }],
    results: [{ ...told('1', 'soup'), ...wide }],
  }
  expect(planAsChosen(proposed, edited)).toMatchObject({ format: wide, clips: edited.clips })
})

test('a clip is also made in the shapes that somebody has added, and none that is out is offered beside it', () => {
  const wide = { aspect: '16:9' as const }
  const [soup, bread] = [told('1'), { ...moment('Bread', 20), id: '2' }]
  const plan = { ...PLAN, results: [soup, bread], others: [] }
  const further = { ...clipSaying(soup, [0, 2])!, ...wide, id: '1+2' }
  const results = [clipSaying(soup, [0, 2])!, further, bread]
  const edited = { ...plan, outputs: 3, clips: [{ becomes: 'new' as const }], results }
  const kept = planAsChosen(plan, edited)
  for (const after of [kept, planAsChosen(kept, edited)]) {
    const [first, second, last] = after.results!
    expect(second).toEqual({ ...first, ...wide, id: '1+2' })
    expect([first!.parts.length, last]).toEqual([2, bread])
  }
  const forged = { ...further, id: '7+2' }
  expect(planAsChosen(plan, { ...edited, results: [forged, bread] }).results).toEqual([bread])

  const less = planAsChosen(kept, { ...kept, outputs: 2, results: [soup, bread] })
  expect([less.results!.length, less.others, less.refused]).toEqual([2, [], []])
})

test('a clip that went before comes back once it is to stay, and none of another conversation is taken', () => {
  const kept = (projectId: string) => ({ projectId, becomes: 'kept' as const })
  const proposed = { clips: [kept('there')] } as Brief
  const plan = { clips: ['there', 'old', 'foreign'].map(kept) } as Brief
  const sets = [['old'], ['there']]
  expect(withOwnClips(plan, proposed, sets).clips).toEqual([
    kept('there'),
    { ...kept('old'), isBack: true },
  ])
  // Nobody knows of a set before there is one.
  expect(withOwnClips(proposed, proposed, []).clips).toEqual([kept('there')])
})
