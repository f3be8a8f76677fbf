/** A project as an MP4 file or as raw frames, drawn apart from any preview. */

export type { ExportProgress, ExportWarning, OutputSink } from './encoding/index.ts'
export { ExportFormatError, ExportRangeError } from './project/export-range.ts'
export { exportProjectFrames } from './project/export-project-frames.ts'
export type { RawFrame, RawFrameExportResult } from './project/export-project-frames.ts'
export { exportProject } from './project/export-project.ts'
export type { ExportResult, ProjectExportOptions } from './project/export-project.ts'
export { abortExportTarget, exportSessionToFile } from './project/export-to-file.ts'
export type {
  DesktopExportTarget,
  FileExportRequest,
  FileExportResult,
} from './project/export-to-file.ts'
