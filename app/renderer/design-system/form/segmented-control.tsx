/*
 * Shows a row of options as one radio group, so that one can be chosen and the keyboard handling
 * comes from Base UI. The parent owns the choice: value goes in, onChange reports the next one.
 * Unlike the radio group for forms, it reads no field context and takes its name from ariaLabel.
 */
import { Radio } from '@base-ui/react/radio'
import { RadioGroup } from '@base-ui/react/radio-group'
import type { ReactNode } from 'react'

import { SteadyLabel } from '../steady-label.tsx'
import { cn } from '../variants.ts'

export type SegmentedOption<Value extends string> = {
  /**
   * Serves as React key and as radio value, so it has to be unique among the options.
   */
  value: Value
  label: ReactNode
  disabled?: boolean
}

export type SegmentedControlProps<Value extends string> = {
  options: readonly SegmentedOption<Value>[]
  value: Value
  /**
   * The parent has to store the new value and pass it back; until then the old segment stays
   * checked.
   */
  onChange: (value: Value) => void
  ariaLabel: string
  /**
   * Turns off the whole row, while an option's own flag turns off just that segment.
   */
  disabled?: boolean
  className?: string
}

/** A choice between a few options that all stay in view. */
export function SegmentedControl<Value extends string>({
  options,
  value,
  onChange,
  ariaLabel,
  disabled,
  className,
}: SegmentedControlProps<Value>) {
  return (
    <RadioGroup<Value>
      value={value}
      onValueChange={(next) => onChange(next)}
      disabled={disabled}
      aria-label={ariaLabel}
      className={cn('flex w-fit gap-1 rounded-field bg-neutral-container p-1', className)}
    >
      {options.map((option) => (
        <Radio.Root
          key={option.value}
          value={option.value}
          disabled={option.disabled}
          className="focus-ring flex h-8 flex-1 cursor-pointer items-center justify-center gap-1.5 rounded-medium px-3 text-body-2 font-medium whitespace-nowrap text-on-surface-muted transition-colors duration-150 not-data-checked:hover:text-on-surface data-checked:bg-surface data-checked:font-semibold data-checked:text-on-surface data-checked:shadow-small data-disabled:cursor-not-allowed data-disabled:opacity-dim-3 dark:data-checked:bg-neutral-container-hovered [&_svg]:size-4"
        >
          <SteadyLabel>{option.label}</SteadyLabel>
        </Radio.Root>
      ))}
    </RadioGroup>
  )
}
