/*
 * Opens the export dialog on a saved revision of the edited project. A press on share refuses an
 * empty timeline with a toast; otherwise it saves first and then opens the form. The dialog is
 * mounted once a revision is known and keeps the last known one while it is open.
 */
import { useState } from 'react'
import { useTranslation } from 'react-i18next'

import { showToast } from '../../design-system/index.ts'
import { ExportDialog } from './export-dialog.tsx'
import type { ExportProject } from './export-request.ts'
import { ShareButton } from './share-button.tsx'

export type EditorExportActionProps = {
  project: { id: string; posterUrl?: string; exportedProject?: ExportProject['exportedProject'] }
  projectName: string
  durationSeconds: number
  display: { width: number; height: number }
  ready: boolean
  busy: boolean
  /**
   * May become undefined while the form is open, which leaves the form's revision alone.
   */
  savedRevision: number | undefined
  /** Makes a revision of what is unsaved, then runs the action. */
  runAfterSaving: (action: () => void) => void
}

export function EditorExportAction(props: EditorExportActionProps) {
  const { t } = useTranslation('editor', { keyPrefix: 'export_form' })
  const { project, projectName: name, durationSeconds, display, savedRevision } = props
  const { id, posterUrl = null, exportedProject = null } = project
  const [isOpen, setOpen] = useState(false)
  // A change in the background, such as a finished upload, must not take an open form away.
  const [revision, setRevision] = useState<number>()
  // Setting state during render makes React render again at once, and the inequality ends the
  // loop. An open form on revision 7 stays at 7 when the prop turns undefined and moves to 8 when
  // 8 is saved.
  if (isOpen && savedRevision !== undefined && savedRevision !== revision)
    setRevision(savedRevision)
  // Forgetting the earlier revision first keeps the dialog from opening on a number left from the
  // last share.
  const share = () => {
    setRevision(undefined)
    if (durationSeconds > 0) return props.runAfterSaving(() => setOpen(true))
    showToast({
      status: 'error',
      title: t('empty_timeline_title'),
      description: t('empty_timeline_description'),
    })
  }
  return (
    <>
      <ShareButton onShare={share} isDisabled={!props.ready || props.busy} />
      {revision !== undefined && (
        <ExportDialog
          project={{
            id,
            posterUrl,
            exportedProject,
            name,
            durationSeconds,
            width: display.width,
            height: display.height,
          }}
          revision={revision}
          intent={null}
          open={isOpen}
          onOpenChange={setOpen}
        />
      )}
    </>
  )
}
