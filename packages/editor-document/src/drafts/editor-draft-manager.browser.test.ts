/*
 * Takes the draft manager through whole editing sessions against a test service and a clock that
 * the tests move by hand. Each test starts with a new project and an open editor at revision 1.
 * The display width stands for the content, so a list of widths tells which documents were sent or
 * became revisions. Faults pushed into the service are used up by its coming requests, and
 * console.error is muted but recorded, so that tests can also check what was logged.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'

import {
  DraftUploadFailedError,
  listLocalDrafts,
  SaveNotAppliedError,
  watchConnectivity,
} from './index.ts'
import { TARGET_LIFE_MS } from './testing/draft-service.ts'
import { createTestProject, documentOf, type TestEditor, widthIn } from './testing/open-editor.ts'

type TestProject = ReturnType<typeof createTestProject>

let clock: TestProject['clock']
let service: TestProject['service']
let project: TestProject
let editor: TestEditor

beforeEach(async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  project = createTestProject()
  ;({ clock, service } = project)
  editor = await project.open()
})

afterEach(() => {
  vi.restoreAllMocks()
})

const status = () => editor.manager.getSnapshot()
const revisions = () => service.revisions.map(widthIn)
/**
 * Keeps the message alone and leaves out the error that is logged beside it.
 */
const logged = () => vi.mocked(console.error).mock.calls.map(([text]) => text)

test('a change is kept here, sent, and becomes a revision once nothing more changes', async () => {
  expect(status().kind).toBe('saved')
  editor.edit(2)
  expect(status()).toMatchObject({ kind: 'unsaved', shouldWarnBeforeLeaving: true })
  // The local write is due after 300 ms, long before the first upload.
  await clock.advance(300)
  const kept = await listLocalDrafts(project.projectId)
  expect(kept.map(({ document }) => document.project.display.width)).toEqual([2])
  // At 1,600 ms the upload, due after 1,500, has gone out. The change is still no revision, but
  // leaving no longer needs a warning.
  await clock.advance(1_300)
  expect(service.sent.map(widthIn)).toEqual([2])
  expect(status()).toMatchObject({ kind: 'unsaved', shouldWarnBeforeLeaving: false })
  // At 60,600 ms the idle checkpoint, due after 60,000, has made the revision and the local draft
  // is gone.
  await clock.advance(59_000)
  expect(revisions()).toEqual([1, 2])
  expect(status()).toMatchObject({ kind: 'saved', baseRevision: 2 })
  expect(await listLocalDrafts(project.projectId)).toEqual([])
})

test('text that is being typed is kept here alone, also beyond a save', async () => {
  const kept = async () =>
    (await listLocalDrafts(project.projectId)).map(({ document }) => document)
  const typed = documentOf(3)
  editor.edit(2)
  // Typed text of width 3 is kept on this computer, while the upload and the revision take the
  // edit of width 2.
  editor.manager.keepTyped(typed)
  await clock.advance(300)
  expect(await kept()).toEqual([typed])
  await clock.advance(60_000)
  expect([revisions(), status().kind]).toEqual([[1, 2], 'saved'])
  expect(await kept()).toEqual([typed])

  editor.kill()
  // Opening the project again brings the typed text back as an unsaved change.
  const next = await project.open()
  expect([next.width, next.manager.getSnapshot().kind]).toEqual([3, 'unsaved'])
  next.manager.keepTyped(documentOf(4))
  // A real edit after the typing takes its place, so 5 is kept and not 4.
  next.edit(5)
  await clock.advance(300)
  expect((await kept()).map(({ project }) => project.display.width)).toEqual([5])
})

test('an upload without an answer may have been stored, so what is current goes again', async () => {
  editor.edit(2)
  await clock.advance(1_500)
  // From here on the session may hold 2 or 3, and nobody can tell which.
  service.faults.put.push({ isAnswerLost: true })
  editor.edit(3)
  await clock.advance(1_500)
  // Back to the document of the last answered upload. It must be sent again, or the save could
  // turn 3 into a revision.
  editor.store.undo()
  await editor.manager.promote('SAVE')
  expect(revisions()).toEqual([1, 2])
})

test('a renewal on its way does not take the session back behind a save', async () => {
  service.faults.open.push({ delayMs: 5_000 })
  // The renewal falls due at three quarters of the target's life and its answer takes 5 seconds,
  // so the save below is asked for in between.
  await clock.advance(TARGET_LIFE_MS * 0.75)
  editor.edit(2)
  const save = editor.manager.promote('SAVE')
  await clock.advance(5_000)
  await save
  expect(status()).toMatchObject({ kind: 'saved', baseRevision: 2 })
  editor.edit(3)
  await editor.manager.promote('SAVE')
  expect(revisions()).toEqual([1, 2, 3])
})

test('a session that the service forgot is opened again, and the save goes through', async () => {
  editor.edit(2)
  await clock.advance(1_500)
  // The document was uploaded already, so the save only succeeds if it goes up again to a new
  // session.
  service.sessions.clear()
  await editor.manager.promote('SAVE')
  expect(revisions()).toEqual([1, 2])
  expect(status().kind).toBe('saved')
})

test('saves run one after the other, and what changes meanwhile stays unsaved', async () => {
  editor.edit(2)
  service.faults.promote.push({ delayMs: 1_000 })
  const saves = Promise.all([editor.manager.promote('SAVE'), editor.manager.promote('SAVE')])
  await clock.advance(500)
  expect(status()).toMatchObject({ kind: 'saving', isPromoting: true })
  await clock.advance(600)
  await saves
  // Two saves of one change make one revision.
  expect(revisions()).toEqual([1, 2])

  editor.edit(3)
  service.faults.promote.push({ delayMs: 5_000 })
  const save = editor.manager.promote('SAVE')
  await clock.advance(100)
  editor.edit(4)
  // At 4,900 ms the upload of 4 is long due, yet it is held back while the save of 3 runs.
  await clock.advance(4_800)
  expect(service.sent.map(widthIn)).toEqual([2, 3])
  // The save ends at 5,000 ms and 4 is sent after it. It is uploaded but no revision yet, hence
  // unsaved with nothing unsent.
  await clock.advance(200)
  await save
  expect(revisions()).toEqual([1, 2, 3])
  expect(service.sent.map(widthIn)).toEqual([2, 3, 4])
  expect(status()).toMatchObject({ kind: 'unsaved', hasUnsentChanges: false })
})

test('offline, a save says so, and the due checkpoint follows once online', async () => {
  editor.setOnline(false)
  editor.edit(2)
  await expect(editor.manager.promote('SAVE')).rejects.toBeInstanceOf(SaveNotAppliedError)
  expect(status()).toMatchObject({ kind: 'unsaved', reason: 'offline' })
  // Long enough for both the upload and the idle checkpoint to fall due while offline.
  await clock.advance(61_000)
  expect(service.sent).toEqual([])
  editor.setOnline(true)
  await clock.advance(0)
  expect(revisions()).toEqual([1, 2])
  expect(logged()).toEqual([])
})

test('failed uploads come again after ever longer waits', async () => {
  const fault = { refusal: new DraftUploadFailedError(500) }
  service.faults.put.push(fault, fault, fault, fault, fault)
  editor.edit(2)
  // The first upload waits 1.5 s, then the five failures wait 1, 2, 4, 8 and 16 s. That makes 32.5
  // s, and one millisecond earlier all faults are used up but nothing is stored.
  const waitsS = [1.5, 1, 2, 4, 8, 16]
  const totalMs = waitsS.reduce((sum, wait) => sum + wait * 1_000, 0)
  await clock.advance(totalMs - 1)
  expect([service.faults.put.length, service.sent.length]).toEqual([0, 0])
  expect(status().reason).toBe('retrying')
  await clock.advance(1)
  expect(service.sent.map(widthIn)).toEqual([2])
  expect(status().reason).toBeUndefined()
  expect(logged()[0]).toBe('[editor drafts] uploading the draft failed')
})

test('an expired upload target is renewed without a word', async () => {
  editor.edit(2)
  service.faults.put.push({ refusal: new DraftUploadFailedError(403) })
  const [before] = service.sessions.values()
  // 1,500 ms until the refused upload and 1,000 ms until its retry, which must already find the
  // new target.
  await clock.advance(2_500)
  const [after] = service.sessions.values()
  expect(after!.expiresAt).toBeGreaterThan(before!.expiresAt)
  expect(widthIn(after!.json)).toBe(2)
  expect(logged()).toEqual([])
})

test('while the assistant holds the project no checkpoint is tried', async () => {
  editor.edit(2)
  service.faults.promote.push({ refusal: service.busy() })
  await expect(editor.manager.promote('SAVE')).rejects.toThrow('being changed by the assistant')
  expect(status()).toMatchObject({ reason: 'busy', shouldWarnBeforeLeaving: true })
  editor.edit(3)
  // Twice the idle delay passes without a checkpoint, although there was a new edit.
  await clock.advance(120_000)
  expect(revisions()).toEqual([1])
  // A save that is asked for goes through in spite of the block, and its success lifts it.
  await editor.manager.promote('SAVE')
  expect(status().reason).toBeUndefined()
})

test('a newer revision is a conflict until the person keeps this version', async () => {
  editor.edit(2)
  await clock.advance(1_500)
  // A second editor on the same project makes revision 2 while the first still builds on revision
  // 1.
  const other = await project.open()
  other.edit(9)
  await other.manager.promote('SAVE')
  expect(revisions()).toEqual([1, 9])
  // A renewal falls due within this time, yet the person is told of the moved head only once.
  await clock.advance(TARGET_LIFE_MS)
  expect([status().reason, editor.headMoves()]).toEqual(['conflict', 1])

  // Undo returns to width 1 and the rebase accepts revision 2 as the base, so the save puts width
  // 1 on top of 9 as revision 3.
  editor.store.undo()
  await editor.manager.rebase(2)
  await editor.manager.promote('SAVE')
  expect(revisions()).toEqual([1, 9, 1])
  expect(status()).toMatchObject({ kind: 'saved', reason: undefined, baseRevision: 3 })
})

test('a forgotten session does not hide a newer revision from the person', async () => {
  editor.edit(2)
  await clock.advance(1_500)
  const other = await project.open()
  other.edit(9)
  await other.manager.promote('SAVE')
  // Opening the lost session again must not quietly move this editor past revision 2.
  service.sessions.clear()
  await expect(editor.manager.promote('SAVE')).rejects.toThrow('newer revision')
  expect(status()).toMatchObject({ reason: 'conflict', shouldWarnBeforeLeaving: true })
  expect(editor.headMoves()).toBe(1)
})

test('a page that goes away sends what a last request can carry', async () => {
  // An address of about 60,000 bytes still fits the limit of 65,536. The second one below adds
  // 10,000 and goes over it, so that page leaves without sending.
  editor.store.addMedia({
    id: 'a',
    kind: 'image',
    source: { type: 'url', url: `/${'a'.repeat(60_000)}` },
  })
  editor.leave()
  await clock.advance(0)
  expect(service.sent.length).toBe(1)

  const next = await project.open()
  expect(next.manager.getSnapshot().kind).toBe('unsaved')
  next.store.addMedia({
    id: 'b',
    kind: 'image',
    source: { type: 'url', url: `/${'b'.repeat(10_000)}` },
  })
  next.leave()
  await clock.advance(0)
  expect(service.sent.length).toBe(1)
  // Since b was never uploaded, it can only come from what was kept on this computer. The ordinary
  // upload, which has no such limit, then sends it.
  const last = await project.open()
  expect(last.store.getSnapshot().document.media.map(({ id }) => id)).toEqual(['a', 'b'])
  await clock.advance(1_500)
  expect(service.sent.length).toBe(2)
})

test('an editor that closes writes the change it was about to write', async () => {
  editor.edit(2)
  // Stops before the 300 ms are over, so the pending local write has to happen at once.
  editor.manager.stop()
  expect((await listLocalDrafts(project.projectId)).length).toBe(1)
  // After stop an edit leads to no upload, however long the clock runs.
  editor.edit(3)
  await clock.advance(120_000)
  expect(service.sent).toEqual([])
})

test('the page tells of its connection and of its going until nobody listens', () => {
  const heard: string[] = []
  const stop = watchConnectivity({
    onOnline: () => heard.push('online'),
    onOffline: () => heard.push('offline'),
    onHidden: () => heard.push('hidden'),
    onPageHide: () => heard.push('pagehide'),
  })
  const sendAll = () => {
    for (const name of ['offline', 'online', 'pagehide']) window.dispatchEvent(new Event(name))
    // The page stays visible during the test, so this event alone must not count as 'hidden'.
    document.dispatchEvent(new Event('visibilitychange'))
  }
  sendAll()
  stop()
  // Adds nothing to the list, which shows that stop removed the listeners.
  sendAll()
  expect(heard).toEqual(['offline', 'online', 'pagehide'])
})
