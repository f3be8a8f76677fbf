import { expect, test } from 'vitest'

import { sentencesOf, sentenceTextOf } from './sentences.ts'

test.each([
  ['There was a vet, a Mr. Lennox. He said yes.', 2],
  ['We saw Dr. Osei and Mrs. Lund! Then we left.', 2],
  ['He came on a Sunday. Mister Lund did.', 2],
])('“%s” has %i sentences', (text, count) => {
  const words = text.split(' ').map((word) => ({ text: word }))
  expect(sentencesOf(words).map(sentenceTextOf)).toHaveLength(count)
})
