import { expect, test } from 'vitest'

import { namesGivenIn } from './names-given.ts'

test.each([
  ['rename the flamingo one to "Flamingo rescue" pls', ['the flamingo one=Flamingo rescue'], 'pls'],
  [
    'the first one needs a better title, call it The boy on the pier',
    ['the first one=The boy on the pier'],
    '',
  ],
  ['give the first one the title "Hello"', ['the first one=Hello'], ''],
  [
    'make the flamingo one start with "two lads" and call it Flamingo rescue',
    ['it=Flamingo rescue'],
    'make the flamingo one start with "two lads"',
  ],
  ['call it flamingo rescue and make it square', ['it=flamingo rescue'], 'make it square'],
  [
    '3 clips, call the first one Salt & butter and the second one The sea',
    ['the first one=Salt & butter', 'the second one=The sea'],
    '3 clips',
  ],
  ['can you call the dog one ‘Tess, again’?', ['the dog one=Tess, again'], ''],
])('“%s” gives %j, and says “%s” beside', (text, names, rest) => {
  const said = namesGivenIn(text)
  expect([said.given.map(({ clip, name }) => `${clip}=${name}`), said.rest]).toEqual([names, rest])
})

test.each([
  "let's call it a day",
  'the clip where they call it the iPad clause',
  'the one about the boy called Jamie',
  'the title should be bigger',
])('“%s” gives no name', (text) => {
  expect(namesGivenIn(text)).toEqual({ given: [], rest: text })
})
