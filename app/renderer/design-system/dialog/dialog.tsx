/*
 * Dresses the Base UI dialog parts in the app's looks and joins them through two contexts.
 * `Dialog` sends its open state through `useDialogRoot`, whose result feeds both the library's
 * root and the context for presses outside. The other context carries the full-screen flag from
 * the content to the overlay, so these two must stand inside a `Dialog`. Title, footer and close
 * button carry data attributes, and the spacing of the panel and its title follows from which of
 * them are present.
 */
import { Dialog as HeadlessDialog } from '@base-ui/react/dialog'
import { XIcon } from 'lucide-react'
import {
  type ComponentProps,
  createContext,
  type CSSProperties,
  type ReactElement,
  type ReactNode,
  useContext,
  useEffect,
  useMemo,
  useState,
} from 'react'

import { IconButton, type IconButtonProps } from '../button/button.tsx'
import {
  OutsideInteractionContext,
  type OutsideInteractionHandler,
  useOutsideInteraction,
} from '../overlay/outside-interaction.ts'
import { slotted } from '../slot.tsx'
import { cn, tv, type VariantProps } from '../variants.ts'
import { useDialogRoot } from './use-dialog-root.ts'
import type { DialogOpenState } from './use-history-backed-dialog.ts'

/**
 * Overlay and content are siblings, so the flag they share has to live above both.
 */
type DialogContextValue = {
  isFullScreen: boolean
  setFullScreen: (isFullScreen: boolean) => void
}

/**
 * Has no default on purpose: `undefined` is how `useDialog` notices that the provider is absent.
 */
const DialogContext = createContext<DialogContextValue | undefined>(undefined)

export function DialogFullscreenProvider({ children }: { children: ReactNode }) {
  const [isFullScreen, setFullScreen] = useState(false)
  // Keeps the same object until the flag changes, so a new render of the provider alone does not
  // render its readers again.
  const value = useMemo(() => ({ isFullScreen, setFullScreen }), [isFullScreen])
  return <DialogContext value={value}>{children}</DialogContext>
}

/**
 * Throws outside a provider, which makes a stray overlay or content fail at once instead of losing
 * its full-screen handling silently.
 */
export function useDialog(): DialogContextValue {
  const context = useContext(DialogContext)
  if (!context) throw new Error('useDialog must be used within a Dialog provider')
  return context
}

export type DialogProps = DialogOpenState & {
  modal?: boolean
  children?: ReactNode
}

/** A dialog that a step back in the browser history closes. */
export function Dialog({ modal, children, ...state }: DialogProps) {
  // Takes all of the open state, so nothing about opening or closing reaches the library without
  // passing the hook.
  const { outsideInteraction, root } = useDialogRoot(state)
  return (
    <DialogFullscreenProvider>
      <OutsideInteractionContext value={outsideInteraction}>
        <HeadlessDialog.Root modal={modal} {...root}>
          {children}
        </HeadlessDialog.Root>
      </OutsideInteractionContext>
    </DialogFullscreenProvider>
  )
}

export const DialogPortal = HeadlessDialog.Portal

/**
 * Used by the drawer's overlay as well, so a change here shows on both. The starting and ending
 * styles are the two ends of the 200 ms fade.
 */
export const veilVariants = tv({
  // Over the page, notices go by what the dialog says.
  base: 'after:toasts-within before:toasts-above after:absolute after:inset-1 before:absolute before:bottom-1 sm:after:inset-3 sm:before:bottom-3 fixed inset-0 z-overlay bg-[#101222]/45 transition-opacity duration-200 data-ending-style:opacity-0 data-starting-style:opacity-0 dark:bg-black/60 translucent:backdrop-blur-[8px]',
  variants: { backdropBlur: { true: 'translucent:backdrop-blur-[36.95px]' } },
})

export type DialogOverlayProps = ComponentProps<'div'> & { backdropBlur?: boolean }

/**
 * Gives way to a full-screen panel, which leaves nothing to veil. `forceRender` is there for
 * nested dialogs, whose backdrop the library would otherwise leave out.
 */
export function DialogOverlay({ backdropBlur, className, ...rest }: DialogOverlayProps) {
  const { isFullScreen } = useDialog()
  if (isFullScreen) return null
  return (
    <HeadlessDialog.Backdrop
      forceRender
      className={veilVariants({ backdropBlur, className })}
      {...rest}
    />
  )
}

/**
 * The panel asks for the whole width and is held back by `max-w`: `md` is min(672, 1024 - 32) =
 * 672 px wide in a window of 1024 px, and 568 px in one of 600 px. With `isNarrow` it is as wide
 * as its content, up to the same limit. `fullscreen` matches no compound variant and so gets no
 * centring, rounding or limit.
 */
export const dialogContentVariants = tv({
  base: 'group/dialog focus-ring fixed z-modal flex flex-col bg-surface-variant-2 p-6 text-on-surface transition-[opacity,scale] duration-200 ease-standard not-has-data-dialog-footer:pb-4 data-ending-style:opacity-0 data-starting-style:opacity-0',
  variants: {
    size: {
      sm: '[--dialog-width:480px]',
      md: '[--dialog-width:672px]',
      lg: '[--dialog-width:864px]',
      xl: '[--dialog-width:1056px]',
      '2xl': '[--dialog-width:1248px]',
      '3xl': '[--dialog-width:1440px]',
      fullscreen: 'top-0 left-0 h-dvh w-screen border border-outline',
    },
    isNarrow: { true: '', false: '' },
  },
  compoundVariants: [
    {
      size: ['sm', 'md', 'lg', 'xl', '2xl', '3xl'],
      class:
        'top-1/2 left-1/2 max-h-[95dvh] max-w-[min(var(--dialog-width),100vw-32px)] -translate-x-1/2 -translate-y-1/2 rounded-panel shadow-large data-starting-style:scale-98 motion-reduce:scale-100 dark:border dark:border-outline',
    },
    { size: ['sm', 'md', 'lg', 'xl', '2xl', '3xl'], isNarrow: false, class: 'w-screen' },
    { size: ['sm', 'md', 'lg', 'xl', '2xl', '3xl'], isNarrow: true, class: 'w-max' },
  ],
  defaultVariants: { size: 'md', isNarrow: false },
})

type HeadlessPopupProps = ComponentProps<typeof HeadlessDialog.Popup>

export type DialogContentProps = Omit<HeadlessPopupProps, 'className' | 'style' | 'render'> &
  Pick<VariantProps<typeof dialogContentVariants>, 'size' | 'isNarrow'> & {
    /**
     * The library also takes functions for `className` and `style`; plain values are asked for
     * here, as the class is merged with the variants.
     */
    className?: string
    style?: CSSProperties
    /** May keep the dialog open by preventing the interaction's default. */
    onInteractOutside?: OutsideInteractionHandler
  }

export function DialogContent({
  size = 'md',
  isNarrow = false,
  onInteractOutside,
  className,
  ...rest
}: DialogContentProps) {
  const { setFullScreen } = useDialog()
  const isFullScreen = size === 'fullscreen'
  // Tells the overlay to go while this panel is full-screen. The cleanup runs when the size
  // changes or the content unmounts; without it the same `Dialog` would have no veil the next time
  // it shows a smaller panel.
  useEffect(() => {
    if (!isFullScreen) return
    setFullScreen(true)
    return () => setFullScreen(false)
  }, [isFullScreen, setFullScreen])
  // Depends on the context that the surrounding `Dialog` provides.
  useOutsideInteraction(onInteractOutside)
  return (
    <HeadlessDialog.Popup
      className={dialogContentVariants({ size, isNarrow, className })}
      {...rest}
    />
  )
}

export type DialogTitleProps = ComponentProps<'h2'>

// The title leaves room for the close button, so no text ever runs under it.
export function DialogTitle({ className, ...rest }: DialogTitleProps) {
  // The padding applies when a `CloseButton` is anywhere in the panel: the content carries
  // `group/dialog`, the button `data-dialog-close`. Renaming either one breaks the link.
  return (
    <HeadlessDialog.Title
      data-dialog-title=""
      className={cn(
        'text-headline-2 wrap-anywhere group-has-data-dialog-close/dialog:pr-10',
        className,
      )}
      {...rest}
    />
  )
}

export function DialogDescription({ className, ...rest }: ComponentProps<'p'>) {
  return (
    <HeadlessDialog.Description
      className={cn('mt-2 text-body-2 text-on-surface-muted', className)}
      {...rest}
    />
  )
}

export type DialogHeaderProps = ComponentProps<'header'> & { isCentered?: boolean }

/**
 * A centred title gets the padding on both sides, as room on the right alone would push it off the
 * middle.
 */
export function DialogHeader({ isCentered = true, className, ...rest }: DialogHeaderProps) {
  return (
    <header
      className={cn(
        isCentered &&
          'text-center group-has-data-dialog-close/dialog:[&_[data-dialog-title]]:px-10',
        className,
      )}
      {...rest}
    />
  )
}

export type DialogBodyProps = ComponentProps<'div'> & {
  /** The content reaches the sides of the panel's padding. */
  inset?: boolean
}

/**
 * `min-h-0` lets the body shrink below the height of its content, so a long text scrolls here and
 * the footer stays in view. With `inset` the negative margins and the padding cancel out, and the
 * content keeps its place.
 */
export function DialogBody({ inset = false, className, ...rest }: DialogBodyProps) {
  return (
    <div
      className={cn(
        'min-h-0 flex-1 overflow-y-auto pt-3',
        // What scrolls also clips: the margin keeps the focus rings of its fields whole.
        inset ? '-mx-1 -mb-1 px-1 pb-1' : 'px-6 pb-3',
        className,
      )}
      {...rest}
    />
  )
}

/**
 * The attribute keeps the panel's full bottom padding; a panel without a footer gets the smaller
 * `pb-4`.
 */
export function DialogFooter({ className, ...rest }: ComponentProps<'footer'>) {
  return (
    <footer
      data-dialog-footer=""
      className={cn('flex justify-end gap-2 pt-10', className)}
      {...rest}
    />
  )
}

export type DialogCloseProps = ComponentProps<'button'> & { asChild?: boolean }

/**
 * `CloseButton` uses `asChild` to make its own `IconButton` the closing control, so that no button
 * ends up inside another.
 */
export function DialogClose({ asChild, children, ...rest }: DialogCloseProps) {
  return <HeadlessDialog.Close {...slotted(asChild, children)} {...rest} />
}

export type CloseButtonProps = Omit<IconButtonProps, 'children'> & { children?: ReactElement }

/**
 * Positioned absolutely, it takes no room in the panel's column, which is why titles have to pad
 * for it. It holds just an icon, so callers give it an `aria-label`.
 */
export function CloseButton({ className, children = <XIcon />, ...rest }: CloseButtonProps) {
  return (
    <DialogClose asChild>
      <IconButton
        data-dialog-close=""
        size="sm"
        variant="ghost"
        intent="neutral"
        className={cn('absolute top-4 right-4 size-8 min-w-8 border border-outline', className)}
        {...rest}
      >
        {children}
      </IconButton>
    </DialogClose>
  )
}
