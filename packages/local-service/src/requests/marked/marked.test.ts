import { expect, test } from 'vitest'

import { placesNamed } from '../lists/places.ts'
import { countNamed, furtherNamed } from './counts.ts'
import { lengthNamed, type MarkedLength } from './lengths.ts'

test.each([
  ['the first ten minutes', 'the first 10 minutes'],
  ['last half hour', 'the last 30 minutes'],
  ['from 3 to 5 min', '3:00 to 5:00'],
  ['minute 12 until minute 15', '12:00 to 15:00'],
  ['after the first hour', '1:00:00 to the end'],
  ['everything before 10:30', '0:00 to 10:30'],
  ['the five minutes from 20:00', '20:00 to 25:00'],
  ['the first 20 and the last 30 seconds', 'the first 20 seconds + the last 30 seconds'],
  ['20 seconds off the start and 30 off the end', 'the first 20 seconds + the last 30 seconds'],
  ['10 seconds from the beginning and 5 from the end', 'the first 10 seconds + the last 5 seconds'],
  ['from the beginning to 5 minutes', 'the first 5 minutes'],
  ['from 2 minutes 30 seconds to 5', '2:30 to 5:00'],
  ['the final third', 'the final third'],
  ['at 3.20', '3:20 to 4:20'],
  ['after the third minute', '3:00 to the end'],
  ['the fifth minute', '5:00 to 6:00'],
  ['clip from the first two minutes', 'within the first 2 minutes'],
  ['clip from 1:00 to 2:00', '1:00 to 2:00'],
  ['the beginning', 'the beginning'],
  ['the second video', ''],
  ['after the break', ''],
])('"%s" is the part of a film "%s", and so is its name', (said, phrase) => {
  const places = placesNamed(said, false)
  expect(places.map((place) => place.phrase).join(' + ')).toBe(phrase)
  for (const place of places) expect(placesNamed(place.phrase, false)).toEqual([place])
})

test.each<[string, number, string | undefined]>([
  ['length: 45', 30, 'about 45 seconds'],
  ['length: 5', 120, 'about 5 minutes'],
  ['length: a minute and a half', 30, 'about 90 seconds'],
  ['length: a minute forty', 30, 'about 100 seconds'],
  ['length: half as long', 60, 'about 30 seconds'],
  ['most: 1:30', 30, 'up to 90 seconds'],
  ['least: 20, most: 30', 40, '20 to 30 seconds'],
  ['longer: 10 seconds', 41, 'about 51 seconds'],
  ['longer: twice', 20, 'about 40 seconds'],
  ['shorter: a third', 30, 'about 20 seconds'],
  ['shorter: 20%', 30, 'about 24 seconds'],
  ['shorter: a minute', 30, undefined],
  ['length: whatever', 30, undefined],
])('"%s" of %d seconds is "%s"', (marked, seconds, phrase) => {
  const lengths = marked.split(', ').map((each) => {
    const [mark, text] = each.split(': ')
    return { mark, text } as MarkedLength
  })
  expect(lengthNamed(lengths, seconds * 1_000)?.phrase).toBe(phrase)
})

test('numbers are counted from those that there are', () => {
  const counts = ['4', 'a couple', 'half', 'twice as many', 'all but two', 'half a dozen', 'one']
  expect(counts.map((said) => countNamed(said, 8))).toEqual([4, 2, 4, 16, 6, 6, 1])
  const further = ['another', 'two more', 'a third one', 'a 4th', 'a few more', '3 extra']
  expect(further.map(furtherNamed)).toEqual([1, 2, 1, 1, 3, 3])
})

test('what an audience asks is a part of the film, in whatever words; what else is asked is a topic', () => {
  const named = [
    'Q+A',
    'the q and a session',
    'the questions from the audience',
    'the audience part',
    'where people ask questions',
    'the questions at the end',
  ]
  const phrasesOf = (said: string) => placesNamed(said, true).map(({ phrase }) => phrase)
  for (const said of named) expect([said, ...phrasesOf(said)]).toEqual([said, 'the questions'])
  for (const said of ['the question of money', 'the audience', 'questions about bread']) {
    expect([said, ...phrasesOf(said)]).toEqual([said])
  }
})
