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
    'They made him sit still for the picture.',
    'He hated every second of it.',
  ],
  [
    'Our roof blew off in March.',
    'It landed on the school.',
    'They sent it back with a drawing on it.',
  ],
]
const STORY_MS = 14_000
const words = STORIES.flatMap((story, at) => timedWordsOf(story.join(' '), at * STORY_MS + 500))
const source = { mediaId: 'talk', fileName: 'Talk.mp4', durationMs: STORIES.length * STORY_MS }
const TALK = { source, hearing: { kind: 'heard', words } } as HeardVideo
const JOINS = STORIES.map(([title = ''], at): JoinedClip => {
  const startMs = at * STORY_MS
  return { title, parts: [{ mediaId: 'talk', startMs, endMs: startMs + STORY_MS - 1_000 }] }
})

test.each([[5], [9]])(
  'in %s seconds, a teaser has the beginning of each story and keeps the last point to itself',
  (seconds) => {
    const lasting = `about ${seconds} seconds`
    const clips = [{ becomes: 'joined', joins: JOINS, lasting, compilation: 'teaser' }]
    const plan = { goal: 'CLIPS', request: '1 clip', outputs: 1, media: ['talk'], clips }
    const brief = { ...plan, format: { aspect: '9:16' } } as unknown as Brief
    const [teaser] = momentsFor(brief, filmFor(brief, [TALK]))
    const parts = [teaser!, ...teaser!.sequels!]
    const said = words.filter(({ start, end }) =>
      parts.some((part) => start >= part.startMs && end <= part.endMs),
    )
    const text = said.map((word) => word.text).join(' ')
    expect(teaser!.title).toBe('Teaser: Talk')
    for (const [opening = ''] of STORIES) expect(text).toContain(opening)
    expect(text).not.toContain('drawing')
    expect(shownMsOf(teaser!)).toBeLessThan(seconds * 1_250)
  },
)
