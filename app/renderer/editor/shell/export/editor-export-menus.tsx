import { compositionDurationTicks, ticksToSeconds } from '@kavrix/editor-document'
import type { EditorDraftManager } from '@kavrix/editor-document/drafts'
import { useState, useSyncExternalStore } from 'react'
import { useTranslation } from 'react-i18next'

import { LightCopyExportDialog } from '../../../features/light-copies/index.ts'
import {
  sourceMediaAnalyticsProps,
  trackProjectExported,
} from '../../../foundation/analytics/index.ts'
import { useRunningWorkNote } from '../../../shell/interrupted-work/index.ts'
import { useBeforeUnloadGuard } from '../../../shell/use-before-unload-guard.ts'
import { type EditorHost, type ExportedProject, useEditorServices } from '../../host/index.ts'
import { ExportButton } from './export-button.tsx'
import { LeaveExportDialog } from './leave-export-dialog.tsx'
import { useExportToFile } from './use-export-to-file.ts'

type EditorExportMenusProps = {
  host: EditorHost
  draft: EditorDraftManager
  name: string
  posterUrl?: string
  exportedProject?: ExportedProject
  /** Of an original that is no longer on this computer. */
  lightCopyName?: string
  runAfterSaving: (action: () => unknown) => void
}

export function EditorExportMenus(props: EditorExportMenusProps) {
  const { host, draft, name, posterUrl, exportedProject, lightCopyName, runAfterSaving } = props
  const { editor, project, storageProjectId, run } = host
  const { t } = useTranslation('native-editor')
  const { ServerExportMenu, localExport } = useEditorServices()
  const savedRevision = useSyncExternalStore(draft.subscribe, () => savedRevisionOf(draft))
  const [isAskingAboutCopy, setAskingAboutCopy] = useState(false)
  const durationSeconds = ticksToSeconds(compositionDurationTicks(project))
  const { isExporting, start } = useExportToFile({
    editor,
    name,
    onSaved: () =>
      trackProjectExported({
        insertId: `${storageProjectId}:${savedRevision ?? 0}`,
        project: exportedProject ?? null,
        video: sourceMediaAnalyticsProps({ ...project.display, durationSeconds }),
      }),
  })
  useBeforeUnloadGuard(isExporting)
  useRunningWorkNote('export', isExporting ? storageProjectId : undefined)

  const toFile = {
    id: 'local-file',
    label: t('export.local_file'),
    disabled: isExporting,
    onSelect: () => (lightCopyName ? setAskingAboutCopy(true) : run(start)),
  }
  return (
    <>
      {isExporting && <LeaveExportDialog />}
      {ServerExportMenu && (
        <ServerExportMenu
          project={{ id: storageProjectId, posterUrl, exportedProject }}
          projectName={name}
          durationSeconds={durationSeconds}
          display={project.display}
          ready={editor !== undefined}
          dirty={savedRevision === undefined}
          savedRevision={savedRevision}
          busy={isExporting}
          runAfterSaving={runAfterSaving}
        />
      )}
      {localExport && (
        <ExportButton
          options={[toFile]}
          interactionLocked={!editor}
          isSecondary={ServerExportMenu !== undefined}
        />
      )}
      {lightCopyName && (
        <LightCopyExportDialog
          name={lightCopyName}
          open={isAskingAboutCopy}
          onOpenChange={setAskingAboutCopy}
          isExporting={isExporting}
          onConfirm={() => {
            setAskingAboutCopy(false)
            run(start)
          }}
        />
      )}
    </>
  )
}

function savedRevisionOf(draft: EditorDraftManager): number | undefined {
  const { hasUnpromotedChanges, isPromoting, baseRevision } = draft.getSnapshot()
  return hasUnpromotedChanges || isPromoting ? undefined : baseRevision
}
