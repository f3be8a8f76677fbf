/*
 * Checks that withoutIdleChanges drops the making of clips that are there already. Each case gives
 * the planned clips, what is already there for each clip to be made, and the expected ends as
 * text. The results must shrink along with the outputs, and no finished clip may get lost on the
 * way.
 */
import type { Aspect, ForeseenResult } from '@kavrix/service-records'
import { expect, test } from 'vitest'

import type { Brief, PlannedClip } from '../../../runs/brief.ts'
import { withoutIdleChanges } from './idle-changes.ts'

const shown = (projectId?: string, aspect: Aspect = '9:16'): ForeseenResult => {
  const parts = [{ mediaId: 'talk', startMs: 0, endMs: 9_000 }]
  return { title: projectId ?? 'new', headline: '', score: null, aspect, parts, projectId }
}
const changed = (projectId: string, aspect?: '1:1'): PlannedClip => {
  return { projectId, becomes: 'changed', aspect, lasting: 'about 15 seconds' }
}
/**
 * The function returns the plan untouched when the idle clips are as many as the outputs, so this
 * count has to match the results.
 */
const planOf = (clips: PlannedClip[], results: ForeseenResult[]) =>
  ({
    clips,
    results,
    outputs: results.length,
    format: { aspect: '9:16' },
    media: ['talk'],
  }) as Brief

test.each([
  [
    'one of two',
    [changed('pea'), changed('judge')],
    [undefined, 'judge'],
    'pea changed, judge kept',
  ],
  [
    'one beside a new clip',
    [changed('pea'), { becomes: 'new' }],
    ['pea', undefined],
    'pea kept, new',
  ],
  [
    'one of two versions',
    [changed('pea'), changed('pea', '1:1')],
    ['pea', undefined],
    'pea changed beside',
  ],
  ['all', [changed('pea')], ['pea'], 'pea changed'],
  ['none', [changed('pea')], ['another'], 'pea changed'],
  [
    'a new one that is there',
    [{ projectId: 'pea', becomes: 'kept' }, { becomes: 'new' }, { becomes: 'new' }],
    ['pea', undefined],
    'pea kept, new',
  ],
  [
    'one that comes out as another one',
    [{ projectId: 'pea', becomes: 'kept' }, changed('judge'), { becomes: 'new' }],
    ['pea', undefined],
    'pea kept, judge replaced, new',
  ],
  [
    'one that comes out as another one, beside the old one',
    [
      { projectId: 'pea', becomes: 'kept' },
      { ...changed('judge'), isBeside: true },
      { becomes: 'new' },
    ],
    ['pea', undefined],
    'pea kept, judge kept, new',
  ],
] satisfies [string, PlannedClip[], (string | undefined)[], string][])(
  'a plan makes no clip that is there already: %s',
  (_, clips, there, told) => {
    // Results and `there` go by the position among the clips to be made, not among all clips. With
    // “pea” kept, “judge” changed and one new, index 0 is “judge”: finding “pea” there means that
    // it would come out as a clip that stays, so “judge” is replaced.
    const made = clips.filter(({ becomes }: PlannedClip) => becomes !== 'kept')
    const results = made.map((clip: PlannedClip) => shown(clip.projectId, clip.aspect))
    const plan = withoutIdleChanges(planOf(clips, results), there)
    const ends = plan.clips!.map(({ projectId, becomes, isBeside }) =>
      [projectId, becomes, isBeside && 'beside'].filter(Boolean),
    )
    expect(ends.map((end) => end.join(' ')).join(', ')).toBe(told)
    expect(plan.results).toHaveLength(plan.outputs)
    // A finished clip whose remaking was dropped moves from results to joining, unless another
    // version of it is still made. Both lists together must therefore name each one that was to be
    // changed.
    const own = [...plan.results!, ...(plan.joining ?? [])].map(({ projectId }) => projectId)
    const finished = made.flatMap(({ projectId }: PlannedClip) => projectId ?? [])
    expect(own).toEqual(expect.arrayContaining(finished))
  },
)
