import { expect, test } from 'vitest'

import { askedOf } from './asked.ts'

test.each([
  ["I'm Gunnar's granddaughter. Could you cut me a clip with my grandpa in it?", 'Gunnar'],
  ["Margaret was my mum. I'd love something where he talks about her", 'Margaret'],
  [
    "I'm the father with the fence. Is there a clip about me? Please make it",
    'the father with the fence',
  ],
  ['My sister Ruth is in it. Make a clip about her at the fair', 'your sister Ruth at the fair'],
  ['Make a clip about her divorce, for my friend Ruth', 'her divorce'],
])('“%s” is about %s', (text, topic) => {
  expect(askedOf(text).wanted.map(({ phrase }) => phrase)).toEqual([topic])
})
