import { useTranslation } from 'react-i18next'

import { useDesktopApp } from '../../../foundation/desktop-app/index.ts'
import { APP_PATHS, type TranslationKey } from '../../../foundation/locale/index.ts'
import {
  type AttachmentProblem,
  canRetryProblem,
  type LocalAttachment,
} from '../local-attachment.ts'
import { MediaChipAction } from './media-chip.tsx'

const LOCAL_ATTACHMENT_FAILURES = {
  'sign-in-required': 'desktop:download.failure.sign_in_required',
  'private-video': 'desktop:download.failure.sign_in_required',
  unavailable: 'desktop:download.failure.unavailable',
  cancelled: 'desktop:download.failure.failed',
  'download-failed': 'desktop:download.failure.failed',
  'transcode-failed': 'desktop:media.failure.not_converted',
  'not-registered': 'desktop:media.failure.not_registered',
  'original-missing': 'desktop:media.failure.original_missing',
  damaged: 'desktop:media.failure.damaged',
  'disk-full': 'desktop:media.failure.disk_full',
  'not-taken': 'desktop:media.failure.not_taken',
  'copy-failed': 'desktop:media.failure.copy_failed',
  'copy-unavailable': 'desktop:media.failure.copy_unavailable',
  unreadable: 'desktop:media.failure.unreadable',
} as const satisfies Record<AttachmentProblem, TranslationKey>

const COOKIES_CODES: AttachmentProblem[] = ['sign-in-required', 'private-video']

type AttachmentFailureProps = {
  code: AttachmentProblem
  source: LocalAttachment['source']
  onRetry: (chooseCookies: boolean) => void
}

export function AttachmentFailure({ code, source, onRetry }: AttachmentFailureProps) {
  const { t } = useTranslation()
  return (
    <>
      <p role="alert" className="text-error">
        {t(LOCAL_ATTACHMENT_FAILURES[code])}
      </p>
      {source !== 'file' && COOKIES_CODES.includes(code) && (
        <div className="flex flex-wrap gap-x-3 gap-y-1 pb-1">
          <MediaChipAction onClick={() => onRetry(true)}>
            {t('desktop:download.choose_cookies')}
          </MediaChipAction>
          <YoutubeCookiesHelpLink />
        </div>
      )}
      {canRetryProblem(code, source) && (
        <MediaChipAction onClick={() => onRetry(false)}>
          {t('desktop:download.retry')}
        </MediaChipAction>
      )}
    </>
  )
}

function YoutubeCookiesHelpLink() {
  const { t } = useTranslation('desktop')
  const desktopApp = useDesktopApp()
  if (!desktopApp.isDesktopApp) return null
  const open = () =>
    desktopApp.openWebPage(APP_PATHS.youtubeCookiesHelp).catch((error: unknown) => {
      console.error('The YouTube cookies help page could not be opened', error)
    })
  return <MediaChipAction onClick={open}>{t('download.cookies_how_to')}</MediaChipAction>
}
