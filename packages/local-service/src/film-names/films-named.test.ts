import { expect, test } from 'vitest'

import { filmWordOf } from './film-words.ts'
import { withFilmNames, withFilmWords } from './films-named.ts'

const FILMS = [
  { mediaId: 'a', name: null, fileName: 'dogs.mp4' },
  { mediaId: 'b', name: 'Interview_Anna final', fileName: 'IMG_2034.mov' },
]
const WORDS = { DOGS: filmWordOf('a'), ANNA: filmWordOf('b') }

const speltAs = (text: string, films = FILMS, latest?: (typeof FILMS)[number]): string =>
  withFilmWords(text, films, { latest })
    .replaceAll(WORDS.DOGS, 'DOGS')
    .replaceAll(WORDS.ANNA, 'ANNA')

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
  ['3 clips of the dogs, without the interview', '3 clips about DOGS, without the interview'],
  ['dogs: 2 clips, interview anna: one', '2 clips about DOGS, one about ANNA'],
  ['Dogs - 1 clip about the vet', '1 clip about the vet of DOGS'],
  ['- dogs: 4\n- interview anna (2)', '- 4 about DOGS\n- 2 about ANNA'],
  ['dogs: 2 square, interview anna: 1 wide', '2 square about DOGS, 1 wide about ANNA'],
  ['2 dogs clips and interview anna x1', '2 about DOGS and 1 about ANNA'],
  // These name no film: a part, a time, a result, something that is talked of.
  ...[
    '2 clips from the second half',
    'everything from 2:30 on',
    'make the second video shorter',
    '3 clips about dogs',
    '2 dogs, upright',
    'use the second, skip the last',
    'a clip from the final minutes',
  ].map((text) => [text, text]),
])('of two films, "%s" is read as "%s"', (text, read) => {
  expect(speltAs(text!)).toBe(read)
})

test('the other film is the one that was not named last, and a single film needs no name', () => {
  expect(speltAs('no, from the other video', FILMS, FILMS[0])).toBe('no, about ANNA')
  expect(speltAs('2 clips from the other video')).toBe('2 clips from the other video')
  expect(speltAs('2 clips from the dogs', FILMS.slice(0, 1))).toBe('2 clips from the dogs')
})

test('films are told by the names that people see', () => {
  const told = (text: string) => withFilmNames(text.replace('ANNA', WORDS.ANNA), FILMS)
  expect(told('2 clips about ANNA')).toBe('2 clips from “Interview_Anna final”')
  expect(told('Nobody says “bread of ANNA” in here, so')).toBe(
    'Nobody says “bread” in “Interview_Anna final”, so',
  )
})
