/*
 * Turns whatever was saved of a project, be it text or an already parsed value, into an editor
 * document or into the issues that kept it from opening. The presence of a `format` field picks
 * the path. A value that has one goes straight to the document reader; a value without one is
 * imported first, then wrapped in the current format and read by that same reader. Errors thrown
 * on either path come back as an issue instead of rejecting the promise.
 */
import {
  allLayers,
  type EditorDocument,
  editorDocumentFormat,
  type MediaReference,
  readEditorDocument,
  walkItems,
} from '@kavrix/editor-document'

import { errorMessageOf, type RatedImportIssue } from '../issues/index.ts'
import {
  type ImportLoaders,
  type ImportResult,
  importStoredProject,
} from './import-stored-project.ts'
import type { MediaRequest } from './stored-media-source.ts'

export type OpeningIssue = Omit<RatedImportIssue, 'code'> & { code: string }

/** Without a document the project cannot be opened, and the issues say why. */
export type LoadedProject = { document?: EditorDocument; issues: readonly OpeningIssue[] }

/**
 * The import's `media` loader is not on offer here, since `referenceOf` always fills that role.
 */
export type SavedProjectLoaders = Pick<ImportLoaders<MediaReference>, 'json' | 'mediaInfo'> & {
  /** In seconds. */
  mediaDuration?: (reference: MediaReference) => Promise<number>
}

function failedLoadOf(message: string): LoadedProject {
  return { issues: [{ code: 'invalid-editor-document', severity: 'error', message }] }
}

/** Reads what was saved of a project, be it by this editor or by the older one. */
export async function loadSavedProject(
  saved: unknown,
  loaders: SavedProjectLoaders,
): Promise<LoadedProject> {
  try {
    // Text is parsed before the shape check, so the texts `null` and `[]` are refused just like
    // the values.
    const value = typeof saved === 'string' ? parseSaved(saved) : saved
    if (typeof value !== 'object' || value === null || Array.isArray(value)) {
      return failedLoadOf('Missing saved project document')
    }
    // The `await` keeps a rejected import inside this `try`; returning the bare promise would let
    // it escape to the caller.
    if (!('format' in value)) return await importLegacyProject(value, loaders)
    if (value.format !== editorDocumentFormat) {
      return failedLoadOf(`Unsupported saved project format: ${String(value.format)}`)
    }
    return { document: readEditorDocument(value), issues: [] }
  } catch (error) {
    return failedLoadOf(errorMessageOf(error))
  }
}

function parseSaved(text: string): unknown {
  try {
    return JSON.parse(text)
  } catch (cause) {
    throw new Error('Saved project data is not valid JSON', { cause })
  }
}

async function importLegacyProject(
  stored: object,
  { json, mediaInfo, mediaDuration }: SavedProjectLoaders,
): Promise<LoadedProject> {
  // A missing `mediaDuration` stays undefined, so no measuring is offered. Otherwise it is handed
  // the same kind of reference that `media` produces.
  const imported = await importStoredProject(stored, {
    json,
    mediaInfo,
    media: referenceOf,
    mediaDuration: mediaDuration && ((request) => mediaDuration(referenceOf(request))),
  })
  return checkStoredDocument(imported)
}

/**
 * Inline data has no counterpart among the document's sources, so it is carried in a data URL. An
 * empty name is left out.
 */
function referenceOf({ id, kind, name, source }: MediaRequest): MediaReference {
  const named = { id, kind, ...(name && { name }) }
  if (source.type !== 'inline') return { ...named, source }
  // Text is kept as it stands and other data is serialised: `{ a: 1 }` ends as
  // `data:application/json,%7B%22a%22%3A1%7D`.
  const text = typeof source.data === 'string' ? source.data : JSON.stringify(source.data)
  const url = `data:${source.mimeType},${encodeURIComponent(text)}`
  return { ...named, source: { type: 'url', url } }
}

function checkStoredDocument({
  project,
  assets,
  issues,
}: ImportResult<MediaReference>): LoadedProject {
  if (!project || !assets) return { issues }
  try {
    const stored = { format: editorDocumentFormat, version: 1, project, media: assets }
    const document = readEditorDocument(stored)
    return { document, issues: [...issues, ...gifVideoIssuesOf(document)] }
  } catch (error) {
    // The import's own issues are kept, as they may explain why the result could not be read.
    const message = errorMessageOf(error)
    return { issues: [...issues, { code: 'invalid-stored-document', severity: 'error', message }] }
  }
}

function gifVideoIssuesOf({ project, media }: EditorDocument): OpeningIssue[] {
  const gifIds = new Set(media.filter(({ kind }) => kind === 'gif').map(({ id }) => id))
  const items = walkItems(allLayers(project).flatMap(({ clips }) => clips))
  return [...items].flatMap(({ item }) => {
    // Two clips that use the same GIF give two issues, one for each clip. The document is still
    // returned beside them, despite their severity.
    if (item.kind !== 'video' || !gifIds.has(item.video.assetId)) return []
    const [clipId, mediaId] = [item.id, item.video.assetId]
    const message = `Video clip ${clipId} uses GIF media ${mediaId}; it shows nothing and blocks export`
    return {
      code: 'video-clip-gif-media',
      severity: 'error',
      message,
      details: { clipId, mediaId },
    }
  })
}
