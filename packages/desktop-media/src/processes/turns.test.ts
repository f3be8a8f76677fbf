import { expect, test } from 'vitest'

import { createTurns } from './turns.ts'

test('no more than the limit work at once, in order, and whoever gives up is passed over', async () => {
  const takeTurn = createTurns(2)
  const begun: string[] = []
  const start = (name: string, signal?: AbortSignal) => {
    const { promise, resolve, reject } = Promise.withResolvers<string>()
    const result = takeTurn(() => {
      begun.push(name)
      return promise
    }, signal)
    return { result, end: () => resolve(name), fail: () => reject(new Error(name)) }
  }
  const control = new AbortController()
  const [a, b] = [start('a'), start('b')]
  const c = start('c', control.signal)
  const d = start('d')
  const e = start('e')
  control.abort(new Error('given up'))
  await expect(c.result).rejects.toThrow('given up')
  expect(begun).toEqual(['a', 'b'])

  a.fail()
  await expect(a.result).rejects.toThrow('a')
  expect(begun).toEqual(['a', 'b', 'd'])
  b.end()
  d.end()
  e.end()
  expect(await Promise.all([b.result, d.result, e.result])).toEqual(['b', 'd', 'e'])
  const f = start('f')
  f.end()
  expect(await f.result).toBe('f')
})
