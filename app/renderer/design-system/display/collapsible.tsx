/*
 * Wraps Base UI's collapsible so that a trigger shows and hides a panel with a height transition.
 * The headless root holds the open state or follows the owner's `open`, and trigger and panel must
 * stand inside it to share that state.
 */
import { Collapsible as HeadlessCollapsible } from '@base-ui/react/collapsible'
import type { ComponentProps } from 'react'

import { slotted } from '../slot.tsx'
import { cn } from '../variants.ts'

export type CollapsibleProps = ComponentProps<'div'> & {
  open?: boolean
  defaultOpen?: boolean
  onOpenChange?: (open: boolean) => void
  disabled?: boolean
}

/**
 * Passes on the flag alone, so the event details that the library adds stay out of the owner's
 * handler.
 */
export function Collapsible({ onOpenChange, ...rest }: CollapsibleProps) {
  return <HeadlessCollapsible.Root onOpenChange={(open) => onOpenChange?.(open)} {...rest} />
}

export type CollapsibleTriggerProps = ComponentProps<'button'> & { asChild?: boolean }

export function CollapsibleTrigger({ asChild, children, ...rest }: CollapsibleTriggerProps) {
  return <HeadlessCollapsible.Trigger {...slotted(asChild, children)} {...rest} />
}

export function CollapsibleContent({ className, ...rest }: ComponentProps<'div'>) {
  return (
    <HeadlessCollapsible.Panel
      className={cn(
        'h-(--collapsible-panel-height) overflow-hidden transition-[height] duration-200 ease-standard data-ending-style:h-0 data-starting-style:h-0 motion-reduce:transition-none',
        className,
      )}
      {...rest}
    />
  )
}
