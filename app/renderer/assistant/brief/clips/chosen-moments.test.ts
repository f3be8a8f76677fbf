/*
 * Plays clicks on a plan of clips and compares what comes of them with what should then stand
 * there. planAfter takes one of the plans below through a string of clicks: each works on the plan
 * that the last one left, while the first plan is handed along unchanged as what was proposed. New
 * moments and finished clips are toggled by different functions, and planAfter picks between them.
 * One table states whole outcomes, another test tries pairs of clicks for side effects, and the
 * rest cover shapes, order and the upper limit.
 */
import { expect, test } from 'vitest'

import type { ForeseenResult, Project } from '../../../foundation/api/index.ts'
import { withClipToggled } from './chosen-clips.ts'
import { withMomentToggled } from './chosen-moments.ts'
import { newMomentsOf, type Plan } from './plan-in-step.ts'

const project = (projectId: string) => ({ projectId, width: 9, height: 16 }) as Project
const PROJECTS = { a: project('a'), b: project('b'), c: project('c') }

/**
 * The letter sets the time: "A" runs from 65,000 to 65,900 ms and "B" starts at 66,000 ms, so
 * different letters never overlap in the film.
 */
const moment = (title: string, changes: Partial<ForeseenResult> = {}): ForeseenResult => {
  const startMs = 1000 * title.charCodeAt(0)
  const parts = [{ mediaId: 'film', startMs, endMs: startMs + 900 }]
  return { title, headline: '', score: null, aspect: '9:16', parts, ...changes }
}
const [A, B, C, D] = ['A', 'B', 'C', 'D'].map((title) => moment(title)) as [
  ForeseenResult,
  ForeseenResult,
  ForeseenResult,
  ForeseenResult,
]
const WIDE = moment('B', { aspect: '16:9' })

const format = { aspect: '9:16' } as const
const NEW: Plan = { format, outputs: 2, results: [A, B], others: [C, D] }
/**
 * Three moments but two entries in clips: C has none of its own and goes by the format of the
 * plan.
 */
const LOOKS: Plan = {
  ...NEW,
  outputs: 3,
  results: [A, WIDE, C],
  others: [D],
  clips: [{ becomes: 'new' }, { becomes: 'new', aspect: '16:9' }],
}
const PLACES: Plan = {
  ...NEW,
  joining: ['a', 'b', 'c'].map((projectId) => moment(projectId, { projectId })),
  clips: [
    { projectId: 'a', becomes: 'replaced' },
    { projectId: 'b', becomes: 'replaced' },
    { projectId: 'c', becomes: 'kept' },
  ],
}
const FEWER: Plan = { ...PLACES, outputs: 1, results: [A], others: [B] }
/**
 * The title A stands twice in the results: "a" clicks the finished clip that is made anew, "A" the
 * new moment.
 */
const CHANGED: Plan = {
  ...NEW,
  results: [moment('A', { projectId: 'a' }), A],
  joining: [moment('B', { projectId: 'b' })],
  clips: [
    { projectId: 'a', becomes: 'changed' },
    { projectId: 'b', becomes: 'kept' },
  ],
}
const JOINED: Plan = {
  ...NEW,
  outputs: 1,
  results: [WIDE],
  others: [],
  clips: [
    { projectId: 'a', becomes: 'kept' },
    { becomes: 'joined', aspect: '16:9' },
  ],
}
const FULL: Plan = {
  ...NEW,
  outputs: 50,
  results: Array.from({ length: 50 }, (_, at) => moment(String.fromCharCode(200 + at))),
}

/** Clicks by the name of a moment, or by the id of a finished clip, which a minus takes out. */
function planAfter(original: Plan, clicks: string): Plan | undefined {
  // A minus stays with the letter behind it: "-bD" is "-b", then "D".
  return clicks.match(/-?./g)!.reduce<Plan | undefined>((plan, click) => {
    const name = click.at(-1)!
    // A refused click gives undefined, which only the last click may do; going on from there
    // throws.
    if (!plan) throw new Error('This click was not to be had')
    // Looked up afresh at each click, since a moment may have changed its shape or its list by
    // then.
    const clicked = [...newMomentsOf(plan), ...plan.others!].find(({ title }) => title === name)
    return clicked
      ? withMomentToggled(plan, clicked, original)
      : withClipToggled(plan, name, original, PROJECTS, click === name ? 'changed' : 'replaced')
  }, original)
}

// The columns are the plan, the clicks, the titles then planned in order, those then on offer, and
// how each clip ends. In the last row B is out and nothing has come in for it yet, so D takes its
// 16:9, but stands last because it was not among the proposed ones.
test.each([
  ['one less', NEW, 'A', 'B', 'ACD', ''],
  ['another one instead comes last', NEW, 'AD', 'BD', 'AC', ''],
  ['out and in again, as it was proposed', NEW, 'AA', 'AB', 'CD', ''],
  ['the looks of the others stay theirs', LOOKS, 'A', 'BC', 'AD', '16:9 new'],
  ['a look comes back with its moment', LOOKS, 'BDB', 'ABCD', '', 'new 16:9 new 16:9'],
  ['a finished clip goes, whatever comes', PLACES, 'B', 'A', 'BCD', 'replaced replaced kept'],
  ['it stays beside all that is new', PLACES, '-bD', 'ABD', 'C', 'replaced kept kept'],
  ['one more goes', PLACES, '-c', 'AB', 'CD', 'replaced replaced replaced'],
  ['clips that only go are gone', FEWER, 'BA', 'B', 'A', 'replaced replaced kept'],
  ['changed clips alone are a plan', CHANGED, 'A', '', 'ACD', 'changed kept'],
  ['a changed clip takes no moment with it', CHANGED, 'ba', 'A', 'CD', 'kept changed'],
  ['all out, and others in', NEW, 'ABC', 'C', 'ABD', ''],
  ['nothing is left of it', CHANGED, 'Aa', '', 'ACD', 'kept kept'],
  ['what is put together comes back as that', JOINED, 'BB', 'B', '', 'kept joined'],
  ['another one takes the shape of the one that is out', LOOKS, 'BD', 'ACD', 'B', 'new new 16:9'],
])('%s', (_, original, clicks, moments, others, ends) => {
  const { results, others: left, clips = [], outputs } = planAfter(original, clicks)!
  const titlesOf = (list: ForeseenResult[] = []) => list.map(({ title }) => title)
  expect(titlesOf(newMomentsOf({ results })).join('')).toBe(moments)
  // Sorted, so this tells only which moments are left; their order has its own test below.
  expect(titlesOf(left).toSorted().join('')).toBe(others)
  const endsNow = clips.map(({ becomes, aspect }) => (becomes === 'new' && aspect) || becomes)
  expect(endsNow.join(' ')).toBe(ends)
  const changed = clips.filter(({ becomes }) => becomes === 'changed')
  // Only what has to be made counts: CHANGED after "A" has no new moment and one changed clip, so
  // 0 + 1 = 1.
  expect(outputs).toBe(moments.length + changed.length)
})

/** What stands in each row of a card, by the name that is clicked */
function rowsOf({ clips = [], results, others = [], format }: Plan): Map<string, string> {
  const planned = newMomentsOf({ results })
  // Entries without an id belong to the new moments by position, the first to the first.
  const looks = clips.filter(({ projectId }) => !projectId)
  return new Map([
    ...clips.flatMap(({ projectId, ...clip }): [string, string][] =>
      projectId ? [[projectId, JSON.stringify(clip)]] : [],
    ),
    ...planned.map(({ title, aspect }, at): [string, string] => {
      const { becomes = 'new', aspect: own = format.aspect } = looks[at] ?? {}
      return [title, `${aspect} ${becomes} ${own}`]
    }),
    ...others.map(({ title }): [string, string] => [title, 'out']),
  ])
}

test.each(Object.entries({ NEW, LOOKS, PLACES, FEWER, CHANGED, JOINED }))(
  'a click changes its own row alone: %s',
  (_, original) => {
    const names = [...rowsOf(original).keys()]
    // A finished clip can be clicked with a minus or without: PLACES has seven names and three
    // minus clicks, so up to a hundred pairs. Ids without a row in the plan are dropped.
    const clicks = [...names, ...Object.keys(PROJECTS).map((id) => `-${id}`)].filter((click) =>
      names.includes(click.at(-1)!),
    )
    for (const first of clicks) {
      const plan = planAfter(original, first)
      if (!plan) continue
      for (const second of clicks) {
        const next = planAfter(original, first + second)
        if (!next) continue
        const [before, after] = [rowsOf(plan), rowsOf(next)]
        const changed = names.filter((name) => before.get(name) !== after.get(name))
        // Exactly one name is expected, so a click that changes nothing fails just like one that
        // disturbs another row.
        expect(changed, first + second).toEqual([second.at(-1)])
      }
    }
  },
)

test('a moment is shown in the shape of its clip, and a further one in that of all others', () => {
  const look = { becomes: 'new', aspect: '1:1' } as const
  const [a, b] = [A, B].map((each) => ({ ...each, id: each.title, aspect: '1:1' as const }))
  const others = [C, D].map((each) => ({ ...each, id: each.title }))
  const square: Plan = { ...NEW, results: [a!, b!], others, clips: [look, look] }
  // C fills the place of A and takes its 1:1, although it was offered in 9:16. D is then one more
  // than went out, so it takes the shape that all the proposed moments share, 1:1 again.
  const { results, clips } = planAfter(square, 'ACD')!
  expect(results!.map(({ title, aspect }) => title + aspect)).toEqual(['B1:1', 'C1:1', 'D1:1'])
  expect(clips).toEqual([look, look, look])
})

test('whatever comes in and goes again stands where it was offered', () => {
  const othersAfter = (clicks: string) => planAfter(NEW, clicks)!.others!.map(({ title }) => title)
  expect([othersAfter('CC'), othersAfter('ACC')]).toEqual([
    ['C', 'D'],
    ['C', 'D', 'A'],
  ])
})

test('there are never more than fifty', () => {
  expect(planAfter(FULL, 'C')).toBeUndefined()
})

test('a new clip that stands first does so whichever others come in or go', () => {
  const first: Plan = {
    ...NEW,
    clips: [{ becomes: 'new' }, { projectId: 'a', becomes: 'kept' }, { becomes: 'new' }],
  }
  const placesIn = (plan?: Plan) => plan?.clips?.map(({ projectId = 'new' }) => projectId).join(' ')
  const more = withMomentToggled(first, C, first)!
  expect(placesIn(more)).toBe('new a new new')
  const fewer = withMomentToggled(more, B, first)!
  expect(placesIn(fewer)).toBe('new a new')
  // Once A has left the front, a leads, and A comes back among the new clips behind it.
  expect(placesIn(withMomentToggled(withMomentToggled(fewer, A, first)!, A, first))).toBe(
    'a new new',
  )
})

test('a clip that comes in beside finished ones has the shape of most of them', () => {
  const finished = ['a', 'b', 'c'].map((projectId) => moment(projectId, { projectId }))
  const square: Plan = {
    format: { aspect: '1:1' },
    outputs: 1,
    results: [moment('C', { projectId: 'c', aspect: '1:1' })],
    others: [moment('D', { aspect: '1:1' })],
    further: finished,
    clips: [
      { projectId: 'a', becomes: 'kept' },
      { projectId: 'b', becomes: 'kept' },
      { projectId: 'c', becomes: 'changed', isBeside: true },
    ],
  }
  const shapeWith = (clips: Plan['clips']) => {
    const [coming] = square.others!
    const next = withMomentToggled({ ...square, clips }, coming!)
    return newMomentsOf(next!).map(({ aspect }) => aspect)
  }
  // The kept a and b count as 9:16 each; c counts as 1:1 for its new version and as 9:16 for the
  // old one that stays beside it. That is three to one against the format of the plan.
  expect(shapeWith(square.clips)).toEqual(['9:16'])
  const all = ['a', 'b', 'c'].map((projectId) => ({ projectId, becomes: 'changed' as const }))
  expect(shapeWith(all)).toEqual(['1:1'])
})

test('a single finished clip does not decide over several new ones', () => {
  const finished = moment('a', { projectId: 'a', aspect: '16:9' })
  const plan: Plan = {
    format,
    outputs: 3,
    results: [A, B, { ...C, aspect: '1:1' }],
    others: [D],
    further: [finished],
    clips: [
      { projectId: 'a', becomes: 'kept' },
      { becomes: 'new' },
      { becomes: 'new' },
      { becomes: 'new', aspect: '1:1' },
    ],
  }
  // The proposed moments share no single shape, so the count decides: 9:16 twice, 16:9 and 1:1
  // once each.
  expect(newMomentsOf(withMomentToggled(plan, D)!).at(-1)).toMatchObject({
    title: 'D',
    aspect: '9:16',
  })
})
