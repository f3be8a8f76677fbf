/*
 * Checks what `clipsAfter` makes of messages about three invented stories. Each case compares the
 * shapes of every story and the number of further clips. Results keep the order of the stories
 * passed in, so expectations go by position and not by the order in which a message names them.
 */
import { expect, test } from 'vitest'

import { clipsAfter } from './clips-after.ts'
import type { KnownStory, Shape } from './known-story.ts'

const storyOf = (said: string, planned: Shape[] = ['upright']): KnownStory => ({
  there: ['upright'],
  planned,
  gone: [],
  said,
})

/**
 * The order matters: the expected lists below have the boiler first, the heron second and the
 * goats third.
 */
const SAID = [
  'The boiler broke in January, and we sat there in our coats.',
  'A heron took all the fish out of the pond in one night.',
  'My neighbour keeps goats, and one of them ate the post.',
]

/**
 * `after` has one list of shapes for each story; an empty list means no clip of it.
 */
type Case = [text: string, after: Shape[][], added: number]

function expectAfter(cases: Case[], stories: KnownStory[]): void {
  for (const [text, after, added] of cases) {
    const found = clipsAfter(text, [], stories, false)
    // The text is compared as well so that a failure shows which message it belongs to.
    expect([text, found.stories.map(({ shapes }) => shapes), found.added]).toEqual([
      text,
      after,
      added,
    ])
  }
}

test('a message changes the clips that it speaks of, and no others', () => {
  const cases: Case[] = [
    ['make the second one wide', [['upright'], ['wide'], ['upright']], 0],
    ['delete the one with the goats', [['upright'], ['upright'], []], 0],
    ['two more please', [['upright'], ['upright'], ['upright']], 2],
    ['thank you, they are lovely', [['upright'], ['upright'], ['upright']], 0],
  ]
  const stories = SAID.map((said) => storyOf(said))
  expectAfter(cases, stories)
})

test('a correction of a plan leaves the rest of it as planned', () => {
  // The first two stories are there upright but planned wide. The correction names only the
  // boiler, so the heron must stay wide.
  const stories = SAID.map((said, at) => storyOf(said, at < 2 ? ['wide'] : ['upright']))
  const { stories: after } = clipsAfter(
    'no, leave the boiler upright',
    ['the first two wide'],
    stories,
    true,
  )
  expect(after.map(({ shapes }) => shapes)).toEqual([['upright'], ['wide'], ['upright']])
})

test('a first order brings the stories that it names, and so many others', () => {
  const stories = SAID.map((said): KnownStory => ({ there: [], planned: [], gone: [], said }))
  // A named story counts towards the number asked for: two clips with the boiler among them leave
  // one to add.
  const cases: Case[] = [
    ['3 clips please', [[], [], []], 3],
    ['one about the goats and one about the heron', [[], ['upright'], ['upright']], 0],
    ['two clips, the boiler has to be one of them', [['upright'], [], []], 1],
  ]
  expectAfter(cases, stories)
})
