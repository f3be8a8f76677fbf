import type { DesktopMediaBridge } from '@kavrix/desktop-bridge'
import type { EditorDocument } from '@kavrix/editor-document'

import { reportError } from '../../foundation/error-reporting/index.ts'
import { readSavedClip, type SavedClip } from '../clip-documents/index.ts'
import { LocalMediaError } from './local-media-error.ts'
import { unsentOf, type UsedFile } from './unsent-files.ts'
import { type LocalFileUpload, uploadLocalFiles } from './upload-local-files.ts'

type SendingOptions = SavedClip & {
  library: DesktopMediaBridge
  signal: AbortSignal
  onProgress: LocalFileUpload['onProgress']
}

/**
 * The service renders only what it holds, so it is sent the files of this computer that a revision
 * uses. It finds them by their content: no other revision has to be made that names them.
 */
export async function sendUsedFiles(
  options: SendingOptions,
): Promise<LocalMediaError['reason'] | undefined> {
  const document = await readSavedClip(options)
  const files = document ? usedFilesOf(document) : []
  if (files.length === 0) return undefined
  try {
    await uploadLocalFiles(await unsentOf(files, options), options)
    return undefined
  } catch (error) {
    if (!(error instanceof LocalMediaError)) throw error
    reportError({ error, level: 'warning', tags: { uploads: 'render-media' } })
    return error.reason
  }
}

/** A medium whose id stands nowhere in the project is not needed to render it. */
function usedFilesOf({ media, project }: EditorDocument): UsedFile[] {
  const local = media.flatMap(({ id, kind, name = id, source }) =>
    source.type === 'local' ? [{ id, kind, name, contentHash: source.contentHash }] : [],
  )
  if (local.length === 0) return []
  // What was cut is not drawn.
  const timeline = { ...project.timeline, cutMaterial: undefined }
  const text = JSON.stringify({ ...project, timeline })
  const used = local.filter(({ id }) => text.includes(JSON.stringify(id)))
  return [...new Map(used.map((file) => [file.contentHash, file])).values()]
}
