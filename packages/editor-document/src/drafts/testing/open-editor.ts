/*
 * Sets up an open editor for draft tests, with a virtual clock and a draft service in place of
 * real time and a real server. Opening reads the head revision, opens a session, looks for a local
 * draft based on that head, and starts a draft manager on the document that results. The handle it
 * returns plays both the person and the browser: editing, losing the network, hiding, leaving or
 * dying. Editors opened from one test project share its clock, service and project id, so a later
 * one can find what an earlier one kept.
 */
import { type EditorDocument, readEditorDocument } from '../../document/index.ts'
import { createEditorDocumentStore } from '../../store/index.ts'
import { project } from '../../test-projects.ts'
import type { DraftSurroundings } from '../draft-surroundings.ts'
import { EditorDraftManager } from '../editor-draft-manager.ts'
import { listLocalDrafts } from '../local-drafts.ts'
import type { ConnectivityListeners } from '../watch-connectivity.ts'
import { createDraftService, type DraftService } from './draft-service.ts'
import { createVirtualClock, type VirtualClock } from './virtual-clock.ts'

export type TestEditor = Awaited<ReturnType<typeof openEditor>>

export const documentOf = (width: number): EditorDocument =>
  readEditorDocument({
    format: 'kavrix-editor',
    version: 1,
    project: project({}, { display: { width, height: 100, backgroundColor: '#000000' } }),
    media: [],
  })

/** The documents of these tests differ in their width alone. */
export const widthIn = (json: string | undefined): number | undefined =>
  json === undefined ? undefined : (JSON.parse(json) as EditorDocument).project.display.width

export function createTestProject() {
  const clock = createVirtualClock()
  const projectId = crypto.randomUUID()
  const service = createDraftService(clock, projectId, JSON.stringify(documentOf(1)))
  return {
    clock,
    projectId,
    service,
    open: (sessionId?: string) => openEditor({ clock, projectId, service }, sessionId),
  }
}

type OpenedProject = { clock: VirtualClock; projectId: string; service: DraftService }

/** Opens a project as the editor's page does: what this computer kept comes before the head. */
export async function openEditor(
  { clock, projectId, service }: OpenedProject,
  rememberedSession?: string,
) {
  let isAlive = true
  let isOnline = true
  let headMoves = 0
  let listeners: ConnectivityListeners | undefined
  const surroundings: DraftSurroundings = {
    now: clock.now,
    // The timer still fires after the page has died; checking at that moment turns its action into
    // nothing.
    startTimer: (action, delayMs) => clock.startTimer(() => isAlive && action(), delayMs),
    isOnline: () => isOnline,
    watchConnectivity: (given) => {
      listeners = given
      return () => {
        listeners = undefined
      }
    },
  }
  /** A page that died neither asks nor hears anything. */
  const connected =
    <Parameters extends unknown[], Result>(
      ask: (...parameters: Parameters) => Promise<Result>,
    ): ((...parameters: Parameters) => Promise<Result>) =>
    async (...parameters) => {
      // With a promise that never settles, neither the success nor the error path of the caller
      // runs.
      if (!isAlive) return new Promise<never>(() => {})
      // A browser's fetch rejects with a TypeError when the network fails, so callers meet the
      // same kind of error here.
      if (!isOnline) throw new TypeError('Failed to fetch')
      const result = await ask(...parameters)
      // Checked again after the wait: the service has already acted, but a page that died
      // meanwhile must not learn the result.
      return isAlive ? result : new Promise<never>(() => {})
    }

  const head = service.headRevision()
  const session = await service.openSession(head, rememberedSession)
  const kept = (await listLocalDrafts(projectId)).find(({ baseRevision }) => baseRevision === head)
  // Revisions count from 1, so revision 1 is entry 0.
  const headJson = service.revisions[head - 1]!
  // A kept draft with the same JSON as the head restores nothing, yet it is still handed over as
  // superseded below.
  const hasRestoredChanges = kept !== undefined && JSON.stringify(kept.document) !== headJson
  const store = createEditorDocumentStore(hasRestoredChanges ? kept.document : JSON.parse(headJson))
  const manager = new EditorDraftManager(
    {
      projectId,
      session,
      openSession: connected(service.openSession),
      putDraft: connected(service.putDraft),
      promote: connected(service.promote),
      hasRestoredChanges,
      supersededLocalDrafts: kept ? [kept] : [],
      onRenewalFoundHeadMoved: () => {
        headMoves++
      },
    },
    surroundings,
  )
  manager.start()
  manager.attach(store)

  return {
    store,
    manager,
    sessionId: session.sessionId,
    /** How often a renewal met a newer revision. */
    headMoves: () => headMoves,
    get width() {
      return store.getSnapshot().document.project.display.width
    },
    edit: (width: number) => {
      store.apply(({ display, ...rest }) => ({
        project: { ...rest, display: { ...display, width } },
        dropped: [],
      }))
    },
    setOnline: (online: boolean) => {
      // Browsers report a change of connection, not a repeated state, so setting the same state
      // again tells nobody.
      if (online === isOnline) return
      isOnline = online
      if (online) listeners?.onOnline()
      else listeners?.onOffline()
    },
    hide: () => listeners?.onHidden(),
    leave: () => {
      // Must come before the page dies: requests made while this listener runs still reach the
      // service, though their answers are no longer heard.
      listeners?.onPageHide()
      isAlive = false
    },
    kill: () => {
      // No listener is told, so unlike on leaving, the manager gets no last call.
      isAlive = false
    },
  }
}
