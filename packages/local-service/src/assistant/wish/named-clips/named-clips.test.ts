import { expect, test } from 'vitest'

import { filmWordOf } from '../../../film-names/film-words.ts'
import type { NamedClips } from './clip-names.ts'
import { placesInTurn } from './clips-about.ts'
import { isNowhere, placesNamed } from './named-clips.ts'

const [DOGS, TALK] = [filmWordOf('dogs'), filmWordOf('talk')]

const MADE: NamedClips = {
  titles: ['The oven', 'A letter', 'The sea', 'My dog Bruno', 'The oven'],
  shapes: ['9:16', '9:16', '9:16', '16:9', '16:9'],
  films: [[TALK], [DOGS], [TALK], [DOGS], [TALK]],
  filmCalled: ([name]) => (name === 'cruft' ? DOGS : undefined),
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
  ['the oven', [4]],
  ['the Crufts ones', [1, 3]],
  ['the two single Crufts clips', [1, 3]],
  ['the two from the dog man', [1, 3]],
  ['the same two', [1, 2]],
  ['the upright one', []],
  ['the wide ones of those', []],
  ['both of them', [1, 2]],
  ['all three of them', []],
])('of the clips that there are, “%s” are %j', (words, places) => {
  expect(placesNamed(words, MADE)).toEqual(places)
})

test.each([
  ['the youtube ones', [2, 3]],
  ['the website videos', [2, 3]],
  ['the ones for TikTok', [0]],
  ['the insta ones', [1]],
  ['the Instagram story ones', [0]],
  ['the youtube shorts one', [0]],
  ['the square one for TikTok', [1]],
])('clips are known by where their shapes are posted: “%s” are %j', (words, places) => {
  const titles = ['The oven', 'A letter', 'The sea', 'My dog Bruno']
  const shapes: NamedClips['shapes'] = ['9:16', '1:1', '16:9', '16:9']
  const meant = (): number[] => [3, 2, 0, 0]
  expect(placesNamed(words, { titles, shapes, meant })).toEqual(places)
})

test('no clip is for YouTube where all are upright, whatever comes close to that name', () => {
  const clips: NamedClips = { titles: ['The oven', 'A letter'], shapes: ['9:16', '9:16'] }
  expect(placesNamed('the youtube ones', { ...clips, meant: () => [3, 0] })).toEqual([])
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
  ['both', []],
  ['the one with the boat', []],
  ['the tomato one', []],
  ['the noodle one', []],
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

/** How much the clips have to do with each name */
const MEANT: Record<string, number[]> = {
  personal: [0, 1, 4, 0, 2],
  advice: [5, 0, 0.4, 3, 1],
  serious: [1, 3, 4, 5, 2],
  sad: [0, 3, 3.1, 0, 0],
  saddest: [0, 3, 3.1, 0, 0],
  funny: [3, 0, 0, 0, 0],
}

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
  said: () => [
    'That is so funny',
    'Sixty houses',
    'The tandem broke',
    'A drain',
    'The longest drain',
  ],
  meant: (name) => MEANT[name] ?? [],
}

test.each([
  ['the speeding one', [0]],
  ['the strike ones', [2, 3]],
  ['the strikes', [2, 3]],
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
  ['the personal one', [2]],
  ['the advice ones', [0, 3]],
  ['the two serious ones', [2, 3]],
  ['the sad one', []],
  ['the funny story', [0]],
  ['the saddest', [2]],
  ['the boring ones', [0, 1]],
  ['the 12 second one', [2]],
  ['the 45 second one', []],
  ['the long strike one', [3]],
  ['the second drain one', [4]],
])('“%s” are %j, by what clips are about and like', (words, places) => {
  expect(placesNamed(words, TOLD)).toEqual(places)
})

test('of two clips that say a name, the newer one is no likelier', () => {
  const said = (): string[] => ['We lost the drone', 'It cost 10, and a drone', '']
  const clips = { titles: ['Off it went', 'The sums', 'The end'], said, newest: [1] }
  expect(placesNamed('the drone one', clips)).toEqual([])
})

test('beside the one that is kept, “the other” is about the same', () => {
  expect(placesNamed('the other', TOLD, [3])).toEqual([2])
  expect(placesNamed('the other drain one', TOLD, [3])).toEqual([4])
})

test('a number that no clip has names none', () => {
  const titles = ['The oven', 'A letter']
  expect(
    ['clip 9', 'the third one', 'the second', 'the boat'].map((words) => isNowhere(words, titles)),
  ).toEqual([true, true, false, false])
})

test('clips are named in turn by words that no other one is called by', () => {
  const titles = ['There is a story about a wedding', 'The cat was never hired', 'A summer job']
  const topics = ['the wedding', 'the cat', 'how she got the job']
  const text = 'Change the order: job first, then cat, then wedding.'
  expect(placesInTurn(text, { titles, topics })).toEqual([2, 1, 0])
})

/** How touching, and how funny, each of five clips is */
const LIKED: Record<string, number[]> = {
  touching: [0.9, -1.4, 0.8, 0.1, 1.2],
  funny: [-0.4, 2.2, -0.6, 0.2, -1],
}

test.each([
  ['the touching ones', [0, 2, 4]],
  ['the funny ones', [1]],
  ['the funny one', [1]],
  ['the touching one', []],
  ['the two most touching ones', [0, 4]],
  ['the most touching one', [4]],
  ['the wide touching ones', [2, 4]],
  ['the touching one about the tomato', [4]],
])('of clips that are known by what they are like, “%s” are %j', (words, places) => {
  const clips: NamedClips = {
    titles: ['A shark', 'A suitcase', 'The pies', 'Some noodles', 'The tomato'],
    shapes: ['9:16', '9:16', '16:9', '16:9', '16:9'],
    likenessTo: (mood) => LIKED[mood],
  }
  expect(placesNamed(words, clips)).toEqual(places)
})
