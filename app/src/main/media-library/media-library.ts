/*
 * Builds the parts of the media library over one directory of user data, each with its own file or
 * folder in it. The registry and the upload sources get the same index of upload copies, so it is
 * created first, and the sources also need the registry.
 */
import { join } from 'node:path'

import { createMarkedFiles } from './marked-files.ts'
import type { MarkedFiles } from './marked-files.ts'
import { createMediaRegistry } from './media-registry.ts'
import type { MediaRegistry } from './media-registry.ts'
import { createUploadCopyIndex } from './upload-copy-index.ts'
import type { UploadCopyIndex } from './upload-copy-index.ts'
import { createUploadSources } from './upload-sources.ts'
import type { UploadSources } from './upload-sources.ts'

export type MediaLibrary = {
  registry: MediaRegistry
  markedFiles: MarkedFiles
  uploadCopies: UploadCopyIndex
  uploadSources: UploadSources
}

export const createMediaLibrary = (userDataDirectory: string): MediaLibrary => {
  // Create one index only: a second over the same file would keep its own state.
  const uploadCopies = createUploadCopyIndex(join(userDataDirectory, 'upload-copies.json'))
  const registry = createMediaRegistry({
    path: join(userDataDirectory, 'media-registry.json'),
    uploadCopies,
  })
  const markedFiles = createMarkedFiles(join(userDataDirectory, 'marked-files.json'))
  const uploadSources = createUploadSources({
    registry,
    uploadCopies,
    directory: join(userDataDirectory, 'upload-copies'),
  })
  return { registry, markedFiles, uploadCopies, uploadSources }
}
