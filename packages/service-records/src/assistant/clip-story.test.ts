import { expect, test } from 'vitest'

import { type ClipStory, clipSaying } from './clip-story.ts'

const STORY: ClipStory = {
  sentences: ['The roof blew off.', 'It was March.', 'Nobody slept.', 'They sent it back.'].map(
    (text, at) => ({ text, startMs: at * 4_000, endMs: at * 4_000 + 3_800, isSaid: at < 3 }),
  ),
  skipped: [{ startMs: 5_000, endMs: 6_000 }],
  titles: [
    { text: 'The roof blew off', sentence: 0 },
    { text: 'They sent it back', sentence: 3 },
    { text: 'Nobody slept', sentence: 2 },
  ],
}
const CLIP = {
  title: 'The roof blew off',
  headline: 'The roof blew off',
  parts: [{ mediaId: 'talk', startMs: 0, endMs: 11_800 }],
  story: STORY,
}

test.each([
  ['neighbours are one part, without what no clip shows', [0, 1], '0-5 6-7.8', 'The roof blew off'],
  ['what is left out parts them', [0, 2, 3], '0-3.8 |8-15.8', 'The roof blew off'],
  ['it is called by what is said in it', [1, 2], '4-5 6-11.8', 'Nobody slept'],
  ['the best name of those that are left', [3, 2], '8-15.8', 'They sent it back'],
])('a clip of some sentences: %s', (_, places, shown, title) => {
  const clip = clipSaying(CLIP, places)!
  const told = clip.parts.map(
    (part) => `${'isCut' in part ? '|' : ''}${part.startMs / 1_000}-${part.endMs / 1_000}`,
  )
  expect([told.join(' '), clip.title, clip.headline]).toEqual([shown, title, title])
})

test('a clip that says what it did is the same, and none says nothing', () => {
  expect(clipSaying(CLIP, [0, 1, 2])).toBe(CLIP)
  expect([clipSaying(CLIP, []), clipSaying(CLIP, [9])]).toEqual([undefined, undefined])
})

test('a clip that somebody has given a title keeps it, whatever is said over its first seconds', () => {
  const named = { ...CLIP, title: 'Storm', isNamed: true as const }
  expect(clipSaying(named, [1, 2])).toMatchObject({ title: 'Storm', headline: 'Nobody slept' })
  const shown = { ...named, headline: 'Storm' }
  expect(clipSaying(shown, [1, 2])).toMatchObject({ title: 'Storm', headline: 'Storm' })
  // Also one of those that were offered for it
  const offered = { ...CLIP, isNamed: true as const }
  expect(clipSaying(offered, [1, 2])).toMatchObject({ headline: CLIP.title })
})
