import { expect, test } from 'vitest'

import { filmWordOf } from '../../../film-names/film-words.ts'
import { withFilmClips } from './clips-of-film.ts'

const [TALK, TOUR] = [filmWordOf('talk'), filmWordOf('tour')]
const CLIPS = {
  titles: ['The oven', 'A letter', 'The sea', 'joined'],
  films: [[TALK], [TOUR], [TALK], [TALK, TOUR]],
  filmCalled: ([stem]: string[]) => (stem === 'henrik' ? TALK : undefined),
}

test.each([
  [`everything from ${TALK} wide`, 'clips 1 and 3 wide'],
  [`All the clips about ${TALK} can go`, 'clips 1 and 3 can go'],
  [`the ones of ${TOUR} square`, 'clip 2 square'],
  ["all of Henrik's: wide", 'clips 1 and 3: wide'],
  ["all of Henrik's jokes in one", "all of Henrik's jokes in one"],
  [`one more about ${TALK}`, `one more about ${TALK}`],
])('“%s” means the clips that show only that film', (text, told) => {
  expect(withFilmClips(text, CLIPS)).toBe(told)
})
