import { countNamed } from './marked/counts.ts'
import { isLength } from './marked/lengths.ts'
import { certainly, endOf } from './marked/passages.ts'
import type { Reading } from './reading.ts'
import { SHAPE_WORDS, shapeIn } from './words/looks.ts'

const SHAPES = new RegExp(String.raw`\b(?:${SHAPE_WORDS}|1:1|9:16|16:9)\b`, 'gi')
const SECONDS = /\b(?:\d+(?:[ -]?(?:s|secs?|seconds?))?)\b/gi
const AND = /^(?:\s*[,/&]\s*)?(?:\s*and\s+)?$/i

/** The values that a text lists; none where other words stand between them, or they are all the same */
function valuesIn(text: string, values: RegExp): string[] {
  const found = [...text.matchAll(values)]
  const isList = found.every(({ index }, at) => {
    const before = found[at - 1]
    return !before || AND.test(text.slice(before.index + before[0].length, index))
  })
  const told = found.map(([value]) => value)
  return isList && new Set(told).size > 1 ? told : []
}

/** Any one clip */
const ONE = certainly('some', '1')

/** "3 clips: 20, 40 and 60 seconds": as many as there are clips are each of one, in their order. */
export function withLooksInOrder(reading: Reading, planned?: number): Reading {
  const { text, looks, passages } = reading
  const [count, ...others] = passages.filter((each) => !isLength(each))
  if (others.length > 0 || (count && count.mark !== 'count')) return reading
  const clips = count ? countNamed(count.text) : planned
  const told = text.slice(count ? endOf(count) : 0)
  const [lengths, shapes] = [valuesIn(told, SECONDS), valuesIn(told, SHAPES)]
  if (lengths.length === clips && /s/i.test(lengths.at(-1)!)) {
    const ofSome = lengths.map((value): Reading => {
      const length = certainly('length', `${Number.parseInt(value)} seconds`)
      return { ...reading, looks: { ...looks, aspect: undefined }, passages: [ONE, length] }
    })
    return { ...reading, passages: count ? [count] : [], ofSome, inDoubt: undefined }
  }
  // "Square and wide" may want both of each.
  if (shapes.length !== clips || shapes.length < 3) return reading
  const ofSome = shapes.map((value): Reading => {
    return { ...reading, looks: { ...looks, aspect: shapeIn(value) }, passages: [ONE] }
  })
  return { ...reading, looks: { ...looks, aspect: undefined }, ofSome, inDoubt: undefined }
}
