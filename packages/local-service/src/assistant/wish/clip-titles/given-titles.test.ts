import { expect, test } from 'vitest'

import { BAKERS, finishedClips } from '../testing/finished-clips.ts'
import type { Wish } from '../wish.ts'
import { withTitlesGiven } from './given-titles.ts'

const { made, facts } = finishedClips(BAKERS)

/** What each clip is called by a message, and all of it that anybody reads who cuts clips */
function calledBy(text: string, there: Wish) {
  const read: string[] = []
  const wish = withTitlesGiven(there, text, facts, (rest) => {
    read.push(rest)
    return there
  })
  const { titles = [], ofUnknown = [], ofPlanned = [] } = wish?.titled ?? {}
  return {
    titles: titles.map(({ projectId, title }) => `${projectId}: ${title}`),
    open: [...ofUnknown, ...ofPlanned.map(({ name }) => name)],
    read,
  }
}

test.each([
  ['rename the roof one to "The stollen was dry" pls', ['roof: The stollen was dry'], [], []],
  ['The ring one is great. Call it Lost in Canada', ['ring: Lost in Canada'], [], []],
  ['call the second one Cake, and make it square', ['roof: Cake'], [], ['make it square']],
  ['call it Cake', [], ['Cake'], []],
])('“%s” touches nothing that clips say', (text, titles, open, read) => {
  expect(calledBy(text, made)).toEqual({ titles, open, read })
})

test('“it” is the clip that was spoken of last, and what is to be made where nothing is', () => {
  expect(calledBy('call it Cake', { ...made, spokenOf: [1] }).titles).toEqual(['roof: Cake'])
  const first = { request: '1 clip', goal: 'CLIPS' as const, count: 1, links: [] }
  expect(calledBy('call it Cake', first).open).toEqual(['Cake'])
})
