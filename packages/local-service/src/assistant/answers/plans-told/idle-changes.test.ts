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
    'pea changed',
  ],
  ['all', [changed('pea')], ['pea'], 'pea changed'],
  ['none', [changed('pea')], ['another'], 'pea changed'],
] satisfies [string, PlannedClip[], (string | undefined)[], string][])(
  'a plan changes no clip that would come out as it is: %s',
  (_, clips, there, told) => {
    const results = clips.map((clip: PlannedClip) => shown(clip.projectId, clip.aspect))
    const plan = withoutIdleChanges(planOf(clips, results), there)
    const ends = plan.clips!.map(({ projectId, becomes }) => [projectId, becomes].filter(Boolean))
    expect(ends.map((end) => end.join(' ')).join(', ')).toBe(told)
    expect(plan.results).toHaveLength(plan.outputs)
    expect([plan.results, plan.joining ?? []].flat().length).toBeGreaterThanOrEqual(ends.length)
  },
)
