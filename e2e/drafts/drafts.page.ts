import { createEditorDocumentStore } from '@kavrix/editor-document'
import {
  EditorDraftManager,
  ProjectDraftNotFoundError,
  listLocalDrafts,
} from '@kavrix/editor-document/drafts'

import { createDomain, createSetCookieCollector } from '../../app/renderer/foundation/api/index.ts'
import { getAppConfig } from '../../app/renderer/foundation/configuration/index.ts'

/** An editor without a screen, on the real API client: tests drive it from outside. */
export type ServiceEditor = Awaited<ReturnType<typeof openProject>>

declare global {
  interface Window {
    openProject: typeof openProject
    editor: ServiceEditor
  }
}

window.openProject = openProject

async function openProject(apiBase: string, code: string) {
  const authentication = `${apiBase}/authentication`
  const domain = createDomain({
    config: { ...getAppConfig(), API_BASE: apiBase, AUTH_BASE_URL: authentication },
    cookie: createSetCookieCollector(),
  })
  await domain.getSessionContext().redeemMediaHandoff(code)
  const projects = domain.getProjectsContext()
  const { projectId, headRevision, document } = (await projects.list({ limit: 1 })).projects[0]!
  const headDocument = await projects.readDocument(document.url)
  const session = await projects.openDraft(projectId, headRevision)
  const kept = (await listLocalDrafts(projectId)).find(
    (draft) => draft.baseRevision === headRevision,
  )
  const store = createEditorDocumentStore(kept?.document ?? headDocument)
  const manager = new EditorDraftManager({
    projectId,
    session,
    openSession: (revision, sessionId) =>
      projects.openDraft(projectId, revision, sessionId).catch((error: unknown) => {
        if (error instanceof ProjectDraftNotFoundError) {
          return projects.openDraft(projectId, revision)
        }
        throw error
      }),
    putDraft: projects.putDraft,
    promote: async ({ sessionId, baseRevision }, kind) => {
      const promotion = { baseRevision, kind }
      return (await projects.promoteDraft(projectId, sessionId, promotion)).headRevision
    },
    hasRestoredChanges: kept !== undefined,
    supersededLocalDrafts: kept ? [kept] : [],
    onRenewalFoundHeadMoved: () => {},
  })
  manager.start()
  manager.attach(store)

  return {
    edit: (width: number) => {
      store.apply(({ display, ...rest }) => ({
        project: { ...rest, display: { ...display, width } },
        dropped: [],
      }))
    },
    width: () => store.getSnapshot().document.project.display.width,
    status: manager.getSnapshot,
    /** What is wrong with the save, if anything. */
    save: () =>
      manager.promote('SAVE').then(
        () => undefined,
        (error: Error) => error.name,
      ),
    keepMine: async () => manager.rebase((await projects.get(projectId)).headRevision),
    savedWidth: async () => (await projects.get(projectId)).width,
    keptWidth: async () => {
      const { baseRevision } = manager.getSnapshot()
      const drafts = await listLocalDrafts(projectId)
      return drafts.find((draft) => draft.baseRevision === baseRevision)?.document.project.display
        .width
    },
  }
}
