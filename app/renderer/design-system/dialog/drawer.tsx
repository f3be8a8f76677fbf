/*
 * Builds a bottom sheet from the Base UI drawer, with the same history and outside-press handling
 * as the dialog. `Drawer` owns the open state and passes it through `useDialogRoot`; the overlay
 * and the content follow the swipe through CSS variables that the library sets. `DrawerContent`
 * can also drop all its sheet looks and act as a plain dialog panel, without changing its element
 * tree.
 */
import { Drawer as HeadlessDrawer } from '@base-ui/react/drawer'
import { type ComponentProps, type CSSProperties, type ReactNode } from 'react'

import {
  OutsideInteractionContext,
  type OutsideInteractionHandler,
  useOutsideInteraction,
} from '../overlay/outside-interaction.ts'
import { cn } from '../variants.ts'
import { type DialogOverlayProps, veilVariants } from './dialog.tsx'
import { useDialogRoot } from './use-dialog-root.ts'
import type { DialogOpenState } from './use-history-backed-dialog.ts'

export type SnapPoint = number | string

export type DrawerProps = DialogOpenState &
  Pick<
    ComponentProps<typeof HeadlessDrawer.Root>,
    'modal' | 'disablePointerDismissal' | 'snapPoints' | 'swipeDirection'
  > & {
    activeSnapPoint?: SnapPoint | null
    onActiveSnapPointChange?: (snapPoint: SnapPoint | null) => void
    children?: ReactNode
  }

/** A panel at the bottom edge that can be swiped away; a step back closes it as it does a dialog. */
export function Drawer({
  open,
  defaultOpen,
  onOpenChange,
  activeSnapPoint,
  onActiveSnapPointChange,
  children,
  ...options
}: DrawerProps) {
  // The three open-state props are kept out of `options`, and `root` is spread last, so nothing
  // can override the handlers that come from the hook.
  const { outsideInteraction, root } = useDialogRoot({ open, defaultOpen, onOpenChange })
  return (
    <OutsideInteractionContext value={outsideInteraction}>
      <HeadlessDrawer.Root
        snapPoint={activeSnapPoint}
        onSnapPointChange={(snapPoint) => onActiveSnapPointChange?.(snapPoint)}
        {...options}
        {...root}
      >
        {children}
      </HeadlessDrawer.Root>
    </OutsideInteractionContext>
  )
}

export const DrawerPortal = HeadlessDrawer.Portal

/**
 * The veil thins as the sheet is swiped away: at a progress of 0.25 its opacity is 0.75. Without
 * the variable the fallback of 0 leaves it at 1.
 */
export function DrawerOverlay({ backdropBlur, className, ...rest }: DialogOverlayProps) {
  return (
    <HeadlessDrawer.Backdrop
      forceRender
      className={veilVariants({
        backdropBlur,
        className: cn('opacity-[calc(1-var(--drawer-swipe-progress,0))]', className),
      })}
      {...rest}
    />
  )
}

export function DrawerTitle({ className, ...rest }: ComponentProps<'h2'>) {
  return <HeadlessDrawer.Title className={cn('text-headline-1', className)} {...rest} />
}

/**
 * The shift is the snap point's offset plus the finger's movement: 200px and 30px put the sheet
 * 230px down. While swiping the transition is off, or the sheet would trail behind the finger.
 */
const SHEET_CLASS = [
  'toasts-above group/dialog focus-ring focus-visible:-outline-offset-3 pointer-events-auto relative mt-6 flex max-h-[calc(100dvh-24px)] w-full max-w-[864px] flex-col rounded-t-panel bg-surface-variant-2 text-on-surface transition-[transform] duration-300 ease-standard not-has-data-dialog-footer:pb-4 not-has-[header]:pt-4',
  'transform-[translateY(calc(var(--drawer-snap-point-offset,0px)+var(--drawer-swipe-movement-y,0px)))] data-swiping:transition-none',
  'data-ending-style:transform-[translateY(100%)] data-starting-style:transform-[translateY(100%)] motion-reduce:duration-100',
]

export type DrawerContentProps = Omit<
  ComponentProps<typeof HeadlessDrawer.Popup>,
  'className' | 'style' | 'render'
> & {
  className?: string
  style?: CSSProperties
  onInteractOutside?: OutsideInteractionHandler
  /** For the time being it is no sheet, and `className` gives all of its looks. */
  isDialog?: boolean
}

/**
 * Viewport, popup and content are rendered in both modes and only their classes change, so React
 * keeps the children with their text, focus and scroll position. Returning another tree for
 * `isDialog` would mount them anew. `contents` takes the wrappers' boxes away, which lets the
 * popup lay out the children directly.
 */
export function DrawerContent({
  onInteractOutside,
  isDialog = false,
  className,
  style,
  children,
  ...rest
}: DrawerContentProps) {
  useOutsideInteraction(onInteractOutside)
  // The layer is set twice because a different element counts in each mode: the fixed viewport for
  // a sheet, the popup for a dialog, where the viewport has no box. The viewport lets presses
  // through, so those beside the sheet reach what lies behind.
  return (
    <HeadlessDrawer.Viewport
      className={
        isDialog
          ? 'contents'
          : 'pointer-events-none fixed inset-0 z-modal flex items-end justify-center'
      }
      style={{ zIndex: style?.zIndex }}
    >
      <HeadlessDrawer.Popup
        // Its first control, as in a dialog; a drawer would otherwise keep the focus to itself.
        initialFocus
        data-base-ui-swipe-ignore={isDialog ? '' : undefined}
        className={isDialog ? className : cn(SHEET_CLASS, className)}
        style={style}
        {...rest}
      >
        {!isDialog && (
          <div
            aria-hidden
            className="mx-auto my-2 h-1 w-12 shrink-0 cursor-grab rounded-full bg-on-surface/20 active:cursor-grabbing"
          />
        )}
        <HeadlessDrawer.Content
          className={
            isDialog
              ? 'contents'
              : 'flex min-h-0 flex-1 flex-col overflow-y-auto overscroll-contain'
          }
        >
          {children}
        </HeadlessDrawer.Content>
      </HeadlessDrawer.Popup>
    </HeadlessDrawer.Viewport>
  )
}
