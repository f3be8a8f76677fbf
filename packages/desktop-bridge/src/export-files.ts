/**
 * Describes how making an export file can end: the kind tells whether there is a file with its id
 * and path, a failure with its code, or a cancellation.
 */
export type DesktopExportFile = { id: string; path: string }

export type DesktopExportFileFailureCode =
  | 'folder-not-found'
  | 'permission-denied'
  | 'disk-full'
  | 'file-system-error'

export type DesktopExportFileFailure = { code: DesktopExportFileFailureCode; message: string }

export type DesktopExportCreation =
  | { kind: 'created'; file: DesktopExportFile }
  | { kind: 'failed'; failure: DesktopExportFileFailure }

/** The person closed the save dialog without choosing a file. */
export type DesktopExportCancellation = { kind: 'cancelled' }
