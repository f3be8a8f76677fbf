import { expect, test } from 'vitest'

import { converse } from '../../../judged/converse.ts'

test.each([
  [
    ['3 clips', 'start', 'others', 'no wait, the other two have to stay! only the sea goes'],
    [],
    ['result-2'],
  ],
  [
    [
      '3 clips',
      'start',
      'the first one 15 seconds, and replace the second one',
      'No new clips, please. Just the first one, and leave the rest.',
    ],
    ['result-0'],
    [],
  ],
])('%j changes %j and replaces %j', (texts, changed, replaced) => {
  const { brief } = converse(texts)
  const thatAre = (end: string) =>
    brief?.clips?.flatMap(({ projectId, becomes }) => (becomes === end ? projectId : []))
  expect([thatAre('changed'), thatAre('replaced')]).toEqual([changed, replaced])
})
