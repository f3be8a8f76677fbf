/*
 * Runs the import sheet: one dialog whose header and body both follow the current step. The step,
 * its history and the actions live in a single sheet object from useImportSheet, which the header
 * and the body read and call, so the two stay in agreement. Pages report what the user did, and
 * the body turns that into a move to another step, an import or a handover to the host. Paths that
 * end with a local file close the sheet first.
 */
import { useTranslation } from 'react-i18next'

import { SOCIAL_NETWORK_NAMES } from '../../connections/index.ts'
import { ImportDialogFrame } from '../pieces/import-dialog-frame.tsx'
import { ImportStepHeader } from '../pieces/import-step-header.tsx'
import { EMPTY_IMPORT_VIDEO, type ImportStep, type OnImported } from '../server-import/index.ts'
import { ChannelVideoPicker } from './pages/channel-video-picker.tsx'
import { ImportConnectStep } from './pages/import-connect-step.tsx'
import { ImportLinkStep } from './pages/import-link-step.tsx'
import { ImportRangeStep } from './pages/import-range-step.tsx'
import { ImportSourcesStep } from './pages/import-sources-step.tsx'
import { OriginalFileStep } from './pages/original-file-step.tsx'
import { type ImportSheet, useImportSheet } from './use-import-sheet.ts'

export type ImportSheetDialogProps = {
  open: boolean
  onOpenChange: (open: boolean) => void
  projectId?: string
  /**
   * Lets the host open the sheet at a later page, such as the one that resolves a refusal.
   */
  startStep?: ImportStep
  onImported: OnImported
  onFilesPicked: (files: File[]) => void
  /** The host opens its file chooser. */
  onChooseFile: () => void
}

type SheetPageProps = Pick<ImportSheetDialogProps, 'onFilesPicked' | 'onChooseFile'> & {
  sheet: ImportSheet
}

/** Brings a video in by an import on the service, and leads from each refusal to what resolves it. */
export function ImportSheetDialog({
  open,
  onOpenChange,
  onFilesPicked,
  onChooseFile,
  ...options
}: ImportSheetDialogProps) {
  // The remaining props go straight to the hook. A dismissal by the user is routed through
  // sheet.close() rather than directly to onOpenChange, so the sheet's own closing logic is not
  // bypassed.
  const sheet = useImportSheet({ ...options, onClose: () => onOpenChange(false) })
  return (
    <ImportDialogFrame
      open={open}
      onOpenChange={(isOpen) => (isOpen ? onOpenChange(true) : sheet.close())}
    >
      <ImportSheetHeader sheet={sheet} />
      <ImportSheetStep sheet={sheet} onFilesPicked={onFilesPicked} onChooseFile={onChooseFile} />
    </ImportDialogFrame>
  )
}

function ImportSheetHeader({ sheet: { step, history, close } }: { sheet: ImportSheet }) {
  const { t } = useTranslation('workspace', { keyPrefix: 'import_sheet' })
  // The sources page is the only one without a back button, and its description is stored under
  // "subtitle".
  if (step.page === 'sources')
    return <ImportStepHeader title={t('sources.title')} description={t('sources.subtitle')} />
  // Step names double as translation keys, except that "original-file" reads its texts from
  // "original". The platform name is filled in for steps that carry a network and is left empty
  // for the rest. Back on the first page of the history closes the sheet, which matters when it
  // was opened at a later step.
  const page = step.page === 'original-file' ? 'original' : step.page
  return (
    <ImportStepHeader
      title={t(`${page}.title`, {
        platform: 'network' in step ? SOCIAL_NETWORK_NAMES[step.network] : '',
      })}
      description={t(`${page}.description`)}
      onBack={history.isAtStart ? close : history.back}
    />
  )
}

function ImportSheetStep({ sheet, onFilesPicked, onChooseFile }: SheetPageProps) {
  const { step, history, isImporting } = sheet
  // Each case narrows the step to its own shape, so fields such as network, video or request can
  // be read only where they exist.
  switch (step.page) {
    case 'sources':
      return (
        <ImportSourcesStep
          isConnected={sheet.isConnected}
          onNetwork={sheet.openNetwork}
          onLink={() => history.go({ page: 'link', isUnsupported: false })}
          onFile={() => {
            // The sheet closes before the host opens its chooser, so the two are not open
            // together.
            sheet.close()
            onChooseFile()
          }}
        />
      )
    case 'connect': {
      // Offered for YouTube alone; for another network the page gets no upload callback. No video
      // has been chosen at this point, so the empty one takes its place.
      const uploadInstead = () => history.go({ page: 'original-file', video: EMPTY_IMPORT_VIDEO })
      return (
        <ImportConnectStep
          network={step.network}
          needsImportPermission={sheet.needsImportPermission(step.network)}
          onConnected={() => sheet.showPicker(step.network)}
          onUploadInstead={step.network === 'youtube' ? uploadInstead : undefined}
        />
      )
    }
    case 'picker':
      return (
        <ChannelVideoPicker
          network={step.network}
          isImporting={isImporting}
          onPick={(video) => sheet.pick(step.network, video)}
        />
      )
    // The chosen range is added to the request held in the step, replacing a range already in it,
    // and the import is tried with the rest unchanged. The key mounts the page afresh when the
    // allowed length changes, so a selection made under the old limit is not kept.
    case 'range':
      return (
        <ImportRangeStep
          key={step.maxDurationMs}
          durationMs={step.video.durationMs}
          maxDurationMs={step.maxDurationMs}
          isImporting={isImporting}
          onImport={(range) => sheet.importVideo({ ...step.request, range }, step.video)}
        />
      )
    case 'link':
      return (
        <ImportLinkStep
          isUnsupported={step.isUnsupported}
          isImporting={isImporting}
          onImport={sheet.importLink}
        />
      )
    // A single file is wrapped in an array because the host's callback takes a list.
    case 'original-file':
      return (
        <OriginalFileStep
          video={step.video}
          onFile={(file) => {
            sheet.close()
            onFilesPicked([file])
          }}
        />
      )
  }
}
