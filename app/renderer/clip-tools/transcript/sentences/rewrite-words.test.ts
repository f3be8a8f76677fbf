import { expect, test } from 'vitest'

import { correctedLine } from './rewrite-words.ts'

const HEARD = 'And what does a use by sickle cast? It has a sickle.'.split(' ')

test.each([
  ['What does a use by sickle cast?', 'sickle', 'bicycle', 'What does a use by bicycle cast?'],
  ['What does a use by sickle cast?', 'cast?', 'cost?', 'What does a use by sickle cost?'],
  ['What does a use by sickle cast?', 'what', 'how', 'How does a use by sickle cast?'],
  ['What does a use\nby sickle cast?', 'sickle', 'bicycle', 'What does a use\nby bicycle cast?'],
  ['It has a sickle', 'sickle.', 'big bicycle.', 'It has a big bicycle'],
  ['It has a sickle', 'sickle', 'bicycle', 'It has a sickle'],
  ['My sickle', 'sickle', 'bicycle', 'My sickle'],
])('of "%s", with "%s" corrected to "%s", becomes "%s"', (line, word, written, corrected) => {
  const from = HEARD.indexOf(word)
  expect(correctedLine(line, HEARD, { from, until: from + 1 }, written.split(' '))).toBe(corrected)
})
