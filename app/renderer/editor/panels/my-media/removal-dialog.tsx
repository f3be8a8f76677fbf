/*
 * Asks for confirmation before an upload is cancelled or media is removed. The dialog is open for
 * as long as it is rendered, so the parent closes it by no longer rendering it.
 */
import { useTranslation } from 'react-i18next'

import { WarningDialog } from '../../parts/index.ts'

/**
 * Stems of translation keys: 'upload' with `_title` gives
 * `media_sidebar.cancel_upload_confirm_title`. Each stem needs `_title`, `_description`, `_cancel`
 * and `_action`.
 */
const TEXTS = {
  upload: 'media_sidebar.cancel_upload_confirm',
  media: 'media_sidebar.remove_media_confirm',
} as const

export type Removal = { kind: keyof typeof TEXTS; id: string }

type RemovalDialogProps = {
  kind: Removal['kind']
  /** Whether clips go with it, which no undo brings back. */
  isInVideo: boolean
  onClose: () => void
  onConfirm: () => void
}

export function RemovalDialog({ kind, isInVideo, onClose, onConfirm }: RemovalDialogProps) {
  const { t } = useTranslation('editor')
  const texts = TEXTS[kind]
  const description = t(`${texts}_description`)
  return (
    <WarningDialog
      open
      onOpenChange={onClose}
      title={t(`${texts}_title`)}
      description={
        isInVideo ? `${description} ${t('media_sidebar.remove_media_confirm_clips')}` : description
      }
      cancelLabel={t(`${texts}_cancel`)}
      confirmLabel={t(`${texts}_action`)}
      onConfirm={onConfirm}
    />
  )
}
