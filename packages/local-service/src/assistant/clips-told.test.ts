import { expect, test } from 'vitest'

import type { Brief, PlannedClip } from '../runs/brief.ts'
import { clipsTold } from './clips-told.ts'
import type { Results } from './wish.ts'

const briefOf = (aspect: '9:16' | '16:9', clips?: PlannedClip[]): Brief => ({
  goal: 'CLIPS',
  request: '2 clips',
  format: { aspect },
  outputs: 2,
  language: 'en',
  platforms: [],
  media: [],
  baseProject: null,
  tier: 'standard',
  level: 'basic',
  clips,
})

test('a plan tells which clips come beside those that are there, and which in their place', () => {
  const results: Results = {
    projectIds: ['a', 'b'],
    titles: ['Bread', 'Salt'],
    shapes: ['9:16', '9:16'],
  }
  const told = ([one, other]: boolean[]): string | undefined =>
    clipsTold(
      briefOf('16:9', [
        { projectId: 'a', becomes: 'changed', isAsLong: true, isBeside: one },
        { projectId: 'b', becomes: 'changed', isAsLong: true, isBeside: other },
      ]),
      briefOf('9:16'),
      { request: '2 clips', links: [], results },
    )
  expect([told([true, false]), told([false, false])]).toEqual([
    '“Bread”, horizontal, beside the one that you have; “Salt”, horizontal, in place of the one that you have',
    'both clips, horizontal, in place of those that you have',
  ])
})
