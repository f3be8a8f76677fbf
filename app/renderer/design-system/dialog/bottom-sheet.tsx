import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'

import { cn } from '../variants.ts'
import {
  Drawer,
  DrawerContent,
  DrawerOverlay,
  DrawerPortal,
  DrawerTitle,
  type SnapPoint,
} from './drawer.tsx'
import { nestedSheetLayers } from './layers.ts'

export const bottomSheetClass = cn(
  // Dragged upwards, the sheet still reaches the window's edge.
  "after:absolute after:inset-x-0 after:top-full after:h-[200%] after:bg-inherit after:content-['']",
  'mt-0 p-0 not-has-data-dialog-footer:pb-0 not-has-[header]:pt-0 dark:border-t dark:border-outline',
)

export type BottomSheetProps = {
  open: boolean
  onOpenChange: (open: boolean) => void
  children: ReactNode
  className?: string
  /** Read by screen readers; the sheet shows no title of its own. */
  title?: string
  snapPoints?: SnapPoint[]
  activeSnapPoint?: SnapPoint | null
  onActiveSnapPointChange?: (snapPoint: SnapPoint | null) => void
  /** How many sheets lie below this one. */
  nested?: boolean | number
  /** Without it the page behind the sheet stays usable. */
  isModal?: boolean
}

export function BottomSheet({
  open,
  onOpenChange,
  children,
  className,
  title,
  snapPoints,
  activeSnapPoint,
  onActiveSnapPointChange,
  nested = false,
  isModal = true,
}: BottomSheetProps) {
  const { t } = useTranslation('common')
  const layers = nestedSheetLayers(nested)
  return (
    <Drawer
      open={open}
      onOpenChange={onOpenChange}
      modal={isModal}
      disablePointerDismissal={!isModal}
      snapPoints={snapPoints}
      activeSnapPoint={activeSnapPoint}
      onActiveSnapPointChange={onActiveSnapPointChange}
    >
      <DrawerPortal>
        {isModal && <DrawerOverlay style={{ zIndex: layers?.overlay }} />}
        <DrawerContent
          className={cn(
            bottomSheetClass,
            // Between two snap points only the part above the edge may scroll.
            snapPoints &&
              'not-has-data-dialog-footer:pb-[max(0px,calc(var(--drawer-snap-point-offset)+var(--drawer-swipe-movement-y)))]',
            className,
          )}
          style={{ zIndex: layers?.content }}
        >
          <DrawerTitle className="sr-only">{title ?? t('accessibility.dialog')}</DrawerTitle>
          {children}
        </DrawerContent>
      </DrawerPortal>
    </Drawer>
  )
}
