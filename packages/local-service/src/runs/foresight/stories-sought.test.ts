/*
 * Checks that the stories a joined clip still lacks are looked for and put in their places. One
 * talk holds four stories in twelve-second slots, and foundFor plans a single joined clip over it.
 * The parts that come back are turned into story names by their start time, so the tests compare
 * order and content without exact cuts.
 */
import { expect, test } from 'vitest'

import type { Meanings } from '../../meaning/likely-passages.ts'
import type { HeardVideo } from '../../media/heard-video.ts'
import type { StoredMedia } from '../../media/media-record.ts'
import { timedWordsOf } from '../../media/speech.ts'
import type { Brief, JoinedClip } from '../brief.ts'
import { withStoriesSought } from './stories-sought.ts'

const STORIES = {
  oven: 'I bake at night. The oven is old, and the whole street can smell it. Nobody minds.',
  dog: 'My dog has a passport. They made him sit still for the picture. He hated it.',
  bank: 'The bank closed on a Monday. We had nine hundred left. It was a long week.',
  roof: 'Our roof blew off in March. It landed on the school, and they sent it back.',
}
const STORY_MS = 12_000
const NAMES = Object.keys(STORIES)
const words = Object.values(STORIES).flatMap((story, at) =>
  timedWordsOf(story, at * STORY_MS + 500),
)
const source = { mediaId: 'talk', fileName: 'talk.mp4', durationMs: NAMES.length * STORY_MS }
const TALK: HeardVideo = { source: source as StoredMedia, hearing: { kind: 'heard', words } }
/**
 * Each topic gets an empty list of passages, so a story can be found only by the words said in it.
 */
const NO_MEANINGS: Meanings = { passagesAbout: async (topics) => topics.map(() => []) }

/**
 * The added half second lets a cut start slightly early: 11,600 ms becomes 12,100 and still counts
 * as slot 1, the dog.
 */
const storyAt = (startMs: number): string => NAMES[Math.floor((startMs + 500) / STORY_MS)]!
/**
 * A join without parts is one to be found; sought says how many stories it stands for.
 */
const named = (title: string, sought = 1): JoinedClip => ({ title, parts: [], sought })
const known = (name: string): JoinedClip => {
  const startMs = NAMES.indexOf(name) * STORY_MS
  // The part ends a second before the next slot, so it can't overlap the story that follows.
  return { title: name, parts: [{ mediaId: 'talk', startMs, endMs: startMs + STORY_MS - 1_000 }] }
}

async function foundFor(joins: JoinedClip[]) {
  const brief = {
    goal: 'CLIPS',
    request: '1 clip',
    format: { aspect: '9:16' },
    outputs: 1,
    media: ['talk'],
    clips: [{ becomes: 'joined', joins }],
  } as unknown as Brief
  const all = { videos: [TALK], taken: [], named: { topic: true, place: true }, isShown: true }
  const found = await withStoriesSought(brief, all, NO_MEANINGS)
  const shown = found.brief.clips!.flatMap((clip) => clip.joins ?? [])
  return { ...found, shown: shown.map(({ parts }) => storyAt(parts[0]!.startMs)) }
}

// In the last row the roof has both a part and a sought count, so it is looked for by its place in
// the film and not by its title.
test.each([
  [
    [named('the roof'), named('the passport')],
    ['roof', 'dog'],
  ],
  [
    [known('bank'), named('the oven')],
    ['bank', 'oven'],
  ],
  [
    [{ ...known('roof'), sought: 1 }, named('the passport')],
    ['roof', 'dog'],
  ],
])('what %j names is found, in that order', async (joins, stories) => {
  const { shown, remarks } = await foundFor(joins)
  expect([shown, remarks]).toEqual([stories, []])
})

// The dog is there and not sought, so it is refused to the search. The three others fill the
// untitled join in film order.
test('the strongest stories come as their film tells them, and none that is there already', async () => {
  const { shown } = await foundFor([known('dog'), named('', 3)])
  expect(shown).toEqual(['dog', 'oven', 'bank', 'roof'])
})

test('what nobody tells is left out and told, and without any story there is no clip', async () => {
  const some = await foundFor([named('the roof'), named('polar bears')])
  expect([some.shown, some.remarks.join()]).toEqual([
    ['roof'],
    expect.stringContaining('polar bears'),
  ])
  // The only clip loses all its stories and goes, which takes outputs from 1 to 0 and lets the
  // reason through.
  const none = await foundFor([named('polar bears'), named('submarines')])
  expect([none.brief.outputs, none.nothing !== undefined]).toEqual([0, true])
})
