/*
 * Offers the ways to take a result out of the app. A result with a project goes to the export
 * dialog, fed by the project query; one without goes to a small panel that works from the result's
 * own video address. For projects, the revision to export is either a known number or a function
 * that saves first, depending on whether edits or an arriving share are still outstanding.
 */
import { useQueryClient } from '@tanstack/react-query'
import { DownloadIcon, SendIcon } from 'lucide-react'
import { useSyncExternalStore } from 'react'
import { useTranslation } from 'react-i18next'

import { Button, ButtonExport, showToast } from '../../design-system/index.ts'
import { useArrivingShare } from '../../features/clip-arrivals/index.ts'
import {
  hasUnsavedClip,
  saveNewestRevision,
  subscribeClipSavesPending,
  useProjectQuery,
} from '../../features/clip-documents/index.ts'
import { type CollectionResult, resultProjectId } from '../../features/collection-results/index.ts'
import { useDownloadFile } from '../../features/downloads/index.ts'
import { projectAnalyticsProps } from '../../foundation/analytics/index.ts'
import { type Project, useDomain } from '../../foundation/api/index.ts'
import {
  ExportDialog,
  type ExportIntent,
  type ExportProject,
} from '../../publishing/export-dialog/index.ts'
import { type OpenState, SimpleDialog } from './simple-dialog.tsx'

export function ShareDialog({
  result,
  intent,
  ...state
}: OpenState & { result: CollectionResult; intent: ExportIntent }) {
  const projectId = resultProjectId(result)
  if (!projectId) return <SharePanel {...state} result={result} />
  // The key remounts the dialog when the project changes, so no state held for one project carries
  // over to the next.
  return <ProjectShareDialog key={projectId} {...state} projectId={projectId} intent={intent} />
}

function ProjectShareDialog({
  projectId,
  ...dialog
}: OpenState & { projectId: string; intent: ExportIntent }) {
  const { domain } = useDomain()
  const cache = useQueryClient()
  const { data: project } = useProjectQuery(projectId)
  // The snapshot is a plain boolean, so React renders again only when it flips, not on each
  // notification from the store.
  const isUnsaved = useSyncExternalStore(subscribeClipSavesPending, () => hasUnsavedClip(projectId))
  const isArriving = useArrivingShare(projectId) !== undefined
  // What was just cut must not go out uncut, nor with what is changed after it was confirmed.
  const savedRevision = () => saveNewestRevision({ domain, cache }, projectId)
  // Nothing is shown until the project has loaded, even when the dialog is already open.
  return (
    project && (
      <ExportDialog
        {...dialog}
        project={exportProjectOf(project)}
        revision={isUnsaved || isArriving ? savedRevision : project.headRevision}
      />
    )
  )
}

function exportProjectOf(project: Project): ExportProject {
  const { projectId: id, title: name, width, height, posterUrl } = project
  // Every type other than CLIP is reported as VIDEO_EDIT, and this narrowed type replaces the
  // project's own in the analytics properties.
  const type = project.type === 'CLIP' ? 'CLIP' : 'VIDEO_EDIT'
  // Milliseconds become seconds, so 12500 gives 12.5; an unknown duration counts as 0.
  const durationSeconds = (project.durationMs ?? 0) / 1000
  return {
    id,
    name,
    width,
    height,
    durationSeconds,
    posterUrl,
    exportedProject: projectAnalyticsProps({ ...project, type }),
  }
}

/** For a result that has no project to render. */
function SharePanel({
  result: { videoUrl, range, title },
  ...state
}: OpenState & { result: CollectionResult }) {
  const { t } = useTranslation('collection_v2', { keyPrefix: 'share' })
  const downloadFile = useDownloadFile()
  function download(): void {
    // The address is downloaded only when the result has no range. With a range, or without an
    // address, a toast is shown instead; the panel closes either way.
    if (videoUrl && !range) downloadFile(videoUrl, title)
    else showToast({ title: t('preparing_download') })
    state.onOpenChange(false)
  }
  function publish(): void {
    showToast({ title: t('publish_soon') })
    state.onOpenChange(false)
  }
  return (
    <SimpleDialog {...state} title={t('title')}>
      <div className="flex flex-col gap-2">
        <ButtonExport onClick={download}>
          <DownloadIcon aria-hidden />
          {t('download')}
        </ButtonExport>
        <Button variant="tinted" intent="basic" onClick={publish}>
          <SendIcon aria-hidden />
          {t('publish')}
        </Button>
      </div>
    </SimpleDialog>
  )
}
