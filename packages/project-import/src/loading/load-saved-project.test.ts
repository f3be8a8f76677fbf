/*
 * Opens saved data through `loadSavedProject` and checks both outcomes: a document in the current
 * format comes back unchanged, and anything unusable gives no document but an error.
 */
import { project } from '@kavrix/editor-document/testing'
import { expect, test } from 'vitest'

import { loadSavedProject } from './index.ts'

/**
 * Rejects on every call, so a document in the current format has to open without these loaders.
 */
const unreachable = () => Promise.reject(new Error('Nothing is to be loaded'))
const load = (saved: unknown) =>
  loadSavedProject(saved, { json: unreachable, mediaInfo: unreachable })
const DOCUMENT = { format: 'kavrix-editor', version: 1, project: project({ main: [] }), media: [] }

test('a document opens alike as a text and as a value', async () => {
  expect(await load(JSON.stringify(DOCUMENT))).toEqual({ document: DOCUMENT, issues: [] })
  expect(await load(DOCUMENT)).toEqual({ document: DOCUMENT, issues: [] })
})

// Texts are parsed first, objects are taken as they are. The last row accepts any reason that is
// not empty.
test.each([
  ['{', /^Saved project data is not valid JSON$/],
  ['[]', /^Missing saved project document$/],
  [{ format: 'other' }, /^Unsupported saved project format: other$/],
  [{ ...DOCUMENT, version: 2 }, /version/i],
  [{ timeline: 'of no editor' }, /./],
])('%j does not open and says why', async (saved, reason) => {
  const { document, issues } = await load(saved)
  expect(document).toBeUndefined()
  expect(issues[0]).toMatchObject({ severity: 'error', message: expect.stringMatching(reason) })
})
