/*
 * Wraps Base UI's tooltip in the design system's look. The root holds the open state, the trigger
 * lends its behaviour to a button or to a given child, and the content is drawn through a portal
 * beside that trigger. Timing comes from the nearest provider, which a tooltip can replace with
 * one of its own.
 */
import { Tooltip as HeadlessTooltip } from '@base-ui/react/tooltip'
import type { ComponentProps, ReactNode } from 'react'

import { slotted } from '../slot.tsx'
import { cn } from '../variants.ts'
import { TooltipProvider } from './tooltip-provider.tsx'

export type TooltipProps = {
  /** Milliseconds before it opens, in place of the provider's. */
  delay?: number
  open?: boolean
  defaultOpen?: boolean
  onOpenChange?: (open: boolean) => void
  children?: ReactNode
}

export function Tooltip({ delay, onOpenChange, ...rest }: TooltipProps) {
  // Passes on just the new state; the library's event details stop here.
  const tooltip = <HeadlessTooltip.Root onOpenChange={(open) => onOpenChange?.(open)} {...rest} />
  // Tests for undefined, not falsiness, so a delay of 0 still gets its own provider and opens
  // without a wait. Such a tooltip no longer shares timing with its neighbours. Switching between
  // a number and undefined changes the tree around the root and remounts it, losing uncontrolled
  // open state.
  return delay === undefined ? tooltip : <TooltipProvider delay={delay}>{tooltip}</TooltipProvider>
}

export type TooltipTriggerProps = ComponentProps<'button'> & { asChild?: boolean }

export function TooltipTrigger({ asChild, children, ...rest }: TooltipTriggerProps) {
  return <HeadlessTooltip.Trigger {...slotted(asChild, children)} {...rest} />
}

export type TooltipContentProps = ComponentProps<'div'> &
  Pick<
    ComponentProps<typeof HeadlessTooltip.Positioner>,
    'side' | 'align' | 'sideOffset' | 'alignOffset'
  >

export function TooltipContent({
  side = 'top',
  align = 'center',
  sideOffset = 6,
  alignOffset,
  className,
  ...rest
}: TooltipContentProps) {
  // Collision padding of 8 keeps the bubble that many pixels from the edges of the visible area.
  return (
    <HeadlessTooltip.Portal>
      <HeadlessTooltip.Positioner
        side={side}
        align={align}
        sideOffset={sideOffset}
        alignOffset={alignOffset}
        collisionPadding={8}
        className="z-tooltip"
      >
        <HeadlessTooltip.Popup
          className={cn(
            'max-w-64 origin-(--transform-origin) rounded-large bg-on-surface px-2.5 py-1.5 text-caption font-medium text-surface shadow-small transition-[opacity,scale] duration-100 data-ending-style:opacity-0 data-instant:transition-none data-starting-style:scale-95 data-starting-style:opacity-0 motion-reduce:scale-100',
            className,
          )}
          {...rest}
        />
      </HeadlessTooltip.Positioner>
    </HeadlessTooltip.Portal>
  )
}
