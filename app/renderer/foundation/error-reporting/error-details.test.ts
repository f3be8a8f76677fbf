/*
 * Pins down how thrown values become one line of text: HTTP errors with their request and a cut
 * body, other values by message, JSON or type name.
 */
import { expect, test } from 'vitest'

import { HttpError } from '../api/index.ts'
import { describeError, safeStringify, toError } from './error-details.ts'

// The filler of 600 characters pushes the body past its cut at 500, so a total below 700 shows
// that the cut took place.
test('a refused request is described by everything but what was sent', () => {
  const error = new HttpError({
    method: 'get',
    url: 'https://service.example/projects/7?signature=secret',
    status: 404,
    code: 'refused',
    body: { code: 'ProjectNotFound', filler: 'x'.repeat(600) },
  })
  const text = describeError(error)
  expect(text).toContain(
    '(HttpError status=404 code=refused GET https://service.example/projects/7',
  )
  expect(text).toContain('body={"code":"ProjectNotFound"')
  expect(text).not.toContain('secret')
  expect(text.length).toBeLessThan(700)
})

test.each([
  ['plain words', 'plain words'],
  [new TypeError('no'), 'no (TypeError)'],
  [new Error('no'), 'no'],
  [new Map(), '[object Map]'],
  [{ a: 1 }, '{"a":1}'],
  [new Response(null, { status: 503, statusText: 'Busy' }), '503 Busy (Response status=503)'],
  [undefined, 'undefined'],
])('%o is described as %s', (thrown, text) => {
  expect(describeError(thrown)).toBe(text)
})

// The second mention of `child` becomes '[Circular]' although there is no cycle, because an object
// met before is replaced wherever it turns up again.
test('values that JSON cannot hold are still told', () => {
  const child = { size: 12n }
  expect(safeStringify({ first: child, second: child })).toBe(
    '{"first":{"size":"12"},"second":"[Circular]"}',
  )
  expect(toError({ a: 1 }).message).toBe('Non-Error thrown: {"a":1}')
})
