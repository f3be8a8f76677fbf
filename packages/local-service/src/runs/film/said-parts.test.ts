import { expect, test } from 'vitest'

import { timedWordsOf } from '../../media/speech.ts'
import { placesNamed } from '../../requests/index.ts'
import { stretchSaid } from './said-parts.ts'

const WORDS = timedWordsOf(
  'You pray in summer. In August the wasps came, and we fought. A jar of beer caught 400 wasps, and that saved the rest. In August it rained.',
  0,
)

test.each([
  ['"In August the wasps came" to "that saved the rest"', 'In … rest.'],
  ['"in august the wasp came" to "beer caught four hundred wasps"', 'In … wasps,'],
  ['"A jar" to "In August"', 'A … August'],
  ['"A jar" to the end', 'A … rained.'],
  ['0:00 to "the wasps came"', 'You … came,'],
  ['everything before "in August the wasps came"', 'You … summer.'],
  ['everything after "saved the rest"', 'In … rained.'],
  ['"that saved the rest" to "you pray in summer"', undefined],
  ['"the flood took it all" to "that saved the rest"', undefined],
])('%s is %j', (place, told) => {
  const [stretch] = stretchSaid(WORDS, placesNamed(place, false)[0]!)
  const said = WORDS.filter(
    ({ start, end }) => stretch && start >= stretch.startMs && end <= stretch.endMs,
  )
  expect(stretch && `${said[0]!.text} … ${said.at(-1)!.text}`).toBe(told)
})
