/*
 * Tests changeListOf by playing its changes back, one after the other, on the old version. Random
 * pairs of values check that the result is right, and a fixed pair checks that the list is short
 * and in a usable order.
 */
import { expect, test } from 'vitest'

import { randomFrom } from './testing/random.ts'
import { changeListOf } from './worker/change-list.ts'
import type { JsonChange } from './worker/change-list.ts'

type Json = null | number | string | Json[] | { [key: string]: Json }

/**
 * Two keys need escaping in a path, and objects list '9' before '10' whatever the order of
 * insertion.
 */
const KEYS = ['b', 'a', '10', '9', 'a/b', '~1']

const randomJson = (random: (limit: number) => number, depth = 3): Json => {
  // At depth 0 only the three plain kinds are left, which ends the recursion.
  const kind = depth === 0 ? random(3) : random(5)
  if (kind < 3) return [null, random(3), `${random(3)}`][kind]!
  const values = Array.from({ length: random(4) }, () => randomJson(random, depth - 1))
  if (kind === 3) return values
  // A key drawn twice keeps its last value, so the object may be smaller than the list.
  return Object.fromEntries(values.map((value) => [KEYS[random(KEYS.length)]!, value]))
}

/** Does what a reader of the list does. */
const apply = (value: Json, change: JsonChange): Json => {
  const keys = change.path.split('/').slice(1)
  // The order of the two replacements matters: the key '~1' is written '~01', which the first
  // leaves alone and the second turns back into '~1'. The other way round it would end as a slash.
  const last = keys.pop()?.replaceAll('~1', '/').replaceAll('~0', '~')
  // An empty path stands for the whole value.
  if (last === undefined) return (change as { value: Json }).value
  const copy = structuredClone(value)
  const parent = keys.reduce<Json>((node, key) => {
    return (node as Record<string, Json>)[key.replaceAll('~1', '/').replaceAll('~0', '~')]!
  }, copy) as Record<string, Json>
  // Assigns instead of inserting, so an 'add' to an array is right only at its end.
  if (change.op !== 'remove') parent[last] = change.value as Json
  else if (Array.isArray(parent)) parent.splice(Number(last), 1)
  else delete parent[last]
  return copy
}

test('a list of changes gives the very text of the new version', () => {
  const random = randomFrom(7)
  for (let round = 0; round < 3000; round += 1) {
    const [from, to] = [randomJson(random), randomJson(random)]
    const result = changeListOf(from, to).reduce(apply, from)
    // Compares texts because the order of keys counts too.
    expect(JSON.stringify(result)).toBe(JSON.stringify(to))
  }
})

test('only what changed is listed, and a new order of keys replaces the object', () => {
  const from = { title: 'a', rows: [{ id: 1 }, { id: 2 }, 3, 4], size: { b: 1, a: 2 } }
  const to = { title: 'a', rows: [{ id: 1 }, { id: 5 }], size: { a: 2, b: 1 }, fps: 30 }
  // The later row is removed first, so that index 2 still means the same row afterwards. `size`
  // differs only in the order of its keys.
  expect(changeListOf(from, to)).toEqual([
    { op: 'replace', path: '/rows/1/id', value: 5 },
    { op: 'remove', path: '/rows/3' },
    { op: 'remove', path: '/rows/2' },
    { op: 'replace', path: '/size', value: to.size },
    { op: 'add', path: '/fps', value: 30 },
  ])
})
