import { type Laid, multiply, numbers, placeIn, roomFor, type Rows } from './multiplying.ts'

const HEADS = 4
const MOST_PIECES = 128
const MOST_OF_HEAD = 128

const squared = (): number => roomFor((MOST_PIECES + 4) * MOST_PIECES)
const [keys, values, shares] = [squared(), squared(), squared()]
const nothing = roomFor(Math.max(MOST_PIECES, MOST_OF_HEAD))

/** How much each piece heeds each of them: the likenesses become shares of one. */
function makeShares(count: number, step: number, scale: number): void {
  for (let row = shares; row < shares + count * step; row += step) {
    let highest = -Infinity
    for (let at = row; at < row + count; at++) highest = Math.max(highest, numbers[at]!)
    let sum = 0
    for (let at = row; at < row + count; at++)
      sum += numbers[at] = Math.exp(scale * (numbers[at]! - highest))
    for (let at = row; at < row + count; at++) numbers[at]! /= sum
  }
}

/** What each piece of a text hears from all of them. It asks, is asked, and tells, one beside the other. */
export function hear({ at, step }: Rows, heard: Rows, count: number): void {
  const size = step / 3 / HEADS
  const columns = Math.ceil(count / 8) * 8
  const asked: Laid = { at: keys, bias: nothing, inner: size, columns }
  const told: Laid = { at: values, bias: nothing, inner: count, columns: size }
  for (let head = 0; head < HEADS; head++) {
    const own = at + head * size
    for (let piece = 0; piece < count; piece++) {
      const key = own + piece * step + step / 3
      const value = key + step / 3
      for (let place = 0; place < size; place++) {
        numbers[keys + placeIn(size, place, piece)] = numbers[key + place]!
        numbers[values + placeIn(count, piece, place)] = numbers[value + place]!
      }
    }
    multiply({ at: own, step }, asked, { at: shares, step: columns }, count)
    makeShares(count, columns, 1 / Math.sqrt(size))
    const next = { at: heard.at + head * size, step: heard.step }
    multiply({ at: shares, step: columns }, told, next, count)
  }
}
