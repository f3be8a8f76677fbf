/*
 * Puts files on this computer ahead of the service when media are resolved. One wrapper matches
 * them by storage path from a given map, the other asks the local library by content hash. Both
 * pass on only the references they could not serve, then answer each lookup from the local find or
 * the inner resolver. A local-only medium that is not found gets a reason for the user instead of
 * a request to the service.
 */
import type { DesktopMediaFile } from '@kavrix/desktop-bridge'
import type { MediaReference } from '@kavrix/editor-document'
import type { MediaLocation, MediaResolution } from '@kavrix/engine'

import { toError } from '../../foundation/error-reporting/index.ts'
import { type MediaResolver, type MediaUrlResolver, unresolved } from './media-url-resolver.ts'
import { mediaStoragePath } from './storage-paths.ts'

type LocalFile = Pick<DesktopMediaFile, 'url' | 'hash' | 'sizeBytes'>

export type EditorMediaStorage =
  | { kind: 'cloud' }
  | { kind: 'local'; library: { locate: (hash: string) => Promise<LocalFile | null | undefined> } }

/**
 * Keeps a library that failed apart from one that lacks the file, because the two lead to
 * different messages.
 */
type OriginalLookup =
  | { kind: 'found'; file: LocalFile }
  | { kind: 'absent' }
  | { kind: 'failed'; message: string }

const locationOf = ({ url, hash, sizeBytes }: LocalFile): MediaLocation => ({
  url,
  version: hash,
  size: sizeBytes,
})

/** Originals on this computer spare the download of what the service holds. */
export function preferLocalFiles(
  byPath: ReadonlyMap<string, LocalFile>,
  resolver: MediaResolver,
): MediaResolver {
  // With nothing local, the resolver is returned unwrapped and no per-call filtering is needed.
  if (byPath.size === 0) return resolver
  const fileOf = (reference: MediaReference) => byPath.get(mediaStoragePath(reference) ?? '')
  return async (references, options) => {
    // Local originals are left out before the call, so they are never sent for signing.
    const remote = references.filter((reference) => !fileOf(reference))
    const lookUp = await resolver(remote, options)
    return (reference) => {
      const file = fileOf(reference)
      return file ? locationOf(file) : lookUp(reference)
    }
  }
}

async function lookUpOriginal(storage: EditorMediaStorage, hash: string): Promise<OriginalLookup> {
  try {
    // Cloud storage gives `false` here, so it reads as absent without a lookup.
    const file = storage.kind === 'local' && (await storage.library.locate(hash))
    return file ? { kind: 'found', file } : { kind: 'absent' }
  } catch (error) {
    const { message } = toError(error)
    console.warn(
      `[native editor media] local-lookup-failed: ${hash} cannot be read from this computer: ${message}`,
    )
    // The error is turned into a result because a rejection would fail the `Promise.all` over all
    // hashes.
    return { kind: 'failed', message }
  }
}

/** Answers nothing for what only the service can have. */
async function lookUpLocalMedia(
  storage: EditorMediaStorage,
  references: readonly MediaReference[],
): Promise<(reference: MediaReference) => MediaResolution | undefined> {
  const hashes = references.flatMap(({ source }) =>
    source.type === 'url' ? [] : source.contentHash,
  )
  // Hashes are made unique first, so three references to the same content cost one library lookup.
  const lookups = new Map(
    await Promise.all(
      [...new Set(hashes)].map(
        async (hash) => [hash, await lookUpOriginal(storage, hash)] as const,
      ),
    ),
  )
  return ({ id, name = id, source }) => {
    if (source.type === 'url') return undefined
    const lookup = lookups.get(source.contentHash)
    if (source.type === 'media-storage') {
      // A stored medium has a copy on the service, so an absent file or a failed lookup yields
      // `undefined` and falls through to it.
      return lookup?.kind === 'found' ? locationOf(lookup.file) : undefined
    }
    // Only hashes gathered from this call's references were looked up, so asking for another one
    // is answered, not thrown.
    if (!lookup) return unresolved(`${name} was not part of this media lookup`)
    // The version is the hash the document asked for, whatever hash the library reports for the
    // file.
    if (lookup.kind === 'found') return locationOf({ ...lookup.file, hash: source.contentHash })
    if (lookup.kind === 'failed') {
      return unresolved(`The local media library could not look up ${name}: ${lookup.message}`)
    }
    return {
      missing: `${name} is not on this computer: its local file was moved, deleted or added on another device`,
      code: 'local-media-missing',
    }
  }
}

/** Asks this computer by content, and `resolver` only for what is not here. */
export function preferLocalMedia(
  storage: EditorMediaStorage,
  resolver: MediaUrlResolver,
): MediaUrlResolver {
  return {
    async resolveReferences(references) {
      const findHere = await lookUpLocalMedia(storage, references)
      // Missing and failed local-only media count as answered here, since their resolution is an
      // object, so they stay out of the remote request.
      const elsewhere = references.filter((reference) => !findHere(reference))
      const remote = await resolver.resolveReferences(elsewhere)
      // The remote `refreshAt` is kept, because only the signed URLs need renewing.
      return { ...remote, resolve: (reference) => findHere(reference) ?? remote.resolve(reference) }
    },
  }
}
