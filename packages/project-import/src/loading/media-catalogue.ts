/*
 * Gathers the media that a converted project needs and has the caller's loader build them. The ids
 * named by the conversion are looked up in the saved library first, then come the requests that
 * the conversion made itself. Both go through one `create` step, which sees to duplicates and
 * failures. A medium that cannot be described or built becomes an issue, and the others carry on.
 */
import type { ConversionResult } from '../conversion/index.ts'
import { errorMessageOf, invalidStored, type ReportIssue } from '../issues/index.ts'
import { mediaKindOfType } from '../reader/index.ts'
import { isFilledText } from '../saved-values.ts'
import {
  type CatalogueEntries,
  type CatalogueEntry,
  pathOfUnsavedMedia,
  readCatalogueEntries,
} from './catalogue-entries.ts'
import { type MediaRequest, storedMediaSource } from './stored-media-source.ts'

/** Has the loader create every medium of a converted project, one for each id. */
export function buildMediaCatalogue<Medium>(
  document: unknown,
  loaders: { media: (request: MediaRequest) => Medium },
  conversion: ConversionResult,
): ConversionResult & { assets?: Medium[] } {
  if (!conversion.project) return conversion
  // Copied, so that reporting here leaves the conversion's own list unchanged.
  const issues = [...conversion.issues]
  const report: ReportIssue = (issue) => issues.push(issue)
  let entries: CatalogueEntries
  try {
    entries = readCatalogueEntries(document, report)
  } catch (error) {
    report(invalidStored('library', errorMessageOf(error)))
    // `assets` is absent after an unreadable library, whereas a project without media gets an
    // empty list.
    return { ...conversion, issues }
  }

  const assets: Medium[] = []
  const requested = new Set<string>()
  const create = (request: MediaRequest, path: string) => {
    if (requested.has(request.id)) return
    // Marked before the loader runs, so an id whose loader failed is not tried again by a later
    // request.
    requested.add(request.id)
    try {
      assets.push(loaders.media(request))
    } catch (error) {
      const details = { mediaId: request.id }
      report({ code: 'media-loader-failure', path, message: errorMessageOf(error), details })
    }
  }

  for (const id of conversion.mediaIds) {
    // Bad ids are passed over without the missing-media issue below.
    if (entries.badIds.has(id)) continue
    const found = entries.byId.get(id)
    if (!found) report(invalidStored(pathOfUnsavedMedia(id), `Expected saved media ${id}`))
    const request = found && requestOf(id, found, report)
    if (request) create(request, found.path)
  }
  const { assetRequests = [], additionalAssets = [] } = conversion
  // These run after the library, so a saved entry wins over a request with the same id.
  for (const request of [...assetRequests, ...additionalAssets])
    create(request, `assets.${request.id}`)
  return { ...conversion, assets, issues }
}

function requestOf(
  id: string,
  { entry, path }: CatalogueEntry,
  report: ReportIssue,
): MediaRequest | undefined {
  const { type, filename, thumbnail } = entry
  const kind = mediaKindOfType(type)
  if (!kind) {
    report({
      code: 'unknown-media-type',
      path: `${path}.type`,
      message: `Referenced media type requires loaded-content classification: ${type}`,
      details: { mediaId: id, type },
    })
    return undefined
  }
  try {
    const source = storedMediaSource(entry, id)
    // Reported once the source is known; the medium itself is still used, without its thumbnail.
    if (isFilledText(thumbnail)) {
      report({
        code: 'media-thumbnail-unavailable',
        path: `${path}.thumbnail`,
        message: `Media thumbnails are resolved at runtime and are not migrated yet: ${id}`,
        details: { mediaId: id },
      })
    }
    return { id, kind, source, ...(isFilledText(filename) && { name: filename }) }
  } catch (error) {
    report(invalidStored(path, errorMessageOf(error)))
    return undefined
  }
}
