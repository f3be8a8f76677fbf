/*
 * Runs withNames over three stories without a clip and checks the first topic that each story gets
 * from a message. Readings are built by hand from a text and its wanted words, so no reader of
 * requests takes part. A stub in place of kindsOf scores the stories, which decides who gets a
 * name meant for all.
 */
import type { Outcome } from '@kavrix/request-reader'
import { expect, test } from 'vitest'

import type { MarkedPassage, Reading } from '../../../../requests/index.ts'
import { finishedClips } from '../../testing/finished-clips.ts'
import { untold } from '../there/planned.ts'
import type { Story } from '../there/stories-known.ts'
import { withNames } from './new-stories.ts'

const { facts: FACTS } = finishedClips({})

const storyOf = (said: string, startMs: number): Story => ({
  clips: [],
  former: [],
  planned: [],
  isHeard: true,
  whole: { ...untold(), mediaId: 'talk', startMs },
  known: { there: [], planned: [], gone: [], said },
})
/**
 * The start times tell the stories apart: useful gives -1 to the one that starts at 1, which is
 * why the roof stays without "practical advice".
 */
const STORIES = [
  storyOf('Clean the magnet of your toaster', 0),
  storyOf('We painted the roof', 1),
  storyOf('Put a rubber band on the screw', 2),
]
const ALL: Outcome = {
  stories: STORIES.map(() => ({ shapes: ['upright'], extent: 'same', likelihood: 1 })),
  added: 0,
}
/** The roof is of no use to anybody. */
const useful = (parts: { startMs: number }[]): Float32Array =>
  new Float32Array([0, 0, 0, parts[0]!.startMs === 1 ? -1 : 1])

test.each([
  [
    '3 clips, practical advice',
    ['practical advice'],
    ['practical advice', undefined, 'practical advice'],
  ],
  [
    '3 clips, funny or touching ones',
    ['funny', 'touching ones'],
    Array(3).fill('funny or touching ones'),
  ],
  ['The roof isnt that funny, make others', [], Array(3).fill('funny ones')],
  ['The roof is not so sad, make others', [], Array(3).fill(undefined)],
  ['3 clips, one with the toaster', ['the toaster'], ['the toaster', undefined, undefined]],
])('of “%s”, each clip is told to be about what it tells of that', (text, wanted, topics) => {
  // Starts have to be true offsets, as together measures gaps with them: "funny" ends at 14 and
  // "touching ones" starts at 18, near enough to be one phrase.
  const passages = wanted.map(
    (words) => ({ mark: 'wanted', text: words, start: text.indexOf(words) }) as MarkedPassage,
  )
  const said = { text, passages } as Reading
  const { stories } = withNames(said, ALL, STORIES, { ...FACTS, kindsOf: useful })
  expect(stories.map(({ whole }) => whole!.topics?.[0])).toEqual(topics)
})
