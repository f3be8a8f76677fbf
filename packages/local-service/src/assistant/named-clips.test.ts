import { expect, test } from 'vitest'

import { calledBy } from './named-clips.ts'
import type { Facts } from './wish.ts'

test('a clip that somebody misses is found by what is said in it', () => {
  const said = { letter: 'The letter came late.', tandem: 'Then our tandem broke in the rain.' }
  const titles = ['It came late', 'In the rain']
  const facts = {
    resultsOf: (projectIds: string[]) => ({ projectIds, titles, shapes: [] }),
    saidIn: (id: string) => said[id as keyof typeof said],
  } as unknown as Facts
  expect(calledBy('the tandem', Object.keys(said), facts)).toEqual(['tandem'])
  expect(calledBy('the dog', Object.keys(said), facts)).toEqual([])
})
