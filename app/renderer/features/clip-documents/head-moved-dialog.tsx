import { useTranslation } from 'react-i18next'

import { StatusDialogModal } from '../../design-system/index.ts'

type HeadMovedDialogProps = {
  open: boolean
  /** Where the project itself is not in sight. */
  projectName?: string
  onLoadLatest: () => void
  onKeepMine: () => void
  onDismiss: () => void
}

export function HeadMovedDialog({
  open,
  projectName,
  onLoadLatest,
  onKeepMine,
  onDismiss,
}: HeadMovedDialogProps) {
  const { t } = useTranslation(['projects', 'common'])
  return (
    <StatusDialogModal
      open={open}
      onOpenChange={(isOpen) => !isOpen && onDismiss()}
      status="warning"
      className="max-w-[min(540px,100vw-32px)] [--dialog-width:540px]"
      title={
        projectName
          ? t('editor.head_moved_title_named', { name: projectName })
          : t('editor.head_moved_title')
      }
      description={t('editor.head_moved_body')}
      confirmLabel={t('editor.load_latest')}
      onConfirm={onLoadLatest}
      cancelLabel={t('editor.keep_mine')}
      onCancel={onKeepMine}
      closeLabel={t('common:close')}
    />
  )
}
