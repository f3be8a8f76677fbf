/*
 * Reads a stored document into a checked project with its catalogue, and reads edited projects by
 * a shorter path. Both paths parse the project and replace system fonts, then hold the result
 * against the media. A stored document also has its envelope checked first, its clips brought to
 * whole frames before the media check, and its cut material examined last. The steps throw plain
 * errors or a `SchemaError`, so a caller never gets a half-read document.
 */
import { parseComposition } from '../composition/index.ts'
import type { Composition } from '../items/index.ts'
import { expectObject } from '../structure.ts'
import { checkProjectMedia } from './check-media.ts'
import { rejectUnknownKeys } from './expect.ts'
import { mapHostedFonts } from './map-hosted-fonts.ts'
import { type MediaReference, readEditorMediaReference } from './media-reference.ts'
import { withReturnableCuts } from './returnable-cuts.ts'
import { withWholeFrames } from './whole-frames.ts'

export const editorDocumentFormat = 'kavrix-editor'
const VERSION = 1

/** What the editor loads, saves and uploads: a project and the media that it names. */
export type EditorDocument = {
  format: typeof editorDocumentFormat
  version: typeof VERSION
  project: Composition
  media: MediaReference[]
}

type Warn = (message: string) => void

/** Reads a document from parsed JSON; the first thing wrong with it ends the read. */
export function readEditorDocument(value: unknown, warn: Warn = console.warn): EditorDocument {
  const document = expectObject(value, 'Invalid editor document')
  const fields = ['format', 'version', 'project', 'media']
  rejectUnknownKeys(document, fields, 'Unknown editor document field')
  if (document.format !== editorDocumentFormat) {
    throw new Error(`Unsupported editor document format: ${String(document.format)}`)
  }
  if (document.version !== VERSION) {
    throw new Error(`Unsupported editor document version: ${String(document.version)}`)
  }
  // The project is read ahead of the catalogue, so when both are wrong the project's fault is the
  // one reported.
  const project = withWholeFrames(readProject(document.project, warn))
  const media = readCatalogue(document.media)
  checkProjectMedia(project, media)
  return {
    format: editorDocumentFormat,
    version: VERSION,
    project: withReturnableCuts(project, media),
    media,
  }
}

/** The project that an edit made, read as strictly as a stored one. */
export function readEditedProject(
  value: Composition,
  media: readonly MediaReference[],
): Composition {
  // There is no `warn` parameter here, so font replacements in an edit are reported on the
  // console.
  const project = readProject(value, console.warn)
  checkProjectMedia(project, media)
  return project
}

function readProject(value: unknown, warn: Warn): Composition {
  const parsed = parseComposition(value)
  const { project, renamed } = mapHostedFonts(parsed)
  for (const [systemFamily, hostedFamily] of renamed) {
    warn(
      systemFamily
        ? `Font family "${systemFamily}" is a system family; the document now names the hosted family it draws with, "${hostedFamily}"`
        : `A text names no font family; the document now names the family it is drawn with, "${hostedFamily}"`,
    )
  }
  // Replaced fonts mean new records that are neither checked nor frozen, so the project is parsed
  // again; records the mapping left alone are reused. The same object back means that nothing
  // changed.
  return project === parsed ? parsed : parseComposition(project)
}

function readCatalogue(value: unknown): MediaReference[] {
  if (!Array.isArray(value)) throw new Error('Missing editor media catalogue')
  const media = value.map(readEditorMediaReference)
  const ids = new Set<string>()
  // Ids are compared after all references have been read, so an invalid third entry is reported
  // ahead of a duplicate among the first two.
  for (const { id } of media) {
    if (ids.has(id)) throw new Error(`Duplicate editor media ID: ${id}`)
    ids.add(id)
  }
  return media
}
