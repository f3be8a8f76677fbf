import type { ReactNode } from 'react'

import {
  cn,
  DropdownMenuLabel,
  DropdownMenuRadioGroup,
  DropdownMenuRadioItem,
} from '../../design-system/index.ts'

export type MenuChoiceProps<Value extends string, Name extends string> = {
  label: string
  /** The name of each value's label, in the order that the menu shows. */
  options: Readonly<Record<Value, Name>>
  optionLabel: (name: Name) => string
  icons?: Readonly<Record<Value, ReactNode>>
  value: Value
  onChange: (value: Value) => void
  /** Two options side by side, which need no heading. */
  isSwitch?: boolean
}

/** One choice among the entries of a menu. */
export function MenuChoice<Value extends string, Name extends string>({
  label,
  options,
  optionLabel,
  icons,
  value,
  onChange,
  isSwitch = false,
}: MenuChoiceProps<Value, Name>) {
  const values = Object.keys(options) as Value[]
  return (
    <>
      {!isSwitch && <DropdownMenuLabel>{label}</DropdownMenuLabel>}
      <DropdownMenuRadioGroup
        aria-label={label}
        className={cn(isSwitch && 'grid grid-cols-2 gap-1')}
        value={value}
        onValueChange={(next) => onChange(next as Value)}
      >
        {values.map((option) => (
          <DropdownMenuRadioItem key={option} value={option} isHalfRow={isSwitch}>
            {icons?.[option]}
            {optionLabel(options[option])}
          </DropdownMenuRadioItem>
        ))}
      </DropdownMenuRadioGroup>
    </>
  )
}
