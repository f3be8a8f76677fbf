import { lazy, Suspense, useEffect, useEffectEvent, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'

import { ResponsiveDialog, Spinner } from '../../design-system/index.ts'
import type { ExportDialogProps } from './export-request.ts'
import { useRenderDownload } from './use-render-download.ts'

const ExportSteps = lazy(async () => ({
  default: (await import('./export-steps.tsx')).ExportSteps,
}))

/** Takes a saved revision out of the application: as a download, or as a post now or later. */
export function ExportDialog(props: ExportDialogProps) {
  const { t } = useTranslation('common')
  const { open, onOpenChange, ...request } = props
  const isShown = open && request.intent !== 'download'
  const opening = useOpeningCount(isShown)
  useDownloadAtOnce(props)
  return (
    <ResponsiveDialog
      open={isShown}
      onOpenChange={onOpenChange}
      title={t('export')}
      closeButtonAriaLabel={t('close')}
      contentClassName="has-data-wide-step:[--dialog-width:672px]"
    >
      <Suspense fallback={<Spinner className="m-auto my-40" />}>
        <ExportSteps
          key={`${request.project.id} ${opening}`}
          request={request}
          onClose={() => onOpenChange(false)}
        />
      </Suspense>
    </ResponsiveDialog>
  )
}

/** A dialog that opens again while it fades out begins anew as well. */
function useOpeningCount(isOpen: boolean): number {
  const [seen, setSeen] = useState({ isOpen, count: 0 })
  if (seen.isOpen !== isOpen) setSeen({ isOpen, count: seen.count + Number(isOpen) })
  return seen.count
}

function useDownloadAtOnce(props: ExportDialogProps): void {
  const { download } = useRenderDownload(props)
  const isAsked = props.open && props.intent === 'download'
  const wasAsked = useRef(false)
  const start = useEffectEvent(() => {
    download()
    props.onOpenChange(false)
  })
  useEffect(() => {
    if (isAsked && !wasAsked.current) start()
    wasAsked.current = isAsked
  }, [isAsked])
}
