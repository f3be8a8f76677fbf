/*
 * Asks for confirmation before recorded scenes are deleted. The number of scenes decides the
 * wording and whether a second button offers to delete everything. Either choice calls the
 * recorder and then closes the dialog through the parent.
 */
import { useTranslation } from 'react-i18next'

import {
  Button,
  CloseButton,
  Dialog,
  DialogContent,
  DialogDescription,
  DialogFooter,
  DialogOverlay,
  DialogPortal,
  DialogTitle,
  RAISED_CONTENT_LAYER,
  RAISED_OVERLAY_LAYER,
} from '../../design-system/index.ts'
import type { MobileRecording } from './use-mobile-recorder.ts'

export function DeleteScenesDialog({
  rec,
  onClose,
}: {
  rec: MobileRecording
  onClose: () => void
}) {
  const { t } = useTranslation('studio', { keyPrefix: 'record_overlay' })
  // With a single scene, deleting the last one already leaves nothing, so one button is enough.
  const hasSeveral = rec.scenes.length > 1

  function remove(operation: 'deleteLastScene' | 'deleteEverything'): void {
    // Without a recorder nothing is deleted, but the dialog still closes.
    rec.recorder?.[operation]()
    onClose()
  }

  // `open` is constant, so the dialog disappears only when the parent stops rendering it in answer
  // to `onClose`.
  return (
    <Dialog open onOpenChange={onClose}>
      <DialogPortal>
        <DialogOverlay className="bg-black/55" style={{ zIndex: RAISED_OVERLAY_LAYER }} />
        <DialogContent className="[--dialog-width:300px]!" style={{ zIndex: RAISED_CONTENT_LAYER }}>
          <CloseButton aria-label={t('close_recorder')} />
          <DialogTitle>{t('delete_title')}</DialogTitle>
          <DialogDescription>{t(hasSeveral ? 'delete_several' : 'delete_one')}</DialogDescription>
          <DialogFooter className="flex-col pt-5">
            <Button intent="danger" onClick={() => remove('deleteLastScene')}>
              {t(hasSeveral ? 'delete_last_scene' : 'delete')}
            </Button>
            {hasSeveral && (
              <Button variant="tinted" intent="neutral" onClick={() => remove('deleteEverything')}>
                {t('delete_everything')}
              </Button>
            )}
          </DialogFooter>
        </DialogContent>
      </DialogPortal>
    </Dialog>
  )
}
