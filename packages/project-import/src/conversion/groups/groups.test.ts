/*
 * Tests how saved groups become nested items: which rows lose clips, how times and positions turn
 * relative to the group, and what happens to trims, layer order and row mix. The tests hand saved
 * rows to `convert` and check the `items`, `rows` or `codes` it returns.
 */
import { expect, test } from 'vitest'

import { animator, clip, convert, image, row, ticks, video } from '../testing/saved-projects.ts'

/**
 * `span` runs from start to end, and `fields` comes last so that a test can add trims or
 * visibility.
 */
const group = (id: string, span: number[], groupClips: string[], fields = {}) =>
  clip('CustomGroupClip', id, span, { groupClips, ...fields })
const square = (x: number) => ({ width: 100, height: 100, position: [x, 50] })

test('members leave their rows for one group, and count from its centre and start', () => {
  const propertyAnimator = animator({
    positionX: [
      [0, 300],
      [1, 400],
    ],
  })
  const { items, rows, codes } = convert([
    row('hidden', [image('left', [2, 4], { style: square(100) })], { visible: false }),
    row('shown', [
      image('right', [3, 5], { style: square(300), propertyAnimator }),
      image('free', [0, 1]),
    ]),
    row('groups', [
      group('outer', [2, 7], ['inner', 'left'], { rightTrim: 2 }),
      group('inner', [3, 5], ['right']),
    ]),
  ])
  expect(rows).toEqual({ hidden: [], shown: ['outer', 'free'], groups: [] })
  expect(codes).toEqual(['group-trim-dropped-by-main'])
  // `left` at 100 and `right` at 300 put the centre at 200, so they come out at -100 and 100.
  // `inner` starts at 3, one second into `outer`, and the keyframes 300 and 400 become 0 and 100
  // around its own centre of 300.
  expect(items.outer).toMatchObject({
    startTicks: ticks(2),
    transform: { x: 200, y: 50 },
    children: [
      { id: 'left', hidden: true, startTicks: 0, transform: { x: -100, y: 0 } },
      {
        id: 'inner',
        startTicks: ticks(1),
        transform: { x: 100, y: 0 },
        children: [{ startTicks: 0, animation: { 'transform.x': [{ value: 0 }, { value: 100 }] } }],
      },
    ],
  })
})

test('a group without members keeps its saved time, and one around other rows says so', () => {
  const { items, codes } = convert([
    row('low', [image('a', [0, 4])]),
    row('between', [group('empty', [1, 4], ['gone'], { leftTrim: 1, isVisible: false })]),
    row('high', [image('b', [0, 4]), group('around', [0, 4], ['a', 'b'])]),
  ])
  // The span 1 to 4 less a left trim of 1 starts at 2 and lasts 2.
  expect(items.empty).toMatchObject({ startTicks: ticks(2), durationTicks: ticks(2), hidden: true })
  // `empty` lies in the row between `a` and `b`, which one group now draws together.
  expect(codes).toEqual(['group-interleaved-layers'])
})

test('a row effect that a group lists stays in its row', () => {
  const blur = clip('EffectClip', 'blur', [0, 1], { sceneEffectId: 'blur' })
  const { rows } = convert([
    row('row', [image('a', [0, 1]), blur, group('g', [0, 1], ['a', 'blur'])]),
  ])
  expect(rows.row).toEqual(['g', 'blur'])
})

// In the third case the group row already has a gain of 0.8, so the member keeps 1 and the loss is
// reported.
test.each([
  [{}, { muted: true }, { muted: true, gain: 1 }, []],
  [{}, { volume: 0.5 }, { muted: false, gain: 0.5 }, []],
  [{ volume: 0.8 }, { volume: 0.5 }, { gain: 1 }, ['group-member-layer-mix']],
  [{ muted: true }, {}, { muted: false }, ['group-member-layer-mix']],
])('a member takes along the mix of its row (%#)', (groupRow, memberRow, audio, found) => {
  const { items, codes } = convert([
    row('first', [image('a', [0, 1]), group('g', [0, 1], ['a', 'b'])], groupRow),
    row('second', [video('b', [0, 1])], memberRow),
  ])
  expect([items.b, codes]).toMatchObject([{ audio }, found])
})
