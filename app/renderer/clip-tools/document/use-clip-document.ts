import type { EditorDocument } from '@kavrix/editor-document'
import { type QueryClient, useQueryClient } from '@tanstack/react-query'
import { useCallback, useEffect, useState, useSyncExternalStore } from 'react'

import { showToast } from '../../design-system/index.ts'
import { clipQueryKeys } from '../../features/clip-documents/index.ts'
import { type Domain, type Project, useDomain } from '../../foundation/api/index.ts'
import { getI18n, loadNamespaces } from '../../foundation/locale/index.ts'
import { newestClipCopy } from './clip-copies.ts'
import { type ClipDocumentStore, createClipDocumentStore } from './clip-document-store.ts'
import { useClipSaveGuards } from './use-clip-save-guards.ts'

const storesByClient = new WeakMap<QueryClient, Map<string, ClipDocumentStore>>()

/** A project's store outlives every screen: its saves go on after they have gone. */
export function clipDocumentStoreOf(
  client: QueryClient,
  domain: Domain,
  projectId: string,
): ClipDocumentStore {
  const stores = storesByClient.get(client) ?? new Map<string, ClipDocumentStore>()
  const store =
    stores.get(projectId) ??
    createClipDocumentStore(
      { client, projects: domain.getProjectsContext(), projectId },
      async (trouble) => {
        // A render that was asked for in the editor saves wherever the person is by then.
        await loadNamespaces(['collection_v2'])
        const title = getI18n().t(`collection_v2:clips_studio.${trouble}`)
        showToast({ status: trouble === 'save_delayed' ? 'alert' : 'danger', title })
      },
    )
  storesByClient.set(client, stores.set(projectId, store))
  return store
}

/** The one way in which a tool reads and changes a clip's document. */
export function useClipDocument(project: Project, savedDocument: EditorDocument) {
  const { projectId } = project
  const { domain } = useDomain()
  const store = clipDocumentStoreOf(useQueryClient(), domain, projectId)
  const newest = useNewestDocument(projectId)
  useClipSaveGuards(projectId, store.writeLocalCopy)

  const isHeadLoaded =
    useQueryClient().getQueryData(clipQueryKeys.document(projectId, project.headRevision)) !==
    undefined
  const [restored, setRestored] = useState<ClipDocumentStore>()
  useEffect(() => {
    if (isHeadLoaded) void store.restore(project).then(() => setRestored(store))
  }, [store, project, isHeadLoaded])

  return {
    shown: newest ?? savedDocument,
    change: store.change,
    keepTyped: store.keepTyped,
    /** From here on no copy of an earlier page will turn up. */
    isRestored: restored === store,
  }
}

/** Straight from the cache: a query's observer lags, and the old head would show after a save. */
function useNewestDocument(projectId: string): EditorDocument | undefined {
  const client = useQueryClient()
  const subscribe = useCallback(
    (listener: () => void) =>
      client.getQueryCache().subscribe(({ type, query }) => {
        if (type === 'updated' && query.queryKey[1] === projectId) listener()
      }),
    [client, projectId],
  )
  return useSyncExternalStore(subscribe, () => newestClipCopy(client, projectId)?.document)
}
