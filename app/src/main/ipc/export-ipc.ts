/*
 * Lets the page save an exported video without ever holding a file handle. A create call opens the
 * file through ExportFiles, either where a save dialog says or under an unused name in the
 * downloads folder. The page then sends chunks under the id of that export and ends with a close
 * or an abort.
 */
import { existsSync } from 'node:fs'
import { join } from 'node:path'

import type { DesktopExportCancellation, DesktopExportCreation } from '@kavrix/desktop-bridge'
import type { WindowContents } from '@kavrix/desktop-shell'
import { z } from 'zod'

import { IPC_CHANNELS } from '../../shared/ipc-channels.ts'
import { downloadsDirectory, existingVideosDirectory } from '../library-directories.ts'
import { type ExportFiles, fittingFileName } from '../media-library/index.ts'
import { portableFileName, withExportExtension } from './export-names.ts'
import type { IpcContext } from './ipc-context.ts'

const MAX_FILE_NAME_LENGTH = 255

const MP4_FILTER = { name: 'MP4', extensions: ['mp4'] }

/**
 * Trimming comes before the length checks, so a name made of blanks alone fails as empty.
 */
const fileNameSchema = z
  .string()
  .trim()
  .min(1)
  .max(MAX_FILE_NAME_LENGTH)
  .regex(/^[^/\\]*$/, 'A file name holds no path')
const exportIdSchema = z.uuid()

export const registerExportIpc = (
  { handleTrusted, application, dialogs, shell }: IpcContext,
  exportFiles: ExportFiles,
): void => {
  const createWhereThePersonChooses = async (
    suggestedName: string,
    owner: WindowContents,
  ): Promise<DesktopExportCreation | DesktopExportCancellation> => {
    const folder = existingVideosDirectory(application) ?? downloadsDirectory(application)
    let suggestedPath = join(folder, fittingFileName(withExportExtension(suggestedName), ''))
    // If "trip" is typed while trip.mp4 exists, the completed name differs from the typed one, so
    // the dialog opens again with trip.mp4 suggested. Confirming that name makes both equal and
    // ends the loop, as does cancelling.
    for (;;) {
      const chosen = await dialogs.saveFile(owner, { suggestedPath, filters: [MP4_FILTER] })
      if (!chosen) return { kind: 'cancelled' }
      const completed = withExportExtension(chosen)
      // The dialog asked about the name as it was typed, not about the file that would be emptied.
      if (completed === chosen || !existsSync(completed)) return exportFiles.open(completed)
      suggestedPath = completed
    }
  }

  handleTrusted(IPC_CHANNELS.exportCreate, z.tuple([fileNameSchema]), ([name], { contents }) =>
    createWhereThePersonChooses(name, contents),
  )
  handleTrusted(IPC_CHANNELS.exportCreateInDownloads, z.tuple([fileNameSchema]), ([name]) =>
    exportFiles.openUnused(join(downloadsDirectory(application), portableFileName(name))),
  )
  // The position is a whole byte offset from the start of the file, sent with each chunk, so
  // chunks needn't arrive in file order.
  handleTrusted(
    IPC_CHANNELS.exportWrite,
    z.tuple([exportIdSchema, z.instanceof(Uint8Array), z.int().min(0)]),
    ([id, chunk, position]) => exportFiles.write(id, chunk, position),
  )
  handleTrusted(IPC_CHANNELS.exportClose, z.tuple([exportIdSchema]), ([id]) =>
    exportFiles.close(id),
  )
  handleTrusted(IPC_CHANNELS.exportAbort, z.tuple([exportIdSchema]), ([id]) =>
    exportFiles.abort(id),
  )
  handleTrusted(IPC_CHANNELS.exportReveal, z.tuple([z.string().min(1)]), ([path]) =>
    shell.showInFolder(path),
  )
}
