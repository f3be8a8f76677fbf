/*
 * Wraps the menu parts of Base UI in the kit's look and in a smaller interface. The root holds the
 * open state, which trigger, panel and rows reach through Base UI's context, so they have to stand
 * inside it. Change callbacks are passed the new value alone, without Base UI's event details.
 * Both panels and the rows draw their classes from shared variants, so a submenu looks like the
 * menu it belongs to.
 */
import { Menu } from '@base-ui/react/menu'
import { CheckIcon, ChevronRightIcon } from 'lucide-react'
import type { ComponentProps, MouseEvent, ReactNode } from 'react'

import { Icon } from '../icon.tsx'
import { slotted } from '../slot.tsx'
import { cn } from '../variants.ts'
import { menuPanelVariants, menuRowVariants } from './menu-look.ts'

export type DropdownMenuProps = {
  /**
   * With `open` given, the caller decides and `onOpenChange` only reports what is wanted. Without
   * it the menu keeps its own state, starting from `defaultOpen`.
   */
  open?: boolean
  defaultOpen?: boolean
  onOpenChange?: (open: boolean) => void
  modal?: boolean
  children?: ReactNode
}

export function DropdownMenu({ onOpenChange, ...rest }: DropdownMenuProps) {
  return <Menu.Root onOpenChange={(open) => onOpenChange?.(open)} {...rest} />
}

export type DropdownMenuTriggerProps = ComponentProps<'button'> & { asChild?: boolean }

export function DropdownMenuTrigger({ asChild, children, ...rest }: DropdownMenuTriggerProps) {
  // `slotted` turns `asChild` and the children into props for the Base UI part. `rest` comes after
  // them, so a prop from the caller wins.
  return <Menu.Trigger {...slotted(asChild, children)} {...rest} />
}

/**
 * Needed around the content of a submenu; `DropdownMenuContent` already contains a portal.
 */
export const DropdownMenuPortal = Menu.Portal

type PlacementProps = Pick<
  ComponentProps<typeof Menu.Positioner>,
  'side' | 'align' | 'sideOffset' | 'alignOffset' | 'collisionPadding'
>

export type DropdownMenuContentProps = ComponentProps<'div'> &
  PlacementProps &
  Pick<ComponentProps<typeof Menu.Popup>, 'finalFocus'>

/**
 * The props split in two: placement goes to the positioner, while `className` and the rest go to
 * the popup, the panel one sees. By default the panel opens 4 pixels below the trigger and keeps 8
 * pixels away from the edges.
 */
export function DropdownMenuContent({
  side = 'bottom',
  align = 'start',
  sideOffset = 4,
  alignOffset,
  collisionPadding = 8,
  className,
  ...rest
}: DropdownMenuContentProps) {
  return (
    <Menu.Portal>
      <Menu.Positioner
        side={side}
        align={align}
        sideOffset={sideOffset}
        alignOffset={alignOffset}
        collisionPadding={collisionPadding}
        className="z-dropdown"
      >
        <Menu.Popup data-popover="" className={menuPanelVariants({ className })} {...rest} />
      </Menu.Positioner>
    </Menu.Portal>
  )
}

type RowEvent = MouseEvent<HTMLElement> & { preventBaseUIHandler?: () => void }

/** Runs the row's action; one that prevents the default leaves the menu open. */
function selecting(onSelect: ((event: MouseEvent<HTMLElement>) => void) | undefined) {
  return (event: RowEvent) => {
    // The caller's function has to run first, since it is what may prevent the default. Only then
    // can the next line tell whether to skip Base UI's own click handling, which closes the menu.
    onSelect?.(event)
    if (event.nativeEvent.defaultPrevented) event.preventBaseUIHandler?.()
  }
}

/**
 * The `onSelect` of a plain `div` is about selected text, so it is taken out to free the name for
 * choosing a row.
 */
export type DropdownMenuItemProps = Omit<ComponentProps<'div'>, 'onSelect'> & {
  disabled?: boolean
  inset?: boolean
  onSelect?: (event: MouseEvent<HTMLElement>) => void
  asChild?: boolean
}

export function DropdownMenuItem({
  inset,
  onSelect,
  asChild,
  className,
  children,
  ...rest
}: DropdownMenuItemProps) {
  // `rest` is spread last, so an `onClick` from the caller replaces the one set here, and
  // `onSelect` is then not called.
  return (
    <Menu.Item
      onClick={selecting(onSelect)}
      className={menuRowVariants({ inset, className: cn('cursor-pointer', className) })}
      {...slotted(asChild, children)}
      {...rest}
    />
  )
}

export type DropdownMenuLabelProps = ComponentProps<'div'> & { inset?: boolean }

/**
 * A plain element and not Base UI's group label, which would have to stand in a group.
 */
export function DropdownMenuLabel({ inset, className, ...rest }: DropdownMenuLabelProps) {
  return (
    <div
      className={cn(
        'px-2.5 pt-2 pb-1 text-caption text-on-surface-muted',
        inset && 'pl-8',
        className,
      )}
      {...rest}
    />
  )
}

export type DropdownMenuRadioGroupProps = Omit<ComponentProps<'div'>, 'onChange'> & {
  value?: string
  onValueChange?: (value: string) => void
}

export function DropdownMenuRadioGroup({ onValueChange, ...rest }: DropdownMenuRadioGroupProps) {
  // Base UI does not fix the type of the value; the items below accept only strings, so a string
  // is what arrives here.
  return <Menu.RadioGroup onValueChange={(value) => onValueChange?.(value)} {...rest} />
}

export type DropdownMenuRadioItemProps = ComponentProps<'div'> & {
  value: string
  disabled?: boolean
  /** Beside another one, whose tick would stand between the two. */
  isHalfRow?: boolean
}

/**
 * A full row also has a tick, so this background is an addition for the dark theme.
 */
const CHOSEN_ROW = 'dark:data-checked:bg-neutral-container-hovered'
/**
 * A half row has no tick, so colour alone marks the chosen one, in both themes. The `!` makes it
 * win over the row's other colours.
 */
const CHOSEN_HALF = 'data-checked:bg-main-container! data-checked:text-on-main-container!'

export function DropdownMenuRadioItem({
  isHalfRow = false,
  className,
  children,
  ...rest
}: DropdownMenuRadioItemProps) {
  // Base UI leaves a menu open after a radio item is clicked; `closeOnClick` makes a choice end
  // it, as with an ordinary item.
  return (
    <Menu.RadioItem
      closeOnClick
      className={menuRowVariants({
        className: cn(isHalfRow ? CHOSEN_HALF : CHOSEN_ROW, className),
      })}
      {...rest}
    >
      <span className="flex min-w-0 flex-1 items-center gap-2">{children}</span>
      {!isHalfRow && (
        <Menu.RadioItemIndicator className="text-main-variant">
          <Icon size="sm">
            <CheckIcon />
          </Icon>
        </Menu.RadioItemIndicator>
      )}
    </Menu.RadioItem>
  )
}

export type DropdownMenuCheckItemProps = ComponentProps<'div'> & {
  checked?: boolean
  onCheckedChange?: (checked: boolean) => void
  disabled?: boolean
}

export function DropdownMenuCheckItem({
  onCheckedChange,
  className,
  children,
  ...rest
}: DropdownMenuCheckItemProps) {
  // Without `closeOnClick`, the menu stays open here, so several rows can be ticked in one go.
  return (
    <Menu.CheckboxItem
      onCheckedChange={(checked) => onCheckedChange?.(checked)}
      className={menuRowVariants({ className })}
      {...rest}
    >
      <span className="flex min-w-0 flex-1 items-center gap-2">{children}</span>
      <Menu.CheckboxItemIndicator className="text-main">
        <Icon size="sm">
          <CheckIcon />
        </Icon>
      </Menu.CheckboxItemIndicator>
    </Menu.CheckboxItem>
  )
}

export function DropdownMenuSeparator({ className, ...rest }: ComponentProps<'div'>) {
  return <Menu.Separator className={cn('-mx-1 my-1 h-px bg-outline', className)} {...rest} />
}

/**
 * Goes inside a menu's content and has an open state of its own, separate from that of the menu
 * around it.
 */
export function DropdownMenuSub({ onOpenChange, ...rest }: Omit<DropdownMenuProps, 'modal'>) {
  return <Menu.SubmenuRoot onOpenChange={(open) => onOpenChange?.(open)} {...rest} />
}

export type DropdownMenuSubTriggerProps = ComponentProps<'div'> & {
  inset?: boolean
  disabled?: boolean
}

export function DropdownMenuSubTrigger({
  inset,
  className,
  children,
  ...rest
}: DropdownMenuSubTriggerProps) {
  // `data-popup-open` keeps the row highlighted while its submenu is open, even when the pointer
  // has moved on into the submenu.
  return (
    <Menu.SubmenuTrigger
      className={menuRowVariants({
        inset,
        className: cn('data-popup-open:bg-panel-hovered', className),
      })}
      {...rest}
    >
      {children}
      <ChevronRightIcon aria-hidden className="ml-auto text-on-surface-muted" />
    </Menu.SubmenuTrigger>
  )
}

/** Stands in a `DropdownMenuPortal`, which lifts it above its menu. */
export function DropdownMenuSubContent({
  side = 'right',
  align = 'start',
  sideOffset = 4,
  alignOffset = -5,
  collisionPadding = 8,
  className,
  ...rest
}: DropdownMenuContentProps) {
  // With `align` at `start`, the offset of -5 lifts the panel 5 pixels above the top of its row.
  // The starting styles depend on the side the panel really takes: on the right it slides in from
  // the left, and the other way round, so it comes out of its parent even when a lack of room has
  // flipped it.
  return (
    <Menu.Positioner
      side={side}
      align={align}
      sideOffset={sideOffset}
      alignOffset={alignOffset}
      collisionPadding={collisionPadding}
      className="z-dropdown"
    >
      <Menu.Popup
        data-popover=""
        className={menuPanelVariants({
          className: cn(
            'data-starting-style:data-[side=left]:translate-x-2 data-starting-style:data-[side=right]:-translate-x-2',
            className,
          ),
        })}
        {...rest}
      />
    </Menu.Positioner>
  )
}
