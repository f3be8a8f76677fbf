import { expect, test } from 'vitest'

import { shapesListed } from './shapes-listed.ts'

const NAMES = ['goose story', 'fire', 'sauce']
const [UPRIGHT, WIDE, SQUARE] = [['9:16'], ['16:9'], ['1:1']]
const BOTH = ['9:16', '16:9']

test.each([
  ['goose story and the fire in portrait, and the sauce in landscape', [UPRIGHT, UPRIGHT, WIDE]],
  ['goose, fire upright, sauce wide', [UPRIGHT, UPRIGHT, WIDE]],
  ['the sauce in landscape for YouTube, the goose and fire for tiktok', [UPRIGHT, UPRIGHT, WIDE]],
  ['in square: the fire and the goose. in portrait: the sauce', [SQUARE, SQUARE, UPRIGHT]],
  ['in square the fire and the goose, in portrait the sauce', [SQUARE, SQUARE, UPRIGHT]],
  ['two wide ones, fire and goose, and an upright one of the sauce', [WIDE, WIDE, UPRIGHT]],
  ['the fire in portrait and a wide one of the sauce', [undefined, UPRIGHT, WIDE]],
  ['a wide one of the sauce and the fire in portrait', [undefined, UPRIGHT, WIDE]],
  ['a tall one about the goose and two wide ones', [UPRIGHT, undefined, undefined]],
  ['goose and fire in portrait, and the sauce in both', [UPRIGHT, UPRIGHT, BOTH]],
  ['the goose upright and wide, the fire and the sauce only wide', [BOTH, WIDE, WIDE]],
  ['the goose, the fire and the sauce, in portrait for Instagram', []],
  ['the goose, the fire and the sauce, each upright and wide', []],
  ['goose, fire and sauce, the first two wide, the last one square', []],
  ['the goose wide, the others upright', []],
])('what “%s” says of shapes is said of each name of a list', (text, shapes) => {
  expect(shapesListed(text, NAMES)).toEqual(shapes)
})
