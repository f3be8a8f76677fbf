/*
 * Renders a styled input, or in its place a child element, that takes its look and flags from the
 * caller, the group and the field around it. Each change first updates the length kept here and
 * then goes to the caller's handlers. Escape goes to the caller first and clears through the group
 * if that offers it. The length and padding helpers also serve the other text controls.
 */
import { type ChangeEvent, type ComponentProps, type KeyboardEvent, useState } from 'react'

import type { FieldState } from '../form/form-field.tsx'
import { Slot } from '../slot.tsx'
import { cn } from '../variants.ts'
import { CharacterCounter } from './character-counter.tsx'
import {
  isClearKey,
  useControlFlags,
  useFieldAttributes,
  useInputGroup,
} from './input-group-context.ts'
import { STATE_ROLES, textFieldVariants } from './text-field-variants.ts'

export type TextFieldProps = ComponentProps<'input'> & {
  state?: FieldState
  shape?: 'default' | 'full'
  inputSize?: 'md' | 'sm'
  asChild?: boolean
  onValueChange?: (text: string) => void
  /** Shows how much of this length the text has used. */
  counterMax?: number
}

export function TextField({
  className,
  state,
  shape = 'default',
  inputSize = 'md',
  disabled,
  readOnly,
  asChild = false,
  onValueChange,
  onChange,
  onKeyDown,
  counterMax,
  ...rest
}: TextFieldProps) {
  const group = useInputGroup()
  const fieldAttributes = useFieldAttributes()
  const flags = useControlFlags({ state, disabled, readOnly })
  const { length, remember } = useTextLength(rest)
  // With asChild the text belongs to the child, so its length is not known here and the child's
  // owner has to draw the counter, as Textarea does.
  const hasCounter = counterMax !== undefined && !asChild
  const Control = asChild ? Slot : 'input'
  // The rest props come last, so an id, name or required given by the caller replaces the field's.
  const control = (
    <Control
      {...fieldAttributes}
      disabled={flags.disabled}
      readOnly={flags.readOnly}
      className={textFieldVariants({
        asChild,
        inputSize,
        shape,
        state: flags.state ?? 'none',
        disabled: flags.disabled,
        readOnly: flags.readOnly,
        isLeadingIconVisible: group.isLeadingIconVisible ?? false,
        isLeadingAddonVisible: group.isLeadingAddonVisible ?? false,
        isTrailingAddonVisible: group.isTrailingAddonVisible ?? false,
        trailingMarks: trailingMarksOf(group),
        className: cn(STATE_ROLES[flags.state ?? 'none'], hasCounter && 'pr-16', className),
      })}
      onChange={(event: ChangeEvent<HTMLInputElement>) => {
        remember(event.target.value)
        onChange?.(event)
        onValueChange?.(event.target.value)
      }}
      onKeyDown={(event: KeyboardEvent<HTMLInputElement>) => {
        onKeyDown?.(event)
        if (!isClearKey(event.key, group)) return
        // The key has done its work here; a dialog around the field stays open.
        event.stopPropagation()
        group.onClear?.()
      }}
      {...(rest as object)}
    />
  )
  if (!hasCounter) return control
  return (
    <div className="relative w-full">
      {control}
      <CharacterCounter
        value={length}
        max={counterMax}
        className="pointer-events-none absolute top-1/2 right-3 -translate-y-1/2"
      />
    </div>
  )
}

type TextSource = {
  value?: string | number | readonly string[]
  defaultValue?: string | number | readonly string[]
}

/** The length of a text that its owner may hold: without `value` the last typed text counts. */
export function useTextLength({ value, defaultValue }: TextSource) {
  // Used while no value is given: defaultValue 'abc' starts it at 3, and remember keeps it up to
  // date. Length counts UTF-16 units, so one emoji can count as 2.
  const [ownLength, setOwnLength] = useState(() => String(defaultValue ?? '').length)
  return {
    length: value === undefined ? ownLength : String(value).length,
    remember: (text: string) => {
      if (value === undefined) setOwnLength(text.length)
    },
  }
}

/**
 * Counts the marks at the right end, which choose the text's right padding: an icon and a clear
 * button give 2, either alone 1.
 */
export function trailingMarksOf(group: {
  isTrailingIconVisible?: boolean
  isClearButtonVisible?: boolean
}): 0 | 1 | 2 {
  if (group.isTrailingIconVisible && group.isClearButtonVisible) return 2
  return group.isTrailingIconVisible || group.isClearButtonVisible ? 1 : 0
}
