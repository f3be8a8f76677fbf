/*
 * Clicks finished clips in and out of plans and compares what becomes of them, how many outputs
 * that costs and which results go with them. The plans at the top are shared by the tests and
 * differ in what they do with the clips a, b and c. Most tests run withClipToggled on a plan,
 * often several times, and always hand it the plan as it was proposed too, since a second click
 * has to lead back to that. The later tests feed such plans to withoutIdleClips, which undoes
 * clicks that would change nothing.
 */
import { expect, test } from 'vitest'

import {
  type AgentBrief,
  type ForeseenResult,
  keepsOldClips,
  type Project,
  withOldClips,
} from '../../../foundation/api/index.ts'
import {
  choosableClips,
  untouchedClips,
  withClipToggled,
  withoutIdleClips,
} from './chosen-clips.ts'

/**
 * The height is 9 for all, so the width alone sets the shape: 16 is horizontal, and 5 is taken for
 * 9:16.
 */
const project = (projectId: string, width: number) => ({ projectId, width, height: 9 }) as Project
/**
 * Plans also name the ids gone, d and e, for which there is no project here.
 */
const PROJECTS = { a: project('a', 5), b: project('b', 16), c: project('c', 5) }

type Plan = Pick<AgentBrief, 'clips' | 'outputs' | 'format' | 'results' | 'joining'>
/**
 * It has no results, so a click that makes a clip anew isn't refused for want of them: that is let
 * through where the proposed plan changes some clip already.
 */
const SQUARE: Plan = {
  outputs: 1,
  format: { aspect: '1:1' },
  clips: [
    { projectId: 'a', becomes: 'changed', isAsLong: true },
    { projectId: 'b', becomes: 'kept' },
    { projectId: 'gone', becomes: 'replaced' },
    { projectId: 'c', becomes: 'kept' },
  ],
}
const SHORTER: Plan = { ...SQUARE, format: { aspect: '9:16' } }
/** Somebody has looked up what this clip would show. */
const KNOWN = { results: [], joining: [{ projectId: 'a', aspect: '9:16' } as ForeseenResult] }
/**
 * No clip is changed here, so one can only be made anew if its result is known. That is why the
 * entry for a has to be among the joining ones.
 */
const OTHERS: Plan = {
  ...KNOWN,
  outputs: 2,
  format: { aspect: '9:16' },
  clips: [
    { projectId: 'a', becomes: 'replaced' },
    { projectId: 'b', becomes: 'replaced' },
    { projectId: 'c', becomes: 'kept' },
  ],
}
const FEWER: Plan = {
  ...SQUARE,
  clips: [SQUARE.clips![0]!, { projectId: 'b', becomes: 'replaced' }],
}
/** One goes for a new one, one is to be square, and most are to be shorter. */
const MANY: Plan = {
  outputs: 4,
  format: { aspect: '9:16' },
  clips: [
    { projectId: 'gone', becomes: 'replaced' },
    { projectId: 'd', becomes: 'changed', aspect: '1:1' },
    { projectId: 'a', becomes: 'changed', lasting: '15 seconds' },
    { projectId: 'e', becomes: 'changed', lasting: '15 seconds' },
    { projectId: 'c', becomes: 'kept' },
    { becomes: 'new' },
  ],
}
const CUT: Plan = {
  ...SHORTER,
  clips: [
    { projectId: 'a', becomes: 'changed', cut: { parts: [], told: 'without the oven' } },
    { projectId: 'b', becomes: 'kept' },
  ],
}
const CUT_SHORT: Plan = {
  ...CUT,
  clips: [{ ...CUT.clips![0]!, lasting: '9 seconds' }, CUT.clips![1]!],
}
const BACK: Plan = {
  ...SQUARE,
  clips: [SQUARE.clips![0]!, { projectId: 'c', becomes: 'kept', isBack: true }],
}
/**
 * One clip in two shapes is two entries with the same project id, and each counts as an output.
 */
const BOTH: Plan = {
  ...SQUARE,
  outputs: 2,
  clips: [
    { projectId: 'a', becomes: 'changed', isBeside: true },
    { projectId: 'a', becomes: 'changed', aspect: '16:9', isBeside: true },
    { projectId: 'c', becomes: 'kept' },
  ],
}

// Each row has a plan, the clicks, the outputs after them and what becomes of the clips in order.
// A click with "out" asks for the clip to go, any other for it to be made anew. With SQUARE and
// the clicks b and a, b comes in and makes 1 - 0 + 1 = 2 outputs, then a, which was changed
// already, is kept again and leaves 2 - 1 + 0 = 1. With BOTH, c takes on two shapes at once, so 2
// becomes 4.
test.each([
  ['another one gets the same shape', SQUARE, ['b'], 2, 'changed changed replaced kept'],
  ['another one instead', SQUARE, ['b', 'a'], 1, 'kept changed replaced kept'],
  ['the only one out, and another one in', SQUARE, ['a', 'b'], 1, 'kept changed replaced kept'],
  ['none is left but what only goes', FEWER, ['a'], 0, 'kept replaced'],
  ['back as it was proposed', OTHERS, ['a out', 'a out'], 2, 'replaced replaced kept'],
  [
    'one that was to go stays, and no new one goes for it',
    OTHERS,
    ['a out'],
    2,
    'kept replaced kept',
  ],
  ['one that was to go is made anew', OTHERS, ['a'], 3, 'changed replaced kept'],
  [
    'one more goes, and nothing new comes for it',
    OTHERS,
    ['c out'],
    2,
    'replaced replaced replaced',
  ],
  ['one goes where others change', SQUARE, ['b out'], 1, 'changed replaced replaced kept'],
  ['one that was to change goes', SQUARE, ['a out', 'c'], 1, 'replaced kept replaced changed'],
  [
    'one that was taken out is made anew after all',
    SQUARE,
    ['a out', 'a'],
    1,
    'changed kept replaced kept',
  ],
  ['another one gets both shapes', BOTH, ['c'], 4, 'changed changed changed changed'],
  ['two versions of one clip go by one click', BOTH, ['c', 'a'], 2, 'kept changed changed'],
  ['one that was only to go stays, and costs nothing', FEWER, ['b out'], 1, 'changed kept'],
])('%s', (_, original, clicks, outputs, ends) => {
  const plan = clicks.reduce<Plan | undefined>((chosen, click) => {
    const [id = '', isOut] = click.split(' ')
    // A refused click gives undefined, which is passed through the rest of the clicks and fails
    // the checks below.
    return chosen && withClipToggled(chosen, id, original, PROJECTS, isOut ? 'replaced' : 'changed')
  }, original)
  expect(plan?.outputs).toBe(outputs)
  expect(plan?.clips?.map(({ becomes }) => becomes).join(' ')).toBe(ends)
})

test('a clip that joins a plan is as long as it was, however short others get, and nothing new comes for it', () => {
  const { clips, outputs } = withClipToggled(MANY, 'c', MANY, PROJECTS)!
  // The four outputs are d, a, e and the new clip, and c is the fifth.
  expect(outputs).toBe(5)
  expect(clips!.filter(({ becomes }) => becomes === 'new')).toHaveLength(1)
  expect(clips!.find(({ projectId }) => projectId === 'c')).toMatchObject({
    becomes: 'changed',
    isAsLong: true,
    aspect: '9:16',
  })
})

test('a clip that only gets another length keeps its own shape', () => {
  const shapeAfter = (plan: Plan) => withClipToggled(plan, 'b', plan, PROJECTS)!.clips![1]!.aspect
  // No aspect of its own means that the clip gets the shape of the plan, here 1:1. In SHORTER the
  // plan's 9:16 is not b's shape, so its own has to be written down.
  expect([shapeAfter(SHORTER), shapeAfter(SQUARE)]).toEqual(['16:9', undefined])
})

const MIXED: Plan = {
  ...SQUARE,
  outputs: 2,
  clips: [
    { projectId: 'a', becomes: 'changed' },
    { projectId: 'b', becomes: 'changed', isBeside: true },
    { projectId: 'c', becomes: 'kept' },
  ],
}
const ALSO_WIDE: Plan = {
  ...SQUARE,
  outputs: 1,
  clips: [
    { projectId: 'a', becomes: 'changed', aspect: '16:9', isBeside: true },
    { projectId: 'b', becomes: 'kept' },
  ],
}
// A string clicks a clip, and a boolean chooses whether old clips stay beside the new ones. The
// last column has the ids whose old clips stay. With SQUARE, true sets a's old clip to stay, which
// differs from what was proposed, so b follows that choice when it comes in.
test.each<[string, Plan, (string | boolean)[], string]>([
  ['what comes in and is wide already is made anew in its place', ALSO_WIDE, ['b'], 'a'],
  ['all old ones stay', MIXED, [true], 'ab'],
  ['those stay of which it was proposed', MIXED, [true, false], 'b'],
  ['what comes back is as it was proposed', MIXED, ['a', 'a'], 'b'],
  ['what comes in keeps its old one, too', SQUARE, [true, 'b'], 'ab'],
  ['none stays', BOTH, [false, 'c'], ''],
])('%s', (_, original, choices, staying) => {
  const { clips } = choices.reduce<Plan>(
    (plan, choice) =>
      typeof choice === 'string'
        ? withClipToggled(plan, choice, original, PROJECTS)!
        : withOldClips(plan, choice, original),
    original,
  )
  expect(clips!.flatMap((clip) => (clip.isBeside ? clip.projectId : [])).join('')).toBe(staying)
  // Some that stay and some that don't count as false: in these rows it is true just where both a
  // and b stay.
  expect(keepsOldClips({ clips })).toBe(staying === 'ab')
})

test.each([CUT, CUT_SHORT])('what is cut out of a clip is cut out of no other one', (plan) => {
  // Equality is wanted, not a mere match, so that a cut or a lasting taken over from a would fail.
  expect(withClipToggled(plan, 'b', plan, PROJECTS)!.clips![1]).toEqual({
    projectId: 'b',
    becomes: 'changed',
    isAsLong: true,
    aspect: '16:9',
  })
})

test('a plan tells how long those clips will be that it makes, and of no others', () => {
  const [short, alsoShort] = [
    { projectId: 'a', aspect: '9:16' },
    { projectId: 'b', aspect: '16:9' },
  ] as ForeseenResult[]
  const plan: Plan = { ...SHORTER, results: [short!], joining: [alsoShort!] }
  const both = withClipToggled(plan, 'b', plan, PROJECTS)!
  // The click moves b's entry from the joining ones to the results, and taking a out moves that
  // the other way.
  expect(both.results).toEqual([short, alsoShort])
  const other = withClipToggled(both, 'a', plan, PROJECTS)!
  expect(other.results).toEqual([alsoShort])
  // What comes in again is added at the end, so the order is now b before a, unlike that of the
  // clips.
  expect(withClipToggled(other, 'a', plan, PROJECTS)!.results).toEqual([alsoShort, short])
})

test('a clip of which nobody has found what it would show joins no change', () => {
  const plan: Plan = { ...SHORTER, results: [{ projectId: 'a' } as ForeseenResult], joining: [] }
  // The plan has results, yet none for b in either list, so the click is refused. Taking a out
  // needs no result and still works.
  expect(withClipToggled(plan, 'b', plan, PROJECTS)).toBeUndefined()
  expect(withClipToggled(plan, 'a', plan, PROJECTS)?.outputs).toBe(0)
})

test('a clip that comes back does so after all when it leaves the change again', () => {
  const joined = withClipToggled(BACK, 'c', BACK, PROJECTS)!
  expect(joined.clips!.map(({ becomes }) => becomes)).toEqual(['changed', 'changed'])
  // The proposed entry itself is put back, and with it the isBack that a newly built one would
  // lack.
  expect(withClipToggled(joined, 'c', BACK, PROJECTS)).toEqual(BACK)
})

const KEPT = { projectId: 'a', becomes: 'kept' } as const
// The last two columns are the ids listed to choose from and those left alone. SQUARE names gone
// as well, which is in neither because it has no project.
test.each<[string, Plan, string, string]>([
  ['adds clips', { ...SQUARE, clips: [KEPT, { becomes: 'new' }] }, '', 'a'],
  ['brings one back', { ...SQUARE, clips: [KEPT, BACK.clips![1]!, { becomes: 'new' }] }, 'c', 'a'],
  ['changes some', SQUARE, 'abc', ''],
  ['makes one in two shapes', BOTH, 'ac', ''],
  ['does nothing', { ...SQUARE, outputs: 0, clips: [KEPT] }, 'a', ''],
  ['does nothing but with one', { ...SQUARE, clips: [SQUARE.clips![0]!] }, '', ''],
])('a plan that %s lists some of the finished clips, and leaves others alone', (...row) => {
  const [, plan, listed, untouched] = row
  const idsOf = (projects: Project[]) => projects.map(({ projectId }) => projectId).join('')
  expect([choosableClips, untouchedClips].map((of) => idsOf(of(plan, PROJECTS)))).toEqual([
    listed,
    untouched,
  ])
})

test('of a plan that leaves all clips alone, one goes or is made anew by a click, and stays by another', () => {
  const plan: Plan = { ...SQUARE, ...KNOWN, clips: [KEPT, { becomes: 'new' }] }
  const toggled = (from: Plan, change: 'changed' | 'replaced') =>
    withClipToggled(from, 'a', plan, PROJECTS, change)!
  const without = toggled(plan, 'replaced')
  expect(without).toMatchObject({
    outputs: 1,
    clips: [{ becomes: 'replaced' }, { becomes: 'new' }],
  })
  const anew = toggled(plan, 'changed')
  expect(anew).toMatchObject({ outputs: 2, clips: [{ aspect: '9:16', isAsLong: true }, {}] })
  // Results and joining have to be as before, too: a's entry went over to the results when it was
  // made anew, and goes back by the second click.
  expect([toggled(without, 'replaced'), toggled(anew, 'changed')]).toEqual([plan, plan])
  // A new film may still be listened to, and the run of that alone would show something else.
  const unheard = { ...plan, results: undefined, joining: undefined }
  // Without results nobody knows what a would show, and this plan has no other change that would
  // let it through. A clip that only goes needs no such knowledge.
  expect(withClipToggled(unheard, 'a', unheard, PROJECTS)).toBeUndefined()
  expect(withClipToggled(unheard, 'a', unheard, PROJECTS, 'replaced')).toBeDefined()
})

test('a clip that was clicked in and is as it was counts for nothing, until something of it is chosen', () => {
  const [seconds, sentences] = [10, [{ text: 'So.', startMs: 0, endMs: 10_000 }]]
  const projects = { a: { ...PROJECTS.a, height: 9, width: 5, durationMs: seconds * 1_000 } }
  // Without changes this is just what the finished clip is: the same shape, ten seconds long, and
  // said in full.
  const told = (changes: Partial<ForeseenResult>) =>
    ({
      projectId: 'a',
      aspect: '9:16',
      parts: [{ mediaId: 'film', startMs: 0, endMs: seconds * 1_000 }],
      story: { sentences: sentences.map((each) => ({ ...each, isSaid: true, wasSaid: true })) },
      ...changes,
    }) as ForeseenResult
  const plan: Plan = {
    ...SQUARE,
    clips: [KEPT, { becomes: 'new' }],
    results: [],
    joining: [told({})],
  }
  const clicked = withClipToggled(plan, 'a', plan, projects)!
  // The click had raised the outputs from 1 to 2, and undoing it gives back that one as well.
  expect([clicked.outputs, withoutIdleClips(clicked, plan, projects)]).toEqual([2, plan])
  const wide = { ...clicked, results: [told({ aspect: '16:9' })] }
  // The same object comes back where nothing is idle, so toBe holds and not only equality.
  expect(withoutIdleClips(wide, plan, projects)).toBe(wide)
  // What its story is called there is no change: it has the name that its owner gives it.
  const called = { ...clicked, results: [told({ title: 'New', isNamed: true })] }
  // An old clip that is to stay beside it makes no difference either. Only a match is asked for,
  // as the entry that goes back to the joining ones still has its new title.
  expect(withoutIdleClips(withOldClips(called, true), plan, projects)).toMatchObject(plan)
  // The same story may be wanted in another look.
  const dressed = { ...clicked, level: 'advanced' as const }
  expect(withoutIdleClips(dressed, plan, projects)).toBe(dressed)
})

test('a clip from before that was to be made anew comes back as it was by a click', () => {
  const projects = { ...PROJECTS, a: { ...PROJECTS.a, isEarlier: true } }
  // The proposed entry is changed, so it can't be put back as it was, and a kept one is built for
  // it. Only a project from before gets isBack there.
  const [back] = withClipToggled(SQUARE, 'a', SQUARE, projects)!.clips!
  expect(back).toMatchObject({ becomes: 'kept', isBack: true })
  const [stays] = withClipToggled(SQUARE, 'a', SQUARE, PROJECTS)!.clips!
  expect(stays!.isBack).toBeUndefined()
})
