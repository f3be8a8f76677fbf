/*
 * Runs the local draft functions and LocalDraftStore against the browser's own IndexedDB. Each
 * test gets a random project id, so drafts left by other tests stay out of its lists, and that id
 * is shortened to "p" before keys are compared.
 */
import { beforeEach, expect, test, vi } from 'vitest'

import {
  deleteLocalDraft,
  listLocalDrafts,
  type LocalDraft,
  localDraftKey,
  LocalDraftStore,
  pruneLocalDrafts,
  writeLocalDraft,
} from './index.ts'
import { documentOf } from './testing/open-editor.ts'

const draft = (projectId: string, baseRevision: number, sessionId: string, savedAt: number) => ({
  projectId,
  baseRevision,
  sessionId,
  document: documentOf(savedAt),
  savedAt,
})

let p: string

const keysOf = async (projectId: string) =>
  (await listLocalDrafts(projectId)).map((draft) => localDraftKey(draft).replaceAll(p, 'p'))

beforeEach(() => {
  p = crypto.randomUUID()
})

test('the drafts of a project are listed newest first, whatever their revision', async () => {
  // The key "p@x@1@a" lies inside the key range searched for "p", so the last draft checks that
  // the project id itself is compared too.
  const drafts: LocalDraft[] = [
    draft(p, 12, 'a', 200),
    draft(p, 12, 'b', 300),
    draft(p, 11, 'a', 400),
    draft(`${p}@x`, 1, 'a', 500),
  ]
  for (const one of drafts) await writeLocalDraft(one)
  // Saved at 400, 300 and 200: the draft on revision 11 comes first although its revision is the
  // oldest.
  expect(await listLocalDrafts(p)).toEqual([drafts[2], drafts[1], drafts[0]])
  expect(await keysOf(`${p}@x`)).toEqual(['p@x@1@a'])
  await deleteLocalDraft(p, 12, 'b')
  expect(await keysOf(p)).toEqual(['p@11@a', 'p@12@a'])
})

test('pruning leaves the drafts of this revision and of later ones, and gives the newest of this', async () => {
  const drafts = [
    draft(p, 11, 'a', 500),
    draft(p, 12, 'a', 200),
    draft(p, 12, 'b', 300),
    draft(p, 13, 'a', 400),
    draft(`${p}@x`, 1, 'a', 100),
  ]
  for (const one of drafts) await writeLocalDraft(one)
  // The draft on revision 11 goes although it was saved last, at 500. Of the two on revision 12,
  // the one saved at 300 is given.
  expect(await pruneLocalDrafts(p, 12)).toEqual(drafts[2])
  expect(await keysOf(p)).toEqual(['p@13@a', 'p@12@b', 'p@12@a'])
  expect(await keysOf(`${p}@x`)).toEqual(['p@x@1@a'])
  // Everything left is older than 14 and is deleted, and no draft was begun on 14 itself.
  expect(await pruneLocalDrafts(p, 14)).toBeUndefined()
})

test('nothing older goes before the new draft is written', async () => {
  const error = vi.spyOn(console, 'error').mockImplementation(() => {})
  await writeLocalDraft(draft(p, 12, 'old', 100))
  await writeLocalDraft(draft(p, 12, 'same', 200))
  // The list includes the store's own key, "same", which the store must leave out of its deletions
  // or it would remove what it has just written.
  const superseded = await listLocalDrafts(p)
  const current = { projectId: p, baseRevision: 12, sessionId: 'same' }
  const store = new LocalDraftStore(() => current, superseded, { now: () => 300 })

  // IndexedDB cannot clone a function, so the put throws before any of the deletions is asked for.
  const unwritable = { ...documentOf(1), media: [() => {}] } as never
  await store.save(unwritable, true)
  expect(error).toHaveBeenCalledWith(
    '[editor drafts] writing the local draft failed',
    expect.anything(),
  )
  expect(await listLocalDrafts(p)).toEqual(superseded)
  error.mockRestore()

  await store.save(documentOf(2), true)
  expect(await listLocalDrafts(p)).toEqual([{ ...current, document: documentOf(2), savedAt: 300 }])
  await store.save(documentOf(2), false)
  expect(await keysOf(p)).toEqual([])
})

test('another page may renew the database, and drafts in an older form are dropped', async () => {
  await writeLocalDraft(draft(p, 1, 'a', 1))
  const settled = (request: IDBOpenDBRequest) =>
    new Promise<IDBDatabase>((resolve, reject) => {
      request.addEventListener('success', () => resolve(request.result))
      request.addEventListener('error', () => reject(request.error))
    })
  // A deletion waits until open connections are closed, so its success shows that the drafts code
  // does not hold on to the database.
  await settled(indexedDB.deleteDatabase('kavrix-editor-drafts'))
  const request = indexedDB.open('kavrix-editor-drafts', 1)
  // The record lacks the sessionId and document that listLocalDrafts requires.
  request.addEventListener('upgradeneeded', () => {
    request.result.createObjectStore('drafts').put({ text: 'old' }, `${p}@1@a`)
  })
  ;(await settled(request)).close()
  await writeLocalDraft(draft(p, 1, 'b', 2))
  expect(await keysOf(p)).toEqual(['p@1@b'])
})
