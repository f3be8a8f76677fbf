import { expect, test } from 'vitest'

import { shapeOfPlace } from './places.ts'
import { namesShapesApart, shapesOfEachIn } from './shapes-of-each.ts'

const [UPRIGHT, WIDE, SQUARE] = ['9:16', '16:9', '1:1'] as const

test.each([
  ['the goat, upright AND wide', [UPRIGHT, WIDE]],
  ['each in 16:9 & 1:1', [WIDE, SQUARE]],
  ['once for insta reels and once for youtube', [UPRIGHT, WIDE]],
  ['one for my phone, one for the telly', [UPRIGHT, WIDE]],
  ['wide for the shop n upright for my mum', [WIDE, UPRIGHT]],
  ['all three wide and square', [WIDE, SQUARE]],
  ['the goat in both formats please', [UPRIGHT, WIDE]],
  ['the goat also in square, both versions', [UPRIGHT, SQUARE]],
  ['replace it by another story. both versions', [UPRIGHT, WIDE]],
  ['everything in the other format too', [UPRIGHT, WIDE]],
  ['the boy, for both please, YouTube and Instagram', [WIDE, UPRIGHT]],
  ["in every shape you've got", [UPRIGHT, WIDE, SQUARE]],
])('“%s” wants the same clip in %j', (text, shapes) => {
  expect(shapesOfEachIn(text)).toEqual(shapes)
})

test.each([
  'the goat upright and the organ wide',
  'two wide and one square',
  '2 more. one wide, one square',
  '2 more clips, 15 seconds each, one wide one upright',
  'the wide one upright',
  'make the first one wide, and a square version of the last one',
  'the dock one square and the wide bread van can go',
  'square, not upright',
  'square, for the screen in the shop',
  'all the same shape',
  'make both versions of the goat shorter',
  'not both versions, one will do',
  'leave out the swearing in both',
  'cut the last line of the goat, both versions',
  'the other format',
])('“%s” wants no clip in several shapes', (text) => {
  expect(shapesOfEachIn(text)).toEqual([])
})

test.each([
  [
    'the goose and the fire in portrait for Instagram, and the sauce in landscape for YouTube',
    true,
  ],
  ['the goose and the fire, each upright and wide', false],
  ['the goose and the fire in portrait', false],
])('whether “%s” gives each clip a shape of its own: %s', (text, isApart) => {
  expect(namesShapesApart(text)).toBe(isApart)
})

test('“both formats” and “same deal” are those in which the others come', () => {
  const there = { shapes: [UPRIGHT, SQUARE], isUsual: true }
  expect(shapesOfEachIn('the goat too, both formats', there)).toEqual([UPRIGHT, SQUARE])
  expect(shapesOfEachIn('the goat too, same deal', there)).toEqual([UPRIGHT, SQUARE])
  expect(shapesOfEachIn('the goat too, same deal', { ...there, isUsual: false })).toEqual([])
  expect(shapesOfEachIn('the goat wide, same deal', there)).toEqual([])
  const since = { ...there, isLatest: false }
  expect(shapesOfEachIn('same for the goat', since)).toEqual([])
  expect(shapesOfEachIn('the goat too, same as the others', since)).toEqual([UPRIGHT, SQUARE])
})

test.each([
  ['5 clips under 25 s. YouTube format', WIDE],
  ['two for our YouTube channel', WIDE],
  ['two for YouTube Shorts', UPRIGHT],
  ['one short for YouTube', UPRIGHT],
  ['3 clips for TikTok and YouTube', UPRIGHT],
  ['one more from the cook, as a story', UPRIGHT],
  ['two for stories, please', UPRIGHT],
  ['as a story it works', undefined],
  ['3 clips for our website', undefined],
  ['the night when the telly broke', undefined],
  ['clips from this YouTube link', undefined],
])('“%s” is posted as %s', (text, shape) => {
  expect(shapeOfPlace(text)).toBe(shape)
})
