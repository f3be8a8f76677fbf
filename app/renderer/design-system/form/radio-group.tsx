/*
 * Builds a radio group on the Base UI one and ties it to the form field around it. RadioGroup
 * passes name, label, description and flags from the field to the headless group, and shares
 * intent and disabled with its items through a context. RadioGroupItem combines that context with
 * the field and its own props, and RadioControl draws the circle. Base UI moves the choice by
 * arrow key; the group only holds back the moves that orientation or loop forbid.
 */
import { Radio } from '@base-ui/react/radio'
import { RadioGroup as HeadlessRadioGroup } from '@base-ui/react/radio-group'
import { type ComponentProps, createContext, type KeyboardEvent, useContext, useMemo } from 'react'

import { cn } from '../variants.ts'
import { type ChoiceIntent, choiceRoleOf } from './choice-roles.ts'
import { type FieldState, useOptionalField } from './form-field.tsx'

/**
 * Success, alert and error are kept for the field's state.
 */
export type RadioIntent = Exclude<ChoiceIntent, 'success' | 'alert' | 'error'>

/**
 * What an item reads when it stands outside a RadioGroup.
 */
const RadioGroupContext = createContext<{ intent: RadioIntent; disabled: boolean }>({
  intent: 'main',
  disabled: false,
})

/**
 * The step along the items for each arrow key; an arrow missing from an orientation's row belongs
 * to the other axis and must not move the choice.
 */
const KEYS = {
  vertical: { ArrowUp: -1, ArrowDown: 1 },
  horizontal: { ArrowLeft: -1, ArrowRight: 1 },
} as const

export type RadioGroupProps = Omit<ComponentProps<'div'>, 'defaultValue' | 'onChange' | 'value'> & {
  value?: string
  defaultValue?: string
  onValueChange?: (value: string) => void
  orientation?: 'vertical' | 'horizontal'
  /** Arrow keys go on from the last item to the first and back. */
  loop?: boolean
  intent?: RadioIntent
  disabled?: boolean
  required?: boolean
}

export function RadioGroup({
  orientation = 'vertical',
  loop = true,
  intent = 'main',
  disabled = false,
  required = false,
  onValueChange,
  onKeyDown,
  className,
  ...rest
}: RadioGroupProps) {
  const field = useOptionalField()
  const isDisabled = disabled || field.disabled === true
  // Keeps the same object between renders, so items do not re-render through the context while
  // intent and disabled stay as they are.
  const group = useMemo(() => ({ intent, disabled: isDisabled }), [intent, isDisabled])

  // Never moves the choice itself. It works out where Base UI would go and calls
  // preventBaseUIHandler to stop that; when it does not, Base UI's own handler goes on as usual.
  function keepWithinGroup(
    event: KeyboardEvent<HTMLDivElement> & { preventBaseUIHandler?: () => void },
  ): void {
    // The caller's handler runs first and for every key, also for those that are then held back.
    onKeyDown?.(event)
    if (!event.key.startsWith('Arrow')) return
    const step = (KEYS[orientation] as Record<string, number>)[event.key]
    // Disabled radios are left out, so the last enabled one counts as the end even if a disabled
    // one follows it.
    const radios = [...event.currentTarget.querySelectorAll('[role=radio]:not([data-disabled])')]
    // Of two radios with the second focused, ArrowDown gives 1 + 1 = 2, which is past the end;
    // ArrowUp on the first gives -1. For an arrow of the other axis the zero only keeps the sum a
    // number, since the missing step alone decides below.
    const next = radios.indexOf(event.target as Element) + (step ?? 0)
    const isBeyondEnd = next < 0 || next >= radios.length
    if (step === undefined || (isBeyondEnd && !loop)) event.preventBaseUIHandler?.()
  }

  return (
    <RadioGroupContext value={group}>
      <HeadlessRadioGroup
        name={field.name}
        disabled={isDisabled}
        required={required || field.isRequired === true}
        aria-orientation={orientation}
        aria-labelledby={field.labelId}
        aria-describedby={field.description}
        aria-invalid={field.isInvalid}
        onValueChange={(value) => onValueChange?.(value as string)}
        onKeyDown={keepWithinGroup}
        className={cn('flex', orientation === 'vertical' ? 'flex-col gap-2' : 'gap-4', className)}
        {...rest}
      />
    </RadioGroupContext>
  )
}

export type RadioGroupItemProps = Omit<ComponentProps<'span'>, 'value' | 'children'> & {
  value: string
  disabled?: boolean
}

export function RadioGroupItem({ id, disabled = false, ...rest }: RadioGroupItemProps) {
  const field = useOptionalField()
  const group = useContext(RadioGroupContext)
  // An item is disabled if it, its group or its field is; it cannot opt out of a disabled group.
  return (
    <RadioControl
      id={id ?? field.id}
      disabled={disabled || group.disabled || field.disabled}
      intent={group.intent}
      state={field.state}
      {...rest}
    />
  )
}

type RadioControlProps = RadioGroupItemProps & { intent: RadioIntent; state?: FieldState }

/** The circle of a radio; its field's state takes the place of its intent. */
function RadioControl({ intent, state, className, ...rest }: RadioControlProps) {
  // Only the main intent without a state gets the muted border at rest; the others get the field
  // outline. Once checked, the border takes the role colour in both cases.
  const isPlainMain = intent === 'main' && !state
  return (
    <Radio.Root
      className={cn(
        choiceRoleOf(intent, state),
        'focus-ring grid size-[18px] shrink-0 place-items-center rounded-full border-[1.5px] bg-surface transition-[border-color,box-shadow] duration-150 data-checked:border-role dark:bg-white/5',
        isPlainMain ? 'border-on-surface-muted/70' : 'border-outline-field',
        'not-data-disabled:hover:ring-4 not-data-disabled:hover:ring-role-container',
        'data-disabled:cursor-not-allowed data-disabled:border-outline/56',
        className,
      )}
      {...rest}
    >
      <RadioIndicator />
    </Radio.Root>
  )
}

/**
 * Kept mounted while unchecked, as the dot is scaled to zero then and could not grow or shrink
 * with a transition if it left the page.
 */
function RadioIndicator() {
  return (
    <Radio.Indicator
      keepMounted
      className="size-[60%] rounded-full bg-role transition-transform duration-150 ease-standard data-unchecked:scale-0 [[data-disabled]>&]:opacity-dim-3"
    />
  )
}
