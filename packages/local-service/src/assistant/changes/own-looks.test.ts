import { expect, test } from 'vitest'

import { converse } from '../../judged/converse.ts'

test.each([
  [
    ['2 clips of 20 seconds and one of a minute'],
    ['about 20 seconds', 'about 20 seconds', 'about 60 seconds'],
  ],
  [['2 for TikTok, 1 for YouTube'], ['9:16', '9:16', undefined]],
  [['2 for instagram and 1 for youtube, normal video format'], ['9:16', '9:16', undefined]],
  [
    ['3 clips', 'make number 1 longer, around 25 seconds'],
    ['about 25 seconds', undefined, undefined],
  ],
  [['one square, one landscape, one vertical'], ['1:1', '16:9', '9:16']],
  [['3 clips of 20 seconds, one of them square'], ['1:1', undefined, undefined]],
  [['rye x2 square, the oven x1 wide'], ['1:1', '1:1', '16:9']],
  [['12:00-12:45 20 sec, 20:10-20:50 30 sec'], ['about 20 seconds', 'about 30 seconds']],
  [
    ['rye – 2 clips – 20 sec\nthe oven – 1 clip – 45 sec'],
    ['about 20 seconds', 'about 20 seconds', 'about 45 seconds'],
  ],
  [['a vertical one from 12:00-12:45 and a wide one from 20:10-20:50'], ['9:16', '16:9']],
  [
    ['rye, the oven, the truck', '20, 40, 60 secs'],
    ['about 20 seconds', 'about 40 seconds', 'about 60 seconds'],
  ],
  [['3 clips: square, wide, vertical'], ['1:1', '16:9', '9:16']],
  [['12:00-12:45 square, 20:10-20:50'], ['1:1', undefined]],
  [
    ['rye, the oven, the truck', 'the truck 45 seconds, the others 20'],
    ['about 20 seconds', 'about 20 seconds', 'about 45 seconds'],
  ],
  [
    ['2 about rye, 1 about the oven', 'oven wide'],
    [undefined, undefined, '16:9'],
  ],
  [['The ski hill and the moose. The moose in landscape'], [undefined, '16:9']],
  [
    ['3 clips', 'first two square rest stays'],
    ['1:1', '1:1', undefined],
  ],
  [
    ['3 clips', 'the last one forty seconds'],
    [undefined, undefined, 'about 40 seconds'],
  ],
])('%j gives planned clips these looks: %j', (texts, looks) => {
  const { clips } = converse(texts).brief!
  expect(clips!.map(({ aspect, lasting }) => aspect ?? lasting)).toEqual(looks)
})
