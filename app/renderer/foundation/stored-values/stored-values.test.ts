import { expect, test } from 'vitest'

import { storedJson, storedRecord, storedText } from './index.ts'

const storageWith = (text: string | null) => () => ({ getItem: () => text }) as unknown as Storage

const refusedStorage = (): Storage => {
  throw new DOMException('Access is denied', 'SecurityError')
}

test.each([
  [null, null, {}],
  ['{"a":1}', { a: 1 }, { a: 1 }],
  ['{"a":', undefined, {}],
  ['[1]', [1], {}],
  ['null', null, {}],
])(
  '%s is read as the value that it holds, and as a record only if it is one',
  (text, json, record) => {
    expect(storedJson('key', storageWith(text)).read()).toEqual(json)
    expect(storedRecord('key', storageWith(text)).read()).toEqual(record)
  },
)

test('a refused storage is told from an empty one, and ends nothing', () => {
  const stored = storedText('key', refusedStorage)
  expect(storedText('key', storageWith(null)).read()).toBeNull()
  expect(stored.read()).toBeUndefined()
  expect(stored.write('text')).toBe(false)
  stored.clear()
  expect(storedRecord('key', refusedStorage).read()).toEqual({})
})
