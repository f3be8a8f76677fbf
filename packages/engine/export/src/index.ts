/** A project as an MP4 file or as raw frames, drawn apart from any preview. */

export type { ExportProgress, OutputSink } from './encoding/index.ts'
export { exportProjectFrames } from './project/export-project-frames.ts'
export type { RawFrame } from './project/export-project-frames.ts'
export { exportProject } from './project/export-project.ts'
export { exportSessionToFile } from './project/export-to-file.ts'
export type { FileExportRequest, FileExportResult } from './project/export-to-file.ts'
