import { expect, test } from 'vitest'

import { converse } from '../../judged/converse.ts'

const TALKS = '«Ann.mp4 300, Ben.mp4 320, Cleo.mp4 280»'

test.each([
  ['a 1 minute summary of each', 'Ben in square', 'Ben', 1],
  ['a 1 minute summary of each', 'all of them square', 'Ann,Ben,Cleo', 3],
  ['one teaser each', 'the Cleo teaser a bit longer', 'Cleo', 1],
  ['one teaser each', 'now Cleo and Ben as one film', 'Cleo,Ben', 1],
  ['each by itself', 'the last one without the pauses', 'Cleo', 1],
])('after “%s”, “%s” makes anew what it names', (order, text, films, outputs) => {
  const { brief } = converse([`${TALKS} ${order}`, 'start', text])
  expect(brief?.media.join()).toBe(films)
  expect(brief?.outputs).toBe(outputs)
})

test('what is ordered of other films than those of the last results holds these', () => {
  const first = [`${TALKS} a 1 minute film from Ann and Ben`, 'start']
  expect(converse([...first, '2 clips of Cleo']).brief?.media).toContain('Cleo')
  expect(converse([...first, 'a 2 minute film of all three']).brief?.media).toHaveLength(3)
})
