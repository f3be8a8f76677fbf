/*
 * Extracts the storage paths that need signing, without duplicates, from references, whole
 * documents or raw saved values. All routes pass URLs through `toGsUrl`, so they agree on what
 * counts as a path. Local media and references without a URL have none.
 */
import type { EditorDocument, MediaReference } from '@kavrix/editor-document'

import { toGsUrl } from '../../foundation/api/index.ts'

export function mediaStoragePath({ source }: MediaReference): string | undefined {
  return source.type === 'local' || !source.url ? undefined : toGsUrl(source.url)
}

export function storagePathsOf(references: readonly MediaReference[]): string[] {
  return [...new Set(references.flatMap((reference) => mediaStoragePath(reference) ?? []))]
}

export function documentStoragePaths(document: EditorDocument): string[] {
  return storagePathsOf(document.media)
}

const fieldOf = (value: unknown, name: string): unknown =>
  typeof value === 'object' && value !== null ? Reflect.get(value, name) : undefined

/** For a saved value that has not been read as a document yet. */
export function savedStoragePaths(value: unknown): string[] {
  const media = fieldOf(value, 'media')
  if (!Array.isArray(media)) return []
  // Entries of any shape are allowed: a null entry or missing source gives `undefined`, which is
  // dropped below instead of throwing.
  const urls = media.map((entry) => fieldOf(fieldOf(entry, 'source'), 'url'))
  return [...new Set(urls.flatMap((url) => (typeof url === 'string' && toGsUrl(url)) || []))]
}
