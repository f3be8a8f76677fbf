import type { DesktopMediaFile } from '@kavrix/desktop-bridge'
import type { MediaReference } from '@kavrix/editor-document'
import type { MediaLocation, MediaResolution } from '@kavrix/engine'

import { toError } from '../../foundation/error-reporting/index.ts'
import { type MediaResolver, unresolved } from './media-url-resolver.ts'
import { mediaStoragePath } from './storage-paths.ts'

type LocalFile = Pick<DesktopMediaFile, 'url' | 'hash' | 'sizeBytes'>

export type EditorMediaStorage =
  | { kind: 'cloud' }
  | { kind: 'local'; library: { locate: (hash: string) => Promise<LocalFile | null | undefined> } }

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
  if (byPath.size === 0) return resolver
  const fileOf = (reference: MediaReference) => byPath.get(mediaStoragePath(reference) ?? '')
  return async (references, options) => {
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
    const file = storage.kind === 'local' && (await storage.library.locate(hash))
    return file ? { kind: 'found', file } : { kind: 'absent' }
  } catch (error) {
    const { message } = toError(error)
    console.warn(
      `[native editor media] local-lookup-failed: ${hash} cannot be read from this computer: ${message}`,
    )
    return { kind: 'failed', message }
  }
}

export async function lookUpLocalMedia(
  storage: EditorMediaStorage,
  references: readonly MediaReference[],
) {
  const hashes = references.flatMap(({ source }) =>
    source.type === 'url' ? [] : source.contentHash,
  )
  const lookups = new Map(
    await Promise.all(
      [...new Set(hashes)].map(
        async (hash) => [hash, await lookUpOriginal(storage, hash)] as const,
      ),
    ),
  )
  return {
    resolveLocal({ id, name = id }: MediaReference, hash: string): MediaResolution {
      const lookup = lookups.get(hash)
      if (!lookup) return unresolved(`${name} was not part of this media lookup`)
      if (lookup.kind === 'found') return locationOf({ ...lookup.file, hash })
      if (lookup.kind === 'failed') {
        return unresolved(`The local media library could not look up ${name}: ${lookup.message}`)
      }
      return {
        missing: `${name} is not on this computer: its local file was moved, deleted or added on another device`,
        code: 'local-media-missing',
      }
    },
    resolveOriginal(hash: string): MediaLocation | undefined {
      const lookup = lookups.get(hash)
      return lookup?.kind === 'found' ? locationOf(lookup.file) : undefined
    },
  }
}
