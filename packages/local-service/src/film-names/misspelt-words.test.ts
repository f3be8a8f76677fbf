import { expect, test } from 'vitest'

import { createWordSpelling } from './misspelt-words.ts'

const FILM =
  'Who needs lasagne? The marmot was on board, and Matteo has a guitar. We should have kids. The board was bored, and overtaken.'

test.each([
  ['one more about the lasange thing', 'one more about the lasagne thing'],
  ['it shuold start with the giutar', 'it should start with the guitar'],
  // What is known, or said in another form, is meant as it is written.
  ['the trailer overtakes it', 'the trailer overtakes it'],
  ['a reel with matteos marmots', 'a reel with matteos marmots'],
  ['2 vids pls, without the burglery', '2 vids pls, without the burglery'],
  [
    'see https://lasange.example/lasange and @lasange',
    'see https://lasange.example/lasange and @lasange',
  ],
])('"%s" is read as "%s"', (written, meant) => {
  expect(createWordSpelling(() => FILM.split(' '))(written)).toBe(meant)
})
