import { expect, test } from 'vitest'

import { filmsAfter } from './film-list.ts'
import type { Film } from './film.ts'

const filmsOf = (...names: string[]): Film[] =>
  names.map((name) => ({ mediaId: name, name: null, fileName: `${name}.mp4` }))
const TAKES = filmsOf('take-1', 'take-2', 'take-3')
const HOLIDAY = filmsOf('beach', 'hotel', 'dinner_final')

const listAfter = (text: string, films = TAKES, isOfFilms = true) => {
  const after = filmsAfter(text, films, { films, isOfFilms })
  return after && [after.films.map((film) => films.indexOf(film) + 1).join(' '), after.text]
}

test.each([
  ['Leave out take 1', '2 3'],
  ['use the last take', '3'],
  ['only the last two', '2 3'],
  ['everything except take 2', '1 3'],
  ["Take 1 is bad, don't use it", '2 3'],
  ['start with take 3 and end with take 1', '3 2 1'],
  ['I want the second one at the end', '1 3 2'],
  ['Put take 3 before take 1', '3 1 2'],
  ['Use take 2 instead of take 1', '2 3'],
  ['swap take 1 with take 3', '3 2 1'],
  ['3, 1, 2', '3 1 2'],
  ['no, the other way round', '3 2 1'],
  ['Merge these, but start with the third clip', '3 1 2', 'Merge these'],
  ['please remove the first take and make it square', '2 3', 'make it square'],
])('of three takes, “%s” leaves %s', (text, films, left = '') => {
  expect(listAfter(text)).toEqual([films, left])
})

test.each([
  'make it 30 seconds long',
  'the first 30 seconds can go',
  'cut the first and last 10 seconds',
  '2 clips of each video',
])('“%s” says nothing of which films there are', (text) => {
  expect(listAfter(text)).toBeUndefined()
})

test('films go by their names, and beside clips only where they are called films', () => {
  expect(listAfter('the dinner before the beach', HOLIDAY)).toEqual(['3 1 2', ''])
  expect(listAfter('leave the hotel out', HOLIDAY)).toEqual(['1 3', ''])
  expect(listAfter('skip the first film, 3 clips', HOLIDAY, false)).toEqual(['2 3', '3 clips'])
  expect(listAfter('3 clips, without the hotel', HOLIDAY, false)).toEqual(['1 3', '3 clips'])
  expect(listAfter('3 clips, the hotel first', HOLIDAY, false)).toBeUndefined()
  expect(listAfter('delete the second one', HOLIDAY, false)).toBeUndefined()
})

test('"this one" is the film that comes with it', () => {
  const films = HOLIDAY.slice(0, 2)
  const after = (text: string) =>
    filmsAfter(text, films, { films, added: films.slice(1), isOfFilms: false })?.films
  expect(after('Take this one instead')).toEqual(films.slice(1))
  expect(after('this one too')).toEqual(films)
})
