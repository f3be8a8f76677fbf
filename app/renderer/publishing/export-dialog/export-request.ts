import type { ProjectAnalytics } from '../../foundation/analytics/index.ts'

export type ExportProject = {
  id: string
  name: string
  width: number
  height: number
  durationSeconds: number
  posterUrl: string | null
  exportedProject: ProjectAnalytics | null
}

/** Why the dialog opens; null offers everything. "download" starts one and shows no dialog. */
export type ExportIntent = 'download' | 'publish' | 'choose-quality' | null

export type ExportRequest = {
  project: ExportProject
  /** The saved revision to render, or, while changes are being saved, the wait for it. */
  revision: number | (() => Promise<number>)
  intent: ExportIntent
}

export type ExportDialogProps = ExportRequest & {
  open: boolean
  onOpenChange: (open: boolean) => void
}
