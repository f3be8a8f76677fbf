/*
 * Checks the time index against a plain filter over random spans, then the row lookup built on it
 * against a small parsed composition whose reach can be worked out by hand.
 */
import { expect, test } from 'vitest'

import { parseComposition } from '../composition/index.ts'
import {
  captions,
  crossFade,
  image,
  project,
  randomFrom,
  seconds,
  video,
} from '../test-projects.ts'
import { rowMomentsAt, timeIndexOf } from './index.ts'

test('an index finds what a search through everything finds, in the same order', () => {
  const random = randomFrom(7)
  for (let round = 0; round < 50; round += 1) {
    // Mixing in some longer spans makes the index look past short ones that started later but
    // ended sooner.
    const spans = Array.from({ length: random(40) }, () => {
      const fromTicks = random(100)
      return { fromTicks, toTicks: fromTicks + random(random(10) === 0 ? 100 : 8) }
    })
    const index = timeIndexOf(spans, (span) => span)
    // Starts before the first possible span, so that empty results are compared too.
    for (let from = -1; from < 110; from += 1) {
      const to = from + random(5)
      const touching = spans.filter(({ fromTicks, toTicks }) => fromTicks <= to && toTicks >= from)
      expect(index(from, to)).toEqual(touching)
    }
  }
})

test('an item of a row is found wherever its transition or its captions reach', () => {
  const captioned = { fromTicks: seconds(1), toTicks: seconds(14) }
  const { timeline } = parseComposition(
    project(
      {
        main: [],
        top: [
          image('a', 0, 2, { transitionOut: crossFade(0.5) }),
          image('b', 2, 2),
          video('c', 10, 2, { contentInTicks: seconds(4), speed: 2, captioned }),
        ],
      },
      { captions: captions({ film: [] }) },
    ),
  )
  const namesAt = (time: number) =>
    rowMomentsAt(timeline.layers[1]!, seconds(time)).map(
      ({ item, next }) => `${item.id}>${next?.id ?? ''}`,
    )
  // Clip c starts at 10 with content from 4 at double speed, so captions from 1 to 14 reach from
  // 10 + (1 - 4) / 2 = 8.5 to 10 + (14 - 4) / 2 = 15.
  expect([1, 2.5, 3, 8.4, 8.5, 15, 15.1].map(namesAt)).toEqual([
    ['a>b'],
    ['a>b', 'b>c'],
    ['b>c'],
    [],
    ['c>'],
    ['c>'],
    [],
  ])
})
