import { expect, test } from 'vitest'

import type { ForeseenResult } from './brief.ts'
import { inShapes, withVersionsOf } from './clip-versions.ts'

test('a version is known by what was told, also where it was made of another version', () => {
  const parts = [{ mediaId: 'talk', startMs: 0, endMs: 9_000 }]
  const told: ForeseenResult = {
    id: '3',
    title: 'Goat',
    headline: '',
    score: null,
    aspect: '9:16',
    parts,
  }
  const [, wide] = inShapes([told], ['9:16', '16:9'])
  const [, square] = inShapes([wide!], ['16:9', '1:1'])
  expect(withVersionsOf([told], [wide!, square!])).toEqual([told, wide, square])
})
