import { expect, test } from 'vitest'

import { converse } from '../../judged/converse.ts'

const TWO_FILMS = ['2 clips', 'start', 'another film']

test.each([
  ['3 clips please', '3 clips of the strongest moments'],
  ['Make 2 clips of this video', '2 clips of the strongest moments'],
  ['one about the cake and one about the gnome', '2 clips, one each about the cake and the gnome'],
  ['the same for this one please', '2 clips of the strongest moments'],
])('what is ordered of a further film, “%s”, comes beside all clips', (order, plan) => {
  const { brief, plan: told } = converse([...TWO_FILMS, order])
  expect(told).toBe(plan)
  expect(brief).toMatchObject({
    media: ['other'],
    clips: [
      { projectId: 'result-0', becomes: 'kept' },
      { projectId: 'result-1', becomes: 'kept' },
    ],
  })
})

test.each([
  // Of the further film, there are clips or not.
  [[], 'the first one in wide', ['talk'], ['result-0']],
  [['1 clip', 'start'], 'number 2 a bit shorter, 15 seconds', ['talk'], ['result-1']],
  [['1 clip', 'start'], 'the last one in wide', ['other'], ['result-2']],
  [
    ['1 clip', 'start'],
    'make them all square',
    ['talk', 'other'],
    ['result-0', 'result-1', 'result-2'],
  ],
])('beside a further film, %j, “%s” speaks of any clip', (orders, order, media, changed) => {
  const { brief } = converse([...TWO_FILMS, ...orders, order])
  const clips = brief?.clips?.filter(({ becomes }) => becomes === 'changed')
  expect([brief?.media, clips?.map(({ projectId }) => projectId)]).toEqual([media, changed])
})

test('clips of the first film go and come back once there is a second one', () => {
  const made = [...TWO_FILMS, '1 clip', 'start', 'delete the first one']
  expect(converse(made).card).toMatchObject({ clips: ['result-1', 'result-2'] })
  expect(converse([...made, 'bring it back']).card).toMatchObject({
    clips: ['result-0', 'result-1', 'result-2'],
  })
})
