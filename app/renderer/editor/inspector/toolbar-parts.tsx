/*
 * Supplies the small parts of a settings bar: buttons, a label, a divider and a button that opens
 * a popover. The toggle and the popover button are both built on the plain toolbar button, so a
 * change to its classes or to how it passes props on reaches them too.
 */
import type { ReactNode } from 'react'

import {
  Button,
  type ButtonProps,
  cn,
  Popover,
  PopoverContent,
  PopoverPortal,
  PopoverTrigger,
} from '../../design-system/index.ts'

/** The quiet button of the settings bar, for an icon, a text or both. */
export function ToolbarButton({ className, ...rest }: ButtonProps) {
  // `className` is taken out and joined to the default classes, while the other props are spread
  // last, so a caller's `variant` or `size` replaces the one given here.
  return (
    <Button
      variant="ghost"
      intent="neutral"
      size="sm"
      className={cn(
        'h-7 min-w-7 cursor-pointer rounded-large px-1.5 text-caption font-medium text-on-surface',
        'data-popup-open:bg-main-container data-popup-open:text-on-main-container',
        className,
      )}
      {...rest}
    />
  )
}

type ToolbarToggleButtonProps = ButtonProps & { isSelected?: boolean }

/**
 * The pressed state is set before the spread, so a caller that passes `aria-pressed` or
 * `data-state` itself overrides it.
 */
export function ToolbarToggleButton(props: ToolbarToggleButtonProps) {
  const { isSelected = false, className, ...rest } = props
  return (
    <ToolbarButton
      aria-pressed={isSelected}
      data-state={isSelected ? 'on' : 'off'}
      className={cn(isSelected && 'bg-main-container! text-on-main-container', className)}
      {...rest}
    />
  )
}

export function ToolbarLabel({ text }: { text: string }) {
  return <span className="px-0.5 text-caption font-medium whitespace-nowrap">{text}</span>
}

export function ToolbarDivider() {
  return <span aria-hidden className="mx-0.5 h-4 w-px shrink-0 bg-outline" />
}

type SettingsPopoverButtonProps = { label: string; icon: ReactNode; children: ReactNode }

/**
 * The popover gets no `open` prop and so looks after its own state. With `asChild` the trigger
 * gives its handlers to the toolbar button, which must go on passing props it does not know. The
 * label names both the button and the panel.
 */
export function SettingsPopoverButton({ label, icon, children }: SettingsPopoverButtonProps) {
  return (
    <Popover>
      <PopoverTrigger asChild>
        <ToolbarButton aria-label={label} title={label}>
          {icon}
        </ToolbarButton>
      </PopoverTrigger>
      <PopoverPortal>
        <PopoverContent
          aria-label={label}
          collisionPadding={8}
          className="flex w-67.5 flex-col gap-3 p-3"
        >
          {children}
        </PopoverContent>
      </PopoverPortal>
    </Popover>
  )
}
