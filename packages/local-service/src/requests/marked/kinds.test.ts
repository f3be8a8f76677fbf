import type { MarkedPassage } from '@kavrix/request-reader'
import { expect, test } from 'vitest'

import { plainMarksIn } from './plain-marks.ts'

type Marked = [mark: MarkedPassage['mark'], text: string]

test.each<[string, Marked[], Marked[]]>([
  [
    'One funny, one dead serious',
    [['other', 'One funny, one dead serious']],
    [
      ['some', 'One'],
      ['wanted', 'funny ones'],
      ['some', 'one'],
      ['wanted', 'dead serious ones'],
    ],
  ],
  [
    'half of them serious and half of them light',
    [
      ['some', 'half'],
      ['other', 'them serious and half of them light'],
    ],
    [
      ['some', 'half'],
      ['wanted', 'serious ones'],
      ['some', 'half'],
      ['wanted', 'light ones'],
    ],
  ],
  [
    '1 sad clip about the barn, 2 funny ones',
    [
      ['some', '1'],
      ['other', 'sad'],
      ['wanted', 'the barn'],
      ['some', '2'],
      ['other', 'funny'],
    ],
    [
      ['some', '1'],
      ['wanted', 'sad ones about the barn'],
      ['some', '2'],
      ['wanted', 'funny ones'],
    ],
  ],
  // Nobody can tell by the words how a clip looks.
  ['3 cinematic ones', [['other', 'cinematic']], [['other', 'cinematic']]],
  [
    'one with my face blurred',
    [['other', 'with my face blurred']],
    [['other', 'with my face blurred']],
  ],
  ['one about anything', [['wanted', 'anything']], []],
  [
    'nothing sad. 4 funny ones',
    [
      ['wanted', 'sad'],
      ['count', '4'],
      ['wanted', 'funny'],
    ],
    [
      ['unwanted', 'anything sad'],
      ['count', '4'],
      ['wanted', 'funny ones'],
    ],
  ],
  // What somebody refuses, or gives as the reason for it, is nothing that they want.
  [
    'no flood stuff, too sad',
    [
      ['unwanted', 'flood stuff'],
      ['wanted', 'sad'],
    ],
    [
      ['unwanted', 'flood stuff'],
      ['unwanted', 'anything sad'],
    ],
  ],
  ["that one isn't even funny", [['other', 'funny']], []],
  [
    'the warm and tender moments',
    [
      ['wanted', 'warm'],
      ['other', 'tender'],
    ],
    [['wanted', 'warm and tender ones']],
  ],
  [
    '2 patient stories (the pea and the bride)',
    [
      ['some', '2'],
      ['wanted', 'patient stories'],
      ['wanted', 'the pea'],
      ['wanted', 'the bride'],
    ],
    [
      ['some', '2'],
      ['wanted', 'the pea'],
      ['wanted', 'the bride'],
    ],
  ],
  [
    'the goose has to be in, and Mabel of course',
    [['wanted', 'the goose']],
    [
      ['wanted', 'the goose'],
      ['wanted', 'Mabel'],
    ],
  ],
  // What a story does to people is what it is like, whoever they are.
  [
    'one that makes people laugh one that makes my sisters cry',
    [
      ['some', 'one'],
      ['other', 'that makes people laugh one that makes my sisters cry'],
    ],
    [
      ['some', 'one'],
      ['wanted', 'funny ones'],
      ['some', 'one'],
      ['wanted', 'sad ones'],
    ],
  ],
  [
    'the king who made everybody laugh',
    [['wanted', 'the king who made everybody laugh']],
    [['wanted', 'the king who made everybody laugh']],
  ],
  ['12 clips, no doubles', [['other', 'no doubles']], []],
])('what "%s" wants of some clips, marked as %j, counts as %j', (whole, marked, counted) => {
  const passages = marked.map(([mark, text]): MarkedPassage => {
    return { mark, text, start: whole.indexOf(text), likelihood: 1, contrary: 0 }
  })
  expect(plainMarksIn(passages, whole).map(({ mark, text }) => [mark, text])).toEqual(counted)
})
