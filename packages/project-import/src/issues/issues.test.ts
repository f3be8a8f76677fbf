/*
 * Checks the small functions that name, merge and relocate findings, each fed with findings
 * written by hand and compared by exact path. What they have in common is the path text: it is
 * extended below a parent, led back to the stored document, and is part of what makes two findings
 * the same.
 */
import { expect, test } from 'vitest'

import {
  checkCustomDataKeys,
  checkKnownFields,
  dedupeImportIssues,
  type ImportIssue,
  remapIssuePaths,
  reporterBelow,
} from './index.ts'

test.each([
  ['rows[0].clips[2].style.zoom', 'rows[1].clips[3].style.zoom'],
  ['rows[0].clips[0].id', 'rows[1].clips[0].id'],
  ['rows[0].clips[20]', 'rows[1].clips[20]'],
  ['customData.palette.colors', 'customData[4][1].colors'],
  ['customData.palettes', 'customData.palettes'],
  ['', ''],
  [undefined, undefined],
])('the path %j is led back to %j', (path, stored) => {
  // The empty key must never match, since the prefix search stops before it. The key
  // `customData.palette` must not catch `customData.palettes`, nor `rows[0].clips[2]` the clip at
  // 20, because a prefix has to end before a dot or a bracket.
  const pathMap = new Map([
    ['', 'never'],
    ['rows[0]', 'rows[1]'],
    ['rows[0].clips[2]', 'rows[1].clips[3]'],
    ['customData.palette', 'customData[4][1]'],
  ])
  const issue: ImportIssue = { code: 'invalid-clip', path, message: 'Bad' }
  expect(remapIssuePaths([issue], pathMap)).toEqual([{ ...issue, path: stored }])
})

test('a finding raised twice stays once, with its first details and the severity of its code', () => {
  const stale: ImportIssue = { code: 'stale-fit-duration', path: '', message: 'Stale' }
  const issues = [
    { ...stale, details: { saved: 1 } },
    { ...stale, message: 'Other' },
    { ...stale, details: { saved: 2 } },
    { ...stale, path: undefined },
  ]
  // Finding 2 differs from 0 only in its details and is dropped. Finding 3 stays, because the key
  // writes a missing path as null and an empty one as an empty text.
  expect(dedupeImportIssues(issues)).toEqual(
    [0, 1, 3].map((index) => ({ ...issues[index], severity: 'warning' })),
  )
})

test('unknown fields are named by a path that tells any name apart', () => {
  expect(checkKnownFields({ id: 1, ok: 1, 'a-"b': 1 }, ['id'], '').map(({ path }) => path)).toEqual(
    ['ok', '["a-\\"b"]'],
  )
  expect(checkKnownFields([], [], 'p')).toEqual([
    { code: 'invalid-stored-document', path: 'p', message: 'Expected a saved object' },
  ])
})

test.each([
  ['', 'clip'],
  [undefined, 'clip'],
  ['style.zoom', 'clip.style.zoom'],
  ['["a-b"].c', 'clip["a-b"].c'],
])('the relative path %j below a clip is %j', (path, whole) => {
  const found: ImportIssue[] = []
  const report = reporterBelow((issue) => found.push(issue), 'clip', { clipId: 'x' })
  report({ code: 'invalid-clip', path, message: 'Bad', details: { field: 1 } })
  // Both sets of details must arrive together.
  expect(found).toMatchObject([{ path: whole, details: { field: 1, clipId: 'x' } }])
})

test('a custom-data list is checked entry by entry', () => {
  const issues = checkCustomDataKeys(
    [
      ['a', 1],
      [2, 1],
      ['z', 1],
      ['z', 2],
    ],
    ['a'],
    'p',
  )
  expect(issues.map(({ path, message }) => `${path}: ${message}`)).toEqual([
    'p[1]: Expected a [string, value] custom-data entry',
    'p[2][0]: Unknown custom-data key "z"',
    'p[3]: Duplicate custom-data key "z"',
    'p[3][0]: Unknown custom-data key "z"',
  ])
})
