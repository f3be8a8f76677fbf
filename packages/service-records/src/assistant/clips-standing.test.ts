import { expect, test } from 'vitest'

import { madeAfter, standingAfter, withStanding } from './clips-standing.ts'
import type { PlannedClip } from './planned-clip.ts'

const kept = (projectId: string) => ({ projectId, becomes: 'kept' as const })
const changed = (projectId: string) => ({ projectId, becomes: 'changed' as const })
const beside = (projectId: string) => ({ ...changed(projectId), isBeside: true })
const gone = (projectId: string) => ({ projectId, becomes: 'replaced' as const })
const NEW = { becomes: 'new' as const }
const JOINED = { becomes: 'joined' as const }
const PART = { mediaId: 'film', startMs: 0, endMs: 1 }
const SHOWN = { headline: '', score: null, aspect: '9:16' as const, parts: [PART] }

test.each([
  ['what comes for one that goes', [kept('ring'), gone('goat'), kept('hail')], 1, 'ring 1 hail'],
  [
    'one that comes beside what only goes',
    [{ ...gone('goat'), isOut: true }, kept('hail')],
    1,
    'hail 1',
  ],
  [
    'what is put together beside one for another',
    [gone('goat'), kept('hail'), JOINED, NEW],
    2,
    '2 hail 1',
  ],
  ['what is put together for another', [gone('goat'), kept('hail'), JOINED], 1, '1 hail'],
  ['a further one', [changed('ring'), kept('goat')], 2, '1 goat 2'],
  ['a new one that comes first', [NEW, kept('ring'), changed('goat')], 2, '1 ring 2'],
  ['new ones around a changed one', [NEW, changed('ring'), NEW], 3, '1 2 3'],
  ['a version beside the old one', [beside('ring'), kept('goat')], 2, 'ring goat 1 2'],
  ['the same before a new one', [beside('ring'), kept('goat'), NEW], 2, 'ring goat 1 2'],
  [
    'a version where somebody has put it',
    [{ ...beside('ring'), place: 0 }, kept('goat')],
    2,
    '1 ring goat 2',
  ],
  ['the same, though one goes', [beside('ring'), NEW, gone('goat')], 2, 'ring 1 2'],
])('%s stands where the plan has it', (_what, clips, count, standing) => {
  const results = Array.from({ length: count }, (_, at) => `${at + 1}`)
  expect(madeAfter(clips, results).join(' ')).toBe(standing)
})

test.each([
  ['is made again', [{ ...kept('ring'), place: 1 }, kept('goat'), NEW]],
  ['is named twice', [{ ...kept('ring'), place: 1 }, { ...kept('ring'), place: 0 }, kept('goat')]],
  ['has two places', [kept('ring'), kept('goat'), { ...beside('goat'), place: 1 }]],
])('a clip that %s stands in one place alone', (_what, clips) => {
  expect(madeAfter(clips, ['ring']).toSorted()).toEqual(['goat', 'ring'])
})

test('one that stays after all has the place that it had, whatever the order is now', () => {
  const clips = [kept('ring'), gone('goat'), kept('hail')]
  const plan = withStanding({ clips, outputs: 1 }, [0, 'hail', 'ring'])
  const spared = plan.clips.map((each) =>
    each.projectId === 'goat' ? { ...each, becomes: 'kept' as const } : each,
  )
  expect(standingAfter({ ...plan, clips: spared })).toEqual([0, 'goat', 'hail', 'ring'])
})

test.each([
  ['new ones among finished ones', [kept('ring'), NEW, changed('goat')], 3],
  ['one that comes for another', [kept('ring'), gone('goat'), kept('hail')], 1],
  ['two that come for others', [gone('ring'), kept('goat'), gone('hail')], 3],
  ['versions beside the old ones', [beside('ring'), kept('goat'), beside('hail'), NEW], 3],
  ['more than are named', [kept('ring'), changed('goat')], 4],
])(
  'a plan leaves all clips in any order that is chosen: %s',
  (_what, clips: PlannedClip[], outputs) => {
    const made = clips.filter(({ becomes }) => becomes === 'changed' || becomes === 'new')
    const results = Array.from({ length: outputs }, (_, at) => ({
      ...SHOWN,
      title: `${at}`,
      projectId: made[at]?.projectId,
    }))
    const before = standingAfter({ clips, outputs })
    for (const chosen of [before, before.toReversed(), [...before.slice(1), before[0]!]]) {
      const plan = withStanding({ clips, outputs, results }, chosen)
      const told = plan.results.map(({ title }) => Number(title))
      const after = standingAfter(plan).map((each) =>
        typeof each === 'number' ? told[each] : each,
      )
      expect(after).toEqual(chosen)
      const goingIn = (all: PlannedClip[]) => all.filter(({ becomes }) => becomes === 'replaced')
      expect(goingIn(plan.clips)).toHaveLength(goingIn(clips).length)
    }
  },
)
