/*
 * Turns a copy of a clip document into a new revision and reports how that went. A copy equal to
 * the known head is answered without a request; otherwise a revision is created, its document
 * uploaded and then committed, in that order. When the service says that the head has moved, the
 * head is read and compared with what was sent from here, to tell a lost answer from somebody
 * else's save. The set of unconfirmed documents carries that knowledge from one call to the next.
 */
import { deepEqual, type EditorDocument } from '@kavrix/editor-document'
import type { QueryClient } from '@tanstack/react-query'

import { clipDocumentQueryOptions, clipQueryKeys } from '../../features/clip-documents/index.ts'
import {
  InvalidProjectDocumentError,
  type Project,
  ProjectHeadMovedError,
  type ProjectsContext,
} from '../../foundation/api/index.ts'
import { collectionProjectsQueryKey } from '../../shell/library/index.ts'
import { type ClipDocumentCopy, latestSavedClipCopy } from './clip-copies.ts'

export type CheckpointOutcome =
  | { kind: 'saved'; head: number }
  /** An earlier save arrived after all; this copy has to follow it. */
  | { kind: 'behind-own-save'; head: number }
  | { kind: 'head-moved'; project: Project }
  | { kind: 'refused' }

export type CheckpointPlace = { client: QueryClient; projects: ProjectsContext; projectId: string }

/** Saves copies as revisions of one project. Failures that may pass are thrown. */
export function createCheckpoints({ client, projects, projectId }: CheckpointPlace) {
  /** Committed without an answer: any of them may be the head. */
  const unconfirmed = new Set<EditorDocument>()

  async function commit({ document, baseRevision }: ClipDocumentCopy): Promise<number> {
    // Read before the commit, because rememberProject replaces the cached project that the new
    // length is compared with.
    const before = client.getQueryData<Project>(clipQueryKeys.project(projectId))
    const { revision, upload } = await projects.createRevision(projectId, baseRevision)
    await projects.uploadRevisionDocument(upload, JSON.stringify(document))
    // Noted after the upload and before the commit is sent. If the commit's answer gets lost, the
    // call throws although the revision may exist, and the document must still be in the set by
    // then.
    unconfirmed.add(document)
    const project = await projects.commitRevision(projectId, revision, 'CHECKPOINT')
    unconfirmed.clear()
    // The answer may already name a later revision than ours.
    client.setQueryData(clipQueryKeys.document(projectId, revision), document)
    rememberProject(project)
    // The clip's card in the collection shows its length.
    if (project.collectionId && project.durationMs !== before?.durationMs) {
      void client.invalidateQueries({ queryKey: collectionProjectsQueryKey(project.collectionId) })
    }
    return revision
  }

  function rememberProject(project: Project): void {
    // An answer that comes late must not move the cached head back: with 5 known and 4 answered, 5
    // stays.
    client.setQueryData<Project>(clipQueryKeys.project(projectId), (known) =>
      known && known.headRevision > project.headRevision ? known : project,
    )
  }

  async function judgeMovedHead(copy: ClipDocumentCopy): Promise<CheckpointOutcome> {
    const project = await projects.get(projectId)
    const head = project.headRevision
    const document = await client.fetchQuery(clipDocumentQueryOptions(projects, project, head))
    rememberProject(project)
    // Compared by content, as the document that was read is another object than the one sent. This
    // has to happen before the set is cleared.
    const isOwn = unconfirmed.values().some((sent) => deepEqual(sent, document))
    unconfirmed.clear()
    // Equality with the copy counts first. If 110 was sent and its answer lost, sending 110 again
    // is "saved", while sending 120 is "behind-own-save".
    if (deepEqual(copy.document, document)) return { kind: 'saved', head }
    return isOwn ? { kind: 'behind-own-save', head } : { kind: 'head-moved', project }
  }

  function isSavedAlready({ document, baseRevision }: ClipDocumentCopy): boolean {
    const saved = latestSavedClipCopy(client, projectId)
    // While a commit is unanswered, the newest cached revision may not be the head. After 100 was
    // saved and the answer for 110 was lost, an undo to 100 equals the cached revision but still
    // has to be sent.
    const isBaseTheHead = unconfirmed.size === 0 && saved?.baseRevision === baseRevision
    return isBaseTheHead && deepEqual(saved.document, document)
  }

  return async function saveCheckpoint(copy: ClipDocumentCopy): Promise<CheckpointOutcome> {
    if (isSavedAlready(copy)) return { kind: 'saved', head: copy.baseRevision }
    try {
      return { kind: 'saved', head: await commit(copy) }
    } catch (error) {
      if (error instanceof ProjectHeadMovedError) return judgeMovedHead(copy)
      if (error instanceof InvalidProjectDocumentError) return { kind: 'refused' }
      throw error
    }
  }
}
