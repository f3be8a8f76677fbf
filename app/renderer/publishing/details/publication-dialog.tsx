/*
 * Shows one calendar post in a dialog, with its video or still beside its status, facts and
 * actions. It starts from the copy the list holds and loads the detail for the same id. Status,
 * title and facts come from the fresher of the two, while the description, video address and
 * account name come from the detail alone. A successful cancellation closes the dialog through the
 * same callback as the close button.
 */
import { useTranslation } from 'react-i18next'

import {
  Button,
  CloseButton,
  Dialog,
  DialogContent,
  DialogDescription,
  DialogOverlay,
  DialogPortal,
  DialogTitle,
  Spinner,
} from '../../design-system/index.ts'
import { PublicationPlayer } from '../player/index.ts'
import { type LoadedPublication, usePublication, useTurns } from '../publications/index.ts'
import { CancelScheduleButton } from './cancel-schedule-button.tsx'
import { MissingAccount, PublicationFacts, StatusPill, Thumbnail } from './publication-facts.tsx'

export type PublicationDialogProps = {
  open: boolean
  /**
   * The dialog does not close itself: the close button and a successful cancellation call this
   * with false, and the owner has to pass the new `open` back.
   */
  onOpenChange: (open: boolean) => void
  /**
   * The list's copy has to carry `loadedAt`, the time that is compared with the detail's own.
   */
  event: LoadedPublication
}

export function PublicationDialog({ open, onOpenChange, event: listed }: PublicationDialogProps) {
  const { t } = useTranslation('calendar', { keyPrefix: 'eventDialog' })
  // `dataUpdatedAt` is when the detail last arrived. A detail from 12:00:05 beats a list from
  // 12:00:00, and a tie goes to the detail too. When the list reloads at 12:01:00, its copy wins
  // until the detail is fetched again.
  const { data: detail, isLoading, dataUpdatedAt } = usePublication(listed.id, open)
  // A post that is cancelled elsewhere leaves the list, whose last copy still has it scheduled.
  const event = detail && dataUpdatedAt >= listed.loadedAt ? detail : listed
  // The picture area shows a spinner during the first load, the player once there is a video
  // address, and otherwise the still, also when the fetch has failed. Keying the player by post id
  // gives another post a fresh player. On closing, focus goes to the element marked with the
  // post's id; `CSS.escape` keeps the selector valid whatever characters the id holds, and `true`
  // falls back to the dialog's default.
  return (
    <Dialog open={open} onOpenChange={onOpenChange}>
      <DialogPortal>
        <DialogOverlay />
        <DialogContent
          // A post that a link has opened was not pressed, and has no focus to get back.
          finalFocus={() =>
            document.querySelector<HTMLElement>(`[data-publication="${CSS.escape(event.id)}"]`) ??
            true
          }
          className="gap-6 overflow-y-auto not-has-data-dialog-footer:pb-6 sm:flex-row"
        >
          <div className="relative flex aspect-9/16 w-40 shrink-0 self-center overflow-hidden rounded-extra-large bg-wash/8 sm:w-64">
            {isLoading && <Spinner className="m-auto" />}
            {detail?.videoUrl && (
              <PublicationPlayer
                key={event.id}
                src={detail.videoUrl}
                poster={event.thumbnailPreview}
                controlsLayout="overlay"
                videoObjectFit="contain"
              />
            )}
            {!isLoading && !detail?.videoUrl && (
              <>
                <Thumbnail url={event.thumbnailPreview} className="object-contain" />
                {event.thumbnailPreview && event.status === 'PENDING' && <LoadingNotice />}
              </>
            )}
          </div>
          <div className="flex min-w-0 flex-1 flex-col gap-3">
            <StatusPill status={event.status} />
            <DialogTitle className="line-clamp-3 font-semibold group-has-data-dialog-close/dialog:pr-0">
              {event.title || t('title')}
            </DialogTitle>
            {detail?.description && (
              <DialogDescription className="mt-0 max-h-24 overflow-y-auto wrap-anywhere whitespace-pre-line">
                {detail.description}
              </DialogDescription>
            )}
            <MissingAccount detail={detail} />
            <PublicationFacts
              event={event}
              accountName={detail?.accountName}
              className="mt-1 border-t border-outline pt-4"
            />
            <div className="max-md:toasts-above toasts-left mt-auto flex flex-wrap justify-end gap-2 pt-3">
              <Button variant="tinted" intent="basic" onClick={() => onOpenChange(false)}>
                {t('close')}
              </Button>
              <CancelScheduleButton event={event} onCancelled={() => onOpenChange(false)} />
            </div>
          </div>
          <CloseButton aria-label={t('close')} />
        </DialogContent>
      </DialogPortal>
    </Dialog>
  )
}

function LoadingNotice() {
  const { t } = useTranslation('calendar', { keyPrefix: 'eventDialog' })
  // Shows whichever of the two keys `useTurns` currently returns. `as const` keeps them literal,
  // so the result is still one of these keys for `t`.
  const text = useTurns(['loadingPreviewTitle', 'loadingPreviewDescription'] as const)
  return (
    <p className="absolute inset-x-2 top-2 flex items-center gap-2 rounded-large bg-black/70 px-3 py-2 text-caption text-white">
      <Spinner size="sm" />
      {t(text)}
    </p>
  )
}
