import { createEditorDocumentStore, type EditorDocument, setDisplay } from '@kavrix/editor-document'
import { listLocalDrafts, writeLocalDraft } from '@kavrix/editor-document/drafts'
import { project } from '@kavrix/editor-document/testing'
import { useEffect, useState, useSyncExternalStore } from 'react'
import { Link } from 'react-router'
import { beforeEach, expect, test } from 'vitest'
import { page } from 'vitest/browser'

import { announceArrival } from '../../features/clip-arrivals/index.ts'
import {
  clipQueryKeys,
  readStoredDocument,
  saveNewestRevision,
} from '../../features/clip-documents/index.ts'
import { type Domain, ProjectBusyError, ProjectHeadMovedError } from '../../foundation/api/index.ts'
import { useLeaveCondition } from '../../shell/leave-conditions.ts'
import { mountScreen } from '../../testing/mount-screen.tsx'
import { useRestoreOriginal } from './drafts/index.ts'
import { type OpenedProject, ProjectOpener } from './project-opener.tsx'

const FAR = '2999-01-01T00:00:00Z'

/** Versions differ in the width of their display. */
function version(width: number): EditorDocument {
  const composition = setDisplay(project({ main: [] }), { width })
  return { format: 'kavrix-editor', version: 1, project: composition, media: [] }
}

function createService(...widths: number[]) {
  const projectId = crypto.randomUUID()
  const revisions = widths.map(version)
  const drafts = new Map<string, { document: EditorDocument; updatedAt: string }>()
  const bases = new Map<string, number>()
  const delivered = new Set([1])
  const state = { status: 'READY', isReachable: true }
  const record = () => ({
    projectId,
    status: state.status,
    headRevision: revisions.length,
    document: { url: `${revisions.length}`, expiresAt: FAR },
    drafts: [...drafts.keys()].map((sessionId) => ({
      sessionId,
      baseRevision: bases.get(sessionId),
    })),
  })
  function refuseLateWrite(baseRevision: number): void {
    if (state.status === 'PROCESSING') throw new ProjectBusyError(projectId)
    if (baseRevision < revisions.length) throw new ProjectHeadMovedError(projectId)
  }
  const projects = {
    get: async () => (state.isReachable ? record() : Promise.reject(new Error('offline'))),
    revision: async (_: string, revision: number) => ({
      createdAt: null,
      document: { url: `${revision}` },
    }),
    readDocument: async (url: string) => drafts.get(url)?.document ?? revisions[Number(url) - 1],
    readDraft: async (_: string, url: string) => ({ ...drafts.get(url), document: { url } }),
    async openDraft(_: string, baseRevision: number, sessionId: string = crypto.randomUUID()) {
      bases.set(sessionId, baseRevision)
      const upload = { url: sessionId, method: 'PUT', headers: {}, expiresAt: FAR }
      return { sessionId, baseRevision, upload, servedAt: null, receivedAt: Date.now() }
    },
    async putDraft({ url }: { url: string }, body: string) {
      drafts.set(url, { document: JSON.parse(body), updatedAt: new Date().toISOString() })
    },
    async promoteDraft(_: string, sessionId: string, { baseRevision }: { baseRevision: number }) {
      refuseLateWrite(baseRevision)
      revisions.push(drafts.get(sessionId)!.document)
      drafts.clear()
      return record()
    },
    revisions: async () =>
      revisions.map((_, index) => ({
        revision: index + 1,
        author: delivered.has(index + 1) ? 'AGENT' : 'USER',
      })),
    async restoreRevision(_: string, revision: number, baseRevision: number) {
      refuseLateWrite(baseRevision)
      revisions.push(revisions[revision - 1]!)
      return record()
    },
  }
  return {
    projectId,
    state,
    drafts,
    revisions,
    deliver: (width: number) => void delivered.add(revisions.push(version(width))),
    saved: () => revisions.map((document) => document.project.display.width),
    kept: async () =>
      (await listLocalDrafts(projectId)).map((draft) => draft.document.project.display.width),
    keep: (width: number, baseRevision: number, savedAt: number, sessionId = `session-${width}`) =>
      writeLocalDraft({ projectId, baseRevision, sessionId, savedAt, document: version(width) }),
    open() {
      const domain = { getProjectsContext: () => projects } as unknown as Domain
      const { client, router } = mountScreen(
        <ProjectOpener projectId={projectId} readDocument={readStoredDocument}>
          {(opened) => <Editor {...opened} />}
        </ProjectOpener>,
        domain,
        { path: '/editor', address: '/editor' },
      )
      const announce = () =>
        client.invalidateQueries({ queryKey: clipQueryKeys.project(projectId) })
      const saveNewest = () => saveNewestRevision({ domain, cache: client }, projectId)
      return {
        announce,
        saveNewest,
        goTo: (address: string) => router.navigate(address),
        path: () => router.state.location.pathname,
      }
    },
  }
}

function Editor(opened: OpenedProject<unknown>) {
  const { document, draft } = opened
  const restore = useRestoreOriginal(opened)
  const [store] = useState(() => createEditorDocumentStore(document))
  useEffect(() => draft.attach(store), [draft, store])
  const { width } = useSyncExternalStore(store.subscribe, store.getSnapshot).document.project
    .display
  const [isRecording, setRecording] = useState(false)
  useLeaveCondition(isRecording, async () => true)
  const widen = () =>
    store.apply((before) => ({ project: setDisplay(before, { width: width + 1 }), dropped: [] }))
  return (
    <>
      <button type="button" onClick={widen}>
        width {width}
      </button>
      <button type="button" onClick={() => setRecording(!isRecording)}>
        {isRecording ? 'Finish' : 'Record'}
      </button>
      {restore && (
        <button type="button" onClick={() => void restore().catch(() => {})}>
          Restore
        </button>
      )}
      <Link to="/home">Leave</Link>
    </>
  )
}

const press = (name: string) => page.getByRole('button', { name, exact: true }).click()
const shows = (width: number) => expect.element(page.getByText(`width ${width}`)).toBeVisible()
const leave = () => page.getByRole('link', { name: 'Leave' }).click()

beforeEach(() => page.viewport(1200, 800))

test('the newest unsaved work comes back, and leaving saves it in place of all drafts', async () => {
  const service = createService(100)
  await service.keep(150, 1, 1)
  await service.keep(200, 1, 2)
  const { path } = service.open()
  await shows(200)
  await leave()
  await expect.poll(path).toBe('/home')
  expect(service.saved()).toEqual([100, 200])
  await expect.poll(service.kept).toEqual([])
})

test.each([
  { answer: 'Keep my version', saved: [100, 300, 200], kept: [], shown: 200 },
  { answer: 'Load the latest version', saved: [100, 300], kept: [], shown: 300 },
  { answer: 'Close', saved: [100, 300], kept: [200], shown: undefined },
])(
  'work on an older revision waits for the answer: $answer',
  async ({ answer, saved, kept, shown }) => {
    const service = createService(100, 300)
    await service.keep(200, 1, 1)
    const { path } = service.open()
    await press(answer)
    await (shown ? shows(shown) : expect.poll(path).toBe('/projects'))
    await expect.poll(service.saved).toEqual(saved)
    await expect.poll(service.kept).toEqual(kept)
  },
)

test('the editor opens with what is on its way into the clip, and nobody has to wait for it', async () => {
  const service = createService(100)
  const waves = announceArrival(service.projectId)
  waves.setProgress(0.4)
  const { path, goTo } = service.open()
  await goTo('/clip')
  await goTo('/editor')
  const bar = page.getByRole('progressbar')
  await expect.element(bar).toHaveAttribute('aria-valuenow', '0.4')
  await press('Back')
  await expect.poll(path).toBe('/clip')
  await goTo('/editor')
  await expect.element(bar).toBeVisible()
  service.deliver(200)
  waves.end()
  await shows(200)
})

test('a draft that equals the head goes without a question, with its forerunners', async () => {
  const service = createService(100, 200)
  await service.keep(150, 1, 1)
  await service.keep(200, 1, 2)
  service.open()
  await shows(200)
  expect(await service.kept()).toEqual([])
})

test('a copy of the clip tools is taken over and spares the editor’s own draft', async () => {
  const service = createService(100)
  await service.keep(150, 1, 1)
  await service.keep(200, 1, 2, 'clip-tools')
  service.open()
  await press('width 200')
  await expect.poll(service.kept).toEqual([201, 150])
})

test.each([
  [29_000, 200],
  [31_000, 300],
])('with the service’s draft %d ms ahead, %d opens', async (lead, shown) => {
  const service = createService(100)
  await service.keep(200, 1, 0, 'same')
  service.drafts.set('same', { document: version(300), updatedAt: new Date(lead).toISOString() })
  service.open()
  await shows(shown)
})

test('an open editor follows a new head silently, and asks once it has work of its own', async () => {
  const service = createService(100)
  const { announce } = service.open()
  await shows(100)
  const saveElsewhere = (width: number) => {
    service.revisions.push(version(width))
    return announce()
  }
  await saveElsewhere(200)
  await press('width 200')
  await saveElsewhere(300)
  await press('Keep my version')
  await expect.poll(service.saved).toEqual([100, 200, 300, 201])
  await press('width 201')
  await expect.poll(service.kept).toEqual([202])
  await saveElsewhere(400)
  await press('Load the latest version')
  await shows(400)
  expect(await service.kept()).toEqual([])
})

test('whoever asks for the newest revision gets what the open editor shows', async () => {
  const service = createService(100)
  const { saveNewest, path } = service.open()
  await press('width 100')
  await shows(101)
  expect(await saveNewest()).toBe(2)
  expect(service.saved()).toEqual([100, 101])
  await leave()
  await expect.poll(path).toBe('/home')
  expect(await saveNewest()).toBe(2)
})

test('a new head waits for a recording, which the next editor would not have', async () => {
  const service = createService(100)
  const { announce } = service.open()
  await press('Record')
  service.revisions.push(version(200))
  await announce()
  await press('Finish')
  await shows(200)
})

test('the assistant’s edit comes back at once when the recording in its way is given up', async () => {
  const service = createService(100)
  service.open()
  await press('width 100')
  await press('Record')
  await press('Restore')
  await shows(100)
  expect(service.saved()).toEqual([100, 101, 100])
})

test('a save that the assistant holds up is asked about, and made when it has finished', async () => {
  const service = createService(100)
  const { announce, path } = service.open()
  await press('width 100')
  service.state.status = 'PROCESSING'
  await leave()
  await press('Stay')
  await expect.element(page.getByText(/The assistant is working/)).toBeVisible()
  service.state.status = 'READY'
  await announce()
  await expect.poll(service.saved).toEqual([100, 101])
  expect(path()).toBe('/editor')
})

test('the assistant’s edit comes back on top of the work since then, and not under its hands', async () => {
  const service = createService(100)
  const { announce } = service.open()
  await press('width 100')
  await press('Restore')
  await shows(100)
  expect(service.saved()).toEqual([100, 101, 100])
  await expect.poll(service.kept).toEqual([])
  await press('Undo')
  await shows(101)
  expect(service.saved()).toEqual([100, 101, 100, 101])

  service.state.status = 'PROCESSING'
  await press('Restore')
  await expect.element(page.getByText(/The assistant is working/)).toBeVisible()
  service.state.status = 'READY'
  service.deliver(200)
  await announce()
  await press('width 200')
  await press('Restore')
  await shows(200)
  expect(service.saved()).toEqual([100, 101, 100, 101, 200, 201, 200])
})

test('neither a narrow window nor a failed refresh takes the open editor away', async () => {
  const service = createService(100)
  const { announce } = service.open()
  await press('width 100')
  await page.viewport(1023, 800)
  await expect.element(page.getByText('This works best on desktop')).toBeVisible()
  service.state.isReachable = false
  await announce()
  await page.viewport(1024, 800)
  await press('width 101')
  await shows(102)
})
