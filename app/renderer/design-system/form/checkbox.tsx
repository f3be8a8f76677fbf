import { Checkbox as HeadlessCheckbox } from '@base-ui/react/checkbox'
import { CheckIcon, MinusIcon } from 'lucide-react'
import type { ComponentProps } from 'react'

import { cn } from '../variants.ts'
import { choiceRoleOf } from './choice-roles.ts'
import { useOptionalField } from './form-field.tsx'

export type CheckboxProps = Omit<ComponentProps<'span'>, 'value' | 'children'> & {
  checked?: boolean | 'indeterminate'
  defaultChecked?: boolean
  onCheckedChange?: (checked: boolean) => void
  name?: string
  disabled?: boolean
  value?: string
}

export function Checkbox({
  checked,
  defaultChecked,
  onCheckedChange,
  id,
  name,
  disabled = false,
  className,
  ...rest
}: CheckboxProps) {
  const field = useOptionalField()
  const isIndeterminate = checked === 'indeterminate'
  return (
    <HeadlessCheckbox.Root
      checked={isIndeterminate ? false : checked}
      defaultChecked={defaultChecked}
      indeterminate={isIndeterminate}
      onCheckedChange={(next) => onCheckedChange?.(next)}
      id={id ?? field.id}
      name={name ?? field.name}
      disabled={disabled || field.disabled}
      required={field.isRequired}
      aria-invalid={field.isInvalid}
      aria-describedby={field.description}
      className={cn(
        choiceRoleOf('main', field.state),
        'focus-ring grid size-[18px] shrink-0 place-items-center rounded-[5px] border-[1.5px] border-on-surface-muted/70 bg-surface text-on-role transition-colors duration-150 dark:bg-white/5',
        'not-data-disabled:hover:border-role data-checked:border-role data-checked:bg-role data-indeterminate:border-role data-indeterminate:bg-role',
        'data-disabled:cursor-not-allowed data-disabled:opacity-dim-3',
        className,
      )}
      {...rest}
    >
      <HeadlessCheckbox.Indicator className="[&_svg]:size-3 [&_svg]:stroke-[3.5]">
        {isIndeterminate ? <MinusIcon /> : <CheckIcon />}
      </HeadlessCheckbox.Indicator>
    </HeadlessCheckbox.Root>
  )
}
