import { nameStoredMedia, type StoredMedia } from '@kavrix/editor-document'
import type { QueryClient } from '@tanstack/react-query'

import {
  clipDocumentQueryOptions,
  clipQueryKeys,
  whenClipSaved,
} from '../../features/clip-documents/index.ts'
import type { Domain, Project } from '../../foundation/api/index.ts'
import type { ClipDocumentEdit } from './clip-document-store.ts'
import { clipDocumentStoreOf } from './use-clip-document.ts'

type ClipPlace = { cache: QueryClient; domain: Domain; projectId: string }

/** For a project that no screen need show. False when the change was refused. */
export async function editClipDocument(
  { cache, domain, projectId }: ClipPlace,
  edit: ClipDocumentEdit,
): Promise<boolean> {
  const projects = domain.getProjectsContext()
  const project = await cache.ensureQueryData({
    queryKey: clipQueryKeys.project(projectId),
    queryFn: () => projects.get(projectId),
  })
  await cache.ensureQueryData(clipDocumentQueryOptions(projects, project, project.headRevision))
  const store = clipDocumentStoreOf(cache, domain, projectId)
  await store.restore(project)
  return store.change(edit)
}

/** Gives the revision that names where the service holds the files; without one it rejects. */
export async function nameStoredClipMedia(place: ClipPlace, stored: StoredMedia): Promise<number> {
  const isTaken = await editClipDocument(place, (document) => ({
    ...document,
    media: nameStoredMedia(document.media, stored),
  }))
  if (!isTaken) throw new Error('The clip did not take the new place of its files')
  await whenClipSaved(place.projectId)
  return place.cache.getQueryData<Project>(clipQueryKeys.project(place.projectId))!.headRevision
}
