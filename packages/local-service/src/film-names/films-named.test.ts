import { expect, test } from 'vitest'

import { filmWordOf } from './film-words.ts'
import { createFilmSpelling } from './films-named.ts'
import { withFilmNames } from './films-told.ts'

const FILMS = [
  { mediaId: 'a', name: null, fileName: 'dogs.mp4' },
  { mediaId: 'b', name: 'Interview_Anna final', fileName: 'IMG_2034.mov' },
]
const WORDS = { DOGS: filmWordOf('a'), ANNA: filmWordOf('b') }

const speltAs = (messages: string[], films = FILMS): string => {
  const spell = createFilmSpelling(films)
  const spelt = messages.map((text) => spell(text)).at(-1)!
  return spelt.replaceAll(WORDS.DOGS, 'DOGS').replaceAll(WORDS.ANNA, 'ANNA')
}

test.each([
  [
    'one about barking dogs and two from the interview',
    'one about barking dogs and two about ANNA',
  ],
  ['2 clips from the dogs one and 1 from the other', '2 clips about DOGS and 1 about ANNA'],
  ['3 clips, none from dogs.mp4', '3 clips, none about DOGS'],
  ['5 shorts out of "Interview Anna", upright', '5 shorts about ANNA, upright'],
  ['a clip about money from the second video', 'a clip about money of ANNA'],
  ['2 about the vet, only from the dogs video', '2 about the vet of DOGS'],
  ['skip the first film, 3 clips', 'nothing about DOGS, 3 clips'],
  // These name no film: a part, a time, a result, something that is talked of.
  ...[
    '2 clips from the second half',
    'everything from 2:30 on',
    'make the second video shorter',
    '3 clips about dogs',
    '3 clips of the dogs, without the interview',
    'use the second, skip the last',
    'a clip from the final minutes',
  ].map((text) => [text, text]),
])('of two films, "%s" is read as "%s"', (text, read) => {
  expect(speltAs([text!])).toBe(read)
})

const FERRY = {
  mediaId: 'c',
  name: 'Thirty-one years on the ferry',
  fileName: '11-ferry.mp4',
  called: {
    stems: ['alasdair', 'captain'],
    speaker: 'he' as const,
    said: new Set(['sheep', 'storm']),
  },
}
const GARDEN = {
  mediaId: 'd',
  name: 'Plots 14 and 15: Bev shows you round',
  fileName: '12-allotment.mp4',
  called: { stems: ['bev', 'plot'], speaker: 'she' as const },
}

test.each([
  [
    'Can you take 2 clips from the ferry captain and 2 from the allotment, the captains sheep definately',
    'Can you take 2 clips about FERRY and 2 about GARDEN, the FERRY sheep definately',
  ],
  [
    'These are all from the ferry? I wanted 2 of the ferry and 2 of the allotment with Bev',
    'These are all about FERRY? I wanted 2 about FERRY and 2 about GARDEN',
  ],
  ['the bees and bevs shed', 'the bees and the GARDEN shed'],
  ['Why is the ferry left out??', 'Why is FERRY left out??'],
  ['another one from each film', 'another one about FERRY and another one about GARDEN'],
  ['one clip from each of them', 'one clip about FERRY and one clip about GARDEN'],
  [
    'one more from the ferry and from the allotment too',
    'one more about FERRY and one more about GARDEN',
  ],
  [
    "Thanks! For the ferry I'd like one more, and for the allotment as well.",
    'Thanks! one more about FERRY and one more about GARDEN.',
  ],
  ['2 from both of my videos please', '2 about FERRY and 2 about GARDEN please'],
  ['2 from each of the two interviews', '2 about FERRY and 2 about GARDEN'],
  ['one about love from each film', 'one about love of FERRY and one about love of GARDEN'],
  ...[
    '2 clips from each film, one wide and one square of each film',
    '2 clips per film, one wide and one square',
  ]
    .concat('one wide and one square from each film', 'from each film one wide and one square')
    .map((text) => [
      text,
      '2 clips about FERRY and 2 clips about GARDEN, one wide and one square, one wide and one square',
    ]),
  [
    '2 from the interview with the captain and 1 from the one about the plots',
    '2 about FERRY and 1 about GARDEN',
  ],
  ['1 of the ferry skipper and the bees', '1 about FERRY and the bees'],
  ['one more of the ferry, the storm', 'one more about FERRY, the storm'],
  ['2 from the ferry, one with the dog', '2 about FERRY, one of them about the dog'],
  ['one from the ferry about the storm', 'one about the storm of FERRY'],
  ['put the ferry film back in', 'put FERRY back in'],
  ['2 from the talk and 2 from the ferry film', '2 about GARDEN and 2 about FERRY'],
  [
    'Dont leave out "Thirty-one years on the ferry", i want clips FROM it',
    'Dont leave out FERRY, i want clips about FERRY',
  ],
  ['Where are the two from the ferry film?', 'Where are the two FERRY ones?'],
  ['the ones from the ferry film are dull', 'the FERRY ones are dull'],
  ['For the captain, two others instead', 'about FERRY, two others instead'],
  [
    'his should be 15 seconds, hers can stay',
    'the FERRY ones should be 15 seconds, the GARDEN ones can stay',
  ],
  ["I mean Bev's, the first two", 'I mean the GARDEN ones, the first two'],
  ['leave the ferry alone', 'leave the FERRY ones alone'],
  [
    'From this one the bees, and from the first film the first few sentences',
    'about GARDEN the bees, and about FERRY the first few sentences',
  ],
  [
    'I mean the first film, the one about the man with the boat, its very beginning.',
    'I mean the beginning of FERRY.',
  ],
  [
    "and Alasdair's opening, the first 20 seconds of his talk",
    'and the beginning of FERRY, 20 seconds',
  ],
  // These name a part of a film, or a clip.
  ...[
    '2 clips from the captain story',
    'not the ferry one',
    'his wife and her bees',
    'when captains leave the boat',
    'two clips please, one of each',
    'For my website, two others instead',
    'one wide and one square of each of them',
    'a wide version from the one about the plots',
    'one from the interview about the sheep',
  ].map((text) => [text, text]),
])('films are known by what they are about and by who speaks: “%s”', (text, read) => {
  const spelt = createFilmSpelling([FERRY, GARDEN])(text!, GARDEN)
  const told = spelt.replaceAll(filmWordOf('c'), 'FERRY').replaceAll(filmWordOf('d'), 'GARDEN')
  expect(told).toBe(read)
})

test('the other film is the one that was not named last, and a single film needs no name', () => {
  expect(speltAs(['2 clips from the dogs', 'no, from the other video'])).toBe('no, about ANNA')
  expect(speltAs(['2 clips from the other video'])).toBe('2 clips from the other video')
  expect(speltAs(['2 clips from the dogs'], FILMS.slice(0, 1))).toBe('2 clips from the dogs')
})

const EPISODES = [
  { mediaId: 'a', name: 'Odd jobs, episode 12', fileName: 'a.mp4' },
  { mediaId: 'b', name: 'Odd jobs live: night shift special', fileName: 'b.mp4' },
]

test.each([
  ['one more from the second episode', 'one more about LIVE'],
  ['one more from episode 2, the first one square', 'one more about LIVE, the first one square'],
  ['a clip from episode 12', 'a clip about FIRST'],
  ['i said second episode', 'i said LIVE'],
  ['2 from the first one, 1 from the second one', '2 about FIRST, 1 about LIVE'],
  ["that's from the first episode, i said the second one", "that's about FIRST, i said LIVE"],
  ['another one from the new video', 'another one about LIVE'],
  ['a funny clip per episode', 'a funny clip about FIRST and a funny clip about LIVE'],
  [
    'from each episode the best moment',
    'the best moment about FIRST and the best moment about LIVE',
  ],
  // These name clips, or nothing.
  ...[
    'cut the joke from the second one',
    'one more, and make the second one square',
    'make the new video square',
    'not the first one, the second one',
    'max 30 seconds per video',
    'make a second video',
  ].map((text) => [text, text]),
])('films are known by their place: “%s”', (text, read) => {
  expect(speltAs([text!], EPISODES).replaceAll('DOGS', 'FIRST').replaceAll('ANNA', 'LIVE')).toBe(
    read,
  )
})

test('the other film, and the right one, is none of which the last plan has shown something', () => {
  const [first, live] = EPISODES
  for (const text of ['one more from the other episode', 'one more, this is the wrong episode'])
    expect(createFilmSpelling(EPISODES)(text, undefined, live)).toContain(filmWordOf('a'))
  expect(createFilmSpelling(EPISODES)('no, the other film', undefined, first)).toBe(
    `no, ${filmWordOf('b')}`,
  )
})

test('films are told by the names that people see', () => {
  const told = (text: string) => withFilmNames(text.replace('ANNA', WORDS.ANNA), FILMS)
  expect(told('2 clips about ANNA')).toBe('2 clips from “Interview_Anna final”')
  expect(told('Nobody says “bread of ANNA” in here, so')).toBe(
    'Nobody says “bread” in “Interview_Anna final”, so',
  )
})
