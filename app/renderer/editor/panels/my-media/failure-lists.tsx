/*
 * Lists what went wrong with the project's media: uploads that failed, with buttons to retry or
 * cancel, and media that could not be used, with the reason. Both lists get their data from
 * outside and keep no state, so an entry goes when the caller's data no longer has it. They share
 * one look and vanish when there is nothing to report.
 */
import { RotateCwIcon, XIcon } from 'lucide-react'
import { useTranslation } from 'react-i18next'

import { IconButton } from '../../../design-system/index.ts'
import type { TranslationKey } from '../../../foundation/locale/index.ts'
import type { EditorHost } from '../../host/index.ts'
import type { IntakeUpload } from '../../intake/index.ts'

/**
 * Maps failure codes to translation keys. A code that is not listed here is shown with the
 * unreadable-media text, so a new code still gets a message, if a general one.
 */
const mediaFailureLabels: Record<string, TranslationKey> = {
  'unresolved-media': 'native-editor:media_failure.unresolved-media',
  'local-media-missing': 'native-editor:media_failure.local-media-missing',
  'unreadable-media': 'native-editor:media_failure.unreadable-media',
  'media-unsupported': 'native-editor:media_failure.media-unsupported',
  'undecodable-audio': 'native-editor:media_failure.undecodable-audio',
  'codec-unsupported': 'native-editor:media_failure.codec-unsupported',
}

/**
 * Long lists scroll within a fixed maximum height, and shrink-0 keeps a short one from being
 * squeezed by the content around it.
 */
const LIST =
  'mx-4 mb-3 flex max-h-32 shrink-0 flex-col gap-1 overflow-y-auto text-caption scrollbar-thin'
const ROW = 'rounded-large bg-error-container text-on-error-container'

type FailedUploadsProps = {
  /**
   * Must hold failed uploads only: the list does not look at status and labels whatever it gets as
   * failed.
   */
  uploads: readonly IntakeUpload[]
  onRetry: (id: string) => void
  onCancel: (id: string) => void
}

export function FailedUploads({ uploads, onRetry, onCancel }: FailedUploadsProps) {
  const { t } = useTranslation()
  // Comes after the hook, whose call may not depend on the list, and keeps a labelled but empty
  // list off the page.
  if (uploads.length === 0) return null
  const failed = t('editor:media_sidebar.upload_error')
  // The const assertion keeps the values as literals; as plain strings they would not fit props
  // that accept a fixed set of names.
  const look = { variant: 'ghost', intent: 'danger', size: 'sm' } as const
  return (
    <ul aria-label={failed} className={LIST}>
      {uploads.map(({ id, name }) => (
        <li key={id} className={`${ROW} flex items-center pl-3`}>
          <span className="truncate font-semibold" title={name}>
            {name}
          </span>
          <span className="mr-auto shrink-0 whitespace-pre">{` · ${failed}`}</span>
          <IconButton {...look} aria-label={t('native-editor:retry')} onClick={() => onRetry(id)}>
            <RotateCwIcon />
          </IconButton>
          <IconButton {...look} aria-label={t('native-editor:cancel')} onClick={() => onCancel(id)}>
            <XIcon />
          </IconButton>
        </li>
      ))}
    </ul>
  )
}

export function MediaFailures({ host: { mediaFailures, document } }: { host: EditorHost }) {
  const { t } = useTranslation()
  if (mediaFailures.length === 0) return null
  // The key joins asset and code, so one asset can appear with two different reasons, but the same
  // pair twice would clash. A medium without a name, or one no longer in the document, is shown by
  // its id.
  return (
    <ul aria-label={t('native-editor:media_failed_list')} className={LIST}>
      {mediaFailures.map(({ assetId, code }) => (
        <li key={`${assetId} ${code}`} className={`${ROW} px-3 py-2 wrap-anywhere`}>
          <span className="font-semibold">
            {document.media.find(({ id }) => id === assetId)?.name ?? assetId}
          </span>
          {' · '}
          {t(mediaFailureLabels[code] ?? 'native-editor:media_failure.unreadable-media')}
        </li>
      ))}
    </ul>
  )
}
