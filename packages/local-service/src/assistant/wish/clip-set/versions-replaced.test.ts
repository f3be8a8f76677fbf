/*
 * Checks when exchanging a story that is there in two shapes takes both versions out and brings
 * the new clip in both shapes, and when only the planned one goes.
 */
import { expect, test } from 'vitest'

import { BAKERS, finishedClips } from '../testing/finished-clips.ts'
import { withVersionsReplaced } from './versions-replaced.ts'

const { made, facts } = finishedClips({
  ...BAKERS,
  wide: BAKERS.roof,
  van: ['The van broke down in the snow.', 'We sold bread out of it for a week.'],
})
const results = { ...made.results!, shapes: ['9:16', '9:16', '16:9', '9:16'] as const }
const there = { ...made, results: { ...results, shapes: [...results.shapes] } }

test.each([
  ['the oven instead of the roof', ['roof', 'wide'], ['9:16', '16:9']],
  ['the goat can go. replace the roof with the oven', ['roof', 'wide'], ['9:16', '16:9']],
  ['the oven instead of the upright roof', ['roof'], ['9:16']],
  ['swap the second one for the oven', ['roof'], ['9:16']],
  ['the roof can go, and one more about the oven', ['roof'], ['9:16']],
])('of a story that is there in two shapes, %j replaces %j', (text, gone, shapes) => {
  // The plan starts with only the upright roof replaced, so where the wide one goes too,
  // `withVersionsReplaced` has added it.
  const clips = there.made!.map((projectId) => ({
    projectId,
    becomes: projectId === 'roof' ? ('replaced' as const) : ('kept' as const),
  }))
  const plan = { ...there, isDone: undefined, clips: [...clips, { becomes: 'new' as const }] }
  const next = withVersionsReplaced(there, plan, text, facts).clips!
  expect(
    next.flatMap((each) => (each.becomes === 'replaced' ? (each.projectId ?? []) : [])),
  ).toEqual(gone)
  // A new clip that was left as planned has no aspect and counts as 9:16; a widened exchange gives
  // 9:16 to the first and 16:9 to the one beside it.
  const news = next.filter(({ becomes }) => becomes === 'new')
  expect(news.map(({ aspect = '9:16' }) => aspect)).toEqual(shapes)
})
