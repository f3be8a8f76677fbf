/*
 * Runs missingTold on one made-up talk of four ten-second stories. Planned moments and clips from
 * before are built from the same slots, so a story's index fixes both the time range and the words
 * heard in it. The helper told fills in an order and an empty outcome, and each row of the two
 * tables overrides what it needs. The first table expects silence, the second exactly one remark.
 */
import { expect, test } from 'vitest'

import type { HeardVideo } from '../../media/heard-video.ts'
import type { StoredMedia } from '../../media/media-record.ts'
import { timedWordsOf } from '../../media/speech.ts'
import type { Brief } from '../brief.ts'
import type { Moment } from '../clips/moment.ts'
import type { Taken } from '../record/taken.ts'
import { missingTold, type Outcome } from './missing-told.ts'

const STORIES = [
  'The kebab doctor gave me chips at four in the morning.',
  'Samira had a freezer full of lasagne.',
  'My dog has a passport with a picture.',
  'The roof blew off and landed on the school.',
]
const STORY_MS = 10_000
const source = {
  mediaId: 'talk',
  fileName: 'talk.mp4',
  durationMs: STORIES.length * STORY_MS,
} as StoredMedia
/**
 * Speech begins half a second into its slot, so story 2 starts at 20,500 ms, inside the 20,000 to
 * 30,000 ms that partOf(2) gives.
 */
const words = STORIES.flatMap((story, at) => timedWordsOf(story, at * STORY_MS + 500))
const TALK: HeardVideo = { source, hearing: { kind: 'heard', words } }
const partOf = (at: number) => ({ startMs: at * STORY_MS, endMs: (at + 1) * STORY_MS })
const planned = (at: number, topics?: string[]): Moment => {
  return { ...partOf(at), title: '', headline: '', score: 0, topicShare: 0, source, topics }
}
const clip = (at: number, topics?: string[]): Taken => {
  return { ...partOf(at), mediaId: 'talk', projectId: `clip-${at}`, topics }
}

const told = (
  request: string,
  outcome: Partial<Omit<Outcome, 'ordered'>>,
  brief: Partial<Brief> = {},
): string[] => {
  // The goal has to be other than EDIT, as missingTold returns early for that one.
  const ordered = { goal: 'CLIPS', outputs: 1, request, ...brief } as Brief
  // The outcome is spread last, so a row replaces the empty defaults.
  return missingTold({ ordered, named: {}, moments: [], taken: [], videos: [TALK], ...outcome })
}

// In the last row the order has 4 outputs but the message names 2; the smaller number counts, and
// two moments meet it.
test.each<[string, string, Partial<Omit<Outcome, 'ordered'>>, Partial<Brief>?]>([
  ['its clip says it', 'a clip about the kebab doctor', { moments: [planned(0)] }],
  [
    'its clip was found for it',
    'a clip about what she eats',
    { moments: [planned(0, ['what she eats'])] },
  ],
  [
    'a clip from before has it',
    '2 clips, one about the lasagne, one about the dog',
    { moments: [planned(2)], taken: [clip(1)], named: { wanted: ['the dog'], count: 1 } },
  ],
  [
    'as many come as the message names',
    '4 clips',
    { moments: [planned(0), planned(1)], named: { count: 2 } },
    { outputs: 4 },
  ],
])('nothing is said to be missing where %s', (_, request, outcome, brief) => {
  expect(told(request, outcome, brief)).toEqual([])
})

// The remark on the count comes only when no topic is missing. In the last row 3 are asked for and
// two moments come, hence "2 of 3".
test.each<[string, string[], string, Partial<Omit<Outcome, 'ordered'>>, Partial<Brief>?]>([
  [
    'one clip that was to show two things shows one',
    ['the roof'],
    'a clip about the dog and one about the roof',
    { moments: [planned(2)] },
  ],
  [
    'a message names what its plan has forgotten',
    ['the lasagne'],
    'a clip about the dog',
    { moments: [planned(2)], named: { wanted: ['the dog', 'the lasagne'] } },
  ],
  [
    'it is in a clip already',
    ['one of your clips', 'Samira'],
    'a clip about Samira',
    { moments: [planned(3)], taken: [clip(1)], named: { wanted: ['Samira'] } },
  ],
  [
    'fewer come than the message names',
    ['2 of 3'],
    '3 clips',
    { moments: [planned(0), planned(1)], named: { count: 3 } },
    { outputs: 3 },
  ],
])('it is told where %s', (_, parts, request, outcome, brief) => {
  // An empty default lets a row without any remark fail on the missing text; the last check rules
  // out a second remark.
  const [remark = '', ...others] = told(request, outcome, brief)
  for (const part of parts) expect(remark.toLowerCase()).toContain(part.toLowerCase())
  expect(others).toEqual([])
})
