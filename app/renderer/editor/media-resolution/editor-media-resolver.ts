/*
 * Builds the resolver the editor uses, which looks on this computer first and then asks the
 * service to sign what is left. A failed signing becomes an unresolved answer per reference
 * instead of a rejection, so local files and outside URLs still resolve while the service is away.
 * An aborted signal does still reject.
 */
import { toError } from '../../foundation/error-reporting/index.ts'
import { type EditorMediaStorage, preferLocalMedia } from './local-media.ts'
import {
  createMediaUrlResolver,
  type MediaResolver,
  type MediaUrlResolver,
  type ResolveMediaPaths,
  unresolved,
  versionAt,
} from './media-url-resolver.ts'
import { mediaStoragePath } from './storage-paths.ts'

type SigningDomain = { getMediaContext: () => { resolve: ResolveMediaPaths } }

export function createEditorMediaResolver(
  domain: SigningDomain,
  storage: EditorMediaStorage,
): MediaResolver {
  const signing = createMediaUrlResolver((paths) => domain.getMediaContext().resolve(paths))
  // The failure guard wraps only the signing, inside the local lookup, so local finds are
  // unaffected by it.
  const { resolveReferences } = preferLocalMedia(storage, withoutFailing(signing))
  return async (references, { signal } = {}) => {
    signal?.throwIfAborted()
    const { resolve } = await resolveReferences(references)
    // The resolvers below take no signal, so an abort during their work is noticed only here.
    signal?.throwIfAborted()
    return resolve
  }
}

/** A medium that cannot be had is an answer, not an error: it does not stop the others. */
function withoutFailing({ resolveReferences }: MediaUrlResolver): MediaUrlResolver {
  return {
    async resolveReferences(references) {
      const signed = await resolveReferences(references).catch((error: unknown) => ({
        resolve: () => unresolved(`media/resolve failed: ${toError(error).message}`),
      }))
      return {
        ...signed,
        resolve(reference) {
          const { id, source } = reference
          // Only references with a storage path depend on the signing answer. A plain web URL is
          // used as it is, and a reference with neither is reported by its content hash.
          if (mediaStoragePath(reference) !== undefined) return signed.resolve(reference)
          if (source.type === 'url') {
            return { url: source.url, version: versionAt(source.url, source.version) }
          }
          return unresolved(`Media storage has no record of ${id} (${source.contentHash})`)
        },
      }
    },
  }
}
