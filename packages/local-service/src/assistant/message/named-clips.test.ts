import { expect, test } from 'vitest'

import { filmWordOf } from '../../film-names/film-words.ts'
import { isNowhere, type NamedClips, placesNamed } from './named-clips.ts'

const [DOGS, TALK] = [filmWordOf('dogs'), filmWordOf('talk')]

const MADE: NamedClips = {
  titles: ['The oven', 'A letter', 'The sea', 'My dog Bruno', 'The oven'],
  shapes: ['9:16', '9:16', '9:16', '16:9', '16:9'],
  films: [[TALK], [DOGS], [TALK], [DOGS], [TALK]],
  newest: [3, 4],
  added: [3, 4],
  spokenOf: [1, 2],
}

test.each([
  ['the two wide ones', [3, 4]],
  ['the second wide one', [4]],
  ['the new one', [4]],
  ['the first of the new ones', [3]],
  ['the old ones', [0, 1, 2]],
  ['the new oven one', [4]],
  [`the ${DOGS} ones`, [1, 3]],
  [`the second ${DOGS} clip`, [3]],
  [`the first ${TALK} clip`, [0]],
  [`the wide ${DOGS} one`, [3]],
  [`the first and the wide ${DOGS} one`, [0, 3]],
  ['clip 2, the upright one', [1]],
  ['those two', [1, 2]],
  ['the second of those', [2]],
  ['the other three', [0, 3, 4]],
  ['the oven', [0, 4]],
])('of the clips that there are, “%s” are %j', (words, places) => {
  expect(placesNamed(words, MADE)).toEqual(places)
})

test.each([
  ['the second one', [1]],
  ['1 and 3', [0, 2]],
  ['2+3', [1, 2]],
  ['no 4', [3]],
  ['1, 2 and 4', [0, 1, 3]],
  ['2-4', [1, 2, 3]],
  ['the last two', [2, 3]],
  ['the first two and the last one', [0, 1, 3]],
  ['the middle two', [1, 2]],
  ['all but the third', [0, 1, 3]],
  ['clip one', [0]],
  ['the unfunny second one', [1]],
  ['the one with the dog', [3]],
  ['the dog and the oven', [0, 3]],
  ['both', [0, 1, 2, 3]],
  ['the one with the boat', []],
])('of four clips, “%s” are %j', (words, places) => {
  expect(
    placesNamed(words, { titles: ['The oven', 'A letter', 'The sea', 'My dog Bruno'] }),
  ).toEqual(places)
})

test.each([
  ['the cheated one', [1]],
  ['the electric bike one', [2]],
  ['the two about bikes', [0, 2]],
])('“%s” is called by the titles that say most of it', (words, places) => {
  const titles = ['A bike and a sandwich', 'Were you ever cheated?', 'Electric bikes, the new ones']
  expect(placesNamed(words, { titles })).toEqual(places)
})

const TOLD: NamedClips = {
  titles: [
    'The box by the road',
    'One at a time',
    'Then it rained',
    'By the school',
    'He wrote back',
  ],
  topics: ['speeding', '', 'strikes', 'strikes', ''],
  lengthsMs: [20_000, 31_000, 12_000, 25_000, 28_000],
  scores: [70, 64, 90, 81, 75],
  said: () => ['That is so funny', 'Sixty houses', 'The tandem broke', 'A drain', 'A drain'],
}

test.each([
  ['the speeding one', [0]],
  ['the strike ones', [2, 3]],
  ['the second strike one', [3]],
  ['strike 1', [2]],
  ['the strike one by the school', [3]],
  ['the tandem', [2]],
  ['the one with the drain', []],
  ['the longest one', [1]],
  ['the two shortest', [0, 2]],
  ['the best 3', [2, 3, 4]],
  ['the weakest', [1]],
  ['the weakest strike clip', [3]],
])('“%s” are %j, by what clips are about and like', (words, places) => {
  expect(placesNamed(words, TOLD)).toEqual(places)
})

test('a number that no clip has names none', () => {
  const titles = ['The oven', 'A letter']
  expect(
    ['clip 9', 'the third one', 'the second', 'the boat'].map((words) => isNowhere(words, titles)),
  ).toEqual([true, true, false, false])
})
