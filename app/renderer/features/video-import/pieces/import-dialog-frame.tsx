/*
 * Frames a page of the import flow in a dialog with a decorative banner, a scrolling body and a
 * close button. The page is drawn from a copy held in state, not straight from `children`, which
 * lets it outlast the moment of closing. The host owns `open` and hears of closing through
 * `onOpenChange`.
 */
import { type ReactNode, useState } from 'react'
import { useTranslation } from 'react-i18next'

import {
  CloseButton,
  Dialog,
  DialogContent,
  DialogOverlay,
  DialogPortal,
  TwitchIcon,
  YouTubeIcon,
} from '../../../design-system/index.ts'

/**
 * Below the `sm` width the dialog sits on the bottom edge, at most 92% of the visible height, and
 * pads itself past the device's safe area. The trailing `!` makes that padding win over the `p-0`
 * and `pb-0` set on the same element.
 */
const DOCKED =
  'max-sm:toasts-above max-sm:top-auto max-sm:bottom-0 max-sm:max-h-[92dvh] max-sm:max-w-none max-sm:translate-y-0 max-sm:rounded-b-none max-sm:pb-[env(safe-area-inset-bottom)]!'
const SIDE_TILE =
  'grid size-11 place-items-center rounded-extra-large bg-surface/80 text-on-surface shadow-small ring-1 ring-on-surface/6 [&_svg]:size-5'

type ImportDialogFrameProps = {
  open: boolean
  onOpenChange: (open: boolean) => void
  children: ReactNode
}

export function ImportDialogFrame({ open, onOpenChange, children }: ImportDialogFrameProps) {
  // Closing resets the page; the last one stays in sight while the dialog fades.
  const [shown, setShown] = useState(children)
  // Setting state while rendering makes React run this component again at once, before its
  // children. The second pass sees the same `children`, finds them equal and stops. Without the
  // `open` test, the page that a host resets on closing would replace the old one during the fade.
  if (open && shown !== children) setShown(children)
  return (
    <Dialog open={open} onOpenChange={onOpenChange}>
      <DialogPortal>
        <DialogOverlay />
        <DialogContent
          className={`overflow-hidden p-0 not-has-data-dialog-footer:pb-0 [--dialog-width:600px] ${DOCKED}`}
        >
          <div className="flex min-h-0 flex-col overflow-y-auto">
            <ImportDialogBanner />
            <div className="flex flex-col gap-5 p-6">{shown}</div>
          </div>
          <ImportDialogCloseButton />
        </DialogContent>
      </DialogPortal>
    </Dialog>
  )
}

/**
 * Pure decoration, hence hidden from assistive technology as a whole. `shrink-0` keeps its height
 * when a long page makes the column scroll.
 */
function ImportDialogBanner() {
  return (
    <div
      aria-hidden
      className="flex h-26 shrink-0 items-center justify-center gap-2 border-b border-outline bg-linear-100 from-kavie-purple/35 via-kavie-pink/12 to-kavie-peach/30 dark:from-kavie-purple/18 dark:to-kavie-peach/14"
    >
      <span className={SIDE_TILE}>
        <YouTubeIcon />
      </span>
      <span className="w-6 border-t border-dashed border-on-surface/30" />
      <span className="grid size-14 place-items-center rounded-panel bg-white shadow-medium">
        <img src="/brand/isotype.svg" alt="" width={30} height={27} draggable={false} />
      </span>
      <span className="w-6 border-t border-dashed border-on-surface/30" />
      <span className={SIDE_TILE}>
        <TwitchIcon />
      </span>
    </div>
  )
}

/**
 * Rendered beside the scrolling column and not in it, so a long page cannot scroll it away.
 */
function ImportDialogCloseButton() {
  const { t } = useTranslation('workspace')
  return <CloseButton aria-label={t('search.close')} className="border-transparent bg-surface/80" />
}
