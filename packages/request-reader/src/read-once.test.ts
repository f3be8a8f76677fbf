/*
 * Checks, by noting which texts are really read, how long answers are kept and that different
 * questions do not share one.
 */
import { expect, test } from 'vitest'

import { ofEachText, readOnce } from './read-once.ts'

test('the latest answers are kept, also where there is nothing to tell, and those of long ago are not', () => {
  const read: string[] = []
  const lengthOf = ofEachText(3, (text) => {
    read.push(text)
    return text.length || undefined
  })
  expect(['a', '', 'abc', 'a', '', 'abc'].map(lengthOf)).toEqual([1, undefined, 3, 1, undefined, 3])
  expect(read).toEqual(['a', '', 'abc'])
  // With a limit of 3, the fourth new text makes the first three the older half, and the seventh
  // drops them.
  for (let at = 0; at < 10; at++) lengthOf(`${at}`)
  lengthOf('a')
  expect(read.filter((text) => text === 'a')).toHaveLength(2)
})

test('answers are told apart by all that was asked', () => {
  const joined = readOnce(10, (...words: (string | number)[]) => words.join(''))
  const found = [joined('a', 'b'), joined('["a","b"]'), joined(1, 2), joined('1')]
  expect(found).toEqual(['ab', '["a","b"]', '12', '1'])
})
