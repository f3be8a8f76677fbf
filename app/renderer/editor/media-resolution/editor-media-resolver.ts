import type { MediaReference } from '@kavrix/editor-document'

import { toError } from '../../foundation/error-reporting/index.ts'
import { type EditorMediaStorage, lookUpLocalMedia } from './local-media.ts'
import {
  createMediaResolver,
  type MediaLookup,
  type MediaResolver,
  type ResolveMediaPaths,
  unresolved,
  versionAt,
} from './media-url-resolver.ts'
import { mediaStoragePath } from './storage-paths.ts'

type SigningDomain = { getMediaContext: () => { resolve: ResolveMediaPaths } }

/** A medium that cannot be had is an answer, not an error: it does not stop the others. */
export function createEditorMediaResolver(
  domain: SigningDomain,
  storage: EditorMediaStorage,
): MediaResolver {
  const sign = createMediaResolver((paths) => domain.getMediaContext().resolve(paths))
  return async (references, { signal } = {}) => {
    signal?.throwIfAborted()
    const { resolveLocal, resolveOriginal } = await lookUpLocalMedia(storage, references)
    const originalOf = ({ source }: MediaReference) =>
      source.type === 'media-storage' ? resolveOriginal(source.contentHash) : undefined
    const remote = references.filter((reference) => !originalOf(reference))
    const signed = await sign(remote).catch((error: unknown): MediaLookup => {
      if (signal?.aborted) throw error
      return () => unresolved(`media/resolve failed: ${toError(error).message}`)
    })
    signal?.throwIfAborted()
    return (reference) => {
      const { id, source } = reference
      if (source.type === 'local') return resolveLocal(reference, source.contentHash)
      const original = originalOf(reference)
      if (original) return original
      if (mediaStoragePath(reference) !== undefined) return signed(reference)
      if (source.type === 'media-storage') {
        return unresolved(`Media storage has no record of ${id} (${source.contentHash})`)
      }
      return { url: source.url, version: versionAt(source.url, source.version) }
    }
  }
}
