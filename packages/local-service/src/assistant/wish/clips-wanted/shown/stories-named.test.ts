import type { Outcome } from '@kavrix/request-reader'
import { expect, test } from 'vitest'

import type { MarkedPassage } from '../../../../requests/index.ts'
import { finishedClips } from '../../testing/finished-clips.ts'
import { untold } from '../there/planned.ts'
import type { Story } from '../there/stories-known.ts'
import { storiesNamed } from './stories-named.ts'

const storyOf = (said: string, startMs: number): Story => ({
  clips: [],
  former: [],
  planned: [],
  isHeard: true,
  whole: { ...untold(), mediaId: 'talk', startMs },
  known: { there: [], planned: [], gone: [], said },
})
const STORIES = ['a leg of lamb', 'nineteen lambs were born', 'the goose', 'the hay'].map(storyOf)
const TOLD: Record<string, number[]> = {
  lamb: [6, 10, 0, 0],
  'the bank': [6, 9, 1, 0],
  'the goose': [0, 0, 8, 0],
  'funny ones': [3, 0, 16, 5],
}

const outcomeOf = (taken: number[]): Outcome => ({
  stories: STORIES.map((_, at) => ({
    shapes: taken.includes(at) ? ['upright'] : [],
    extent: 'same',
  })),
  added: 0,
})

test.each([
  ['a name gets the story that tells most of it', ['lamb'], [0], [1]],
  [
    'of two names for one story, the other gets the next likely one',
    ['lamb', 'the bank'],
    [0, 2],
    [1, 0],
  ],
  [
    'a thing that is named gets its story, though no other one is as funny',
    ['the goose', 'funny ones'],
    [0, 2],
    [2, 3],
  ],
  ['what no name is for stays as it was taken', ['lamb'], [0, 3], [1]],
  ['what a film tells nothing of is left to the network', ['the moon'], [3], [3]],
])('%s', (_, words, taken, wanted) => {
  const { facts } = finishedClips({})
  const names = words.map((text) => ({ mark: 'wanted', text }) as MarkedPassage)
  const found = storiesNamed(names, outcomeOf(taken), STORIES, {
    ...facts,
    toldOf: (name) => TOLD[name] ?? [],
  })
  const own = names.map((name) => STORIES.findIndex((story) => found.names.get(story) === name))
  expect(own).toEqual(wanted)
  const shown = found.after.stories.flatMap(({ shapes }, at) => (shapes.length > 0 ? at : []))
  expect(shown).toHaveLength(taken.length)
  expect(shown).toEqual(expect.arrayContaining(wanted))
})
