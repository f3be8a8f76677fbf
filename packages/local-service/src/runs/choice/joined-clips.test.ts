import { expect, test } from 'vitest'

import type { HeardVideo } from '../../media/heard-video.ts'
import { timedWordsOf } from '../../media/speech.ts'
import type { Brief, JoinedClip } from '../brief.ts'
import { shownMsOf } from '../clips/moment.ts'
import { filmFor } from '../film/run-film.ts'
import { momentsFor } from './moments.ts'

const STORIES = [
  [
    'My dog has a passport.',
    'They made him sit still for the picture on a little red chair that somebody had borrowed from the school next door, and he hated every single second of it until my wife came in with a sausage and a blanket.',
  ],
  [
    'Our roof blew off in March and landed on the school.',
    'The children painted it green and yellow, with a sun on the chimney.',
    'They sent it back with a drawing of a cow on it.',
  ],
]
const STORY_MS = 40_000
const words = STORIES.flatMap((story, at) => timedWordsOf(story.join(' '), at * STORY_MS + 500))
const source = { mediaId: 'talk', fileName: 'Talk.mp4', durationMs: STORIES.length * STORY_MS }
const TALK = { source, hearing: { kind: 'heard', words } } as HeardVideo
const JOINS = STORIES.map(([title = ''], at): JoinedClip => {
  const said = words.filter(({ start }) => Math.floor(start / STORY_MS) === at)
  return { title, parts: [{ mediaId: 'talk', startMs: said[0]!.start, endMs: said.at(-1)!.end }] }
})

test.each([
  ['about 13 seconds', false],
  ['about 15 seconds', true],
])('whether what is put together is too short for %s goes by all of it: %s', (lasting, isShort) => {
  const clips = [{ becomes: 'joined', joins: JOINS, lasting }]
  const plan = { goal: 'CLIPS', request: '1 clip', outputs: 1, media: ['talk'], clips }
  const brief = { ...plan, format: { aspect: '9:16' } } as unknown as Brief
  const [clip] = momentsFor(brief, filmFor(brief, [TALK]))
  // Its first story has a short sentence, and a long one that fits in neither.
  expect(Math.round(shownMsOf(clip!) / 1_000)).toBe(10)
  expect(clip!.isShort).toBe(isShort)
})
