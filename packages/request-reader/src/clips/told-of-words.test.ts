import { expect, test } from 'vitest'

import type { KnownStory } from './known-story.ts'
import { toldOfWords } from './told-of-words.ts'

const storyOf = (said: string, others: Partial<KnownStory>): KnownStory => ({
  there: [],
  planned: [],
  gone: [],
  said,
  ...others,
})

/** Where a word's numbers tell that this story is meant; the next ones tell it of another. */
const [SAID, TOPIC, PLACE, LAST, SHAPE] = [0, 2, 6, 8, 10]

test('a word tells which story it means by what is said there, by its topic, its place or its shape', () => {
  const stories = [
    storyOf('The boiler broke in January.', { there: ['upright'], planned: ['upright'] }),
    storyOf('A heron took all our fish.', { there: ['wide'], topic: 'the pond' }),
    storyOf('The boiler man sings.', { planned: ['square'] }),
    storyOf('My neighbour keeps goats.', { gone: ['wide'], topic: 'the pond' }),
  ]
  const cases: [word: string, start: number, isThis: number[], isAnother: number[]][] = [
    ['Boilers', SAID, [0.5, 0, 0.5, 0], [0, 1, 0, 1]],
    ['ponds', TOPIC, [0, 1, 0, 0], [1, 0, 1, 1]],
    ['second', PLACE, [0, 1, 0, 0], [1, 0, 1, 1]],
    ['3', PLACE, [0, 0, 1, 0], [1, 1, 0, 1]],
    ['4', PLACE, [0, 0, 0, 0], [0, 0, 0, 0]],
    ['last', LAST, [0, 0, 1, 0], [1, 1, 0, 1]],
    ['widescreen', SHAPE, [0, 1, 0, 0], [1, 0, 1, 1]],
  ]
  const words = cases.map(([word]) => word)
  const told = toldOfWords(words, stories)
  for (const [at, [word, start, isThis, isAnother]] of cases.entries()) {
    const by = (place: number): number[] => told.map((ofWords) => ofWords[at]![place]!)
    expect([word, by(start), by(start + 1)]).toEqual([word, isThis, isAnother])
  }
})

test('the words of a phrase name all of its places', () => {
  const stories = Array.from({ length: 4 }, () => storyOf('', { planned: ['upright'] }))
  const cases: [words: string[], places: number[]][] = [
    [
      ['First', 'two'],
      [1, 2],
    ],
    [
      ['last', '3'],
      [2, 3, 4],
    ],
    [
      ['2', '-', '4'],
      [2, 3, 4],
    ],
    [
      ['first', 'to', 'third'],
      [1, 2, 3],
    ],
    // A length
    [['last', '20'], []],
  ]
  for (const [words, places] of cases) {
    const told = toldOfWords(words, stories)
    for (const at of words.keys()) {
      const named = told.flatMap((ofWords, story) => (ofWords[at]![PLACE] ? story + 1 : []))
      expect([words, named]).toEqual([words, places])
    }
  }
  const [ofFirst] = toldOfWords(['last', 'two'], stories)
  expect(ofFirst!.map((ofWord) => ofWord[LAST])).toEqual([0, 0])
})

test('a word is nearest to the story that speaks of such things', () => {
  const stories = ['We sailed to the harbour.', 'She bakes bread and cakes.'].map((said) =>
    storyOf(said, {}),
  )
  const [ofBoat, ofCake] = toldOfWords(['ship'], stories).map(([word]) => word!)
  const [LIKENESS, NEARER] = [4, 5]
  expect(ofBoat![LIKENESS]).toBeGreaterThan(ofCake![LIKENESS]!)
  expect(ofBoat![NEARER]).toBeCloseTo(-ofCake![NEARER]!)
})
