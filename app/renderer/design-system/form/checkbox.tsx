/*
 * Draws a checkbox on the Base UI one and connects it to its surroundings. CheckboxControl is the
 * bare box and knows only its props. Checkbox reads the form field and the checkbox group around
 * it, settles which source wins for each prop, and passes the result down. A change travels back
 * up to the own handler and then to the group.
 */
import { Checkbox as HeadlessCheckbox } from '@base-ui/react/checkbox'
import { CheckIcon, MinusIcon } from 'lucide-react'
import { type ComponentProps, createContext, isValidElement, type ReactNode, use } from 'react'

import { cn } from '../variants.ts'
import { type ChoiceIntent, choiceRoleOf } from './choice-roles.ts'
import { type FieldState, useOptionalField } from './form-field.tsx'

/**
 * The intents that share a name with a field state are left out here, so those colours come only
 * through state.
 */
type CheckboxLook = { intent?: Exclude<ChoiceIntent, FieldState>; state?: FieldState }

export type CheckboxGroup = CheckboxLook & {
  name?: string
  /** The values that are checked. */
  value?: readonly string[]
  /**
   * Asks for at least one checked box: each box is required while value is empty or unset, and
   * none is once it holds an entry.
   */
  isRequired?: boolean
  onCheckedChange?: (checked: boolean, value: string) => void
}

/**
 * The empty default lets a checkbox outside a group read it without a check; every group setting
 * is then undefined.
 */
export const CheckboxGroupContext = createContext<CheckboxGroup>({})

export const useCheckboxGroup = (): CheckboxGroup => use(CheckboxGroupContext)

export type CheckboxProps = Omit<ComponentProps<'span'>, 'value' | 'children'> &
  CheckboxLook & {
    checked?: boolean | 'indeterminate'
    defaultChecked?: boolean
    onCheckedChange?: (checked: boolean) => void
    name?: string
    disabled?: boolean
    required?: boolean
    value?: string
    icon?: ReactNode
    indeterminateIcon?: ReactNode
  }

/** The box alone, bound to no field and no group. */
export function CheckboxControl({
  checked,
  onCheckedChange,
  intent = 'main',
  state,
  icon,
  indeterminateIcon,
  className,
  ...rest
}: CheckboxProps) {
  // Base UI takes the mixed state as a flag of its own, so the three-way value is split:
  // 'indeterminate' becomes checked false with indeterminate true.
  const isIndeterminate = checked === 'indeterminate'
  // Only a React element replaces the default icon; a plain string or number is passed over.
  const ownIcon = isIndeterminate ? indeterminateIcon : icon
  const defaultIcon = isIndeterminate ? <MinusIcon /> : <CheckIcon />
  return (
    <HeadlessCheckbox.Root
      checked={isIndeterminate ? false : checked}
      indeterminate={isIndeterminate}
      onCheckedChange={(next) => onCheckedChange?.(next)}
      className={cn(
        choiceRoleOf(intent, state),
        'focus-ring relative grid size-[18px] shrink-0 place-items-center rounded-[5px] border-[1.5px] border-on-surface-muted/70 bg-surface text-on-role transition-colors duration-150 before:absolute before:-inset-1.5 dark:bg-white/5',
        'not-data-disabled:hover:border-role data-checked:border-role data-checked:bg-role data-indeterminate:border-role data-indeterminate:bg-role',
        'data-disabled:cursor-not-allowed data-disabled:opacity-dim-3',
        className,
      )}
      {...rest}
    >
      <HeadlessCheckbox.Indicator className="[&_svg]:size-3 [&_svg]:stroke-[3.5]">
        {isValidElement(ownIcon) ? ownIcon : defaultIcon}
      </HeadlessCheckbox.Indicator>
    </HeadlessCheckbox.Root>
  )
}

export function Checkbox({ onCheckedChange, ...own }: CheckboxProps) {
  const field = useOptionalField()
  const group = useCheckboxGroup()
  const { value } = own
  // The props before the spread are defaults that an own prop overrides; those after it are merged
  // by hand and must stay there. The order for name and state is own, group, field, while disabled
  // holds if either the box or the field says so. In a group with a value list, membership
  // decides: with ['a'], box 'a' is checked and 'b' is not, whatever their own checked says.
  return (
    <CheckboxControl
      required={group.isRequired ? !group.value?.length : field.isRequired}
      aria-invalid={field.isInvalid}
      aria-describedby={field.description}
      {...own}
      id={own.id ?? field.id}
      name={own.name ?? group.name ?? field.name}
      disabled={own.disabled || field.disabled}
      intent={own.intent ?? group.intent}
      state={own.state ?? group.state ?? field.state}
      checked={value !== undefined && group.value ? group.value.includes(value) : own.checked}
      onCheckedChange={(next) => {
        onCheckedChange?.(next)
        // A box without a value cannot be told apart in the group, so the group hears nothing of
        // it.
        if (value !== undefined) group.onCheckedChange?.(next, value)
      }}
    />
  )
}
