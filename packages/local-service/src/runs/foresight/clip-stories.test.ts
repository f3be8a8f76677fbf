import { clipSaying, type ForeseenResult, placesSaid } from '@kavrix/service-records'
import { expect, test } from 'vitest'

import type { HeardVideo } from '../../media/heard-video.ts'
import type { StoredMedia } from '../../media/media-record.ts'
import { timedWordsOf } from '../../media/speech.ts'
import { askedOf } from '../../requests/index.ts'
import { withStories } from './clip-stories.ts'

const STORY_MS = 20_000
const STORIES = [
  'I bake at night. The oven is old, and the whole street can smell it. Nobody minds at all.',
  'My dog has a passport. They made him sit still for the picture. He looks like a thief.',
  'We sold the boat in June. It had a hole. The man who bought it never came back.',
]
const words = STORIES.flatMap((story, at) => timedWordsOf(story, at * STORY_MS))
const TALK: HeardVideo = {
  source: { mediaId: 'talk', durationMs: STORIES.length * STORY_MS } as StoredMedia,
  hearing: { kind: 'heard', words },
}

const shownOf = (at: number) => {
  const own = words.filter(({ start }) => start >= at * STORY_MS && start < (at + 1) * STORY_MS)
  return { mediaId: 'talk', startMs: own[0]!.start, endMs: own.at(-1)!.end }
}

test('of two stories that a clip showed, the one that is left is listed, and nothing that lay between them', () => {
  const taken = [shownOf(0), { ...shownOf(2), isJoint: true as const }]
  const left = { title: 'I bake at night', projectId: 'long', parts: [shownOf(0)] }
  const { results } = withStories(
    { results: [left as ForeseenResult] },
    {
      videos: [TALK],
      taken: taken.map((part) => ({ ...part, projectId: 'long' })),
      asked: askedOf('1 clip'),
    },
  )
  const said = results![0]!.story!.sentences.map(({ text }) => text).join(' ')
  expect(said).toBe(STORIES[0])
})

test('a clip that is put together lists what its stories have lost, and says just that again', () => {
  const whole = [shownOf(0), { ...shownOf(2), isJoint: true as const }]
  const [first] = STORIES[0]!.split(/(?<=\.) /)
  const endOfFirst = words[first!.split(' ').length - 1]!.end
  const cut = [{ ...whole[0]!, endMs: endOfFirst }, whole[1]!]
  const clip = { title: 'Night', parts: cut, aspect: '9:16' } as ForeseenResult
  const { results } = withStories(
    { results: [clip] },
    { videos: [TALK], taken: [], asked: askedOf('1 clip') },
  )
  const [told] = results!
  const { sentences } = told!.story!
  expect(sentences.map(({ text }) => text).join(' ')).toBe(`${STORIES[0]} ${STORIES[2]}`)
  expect(placesSaid(told!)).toEqual([0, 3, 4, 5])
  const all = clipSaying(told!, [...sentences.keys()])!
  expect(all.parts[0]!.endMs).toBeGreaterThanOrEqual(whole[0]!.endMs)
  expect(clipSaying(all, [0, 3, 4, 5])!.parts).toEqual(cut)
})
