import { TriangleAlertIcon } from 'lucide-react'
import { useTranslation } from 'react-i18next'

import { Button } from '../../../design-system/index.ts'
import {
  AlertDialog,
  AlertDialogCancel,
  AlertDialogContent,
  AlertDialogDescription,
  AlertDialogOverlay,
  AlertDialogPortal,
  AlertDialogTitle,
} from '../../shell/parts/index.ts'

const TEXTS = {
  upload: 'media_sidebar.cancel_upload_confirm',
  media: 'media_sidebar.remove_media_confirm',
} as const

export type Removal = { kind: keyof typeof TEXTS; id: string }

type RemovalDialogProps = { kind: Removal['kind']; onClose: () => void; onConfirm: () => void }

export function RemovalDialog({ kind, onClose, onConfirm }: RemovalDialogProps) {
  const { t } = useTranslation('editor')
  const texts = TEXTS[kind]
  return (
    <AlertDialog open onOpenChange={onClose}>
      <AlertDialogPortal>
        <AlertDialogOverlay />
        <AlertDialogContent>
          <div className="flex flex-col items-center gap-2 text-center">
            <span className="mb-2 grid size-12 place-items-center rounded-full bg-error-container text-on-error-container">
              <TriangleAlertIcon aria-hidden className="size-6" />
            </span>
            <AlertDialogTitle>{t(`${texts}_title`)}</AlertDialogTitle>
            <AlertDialogDescription>{t(`${texts}_description`)}</AlertDialogDescription>
            <div className="mt-4 grid w-full grid-cols-2 gap-2">
              <AlertDialogCancel asChild>
                <Button variant="tinted" intent="basic">
                  {t(`${texts}_cancel`)}
                </Button>
              </AlertDialogCancel>
              <Button intent="danger" onClick={onConfirm}>
                {t(`${texts}_action`)}
              </Button>
            </div>
          </div>
        </AlertDialogContent>
      </AlertDialogPortal>
    </AlertDialog>
  )
}
