/*
 * Builds a panel that appears while the pointer rests on a trigger, on top of Base UI's preview
 * card. The outer component takes both delays but hands them down through a context, because it is
 * the headless trigger that accepts them. Whether the card is open is the headless root's
 * business; the content is drawn through a portal, yet still has to be rendered inside that root.
 */
import { PreviewCard } from '@base-ui/react/preview-card'
import { type ComponentProps, createContext, type ReactElement, useContext, useMemo } from 'react'

import { cn } from '../variants.ts'

/**
 * The keys match the headless trigger's prop names, so the value can be spread onto it unchanged.
 */
const HoverCardDelays = createContext<{ delay?: number; closeDelay?: number }>({})

export type HoverCardProps = {
  /** In milliseconds, as is the close delay. */
  openDelay?: number
  closeDelay?: number
  open?: boolean
  defaultOpen?: boolean
  onOpenChange?: (open: boolean) => void
  children?: ComponentProps<'div'>['children']
}

/** A panel that opens while the pointer rests on its trigger. */
export function HoverCard({
  openDelay = 600,
  closeDelay = 300,
  onOpenChange,
  ...rest
}: HoverCardProps) {
  // Renames openDelay to delay and keeps the same object while both numbers stay equal, so a
  // parent's re-render does not by itself update every reader of the context.
  const delays = useMemo(() => ({ delay: openDelay, closeDelay }), [openDelay, closeDelay])
  return (
    <HoverCardDelays value={delays}>
      <PreviewCard.Root onOpenChange={(open) => onOpenChange?.(open)} {...rest} />
    </HoverCardDelays>
  )
}

/** Lends its behaviour to the element it holds. */
export function HoverCardTrigger({ children }: { children: ReactElement }) {
  return <PreviewCard.Trigger {...useContext(HoverCardDelays)} render={children} />
}

export type HoverCardContentProps = ComponentProps<'div'> &
  Pick<
    ComponentProps<typeof PreviewCard.Positioner>,
    'side' | 'align' | 'sideOffset' | 'alignOffset'
  >

export function HoverCardContent({
  side = 'bottom',
  align = 'center',
  sideOffset = 4,
  alignOffset,
  className,
  ...rest
}: HoverCardContentProps) {
  // The data-popover mark makes this panel match LAYERS_ABOVE_DIALOGS, so a press in it can count
  // as staying inside a dialog.
  return (
    <PreviewCard.Portal>
      <PreviewCard.Positioner
        side={side}
        align={align}
        sideOffset={sideOffset}
        alignOffset={alignOffset}
        collisionPadding={8}
        className="z-popover"
      >
        <PreviewCard.Popup
          data-popover=""
          className={cn(
            'w-64 origin-(--transform-origin) rounded-extra-large border border-outline bg-surface-variant-2 p-4 text-on-surface shadow-medium transition-opacity duration-150 data-ending-style:opacity-0 data-starting-style:opacity-0',
            className,
          )}
          {...rest}
        />
      </PreviewCard.Positioner>
    </PreviewCard.Portal>
  )
}
