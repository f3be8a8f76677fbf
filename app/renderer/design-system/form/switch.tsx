/*
 * Renders an on/off switch that works with or without a checked prop. It keeps its own copy of the
 * state because it must know the current side to pick the thumb's icon, and so hands Base UI a
 * definite boolean on each render. A toggle updates that copy first and then tells the caller.
 */
import { Switch as HeadlessSwitch } from '@base-ui/react/switch'
import { type ComponentProps, type ReactNode, useState } from 'react'

import { cn } from '../variants.ts'
import { type ChoiceIntent, choiceRoleOf } from './choice-roles.ts'
import { useOptionalField } from './form-field.tsx'

export type SwitchProps = Omit<ComponentProps<'span'>, 'value' | 'children'> & {
  checked?: boolean
  defaultChecked?: boolean
  onCheckedChange?: (checked: boolean) => void
  name?: string
  disabled?: boolean
  intent?: ChoiceIntent
  size?: 'sm' | 'md'
  value?: string
  required?: boolean
  checkedIcon?: ReactNode
  uncheckedIcon?: ReactNode
}

/**
 * At Tailwind's default scale the track is 36px wide with 2px borders, leaving 32px. The 16px
 * thumb travels 16px, edge to edge; the 12px one moves from 2px to 18px, leaving 2px on either
 * side. Changing the track's width means recomputing these.
 */
const THUMB_SIZES = {
  sm: 'size-3 translate-x-0.5 data-checked:translate-x-[18px] [&_svg]:size-2',
  md: 'size-4 data-checked:translate-x-4 [&_svg]:size-2.5',
}

export function Switch({
  checked,
  defaultChecked = false,
  onCheckedChange,
  id,
  name,
  intent = 'main',
  size = 'md',
  value = 'on',
  disabled = false,
  required = false,
  checkedIcon,
  uncheckedIcon,
  className,
  ...rest
}: SwitchProps) {
  const field = useOptionalField()
  const [ownChecked, setOwnChecked] = useState(defaultChecked)
  // A given prop wins, false included: if the caller keeps checked={false} after a toggle,
  // ownChecked becomes true but the switch stays off.
  const isChecked = checked ?? ownChecked
  return (
    <HeadlessSwitch.Root
      checked={isChecked}
      onCheckedChange={(next) => {
        setOwnChecked(next)
        onCheckedChange?.(next)
      }}
      id={id ?? field.id}
      name={name ?? field.name}
      value={value}
      disabled={disabled || field.disabled}
      required={required || field.isRequired === true}
      aria-invalid={field.isInvalid}
      aria-describedby={field.description}
      className={cn(
        choiceRoleOf(intent, field.state),
        'focus-ring inline-flex h-5 w-9 shrink-0 items-center rounded-full border-2 border-transparent bg-on-surface-muted/70 text-role transition-colors duration-200 ease-in-out data-checked:bg-role data-disabled:cursor-not-allowed data-disabled:opacity-dim-3',
        className,
      )}
      {...rest}
    >
      <HeadlessSwitch.Thumb
        className={cn(
          'grid place-items-center rounded-full bg-white shadow-small transition-transform duration-200 ease-standard',
          THUMB_SIZES[size],
        )}
      >
        {isChecked ? checkedIcon : uncheckedIcon}
      </HeadlessSwitch.Thumb>
    </HeadlessSwitch.Root>
  )
}
