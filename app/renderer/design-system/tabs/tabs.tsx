/*
 * Dresses Base UI's tabs in the design system's looks and shares one set of choices among the
 * parts. The root puts variant, intent, shape, size, orientation and mounting rules into a
 * context, and the list, triggers and panels read them from there, so these parts must be rendered
 * inside it. Selection itself stays in the headless root, which links a trigger to its panel by
 * their equal value strings. The unstyled variant drops the looks of list, trigger and panel but
 * keeps their behaviour.
 */
import { Tabs as HeadlessTabs } from '@base-ui/react/tabs'
import { type ComponentProps, createContext, type FocusEvent, useContext, useMemo } from 'react'

import { slotted } from '../slot.tsx'
import { cn, tv, type VariantProps } from '../variants.ts'

/**
 * Takes the same intent names as the trigger variants, since the root's intent is passed to both;
 * a new intent needs an entry in each table.
 */
const tabsListVariants = tv({
  base: 'scrollbar-hidden inline-flex w-fit max-w-full items-center gap-1.5 overflow-x-auto p-1 font-medium',
  variants: {
    intent: {
      main: 'bg-neutral-container text-on-neutral-container',
      basic: 'bg-surface text-on-surface',
      surface: 'bg-neutral-container text-on-surface',
      neutral: 'bg-neutral-container text-on-neutral-container',
      segmented: 'border border-outline bg-transparent',
      'main-gradient': 'border border-outline bg-transparent',
      'secondary-gradient': 'border border-outline bg-transparent',
      'terciary-gradient': 'border border-outline bg-transparent',
      'agent-gradient': 'border border-outline bg-transparent',
    },
    shape: { rounded: 'rounded-large', pill: 'rounded-full' },
    orientation: { horizontal: 'flex-row', vertical: 'h-fit flex-col overflow-x-visible' },
  },
})

/**
 * Most intents colour the active tab alone through data-active. The neutral, secondary and agent
 * looks paint all their tabs and instead dim those that are neither active nor hovered.
 */
const tabsTriggerVariants = tv({
  base: 'focus-ring inline-flex h-full w-full flex-1 items-center justify-center gap-1.5 font-semibold whitespace-nowrap transition-[background-color,color,opacity] duration-150 data-disabled:pointer-events-none data-disabled:opacity-50',
  variants: {
    intent: {
      main: 'not-data-active:hover:bg-neutral-container-hovered data-active:bg-main data-active:text-on-main',
      basic:
        'not-data-active:hover:bg-surface-hovered data-active:bg-basic data-active:text-on-basic',
      surface:
        'not-data-active:hover:bg-surface-hovered data-active:bg-surface data-active:text-on-surface data-active:shadow-small',
      neutral:
        'bg-neutral-container text-on-neutral-container not-data-active:not-hover:opacity-dim-3 focus-visible:opacity-dim-1',
      segmented:
        'text-on-surface-muted hover:text-on-surface data-active:bg-neutral-container-hovered data-active:text-on-surface',
      'main-gradient':
        'bg-main-gradient text-on-gradient not-data-active:hover:bg-neutral-container-hovered not-data-active:hover:bg-none not-data-active:hover:text-on-surface data-active:hover:opacity-dim-1',
      'secondary-gradient':
        'bg-secondary-gradient text-on-gradient not-data-active:not-hover:opacity-dim-3 not-data-active:hover:opacity-70',
      'agent-gradient':
        'bg-agent-gradient text-on-gradient not-data-active:not-hover:opacity-dim-3 not-data-active:hover:opacity-70',
      'terciary-gradient':
        'bg-terciary-gradient text-on-gradient hover:bg-neutral-container-hovered hover:bg-none hover:text-on-surface',
    },
    shape: { rounded: 'rounded-medium', pill: 'rounded-full' },
    size: {
      sm: 'px-2 py-1 text-body-2 [&_svg]:size-4',
      md: 'px-2.5 py-1.5 text-body-1 [&_svg]:size-5',
    },
  },
})

type TabsLook = {
  variant: 'default' | 'unstyled'
  intent: NonNullable<VariantProps<typeof tabsTriggerVariants>['intent']>
  shape: 'rounded' | 'pill'
  size: 'sm' | 'md'
  orientation: 'horizontal' | 'vertical'
  forceMount: boolean
  activationMode: 'automatic' | 'manual'
}

const TabsContext = createContext<TabsLook | undefined>(undefined)

export function useTabs(): TabsLook {
  const context = useContext(TabsContext)
  // Stops a part used outside the root with a clear message, before it reads choices that do not
  // exist.
  if (!context) throw new Error('useTabs must be used within a Tabs provider')
  return context
}

export type TabsProps = Omit<ComponentProps<'div'>, 'defaultValue' | 'onChange'> &
  Partial<TabsLook> & {
    /**
     * Passing value leaves the selection to the caller; with defaultValue the headless root keeps
     * it. Both reach that root through the rest props.
     */
    value?: string
    defaultValue?: string
    onValueChange?: (value: string) => void
    asChild?: boolean
  }

/**
 * Orientation describes the list, so the root's own layout runs across it: horizontal tabs stack
 * above their panel in a column, vertical ones stand beside it in a row.
 */
export function Tabs({
  intent = 'main',
  size = 'md',
  variant = 'default',
  shape = 'rounded',
  asChild = false,
  forceMount = false,
  orientation = 'horizontal',
  activationMode = 'automatic',
  onValueChange,
  className,
  children,
  ...rest
}: TabsProps) {
  // Memoised so that a new render with the same choices, such as after a selection change in the
  // caller, does not update every reader of the context.
  const look = useMemo(
    () => ({ variant, intent, shape, size, orientation, forceMount, activationMode }),
    [variant, intent, shape, size, orientation, forceMount, activationMode],
  )
  return (
    <TabsContext value={look}>
      <HeadlessTabs.Root
        orientation={orientation}
        onValueChange={(value) => onValueChange?.(value as string)}
        className={cn(
          'flex gap-2',
          orientation === 'horizontal' ? 'flex-col' : 'flex-row',
          className,
        )}
        {...slotted(asChild, children)}
        {...rest}
      />
    </TabsContext>
  )
}

export type TabsListProps = ComponentProps<'div'> & {
  asChild?: boolean
  /** Arrow keys go on from the last tab to the first and back. */
  loop?: boolean
}

export function TabsList({
  asChild = false,
  loop = false,
  className,
  children,
  ...rest
}: TabsListProps) {
  // Automatic activation selects a tab as soon as arrow keys focus it. In manual mode the arrows
  // move focus alone, and Enter or Space selects, which suits panels that are costly to show.
  const { variant, intent, shape, orientation, activationMode } = useTabs()
  return (
    <HeadlessTabs.List
      activateOnFocus={activationMode === 'automatic'}
      loopFocus={loop}
      className={
        variant === 'unstyled'
          ? className
          : tabsListVariants({ intent, shape, orientation, className })
      }
      {...slotted(asChild, children)}
      {...rest}
    />
  )
}

/**
 * The list scrolls sideways with its scrollbar hidden, so a tab reached by keyboard could lie out
 * of sight. The nearest setting scrolls no further than needed and does nothing for a tab already
 * in full view.
 */
function scrollIntoView(event: FocusEvent<HTMLElement>): void {
  event.currentTarget.scrollIntoView({ behavior: 'smooth', block: 'nearest', inline: 'nearest' })
}

export type TabsTriggerProps = Omit<ComponentProps<'button'>, 'value'> & {
  /**
   * Has to equal the value of the panel it opens, and be unique among the triggers of one root.
   */
  value: string
  asChild?: boolean
  /**
   * Overrides the root's intent for this one tab; the list keeps the root's.
   */
  intent?: TabsLook['intent']
}

export function TabsTrigger({
  asChild = false,
  disabled = false,
  intent,
  className,
  children,
  ...rest
}: TabsTriggerProps) {
  const tabs = useTabs()
  const { shape, size } = tabs
  // The rest props are spread last, so an onFocus given by the caller takes the place of the
  // scrolling.
  return (
    <HeadlessTabs.Tab
      disabled={disabled}
      onFocus={scrollIntoView}
      className={
        tabs.variant === 'unstyled'
          ? className
          : tabsTriggerVariants({ intent: intent ?? tabs.intent, shape, size, className })
      }
      {...slotted(asChild, children)}
      {...rest}
    />
  )
}

export type TabsContentProps = ComponentProps<'div'> & {
  /**
   * Reaches the headless panel through the rest props and decides which trigger shows it.
   */
  value: string
  asChild?: boolean
  /** Keeps the panel's state while another tab shows. */
  forceMount?: boolean
}

export function TabsContent({
  asChild = false,
  forceMount = false,
  className,
  children,
  ...rest
}: TabsContentProps) {
  const tabs = useTabs()
  // Either switch is enough: the root's forceMount keeps all panels mounted, the panel's own keeps
  // just this one. With both off, a panel leaves the page when another tab is chosen, and its
  // local state goes with it.
  return (
    <HeadlessTabs.Panel
      keepMounted={tabs.forceMount || forceMount}
      className={tabs.variant === 'unstyled' ? className : cn('flex-1 outline-none', className)}
      {...slotted(asChild, children)}
      {...rest}
    />
  )
}
