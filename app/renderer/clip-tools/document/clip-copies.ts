/*
 * Finds the copies of a clip document in the query cache and works out what stays unsaved after a
 * save. The unsaved copy, if there is one, goes before the newest cached revision as the base of
 * the next change. Copies are compared by identity, so a caller must pass on the same object that
 * it read.
 */
import type { EditorDocument } from '@kavrix/editor-document'
import type { QueryClient } from '@tanstack/react-query'

import { clipQueryKeys } from '../../features/clip-documents/index.ts'

export type ClipDocumentCopy = {
  document: EditorDocument
  /** The revision that it was edited from. */
  baseRevision: number
}

export function unsavedClipCopy(client: QueryClient, projectId: string): ClipDocumentCopy | null {
  return client.getQueryData<ClipDocumentCopy>(clipQueryKeys.unsavedDocument(projectId)) ?? null
}

export function latestSavedClipCopy(
  client: QueryClient,
  projectId: string,
): ClipDocumentCopy | undefined {
  const queryKey = clipQueryKeys.documents(projectId)
  let latest: ClipDocumentCopy | undefined
  for (const [[, , baseRevision], document] of client.getQueriesData<EditorDocument>({
    queryKey,
  })) {
    // A query without data yet, or with a key that names no revision, is passed over.
    if (!document || typeof baseRevision !== 'number') continue
    if (!latest || baseRevision > latest.baseRevision) latest = { document, baseRevision }
  }
  return latest
}

/** What the next change starts from. */
export function newestClipCopy(client: QueryClient, projectId: string) {
  return unsavedClipCopy(client, projectId) ?? latestSavedClipCopy(client, projectId)
}

/** What is left unsaved after `saved` became the revision `head`, or was refused (null). */
export function rebaseUnsavedCopy(
  current: ClipDocumentCopy | null,
  saved: ClipDocumentCopy,
  head: number | null,
): ClipDocumentCopy | null {
  // The same object means that nothing was changed during the save.
  if (current === saved) return null
  if (current?.baseRevision !== saved.baseRevision) return current
  // A change made while base 4 was being saved as revision 5 now builds on 5. After a refusal it
  // is dropped too, since it was edited from the refused copy.
  return head === null ? null : { ...current, baseRevision: head }
}
