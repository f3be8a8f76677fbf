/*
 * Checks which spoken line becomes the title when a message wants another one without giving it.
 * The lines come from a replaced `titlesWithin`, so the choice among them is all that is tested.
 */
import { expect, test } from 'vitest'

import { BAKERS, finishedClips } from '../testing/finished-clips.ts'
import { withText } from '../text-wish.ts'
import type { Titled } from './titled.ts'

const { made, facts } = finishedClips(BAKERS)
const LINES = ['The roof nearly finished us', 'The beam was like cake', 'A long year']
const KNOWN = { ...facts, titlesWithin: () => LINES }
/**
 * The roof already has the first of `LINES` as its title. That one is passed over, which makes the
 * beam line the first choice.
 */
const there = {
  ...made,
  results: { ...made.results!, titles: ['Lost in the dough', 'The roof nearly finished us'] },
}

const titledBy = (text: string): Partial<Titled> => withText(there, text, KNOWN).titled ?? {}

test.each([
  ['the roof one needs a better title', 'The beam was like cake'],
  ['a catchier title for the roof one, something with the year', 'A long year'],
  ['drop the ring one, and find a better title for the roof', 'The beam was like cake'],
  ['rename the second clip', 'The beam was like cake'],
])('“%s” calls the clip “%s”, which is said there', (text, title) => {
  expect(titledBy(text).titles).toEqual([{ projectId: 'roof', title, isNamed: true }])
})

test('a title that is too long gives way to a short one that still tells the clip', () => {
  const lines = ['The roof nearly finished all of us', 'A very long year', 'The old roof beam']
  const known = {
    ...facts,
    titlesWithin: (_: unknown, isOpen = (_line: string): boolean => true) => lines.filter(isOpen),
  }
  const titleOf = (text: string) => withText(there, text, known).titled?.titles[0]?.title
  // The present title has 27 characters, so at most 26 will do. Of the lines that fit, one that
  // shares "roof" with the title comes first.
  expect(titleOf('the title of the roof one feels long')).toBe('The old roof beam')
  // Four words or fewer must also read as a name, which "A very long year" fails by its "A".
  expect(titleOf('the title of the roof one: 4 words max')).toBe('The old roof beam')
})

test('nothing is renamed where nobody says what its title is to tell, or wants another one', () => {
  // No line tells of beer, so the clip's place is handed back to ask about.
  const unsaid = titledBy('the roof one needs a better title, something with beer')
  expect([unsaid.titles, unsaid.asking]).toEqual([[], [1]])
  const dull = titledBy('the title of the roof one is odd')
  expect([dull.titles, dull.asking]).toEqual([[], [1]])
  // A complaint alone renames nothing, but the lines that would do are offered.
  expect(dull.others?.map(({ title }) => title)).toEqual(LINES.slice(1))
})
