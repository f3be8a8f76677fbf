/*
 * Lays out an input with addons at its sides, a leading icon and a clear button, and lets them
 * know of each other through one context. The group sorts its children by component type, merges
 * its own state and flags with those of the surrounding field, and publishes the result. From that
 * the input inside can pad its text and square its corners, while addons and icons take on the
 * state or dim. Clearing by the button runs the context's onClear, which calls the owner and then
 * puts focus back in the input.
 */
import { XIcon } from 'lucide-react'
import {
  Children,
  type ComponentProps,
  isValidElement,
  type MouseEvent,
  type ReactElement,
  type ReactNode,
  useMemo,
  useRef,
} from 'react'

import { type FieldState, useOptionalField } from '../form/form-field.tsx'
import { Icon, type IconProps } from '../icon.tsx'
import { cn } from '../variants.ts'
import { InputGroupContext, useInputGroup } from './input-group-context.ts'

/**
 * Compares the component itself, so an addon inside a fragment or a wrapper component is not
 * recognised and stays in the content.
 */
function isOneOf(child: ReactNode, component: unknown): child is ReactElement {
  return isValidElement(child) && child.type === component
}

function sortedChildren(children: ReactNode) {
  // toArray drops null and booleans and gives each element a key, so the filtered arrays can be
  // rendered as they are.
  const all = Children.toArray(children)
  const isDressing = (child: ReactNode) =>
    [InputLeadingAddon, InputTrailingAddon, InputLeadingIcon].some((part) => isOneOf(child, part))
  // Only the first addon of each side is kept, and a further one is not rendered, as content
  // leaves out all dressing. A clear button is just detected: it stays in content, where it was
  // placed.
  return {
    leadingAddon: all.find((child) => isOneOf(child, InputLeadingAddon)),
    trailingAddon: all.find((child) => isOneOf(child, InputTrailingAddon)),
    icons: all.filter((child) => isOneOf(child, InputLeadingIcon)),
    content: all.filter((child) => !isDressing(child)),
    hasClearButton: all.some((child) => isOneOf(child, TextFieldClearButton)),
  }
}

export type InputGroupProps = ComponentProps<'div'> & {
  state?: FieldState
  disabled?: boolean
  readOnly?: boolean
  leadingIcon?: ReactElement
  leadingIconClassName?: string
  isClearKeyDisabled?: boolean
  /** Adds a button, and the Escape key, that clear the input. */
  onClear?: () => void
  clearLabel?: string
}

/** Dresses a text field with addons, icons and a clear button. */
export function InputGroup({
  className,
  children,
  state,
  disabled,
  readOnly,
  leadingIcon,
  leadingIconClassName,
  isClearKeyDisabled,
  onClear,
  clearLabel = '',
  ref,
  ...rest
}: InputGroupProps) {
  const field = useOptionalField()
  const box = useRef<HTMLDivElement>(null)
  const parts = sortedChildren(children)
  // A field can switch the flag on but the group cannot switch it off again: disabled={false} in a
  // disabled field stays disabled.
  const isDisabled = Boolean(disabled || field.disabled)
  const isReadOnly = Boolean(readOnly || field.readOnly)
  const isEditable = !isDisabled && !isReadOnly
  const groupState = state ?? field.state
  const isLeadingIconVisible = leadingIcon !== undefined || parts.icons.length > 0
  const isLeadingAddonVisible = parts.leadingAddon !== undefined
  const isTrailingAddonVisible = parts.trailingAddon !== undefined
  // Escape depends on this too, and it is off when the group is disabled or read-only; the padding
  // for the button goes with it.
  const isClearButtonVisible = (onClear !== undefined || parts.hasClearButton) && isEditable
  // Keeps the context object the same between renders, so its readers do not render again for
  // nothing; an onClear written inline is new each time and defeats this.
  const context = useMemo(
    () => ({
      state: groupState,
      disabled: isDisabled,
      readOnly: isReadOnly,
      isLeadingIconVisible,
      isTrailingIconVisible: false,
      isLeadingAddonVisible,
      isTrailingAddonVisible,
      isClearButtonVisible,
      isClearKeyDisabled,
      onClear: () => {
        onClear?.()
        // Pressing the button may move focus onto it; this brings it back so that typing can go
        // on.
        box.current?.querySelector('input')?.focus()
      },
    }),
    [
      groupState,
      isDisabled,
      isReadOnly,
      isLeadingIconVisible,
      isLeadingAddonVisible,
      isTrailingAddonVisible,
      isClearButtonVisible,
      isClearKeyDisabled,
      onClear,
    ],
  )
  return (
    <InputGroupContext value={context}>
      <div
        ref={(element) => {
          box.current = element
          if (typeof ref === 'function') return ref(element)
          if (ref) ref.current = element
        }}
        className={cn(
          'relative inline-flex w-full',
          !isEditable &&
            'after:pointer-events-none after:absolute after:inset-0 after:rounded-field after:border after:border-outline',
          isDisabled && 'cursor-not-allowed',
          className,
        )}
        {...rest}
      >
        {parts.leadingAddon}
        <div className="relative flex w-full min-w-0">
          {parts.content}
          {parts.icons}
          {leadingIcon && (
            <InputLeadingIcon className={leadingIconClassName}>{leadingIcon}</InputLeadingIcon>
          )}
          {onClear && isEditable && <TextFieldClearButton aria-label={clearLabel} />}
        </div>
        {parts.trailingAddon}
      </div>
    </InputGroupContext>
  )
}

const ADDON_BORDERS = { error: 'border-error', alert: 'border-alert', success: 'border-success' }

function AddonBox({ className, ...rest }: ComponentProps<'div'>) {
  const { state, disabled, readOnly } = useInputGroup()
  return (
    <div
      className={cn(
        'flex shrink-0 items-center justify-center overflow-hidden border border-outline-field bg-surface px-2 text-body-2 text-on-surface',
        state && ADDON_BORDERS[state],
        (disabled || readOnly) && 'border-outline bg-wash/8 text-on-surface/40',
        className,
      )}
      {...rest}
    />
  )
}

export function InputLeadingAddon({ className, ...rest }: ComponentProps<'div'>) {
  // The negative margin lays the addon's edge over the field's border, so that two borders look
  // like one.
  return <AddonBox className={cn('-mr-px rounded-l-field', className)} {...rest} />
}

export function InputTrailingAddon({ className, ...rest }: ComponentProps<'div'>) {
  return <AddonBox className={cn('-ml-px rounded-r-field', className)} {...rest} />
}

export type InputIconProps = IconProps & { isCentered?: boolean }

export function InputIcon({ className, intent, isCentered = true, ...rest }: InputIconProps) {
  const { disabled, readOnly } = useInputGroup()
  return (
    <Icon
      intent={intent ?? 'muted'}
      className={cn(
        'pointer-events-none absolute',
        isCentered && 'top-1/2 -translate-y-1/2',
        (disabled || readOnly) && 'opacity-dim-3',
        className,
      )}
      {...rest}
    />
  )
}

export function InputLeadingIcon({ className, ...rest }: InputIconProps) {
  return <InputIcon size="sm" className={cn('left-3', className)} {...rest} />
}

export type TextFieldClearButtonProps = Omit<ComponentProps<'button'>, 'children'> & {
  icon?: ReactNode
}

/**
 * Left out of the Tab order by default, as Escape can clear from within the input.
 */
export function TextFieldClearButton({
  className,
  tabIndex = -1,
  onClick,
  icon,
  ...rest
}: TextFieldClearButtonProps) {
  const { isTrailingIconVisible, onClear } = useInputGroup()
  return (
    <button
      type="button"
      tabIndex={tabIndex}
      className={cn(
        'absolute inset-y-0 flex items-center text-on-surface-muted transition-colors hover:text-on-surface',
        isTrailingIconVisible ? 'right-9 px-3' : 'right-0 pr-3 pl-2',
        className,
      )}
      onClick={(event: MouseEvent<HTMLButtonElement>) => {
        onClick?.(event)
        onClear?.()
      }}
      {...rest}
    >
      <Icon size="sm">{isValidElement(icon) ? icon : <XIcon />}</Icon>
    </button>
  )
}
