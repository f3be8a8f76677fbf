import type { KnownStory, Shape } from '@kavrix/request-reader'
import { expect, test } from 'vitest'

import { withVersionsBeside } from './versions-beside.ts'

const storyOf = (...there: Shape[]): { known: KnownStory } => ({
  known: { there, planned: there, gone: [], said: '' },
})

test.each<[string, Shape[][], Shape[][], Shape[][]]>([
  [
    'square goat too',
    [['upright', 'wide'], ['upright']],
    [['square'], ['upright']],
    [['upright', 'wide', 'square'], ['upright']],
  ],
  [
    'the organ and the letter wide too',
    [['upright'], ['upright']],
    [['wide'], ['upright', 'wide']],
    [
      ['upright', 'wide'],
      ['upright', 'wide'],
    ],
  ],
  ['the goat wide too', [['upright'], ['wide']], [['wide'], ['wide']], [['wide'], ['wide']]],
  [
    'the goat also wide, also square',
    [['upright']],
    [['upright', 'wide', 'square']],
    [['upright', 'wide', 'square']],
  ],
  ['the goat in square', [['upright', 'wide']], [['square']], [['square']]],
])('%j, where %j are there and %j were to be, leaves %j', (text, there, read, left) => {
  const stories = read.map((shapes) => ({ shapes, extent: 'same' as const }))
  const known = there.map((shapes) => storyOf(...shapes))
  const after = withVersionsBeside({ stories, added: 0, others: [] }, text, known)
  expect(after.stories.map(({ shapes }) => shapes)).toEqual(left)
})
