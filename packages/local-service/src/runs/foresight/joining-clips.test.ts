import { joiningClips } from '@kavrix/service-records'
import { expect, test } from 'vitest'

import type { HeardVideo } from '../../media/heard-video.ts'
import type { StoredMedia } from '../../media/media-record.ts'
import { timedWordsOf } from '../../media/speech.ts'
import type { StoredProject } from '../../projects/stored-project.ts'
import type { Brief, PlannedClip } from '../brief.ts'
import type { Shown } from '../record/changed-clips.ts'
import { resultsForeseenIn } from './foreseen-results.ts'
import { joiningResultsFor } from './joining-clips.ts'

const STORY_MS = 20_000
const STORIES = [
  'I bake at night. The oven is old, and the whole street can smell it. Nobody minds at all. They bring me coffee.',
  'My dog has a passport. They made him sit still for the picture. He hated every second of it. He looks like a thief.',
]
/**
 * The second story is timed from 20,000 ms, so a word's start alone tells whose clip it belongs
 * to.
 */
const words = STORIES.flatMap((story, at) => timedWordsOf(story, at * STORY_MS))
const TALK: HeardVideo = {
  source: { mediaId: 'talk', durationMs: 2 * STORY_MS } as StoredMedia,
  hearing: { kind: 'heard', words },
}
/**
 * The dog's shape differs from the plan's 9:16, so a result that took the plan's format would
 * fail.
 */
const PROJECTS = [
  { projectId: 'oven', width: 9, height: 16 },
  { projectId: 'dog', width: 16, height: 9 },
] as StoredProject[]
const SHORTER: PlannedClip = { projectId: 'oven', becomes: 'changed', lasting: 'about 5 seconds' }
/** With what it shows then */
const SHORTENED: PlannedClip = {
  ...SHORTER,
  isAsLong: true,
  cut: { parts: [{ startMs: 0, endMs: 5_000 }], told: '' },
}
const PLAN = {
  goal: 'CLIPS',
  request: '2 clips',
  format: { aspect: '9:16' },
  outputs: 1,
  media: ['talk'],
  clips: [SHORTER, { projectId: 'dog', becomes: 'kept' }],
} as Brief

const shownFor = ({ clips = [] }: Brief): Shown => ({
  clips: clips.map((clip) => {
    const startMs = clip.projectId === 'dog' ? STORY_MS : 0
    const told = words.filter(({ start }) => start >= startMs && start < startMs + STORY_MS)
    // Ends with the last word spoken, not at the full 20 seconds; each story therefore needs at
    // least one word.
    const parts = [{ mediaId: 'talk', startMs, endMs: told.at(-1)!.end }]
    return { ...clip, request: PLAN.request, parts }
  }),
})

test.each([SHORTER, SHORTENED])(
  'a clip that joins a shortening is foreseen just as it is',
  (oven) => {
    const known = { videos: [TALK], projects: PROJECTS, shownFor }
    const plan = { ...PLAN, clips: [oven, { projectId: 'dog', becomes: 'kept' as const }] }
    // Only the kept dog can join: the oven is changed by the plan itself, so a second result would
    // be wrong.
    const [dog, ...others] = joiningResultsFor(plan, known)!
    expect(others).toEqual([])
    expect(dog).toMatchObject({ projectId: 'dog', aspect: '16:9' })
    expect(dog!.parts).toEqual(shownFor(plan).clips![1]!.parts)
    const clips = joiningClips(plan, 'dog', (id) => (id === 'dog' ? '16:9' : '9:16'))
    expect(resultsForeseenIn({ ...plan, clips, results: [dog!] })).toEqual([dog])
  },
)
