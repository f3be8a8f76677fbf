/*
 * Runs the clip document store against a test service, with a real query client and real local
 * drafts. Each document is told by its display width, so a list such as [100, 110] reads as the
 * history of revisions. Faults switched on in the service imitate lost connections, lost answers
 * and refusals. The tests then compare the revisions made, the copy on display, the drafts kept
 * locally and the question asked.
 */
import type { EditorDocument } from '@kavrix/editor-document'
import { listLocalDrafts, writeLocalDraft } from '@kavrix/editor-document/drafts'
import { QueryClient } from '@tanstack/react-query'
import { expect, onTestFinished, test, vi } from 'vitest'

import {
  clipQueryKeys,
  endClipSaveWaits,
  flushClipSaves,
  handOverClipSaves,
  hasPendingClipSaves,
  isClipSaveRetrying,
  whenClipSaved,
} from '../../features/clip-documents/index.ts'
import { collectionProjectsQueryKey } from '../../shell/library/index.ts'
import { clipDocument } from '../testing/hook-clips.ts'
import { createTestProjectService } from '../testing/project-service.ts'
import { newestClipCopy } from './clip-copies.ts'
import { createClipDocumentStore } from './clip-document-store.ts'
import { versionQuestions } from './version-questions.ts'

/** Versions differ in the width of their display. */
const widened = (width: number) => (document: EditorDocument) => ({
  ...document,
  project: { ...document.project, display: { ...document.project.display, width } },
})
const version = (width: number) => widened(width)(clipDocument({ main: [] }))
const widthOf = (document: EditorDocument) => document.project.display.width

function setUp(...later: number[]) {
  const service = createTestProjectService(version(100))
  const { projectId, projects, revisions } = service
  revisions.push(...later.map(version))
  const client = new QueryClient()
  // The head must be in the cache, since a change is refused when there is no copy to start from.
  // With setUp(200) this is revision 2, of width 200.
  client.setQueryData(clipQueryKeys.document(projectId, revisions.length), revisions.at(-1))
  const toast = vi.fn()
  const store = createClipDocumentStore({ client, projects, projectId }, toast)
  // Pending saves are registered outside the store, so they are handed over at the end, lest
  // retries run on into the next test.
  onTestFinished(() => handOverClipSaves(projectId))
  return {
    ...service,
    store,
    client,
    toast,
    set: (width: number) => store.change(widened(width)),
    flush: () => flushClipSaves(projectId),
    shown: () => widthOf(newestClipCopy(client, projectId)!.document),
    saved: () => revisions.map(widthOf),
    kept: async () => (await listLocalDrafts(projectId)).map(({ document }) => widthOf(document)),
    keep: (width: number, baseRevision: number, sessionId: string, savedAt: number) =>
      writeLocalDraft({ projectId, baseRevision, sessionId, savedAt, document: version(width) }),
    // Undefined when no question is open for this project; other projects' questions are ignored.
    question: () => versionQuestions.get().find((each) => each.project.projectId === projectId),
  }
}

test('a burst makes one revision by itself; a void or refused change makes none', async () => {
  const { set, saved, kept, shown, toast } = setUp()
  // The head already has width 100, so the edit gives an equal document and nothing is scheduled.
  set(100)
  expect(hasPendingClipSaves()).toBe(false)
  for (const width of [110, 120, 130]) set(width)
  // The negative width is refused while the change is being applied, so 130 stays the newest copy.
  expect(set(-1)).toBe(false)
  expect([shown(), toast.mock.calls]).toEqual([130, [['save_failed']]])
  // Nothing is flushed here: the save has to start by itself, and 110 and 120 must not become
  // revisions.
  await expect.poll(saved).toEqual([100, 130])
  await expect.poll(kept).toEqual([])
  expect(hasPendingClipSaves()).toBe(false)
})

test('text that is being typed is kept here alone, also beyond a save', async () => {
  const { store, set, flush, saved, kept } = setUp()
  store.keepTyped(version(111))
  await expect.poll(kept).toEqual([111])
  // The local draft keeps the typed 111 throughout, while the revision is made from the 110 that
  // was really changed.
  set(110)
  await flush()
  expect(saved()).toEqual([100, 110])
  await store.writeLocalCopy()
  expect(await kept()).toEqual([111])
  store.keepTyped()
  await expect.poll(kept).toEqual([])
})

test('the collection’s list is read again only when a save changes the clip’s length', async () => {
  const { client, projectId, record, set, flush } = setUp()
  const list = collectionProjectsQueryKey(record().collectionId!)
  const isOutdated = () => client.getQueryState(list)!.isInvalidated
  client.setQueryData(list, [])
  set(110)
  await flush()
  expect(isOutdated()).toBe(false)
  // The cached project gets a length that the service's record does not have, so the answer to the
  // next commit differs from it and the list is marked as outdated.
  client.setQueryData(clipQueryKeys.project(projectId), { ...record(), durationMs: 12_000 })
  set(120)
  await flush()
  expect(isOutdated()).toBe(true)
})

test('a flush also waits for a change made during its save', async () => {
  const { set, flush, saved, faults } = setUp()
  // Holds the upload of 110 open, so that 120 is set while that save is under way.
  const upload = Promise.withResolvers<void>()
  faults.gate = upload.promise
  set(110)
  const flushed = flush()
  set(120)
  upload.resolve()
  expect(await flushed).toBe(true)
  expect(saved()).toEqual([100, 110, 120])
})

test('offline, edits are kept, the delay is told once and they are saved later', async () => {
  const { projectId, set, flush, saved, kept, faults, toast } = setUp()
  faults.isOffline = true
  set(110)
  set(120)
  expect([await flush(), await flush()]).toEqual([false, false])
  set(130)
  expect([await flush(), isClipSaveRetrying(projectId)]).toEqual([false, true])
  await expect.poll(kept).toEqual([130])
  faults.isOffline = false
  await expect.poll(saved).toEqual([100, 130])
  await expect.poll(() => isClipSaveRetrying(projectId)).toBe(false)
  // Three flushes failed, but the delay was reported only once.
  expect(toast).toHaveBeenCalledExactlyOnceWith('save_delayed')
})

test.each([
  ['nothing more', 110, [100, 110]],
  ['a further change', 120, [100, 110, 120]],
  ['an undo', 100, [100, 110, 100]],
])('a lost answer followed by %s asks nothing and loses nothing', async (_, next, expected) => {
  const { set, flush, saved, faults, question } = setUp()
  // The service makes the revision but its answer fails, so the flush says false although 110 is
  // already in the history.
  faults.losesAnswer = true
  set(110)
  expect(await flush()).toBe(false)
  faults.losesAnswer = false
  // With 110 nothing more may be added, with 120 one revision follows, and with 100 the undo has
  // to become a revision of its own, although 100 was the last one confirmed.
  set(next)
  expect(await flush()).toBe(true)
  expect([saved(), question()]).toEqual([expected, undefined])
})

test.each([
  ['keepMine', [100, 200, 120], 120],
  ['loadLatest', [100, 200], 200],
] as const)('a head moved by another asks, and asks again: %s', async (answer, expected, width) => {
  const { projectId, revisions, set, flush, saved, shown, kept, question } = setUp()
  set(110)
  // Put straight into the service, as a save from elsewhere would be; the store still takes
  // revision 1 for the head.
  revisions.push(version(200))
  expect(await flush()).toBe(false)
  // Closing the question without an answer leaves the edit in place, both on display and in the
  // draft.
  versionQuestions.close(projectId)
  expect([shown(), await kept()]).toEqual([110, [110]])

  // The next change runs into the moved head again and brings the question back. Keeping mine then
  // puts 120 on top of 200; loading the latest gives up 110 and 120 alike.
  set(120)
  await expect.poll(question).toBeDefined()
  question()![answer]()
  expect(await flush()).toBe(true)
  expect([saved(), shown(), await kept()]).toEqual([expected, width, []])
})

test('a document that the service refuses is dropped', async () => {
  const { set, flush, shown, kept, faults, toast } = setUp()
  faults.refuses = true
  set(110)
  expect(await flush()).toBe(false)
  // The display falls back to the saved 100, and the draft goes too, so a reload cannot bring the
  // refused document back.
  expect([shown(), await kept(), toast.mock.calls]).toEqual([100, [], [['save_failed']]])
})

test('whoever cannot do without a change is told when it is refused', async () => {
  const { projectId, set, faults } = setUp()
  faults.refuses = true
  set(110)
  await expect(whenClipSaved(projectId)).rejects.toThrow('could not be saved')
})

test('whoever waits for a change gets the revision of it, without what is changed meanwhile', async () => {
  const { projectId, set, flush, saved, faults } = setUp()
  faults.isOffline = true
  set(110)
  // Each wait is tied to the document of its moment: 110 becomes revision 2 and 120 revision 3,
  // even though 130 is the newest by the time the service answers.
  const revisions = [whenClipSaved(projectId)]
  set(120)
  revisions.push(whenClipSaved(projectId))
  set(130)
  expect(await flush()).toBe(false)
  faults.isOffline = false
  expect(await Promise.all(revisions)).toEqual([2, 3])
  await flush()
  expect(saved()).toEqual([100, 110, 120, 130])
})

test('a save that somebody waits for asks on every screen, until they give up', async () => {
  const { projectId, revisions, set, flush, saved, question } = setUp()
  set(110)
  revisions.push(version(200))
  await flush()
  // A flush alone does not count as waiting; only whenClipSaved turns the open question into an
  // awaited one.
  expect(question()!.isAwaited).toBe(false)
  const given = whenClipSaved(projectId)
  await expect.poll(() => question()!.isAwaited).toBe(true)
  // Giving up rejects the promise but keeps the edit, which is why a later wait can still save
  // 110.
  endClipSaveWaits(projectId)
  await expect(given).rejects.toThrow('could not be saved')

  const later = whenClipSaved(projectId)
  await expect.poll(() => question()!.isAwaited).toBe(true)
  question()!.keepMine()
  await later
  expect(saved()).toEqual([100, 200, 110])
})

// The head is revision 2 with width 200. A draft of 150 on base 2 is saved at once, on base 1 it
// asks first, and a draft of 200 equals the head and is simply removed.
test.each([
  ['of the head is saved', 150, 2, false, [100, 200, 150]],
  ['of an older revision asks first', 150, 1, true, [100, 200, 150]],
  ['that was saved after all goes', 200, 1, false, [100, 200]],
])(
  "a copy left behind %s, and the editor's draft stays",
  async (_, width, base, asks, expected) => {
    const { store, record, keep, kept, flush, saved, question } = setUp(200)
    await keep(width, base, 'clip-tools', 1)
    // A draft from another session is newer, yet it must neither be restored nor deleted by this
    // store.
    await keep(999, 2, 'editor-session', 2)
    await store.restore(record())
    expect(question() !== undefined).toBe(asks)
    question()?.keepMine()
    await flush()
    expect([saved(), await kept()]).toEqual([expected, [999]])
  },
)

test('the editor takes over what cannot be saved, and the retries end', async () => {
  const { projectId, set, flush, saved, kept, faults } = setUp()
  faults.isOffline = true
  set(110)
  set(120)
  await handOverClipSaves(projectId)
  faults.isOffline = false
  await flush()
  // Back online, the flush sends nothing: 120 lives on only as a local draft, for the editor to
  // take up.
  expect([saved(), await kept(), hasPendingClipSaves()]).toEqual([[100], [120], false])
})
