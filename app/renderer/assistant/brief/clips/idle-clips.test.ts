import { expect, test } from 'vitest'

import type { Project } from '../../../foundation/api/index.ts'
import { withClipToggled, withoutIdleClips } from './chosen-clips.ts'

const PROJECTS = {
  a: { projectId: 'a', width: 5, height: 9 } as Project,
  b: { projectId: 'b', width: 16, height: 9 } as Project,
}

test.each([
  ['goes', {}, 'replaced'],
  ['stays, where its old one was to', { isBeside: true }, 'kept'],
])(
  'what would be just like another clip that stays comes no second time: its own %s',
  (_, old, end) => {
    const parts = [{ mediaId: 'talk', startMs: 0, endMs: 9_000 }]
    const shown = { title: '', headline: '', score: null, aspect: '9:16' as const, parts }
    const further = [
      { ...shown, projectId: 'a' },
      { ...shown, projectId: 'b', aspect: '16:9' as const },
    ]
    const plan = {
      outputs: 2,
      format: { aspect: '9:16' as const },
      clips: [
        { projectId: 'a', becomes: 'kept' as const },
        { projectId: 'b', becomes: 'changed' as const, ...old },
        { becomes: 'new' as const },
      ],
      results: [{ ...shown, projectId: 'b' }, shown],
      further,
    }
    const made = withoutIdleClips(plan, plan, PROJECTS)
    expect([made.outputs, made.clips?.map(({ becomes }) => becomes)]).toEqual([0, ['kept', end]])
    // Whoever goes on from there has all of it to choose.
    expect(made).toMatchObject({ results: [], joining: [{ projectId: 'b' }], others: [shown] })
    expect(withClipToggled(made, 'b', plan, PROJECTS)).toMatchObject({ outputs: 1 })
    // A version of it in another shape is left, and has that to choose.
    const square = { ...shown, aspect: '1:1' as const }
    const more = { ...plan, outputs: 3, results: [...plan.results, square] }
    const left = withoutIdleClips(more, plan, PROJECTS)
    expect(left.results).toEqual([square])
    expect(left).not.toHaveProperty('others')
    const gone = { ...plan, clips: plan.clips.slice(1) }
    expect(withoutIdleClips(gone, gone, PROJECTS).outputs).toBe(2)
  },
)
