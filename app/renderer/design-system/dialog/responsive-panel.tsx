/*
 * Picks the looks, veil and layers of one `Drawer` by the width of the window. Children keep their
 * place in the tree in both modes; classes change around them, and the close button comes after
 * them.
 */
import type { ReactNode } from 'react'

import { useIsHydrated, useIsPhone } from '../media-query.ts'
import { cn } from '../variants.ts'
import { bottomSheetClass } from './bottom-sheet.tsx'
import { CloseButton, type DialogContentProps, dialogContentVariants } from './dialog.tsx'
import { Drawer, DrawerContent, DrawerOverlay, DrawerPortal } from './drawer.tsx'
import { nestedSheetLayers, RAISED_CONTENT_LAYER, RAISED_OVERLAY_LAYER } from './layers.ts'

const RAISED_LAYERS = { overlay: RAISED_OVERLAY_LAYER, content: RAISED_CONTENT_LAYER }

export type ResponsivePanelProps = {
  open?: boolean
  onOpenChange?: (open: boolean) => void
  children: ReactNode
  /** How many sheets lie below this one. */
  nested?: boolean | number
  sheetClassName?: string
  dialogSize?: DialogContentProps['size']
  dialogClassName?: string
  raiseAboveModal?: boolean
  overlayBackdropBlur?: boolean
  closeLabel?: string
  closeClassName?: string
}

/**
 * A centred dialog that is a bottom sheet on phones. It is one panel that changes its looks, so a
 * window that is made narrower or wider takes nothing away from what is being written in it.
 */
export function ResponsivePanel({
  open,
  onOpenChange,
  children,
  nested = false,
  sheetClassName,
  dialogSize = 'sm',
  dialogClassName,
  raiseAboveModal = false,
  overlayBackdropBlur = false,
  closeLabel,
  closeClassName,
}: ResponsivePanelProps) {
  const isHydrated = useIsHydrated()
  // Until hydration the panel is a dialog, so the first client render does not depend on the
  // window. `useIsPhone` stands first because a hook after `&&` could be skipped.
  const isSheet = useIsPhone() && isHydrated
  const raisedLayers = raiseAboveModal ? RAISED_LAYERS : undefined
  // A sheet heeds only `nested` and a dialog only `raiseAboveModal`. With both set to true, a
  // sheet gets 1430 and 1440, a dialog 1401 and 1402. `undefined` leaves the layers to the
  // classes.
  const layers = isSheet ? nestedSheetLayers(nested) : raisedLayers
  // A full-screen dialog has no veil, but the sheet it turns into does. The inner `div` stays in
  // both modes, as removing it would remount the children.
  return (
    <Drawer open={open} onOpenChange={onOpenChange}>
      <DrawerPortal>
        {(isSheet || dialogSize !== 'fullscreen') && (
          <DrawerOverlay
            backdropBlur={!isSheet && overlayBackdropBlur}
            style={{ zIndex: layers?.overlay }}
          />
        )}
        <DrawerContent
          isDialog={!isSheet}
          className={
            isSheet
              ? bottomSheetClass
              : dialogContentVariants({ size: dialogSize, className: dialogClassName })
          }
          style={{ zIndex: layers?.content }}
        >
          <div className={isSheet ? cn('flex flex-col p-6', sheetClassName) : 'contents'}>
            {children}
          </div>
          {!isSheet && closeLabel && (
            <CloseButton aria-label={closeLabel} className={closeClassName} />
          )}
        </DrawerContent>
      </DrawerPortal>
    </Drawer>
  )
}
