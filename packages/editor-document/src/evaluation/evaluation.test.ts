import { describe, expect, test } from 'vitest'

import type { Composition, WrapMode } from '../items/index.ts'
import {
  audio,
  captions,
  group,
  project,
  rowEffect,
  seconds,
  text,
  video,
} from '../test-projects.ts'
import {
  compositionDurationTicks,
  compositionFrameCount,
  findClip,
  groupLocalBounds,
  isOnFrameGrid,
  itemDurationTicks,
  itemsAtTick,
  rotatedBoxesBounds,
  visibleSourceRect,
  walkItems,
  wrapContentTicks,
} from './index.ts'

test('a group unfolds into its children, each cut to what the group shows', () => {
  const inner = group('inner', 3, [text('deep', 0, 9)], { hidden: true })
  const outer = group('outer', 10, [text('early', 0, 4), inner], {
    contentInTicks: seconds(2),
    durationTicks: seconds(5),
  })
  const spans = [...walkItems([outer])].map((span) => [
    span.item.id,
    ...[span.startTicks, span.fromTicks, span.toTicks].map((ticks) => ticks / seconds(1)),
    span.hidden,
  ])
  expect(spans).toEqual([
    ['outer', 10, 10, 15, false],
    ['early', 8, 10, 12, false],
    ['inner', 11, 11, 15, true],
    ['deep', 11, 11, 15, true],
  ])
})

test.each([
  [group('g', 0, [text('a', 1, 0.5)], { contentInTicks: seconds(1) }), 0.5],
  [group('g', 0, []), 0],
  [group('g', 0, [], { contentInTicks: -seconds(1) }), 1],
])('a group lasts until its last child ends', (item, length) => {
  expect(itemDurationTicks(item)).toBe(seconds(length))
})

describe('the length of a project', () => {
  const captioned = { toTicks: seconds(5) }
  const spoken = video('v', 1, 2, { speed: 2, captioned })

  test.each<[string, Composition, number]>([
    ['is nothing without items', project({ main: [] }), 0],
    ['counts hidden items', project({ a: [text('x', 1, 2, { hidden: true })] }), 3],
    [
      'counts captions that outlast their clip',
      project({ a: [spoken] }, { captions: captions() }),
      3.5,
    ],
    [
      'but not those that are hidden',
      project({ a: [spoken] }, { captions: { ...captions(), hidden: true } }),
      3,
    ],
    [
      'and none beyond the group they stand in',
      project(
        { a: [group('g', 0, [spoken], { durationTicks: seconds(3.2) })] },
        { captions: captions() },
      ),
      3.2,
    ],
  ])('%s', (_, value, length) => {
    expect(compositionDurationTicks(value)).toBe(seconds(length))
  })

  test('leaves hidden rows out, and a begun frame counts whole', () => {
    const value = project({ a: [text('x', 0, 9)], b: [text('y', 0, 1 + 1 / 600)] })
    value.timeline.layers[0]!.hidden = true
    expect(compositionFrameCount(value)).toBe(31)
  })
})

test('what lies under a time, and which clip has an id', () => {
  const value = project({
    a: [text('x', 0, 1, { hidden: true }), group('g', 1, [text('y', 0, 1)])],
    b: [audio('z', 0, 2)],
    c: [rowEffect('e', 0, 1)],
  })
  const under = (time: number) =>
    itemsAtTick(value, seconds(time)).map((hit) => [hit.layerIndex, hit.itemIndex, hit.item.id])
  expect(under(0.5)).toEqual([
    [1, 0, 'z'],
    [2, 0, 'e'],
  ])
  expect(under(1)).toEqual([
    [0, 1, 'g'],
    [1, 0, 'z'],
  ])
  expect(['x', 'y', 'g', 'e', 'none'].map((id) => findClip(value, id)?.id)).toEqual([
    'x',
    'y',
    undefined,
    undefined,
    undefined,
  ])
})

test.each<[WrapMode, number, number | undefined]>([
  ['repeat', -1, 9],
  ['repeat', 10, 0],
  ['ping_pong', 15, 5],
  ['ping_pong', -3, 3],
  ['clamp', 12, 10],
  ['empty', 10, undefined],
  ['empty', 9, 9],
])('%s shows content time %d of a source of 10 at %s', (wrap, time, shown) => {
  expect(wrapContentTicks(time, 10, wrap)).toBe(shown)
  expect(wrapContentTicks(time, 0, wrap)).toBeUndefined()
})

test('a clip at its own speed needs whole frames of content, another one of the timeline', () => {
  const odd = seconds(1) + 1
  const clip = { contentInTicks: 0, durationTicks: seconds(1) }
  expect(isOnFrameGrid(clip, odd, 30)).toBe(true)
  expect(isOnFrameGrid({ ...clip, speed: 2 }, odd, 30)).toBe(false)
  expect(isOnFrameGrid({ ...clip, speed: 2, contentInTicks: odd }, 0, 30)).toBe(true)
  expect(isOnFrameGrid({ ...clip, durationTicks: odd }, 0, 30)).toBe(false)
})

test('crop and zoom leave a part of the source that stays inside of it', () => {
  const crop = { left: 0.5, right: 0, top: 0, bottom: 0.5 }
  expect(visibleSourceRect()).toBeUndefined()
  expect(visibleSourceRect(crop)).toEqual({ x: 0.5, y: 0, width: 0.5, height: 0.5 })
  expect(visibleSourceRect(crop, { factor: 0.5 })).toEqual(visibleSourceRect(crop))
  expect(visibleSourceRect(crop, { factor: 2, centerX: 1, centerY: 0 })).toEqual({
    x: 0.75,
    y: 0,
    width: 0.25,
    height: 0.25,
  })
})

test('boxes that are turned take the room of their corners', () => {
  const box = { x: 10, y: 20, width: 8, height: 2 }
  const turned = rotatedBoxesBounds([{ ...box, rotation: Math.PI / 2 }])
  expect(turned.x).toBeCloseTo(9)
  expect(turned.height).toBeCloseTo(8)

  const nested = group('n', 0, [text('t', 0, 1, { transform: { ...box, x: 5, y: 0 } })], {
    transform: { x: 100, y: 0, scale: 2, rotation: Math.PI / 2 },
  })
  const bounds = groupLocalBounds(group('g', 0, [nested, audio('a', 0, 1)]))
  const expected = { x: 98, y: 2, width: 4, height: 16 }
  for (const side of ['x', 'y', 'width', 'height'] as const) {
    expect(bounds[side]).toBeCloseTo(expected[side])
  }
  expect(groupLocalBounds(group('g', 0, []))).toEqual({ x: 0, y: 0, width: 0, height: 0 })
})
