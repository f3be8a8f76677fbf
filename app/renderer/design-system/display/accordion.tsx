/*
 * Styles Base UI's headless accordion and gives its parts one shared look. The root puts size and
 * tone in a context, and the item, trigger and content read them there to pick their classes, so a
 * caller sets the look once on the root. Which items are open is left to the headless root. Its
 * changes pass through a handler here that can refuse one before the owner hears of it.
 */
import { Accordion as HeadlessAccordion } from '@base-ui/react/accordion'
import { type ComponentProps, createContext, type PointerEvent, useContext, useMemo } from 'react'

import { cn, tv } from '../variants.ts'

type AccordionLook = { size: 'md' | 'sm'; tone: 'default' | 'quiet' }

/**
 * Repeats the defaults of the `Accordion` props, so the two have to change together.
 */
const AccordionContext = createContext<AccordionLook>({ size: 'md', tone: 'default' })

const accordionVariants = tv({
  slots: {
    list: 'flex flex-col',
    item: 'overflow-hidden border border-outline data-disabled:opacity-60',
    trigger:
      'flex w-full items-center justify-between gap-4 rounded-[inherit] text-left font-medium text-on-surface focus-visible:outline-3 focus-visible:-outline-offset-3 focus-visible:outline-focus data-disabled:cursor-not-allowed data-panel-open:font-semibold',
    content: '',
  },
  variants: {
    size: {
      md: {
        list: 'gap-3',
        item: 'rounded-panel',
        trigger: 'min-h-14 px-5 py-4 text-body-1 sm:px-6 sm:py-5',
        content: 'px-5 pb-5 text-body-1 sm:px-6 sm:pb-6',
      },
      sm: {
        list: 'gap-2',
        item: 'rounded-extra-large',
        trigger: 'min-h-11 px-4 py-3 text-body-2',
        content: 'px-4 pb-4 text-body-2',
      },
    },
    tone: {
      default: {
        item: 'bg-neutral-container bg-[radial-gradient(240px_circle_at_var(--spotlight-x)_var(--spotlight-y),color-mix(in_srgb,var(--color-main)_10%,transparent),transparent)]',
      },
      quiet: { item: 'dark:bg-surface-variant' },
    },
  },
})

export type AccordionProps = Omit<ComponentProps<'div'>, 'defaultValue' | 'onChange'> &
  Partial<AccordionLook> & {
    /** Several items may be open at once. */
    multiple?: boolean
    value?: string[]
    defaultValue?: string[]
    /**
     * Gets the full list of open items after the change, not just the item that was pressed. A
     * refused change is not reported.
     */
    onValueChange?: (openItems: string[]) => void
    /** Without it one item always stays open. */
    collapsible?: boolean
  }

export function Accordion({
  size = 'md',
  tone = 'default',
  collapsible = true,
  onValueChange,
  className,
  ...rest
}: AccordionProps) {
  // Each part that reads the context renders again when this object is a new one, so it is kept
  // until the size or tone changes.
  const look = useMemo(() => ({ size, tone }), [size, tone])
  return (
    <AccordionContext value={look}>
      <HeadlessAccordion.Root<string>
        onValueChange={(openItems, details) => {
          // Closing the last open item would leave an empty list. Cancelling stops the headless
          // root from applying that, and the owner is not told. Only changes are guarded: an
          // accordion that starts with nothing open stays so until an item is opened.
          if (openItems.length === 0 && !collapsible) details.cancel()
          else onValueChange?.(openItems)
        }}
        className={accordionVariants(look).list({ className })}
        {...rest}
      />
    </AccordionContext>
  )
}

/** Moves the item's highlight to the pointer. */
function setSpotlightPosition(event: PointerEvent<HTMLElement>): void {
  const item = event.currentTarget
  const corner = item.getBoundingClientRect()
  // The gradient is placed relative to the item, while the pointer is given relative to the
  // viewport. With the item's left edge at 100 and the pointer at 130, the highlight is centred at
  // 30px. Writing the style directly spares a render for each move.
  item.style.setProperty('--spotlight-x', `${event.clientX - corner.left}px`)
  item.style.setProperty('--spotlight-y', `${event.clientY - corner.top}px`)
}

export type AccordionItemProps = ComponentProps<'div'> & { value: string; disabled?: boolean }

export function AccordionItem({ onPointerMove, className, ...rest }: AccordionItemProps) {
  const look = useContext(AccordionContext)
  return (
    <HeadlessAccordion.Item
      onPointerMove={(event) => {
        setSpotlightPosition(event)
        onPointerMove?.(event)
      }}
      className={accordionVariants(look).item({ className })}
      {...rest}
    />
  )
}

/**
 * The named group on the button lets the indicator inside react to the button's open state.
 * Without that class the plus would never lose its bar.
 */
export function AccordionTrigger({ className, children, ...rest }: ComponentProps<'button'>) {
  const look = useContext(AccordionContext)
  return (
    <HeadlessAccordion.Header className="flex rounded-[inherit]">
      <HeadlessAccordion.Trigger
        className={accordionVariants(look).trigger({ className: cn('group/trigger', className) })}
        {...rest}
      >
        {children}
        <AccordionIndicator />
      </HeadlessAccordion.Trigger>
    </HeadlessAccordion.Header>
  )
}

/** A plus that loses its upright bar while its item is open. */
export function AccordionIndicator({ className, ...rest }: ComponentProps<'span'>) {
  return (
    <span
      aria-hidden
      className={cn('relative size-4 shrink-0 text-on-surface-muted', className)}
      {...rest}
    >
      <span className="absolute top-1/2 left-px h-px w-3.5 -translate-y-1/2 rounded-full bg-current" />
      <span className="absolute top-px left-1/2 h-3.5 w-px -translate-x-1/2 rounded-full bg-current transition-transform duration-200 ease-strong-out group-data-panel-open/trigger:scale-y-0 motion-reduce:transition-none" />
    </span>
  )
}

/**
 * The padding sits on an inner element because padding on the panel itself would keep its height
 * from shrinking to zero. The panel's height moves between zero and the variable that the headless
 * panel measures.
 */
export function AccordionContent({ className, children, ...rest }: ComponentProps<'div'>) {
  const look = useContext(AccordionContext)
  return (
    <HeadlessAccordion.Panel
      className={cn(
        'h-(--accordion-panel-height) overflow-hidden text-on-surface-muted transition-[height] duration-200 ease-standard data-ending-style:h-0 data-starting-style:h-0 motion-reduce:transition-none',
        className,
      )}
      {...rest}
    >
      <div className={accordionVariants(look).content()}>{children}</div>
    </HeadlessAccordion.Panel>
  )
}
