/*
 * Picks the screen for an update stage and passes its buttons on to the bridge. Nothing here
 * changes the stage: a click sends a request, and the screen moves on when a new state comes in
 * from the caller. Requests go through `sendRequest`, so a rejected one ends in the log and the
 * current screen stays with its buttons usable.
 */
import type { DesktopAppUpdate, DesktopUpdatesBridge } from '@kavrix/desktop-bridge'
import { useTranslation } from 'react-i18next'

import { Button, ProgressBar, Spinner } from '../../design-system/index.ts'
import { domainLogger } from '../../foundation/api/index.ts'

/**
 * The variant that carries the progress fields; the switch narrows the state to it before passing
 * it on.
 */
type DownloadingUpdate = Extract<DesktopAppUpdate, { stage: 'downloading' }>

/**
 * Decimal megabytes, not the binary unit of 1,048,576 bytes.
 */
const BYTES_PER_MEGABYTE = 1_000_000

export type UpdateScreenProps = {
  /**
   * Undefined until the bridge has given its first answer, which is shown like a running check.
   */
  state: DesktopAppUpdate | undefined
  updates: DesktopUpdatesBridge
  openDownloadPage: () => Promise<void>
}

/** What the window shows while an update has to finish first. */
export function UpdateScreen({ state, updates, openDownloadPage }: UpdateScreenProps) {
  const { t } = useTranslation('desktop')
  switch (state?.stage) {
    case 'downloading':
      return (
        <UpdateDownloadingScreen
          update={state}
          onContinue={() => sendRequest(updates.continueWithoutWaiting())}
        />
      )
    case 'failed':
      return (
        <UpdateFailedScreen
          onRetry={() => sendRequest(updates.retry())}
          onOpenDownloadPage={() => sendRequest(openDownloadPage())}
        />
      )
    case 'installing':
      return (
        <UpdateProgressScreen
          title={t('update.installing.title', { version: state.version })}
          description={t('update.installing.description')}
        />
      )
    // Covers `checking` and the undefined state. `ready` and `up-to-date` would land here too, but
    // the gate does not block on them and so does not show this screen.
    default:
      return <UpdateProgressScreen title={t('update.checking')} />
  }
}

/**
 * Shared by checking and installing, which have no progress to measure. The status role wraps the
 * words without the spinner, so a change of title is what gets announced.
 */
function UpdateProgressScreen({ title, description }: { title: string; description?: string }) {
  return (
    <div className="flex flex-col items-center gap-5">
      <Spinner size="lg" intent="main" />
      <div role="status" className="flex flex-col gap-2">
        <h1 className="text-headline-2">{title}</h1>
        {description && <p className="text-body-2 text-on-surface-muted">{description}</p>}
      </div>
    </div>
  )
}

function UpdateDownloadingScreen({
  update,
  onContinue,
}: {
  update: DownloadingUpdate
  onContinue: () => void
}) {
  const { t } = useTranslation('desktop')
  const { version, fraction, downloadedBytes, totalBytes, isRequired } = update
  const title = t('update.downloading.title', { version })
  // Taken from the fraction and not from the byte counts, so the bar still works when the total is
  // 0.
  const percent = Math.round(fraction * 100)
  // The total can be 0, in which case these sizes go unused and the percentage stands alone.
  const sizes = { downloaded: megabytesOf(downloadedBytes), total: megabytesOf(totalBytes) }
  return (
    <div className="flex flex-col gap-5">
      <div className="flex flex-col gap-2">
        <h1 className="text-headline-2">{title}</h1>
        <p className="text-body-2 text-on-surface-muted">
          {isRequired ? t('update.downloading.required') : t('update.downloading.description')}
        </p>
      </div>
      <div className="flex flex-col gap-2">
        <ProgressBar value={percent} max={100} shape="pill" aria-label={title} />
        <p className="text-caption text-on-surface-muted tabular-nums">
          {totalBytes > 0
            ? t('update.downloading.percent_of_size', { percent, ...sizes })
            : t('update.downloading.percent', { percent })}
        </p>
      </div>
      {!isRequired && (
        <div className="flex flex-col items-center gap-2">
          <Button variant="tinted" intent="basic" onClick={onContinue}>
            {t('update.downloading.continue_without_waiting')}
          </Button>
          <p className="text-caption text-on-surface-muted">
            {t('update.downloading.continues_in_background')}
          </p>
        </div>
      )}
    </div>
  )
}

/**
 * Offers two ways out, since a failed update keeps the application blocked: trying again through
 * the bridge, or fetching the download by hand. The alert role has the failure read out at once.
 */
function UpdateFailedScreen({
  onRetry,
  onOpenDownloadPage,
}: {
  onRetry: () => void
  onOpenDownloadPage: () => void
}) {
  const { t } = useTranslation('desktop')
  return (
    <div className="flex flex-col gap-6">
      <div role="alert" className="flex flex-col gap-2">
        <h1 className="text-headline-2">{t('update.failed.title')}</h1>
        <p className="text-body-2 text-on-surface-muted">{t('update.failed.description')}</p>
      </div>
      <div className="flex flex-wrap justify-center gap-3">
        <Button onClick={onRetry}>{t('update.failed.retry')}</Button>
        <Button variant="tinted" intent="basic" onClick={onOpenDownloadPage}>
          {t('update.failed.open_download_page')}
        </Button>
      </div>
    </div>
  )
}

/**
 * Rounds to whole megabytes: 1,500,000 bytes give 2, and anything below 500,000 gives 0.
 */
function megabytesOf(bytes: number): number {
  return Math.round(bytes / BYTES_PER_MEGABYTE)
}

/**
 * The click handlers do not wait for the request, so the rejection has to be caught here or it
 * would surface as an unhandled one.
 */
function sendRequest(request: Promise<void>): void {
  request.catch((error: unknown) =>
    domainLogger.error('The update request did not reach the app', error),
  )
}
