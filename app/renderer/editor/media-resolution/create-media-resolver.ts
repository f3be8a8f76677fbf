import { type EditorMediaStorage, preferLocalMedia } from './local-media.ts'
import {
  createMediaUrlResolver,
  type MediaResolver,
  type MediaUrlResolver,
  type ResolveMediaPaths,
} from './media-url-resolver.ts'

/** For a player outside the editor: it finds what this computer holds as the editor does. */
export function createPlayerMediaResolver(
  resolvePaths: ResolveMediaPaths,
  storage: EditorMediaStorage,
): MediaUrlResolver {
  return preferLocalMedia(storage, createMediaUrlResolver(resolvePaths))
}

export function createMediaResolver(
  resolvePaths: ResolveMediaPaths,
  storage: EditorMediaStorage = { kind: 'cloud' },
): MediaResolver {
  const { resolveReferences } = createPlayerMediaResolver(resolvePaths, storage)
  return async (references, { signal } = {}) => {
    signal?.throwIfAborted()
    return (await resolveReferences(references)).resolve
  }
}
