/*
 * Reads one catalogue entry from parsed JSON and throws at the first fault. The entry is built
 * anew from the fields that were checked, and unknown keys are refused rather than dropped. The
 * `type` of the source selects which fields it may have. `mediaFromUrl` goes the other way and
 * makes an entry for a URL without these checks.
 */
import type { MediaKind } from '../items/index.ts'
import { expectObject } from '../structure.ts'
import { expectNonEmptyString, parseEditorMediaKind, rejectUnknownKeys } from './expect.ts'

/** Where the bytes of a medium come from. */
export type MediaSource =
  | { type: 'url'; url: string; version?: string }
  | { type: 'media-storage'; contentHash: string; url?: string; version?: string }
  | { type: 'local'; contentHash: string }

/** An entry of a document's catalogue; the items of the project name it by its id. */
export type MediaReference = { id: string; kind: MediaKind; name?: string; source: MediaSource }

export function readEditorMediaReference(value: unknown): MediaReference {
  const reference = expectObject(value, 'Invalid editor media reference')
  const fields = ['id', 'kind', 'name', 'source']
  rejectUnknownKeys(reference, fields, 'Unknown editor media field')
  // The id is read before the other values because their messages name the medium by it.
  const id = expectNonEmptyString(reference.id, 'Invalid editor media ID')
  const kind = parseEditorMediaKind(reference.kind, id)
  const name = readOptionalText(reference.name, `Invalid editor media name: ${id}`)
  const source = expectObject(reference.source, `Missing editor media source: ${id}`)
  // An absent name leaves no key at all, since spreading false adds nothing; a stored entry thus
  // reads back without an extra undefined field.
  return { id, kind, ...(name !== undefined && { name }), source: readSource(source, id) }
}

function readSource(source: Record<string, unknown>, id: string): MediaSource {
  switch (source.type) {
    case 'url': {
      rejectUnknownKeys(source, ['type', 'url', 'version'], 'Unknown media URL field')
      const url = readUrl(source.url, id)
      const version = readOptionalText(source.version, `Invalid media version: ${id}`)
      return { type: 'url', url, ...(version !== undefined && { version }) }
    }
    case 'media-storage': {
      const fields = ['type', 'contentHash', 'url', 'version']
      rejectUnknownKeys(source, fields, `Unknown media-storage source field: ${id}`)
      const version = readOptionalText(source.version, `Invalid media-storage version: ${id}`)
      // Here the content hash is required and the URL is not, but a URL that is given must pass
      // the same test as that of a `url` source.
      const url = source.url === undefined ? undefined : readUrl(source.url, id)
      return {
        type: 'media-storage',
        contentHash: readContentHash(source, id),
        ...(url !== undefined && { url }),
        ...(version !== undefined && { version }),
      }
    }
    case 'local':
      rejectUnknownKeys(source, ['type', 'contentHash'], `Unknown local media source field: ${id}`)
      return { type: 'local', contentHash: readContentHash(source, id) }
    default:
      throw new Error(`Unknown editor media source: ${id}`)
  }
}

function readContentHash(source: Record<string, unknown>, id: string): string {
  return expectNonEmptyString(source.contentHash, `Invalid media content hash: ${id}`)
}

function readOptionalText(value: unknown, message: string): string | undefined {
  // Only undefined counts as absent; null and an empty string are refused.
  return value === undefined ? undefined : expectNonEmptyString(value, message)
}

/** A URL beginning with two slashes would name a host, so only a single one is a path. */
const SUPPORTED_URL = /^(?:https?:|data:|gs:\/\/|\/(?!\/))/

function readUrl(value: unknown, id: string): string {
  const url = expectNonEmptyString(value, `Invalid media URL: ${id}`)
  // Only the beginning of the URL is tested. The message gives the id instead of the URL, which
  // can be very long when it holds the data itself.
  if (!SUPPORTED_URL.test(url)) throw new Error(`Unsupported media URL: ${id}`)
  return url
}

export function mediaFromUrl(url: string, kind: MediaKind, name: string): MediaReference {
  // The id is random, so adding the same URL twice gives two separate entries.
  return { id: crypto.randomUUID(), kind, name, source: { type: 'url', url } }
}
