import { dismissToast, showProgressToast } from '../../design-system/index.ts'
import { getI18n } from '../../foundation/locale/index.ts'
import { RENDER_WAIT_MESSAGES, type RenderView } from '../renders/index.ts'

export type WaitingDownload = {
  projectId: string
  fileName: string
  settingsLabel: string
  onCancel: () => void
}

type Wait = WaitingDownload & { view?: RenderView }

const waitsByToast = new Map<string, Wait[]>()

/** The downloads of one project share a toast, which follows the latest of them and stops all. */
export function openWaitToast(download: WaitingDownload) {
  const id = `render-download-${download.projectId}`
  const own: Wait = { ...download }
  const waits = () => waitsByToast.get(id) ?? []
  const redraw = () => {
    const latest = waits().at(-1)
    if (latest) showWait(id, latest, () => waits().forEach(({ onCancel }) => onCancel()))
    else dismissToast(id)
  }
  waitsByToast.set(id, [...waits(), own])
  return {
    show(view: RenderView): void {
      own.view = view
      redraw()
    },
    close(): void {
      const others = waits().filter((wait) => wait !== own)
      if (others.length > 0) waitsByToast.set(id, others)
      else waitsByToast.delete(id)
      redraw()
    },
  }
}

function showWait(id: string, { view, ...download }: Wait, onCancel: () => void): void {
  if (!view || view.kind === 'ready' || view.kind === 'failed') return
  const { t } = getI18n()
  const status = t(
    view.kind === 'rendering'
      ? 'shared:export_snackbar.status_rendering'
      : RENDER_WAIT_MESSAGES[view.kind],
  )
  showProgressToast({
    id,
    title: download.fileName,
    // The status is a sentence of its own elsewhere, and here only the first half of a line.
    statusLabel: `${status.replace(/\.$/, '')} · ${download.settingsLabel}`,
    progress: 'progress' in view ? view.progress * 100 : null,
    cancelLabel: t('common:cancel'),
    onCancel,
  })
}
