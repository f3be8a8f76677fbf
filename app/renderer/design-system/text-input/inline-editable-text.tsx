/*
 * Renders one input that reads as plain text until a click, Enter or Space opens it for editing.
 * While closed it shows `value` or, without one, the last committed text; opening copies that into
 * a draft and remembers it as the text to go back to. Typing changes the draft and is reported at
 * once. Enter or leaving the input commits the draft, and Escape sends the old text out through
 * the same change handlers before it closes, so an owner following every keystroke is set back
 * too.
 */
import { PencilIcon } from 'lucide-react'
import {
  type ChangeEvent,
  type ComponentProps,
  type KeyboardEvent,
  type ReactElement,
  type Ref,
  useEffect,
  useRef,
  useState,
} from 'react'

import type { FieldState } from '../form/form-field.tsx'
import { Icon } from '../icon.tsx'
import { Slot } from '../slot.tsx'
import { cn } from '../variants.ts'
import {
  isClearKey,
  useControlFlags,
  useFieldAttributes,
  useInputGroup,
} from './input-group-context.ts'
import { inlineEditVariants, STATE_ROLES } from './text-field-variants.ts'
import { trailingMarksOf } from './text-field.tsx'

export type InlineEditableTextProps = Omit<ComponentProps<'input'>, 'value' | 'defaultValue'> & {
  value?: string
  defaultValue?: string
  state?: FieldState
  shape?: 'default' | 'pill'
  asChild?: boolean
  onValueChange?: (text: string) => void
  onEditStart?: () => void
  /**
   * isChanged compares with the text from the start of this edit, so typing a letter and deleting
   * it again gives false.
   */
  onEditEnd?: (text: string, isChanged: boolean) => void
  onEditCancel?: () => void
  showEditIcon?: boolean
  editIcon?: ReactElement
  /** As wide as its text, from 100 px up to the room there is. */
  dynamicScaling?: boolean
  boldSpan?: boolean
  /** How much of that room it may take, in percent. */
  maxWidthPercentage?: number
}

/** A text that turns into an input when it is clicked. */
export function InlineEditableText({
  className,
  state,
  shape = 'default',
  disabled,
  readOnly,
  asChild = false,
  onValueChange,
  onChange,
  onKeyDown,
  onClick,
  onBlur,
  onEditStart,
  onEditEnd,
  onEditCancel,
  placeholder = 'Click to edit',
  showEditIcon = true,
  editIcon = <PencilIcon />,
  value,
  defaultValue,
  dynamicScaling = false,
  boldSpan = false,
  maxWidthPercentage,
  ref,
  ...rest
}: InlineEditableTextProps) {
  const group = useInputGroup()
  const fieldAttributes = useFieldAttributes()
  const flags = useControlFlags({ state, disabled, readOnly })
  const input = useRef<HTMLInputElement>(null)
  const [isEditing, setEditing] = useState(false)
  // Read on the first render alone: with both props given, defaultValue seeds this while value is
  // what shows.
  const [committed, setCommitted] = useState(defaultValue ?? value ?? '')
  const [draft, setDraft] = useState(committed)
  // The owner may follow every keystroke, so only this remembers what Escape goes back to.
  const [textAtStart, setTextAtStart] = useState(committed)
  const shown = value ?? committed
  // These are the merged flags, not the input's readOnly attribute, which is also set whenever
  // editing is closed.
  const isEditable = !flags.disabled && !flags.readOnly
  const isIconVisible = showEditIcon && !isEditing && isEditable

  useEffect(() => {
    if (isEditing) input.current?.focus()
  }, [isEditing])

  function startEditing(): void {
    // A click inside the open input also ends up here; without this check it would reset the draft
    // and the text that Escape returns to.
    if (isEditing || !isEditable) return
    setEditing(true)
    setDraft(shown)
    setTextAtStart(shown)
    onEditStart?.()
  }

  function commit(): void {
    setEditing(false)
    setCommitted(draft)
    onEditEnd?.(draft, draft !== textAtStart)
  }

  function cancel(): void {
    // Skipped when the draft equals the start text, so the owner gets no change event then. After
    // Draft became Draft two, the owner hears Draft once more.
    if (input.current && draft !== textAtStart) retype(input.current, textAtStart)
    setEditing(false)
    setDraft(textAtStart)
    onEditCancel?.()
  }

  function handleKeyDown(event: KeyboardEvent<HTMLInputElement>): void {
    onKeyDown?.(event)
    if (isEditing && (event.key === 'Enter' || event.key === 'Escape')) {
      event.preventDefault()
      // Keeps the key from a dialog or other listener further up, for which Escape might mean
      // closing.
      event.stopPropagation()
      if (event.key === 'Enter') commit()
      else cancel()
    } else if (!isEditing && (event.key === 'Enter' || event.key === ' ')) {
      event.preventDefault()
      startEditing()
    }
    if (isClearKey(event.key, group)) group.onClear?.()
  }

  const Control = asChild ? Slot : 'input'
  return (
    <span
      className={cn('relative max-w-full min-w-0', dynamicScaling ? 'inline-flex' : 'flex w-full')}
      style={{ maxWidth: maxWidthPercentage && `${maxWidthPercentage}%` }}
    >
      <Control
        {...fieldAttributes}
        tabIndex={isEditing || !isEditable ? -1 : 0}
        disabled={flags.disabled}
        {...(rest as object)}
        ref={(element: HTMLInputElement | null) => {
          input.current = element
          return assign(ref, element)
        }}
        readOnly={!isEditing || flags.readOnly}
        value={isEditing ? draft : shown}
        placeholder={placeholder}
        className={inlineEditVariants({
          asChild,
          shape,
          state: flags.state ?? 'none',
          isLeadingIconVisible: group.isLeadingIconVisible ?? false,
          isLeadingAddonVisible: group.isLeadingAddonVisible ?? false,
          isTrailingAddonVisible: group.isTrailingAddonVisible ?? false,
          trailingMarks: isIconVisible ? 1 : trailingMarksOf(group),
          isEditing,
          disabled: flags.disabled,
          readOnly: flags.readOnly,
          boldSpan: boldSpan && !isEditing,
          dynamicScaling,
          className: cn(STATE_ROLES[flags.state ?? 'none'], className),
        })}
        onClick={(event) => {
          onClick?.(event as never)
          startEditing()
        }}
        onChange={(event: ChangeEvent<HTMLInputElement>) => {
          if (isEditing) setDraft(event.target.value)
          else setCommitted(event.target.value)
          onChange?.(event)
          onValueChange?.(event.target.value)
        }}
        onKeyDown={handleKeyDown}
        onBlur={(event) => {
          onBlur?.(event as never)
          // Enter and Escape have already ended the edit, so a later blur finds isEditing false
          // and does not report a second end.
          if (isEditing) commit()
        }}
      />
      {isIconVisible && (
        <Icon
          size="sm"
          intent="muted"
          className="pointer-events-none absolute top-1/2 right-4 -translate-y-1/2"
        >
          {editIcon}
        </Icon>
      )}
    </span>
  )
}

function assign<Element>(ref: Ref<Element> | undefined, element: Element | null) {
  // Returns the callback's result, since React accepts a cleanup function from a ref callback.
  if (typeof ref === 'function') return ref(element)
  if (ref) ref.current = element
}

/** Puts a text into the input as if it had been typed, so that everyone who follows it hears of it. */
function retype(input: HTMLInputElement, text: string): void {
  const prototype = Object.getPrototypeOf(input) as object
  // React puts its own value setter on the element to track what it last saw. Going through the
  // prototype's setter leaves that record old, so the input event counts as a real change and
  // reaches onChange.
  Object.getOwnPropertyDescriptor(prototype, 'value')?.set?.call(input, text)
  input.dispatchEvent(new Event('input', { bubbles: true }))
}
