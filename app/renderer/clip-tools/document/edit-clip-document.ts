/*
 * Loads what a project's document store needs, then applies one edit to it. The order matters: the
 * project names the head revision, and that revision's document must be cached before the store
 * restores.
 */
import type { QueryClient } from '@tanstack/react-query'

import {
  clipDocumentQueryOptions,
  projectQueryOptions,
} from '../../features/clip-documents/index.ts'
import type { Domain } from '../../foundation/api/index.ts'
import type { ClipDocumentEdit } from './clip-document-store.ts'
import { clipDocumentStoreOf } from './use-clip-document.ts'

type ClipPlace = { cache: QueryClient; domain: Domain; projectId: string }

/** For a project that no screen need show. False when the change was refused. */
export async function editClipDocument(
  { cache, domain, projectId }: ClipPlace,
  edit: ClipDocumentEdit,
): Promise<boolean> {
  const projects = domain.getProjectsContext()
  const project = await cache.ensureQueryData(projectQueryOptions(projects, projectId))
  await cache.ensureQueryData(clipDocumentQueryOptions(projects, project, project.headRevision))
  const store = clipDocumentStoreOf(cache, domain, projectId)
  // Restoring comes before the change, so a copy left by an earlier page cannot turn up after it.
  await store.restore(project)
  return store.change(edit)
}
