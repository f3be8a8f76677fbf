/*
 * Keeps the desktop bridge's file ids out of callers' hands: creating a file yields either an open
 * target or, for other outcomes, the bridge's own answer unchanged. A created target holds its id
 * in closures, so write, close and abort go to the same file. Callers have to check `kind` before
 * they touch `target`.
 */
import type {
  DesktopExportCancellation,
  DesktopExportCreation,
  DesktopExportFile,
  DesktopExportFilesBridge,
} from '@kavrix/desktop-bridge'

import { requireDesktopBridge } from '../desktop/index.ts'

/** An open file on disk that an export writes its pieces to. */
export type ExportTarget = {
  path: string
  write: (bytes: Uint8Array, position: number) => Promise<void>
  close: () => Promise<{ path: string }>
  abort: () => Promise<void>
}

type Opened<Creation> =
  | Exclude<Creation, { kind: 'created' }>
  | { kind: 'created'; target: ExportTarget }

export type LocalExportFiles = {
  create: (
    suggestedName: string,
  ) => Promise<Opened<DesktopExportCreation | DesktopExportCancellation>>
  createInDownloads: (fileName: string) => Promise<Opened<DesktopExportCreation>>
  reveal: (path: string) => Promise<void>
}

/**
 * The default is evaluated anew on each call without an argument, so outside the desktop app the
 * call throws DesktopBridgeMissingError before it returns anything.
 */
export function localExportFiles(
  files: DesktopExportFilesBridge = requireDesktopBridge().exportFiles,
): LocalExportFiles {
  const opened = <Creation extends DesktopExportCreation | DesktopExportCancellation>(
    creation: Creation,
  ) =>
    (creation.kind === 'created'
      ? { kind: 'created', target: exportTargetOf(files, creation.file) }
      : creation) as Opened<Creation>
  return {
    create: async (suggestedName) => opened(await files.create(suggestedName)),
    createInDownloads: async (fileName) => opened(await files.createInDownloads(fileName)),
    reveal: (path) => files.reveal(path),
  }
}

function exportTargetOf(
  files: DesktopExportFilesBridge,
  { id, path }: DesktopExportFile,
): ExportTarget {
  return {
    path,
    write: (bytes, position) => files.write(id, bytes, position),
    close: () => files.close(id),
    abort: () => files.abort(id),
  }
}
