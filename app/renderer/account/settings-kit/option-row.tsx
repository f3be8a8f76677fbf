/*
 * Lets a person pick one of several options from a settings row. OptionRow finds the label to
 * show, then hands the options, the value and onSelect unchanged to a dropdown or, on a phone, to
 * a bottom sheet that it opens through its own state. The chosen value belongs to the caller:
 * nothing here stores it, so the row changes only once a new value comes in.
 */
import { CheckIcon } from 'lucide-react'
import { type ReactNode, useState } from 'react'

import {
  BottomSheet,
  DropdownMenu,
  DropdownMenuContent,
  DropdownMenuLabel,
  DropdownMenuRadioGroup,
  DropdownMenuRadioItem,
  DropdownMenuTrigger,
  useIsPhone,
} from '../../design-system/index.ts'
import { SettingsRow } from './settings-row.tsx'

export type SettingsOption<Value> = { value: Value; label: string; icon?: ReactNode }

/**
 * Shared by the row and both ways of choosing, which is why OptionRow can pass it on whole.
 */
type Choice<Value> = {
  options: readonly SettingsOption<Value>[]
  value: Value | undefined
  onSelect: (value: Value) => void
}

export type OptionRowProps<Value> = Choice<Value> & {
  icon: ReactNode
  label: string
  /** Shown while no option is chosen. */
  placeholder?: string
  /** Stands above the options. Without it the menu takes the row's label, and the sheet has none. */
  question?: string
}

/** A row that shows a choice and offers the others: in a sheet on phones, else in a menu. */
export function OptionRow<Value extends string>({
  icon,
  label,
  placeholder,
  question,
  ...choice
}: OptionRowProps<Value>) {
  const isPhone = useIsPhone()
  const [isSheetOpen, setSheetOpen] = useState(false)
  // A value that matches no option also falls back to the placeholder.
  const value = choice.options.find((option) => option.value === choice.value)?.label ?? placeholder
  const row = { icon, label, value }
  if (!isPhone) {
    return (
      <OptionDropdown label={question ?? label} {...choice}>
        <SettingsRow {...row} />
      </OptionDropdown>
    )
  }
  return (
    <>
      <SettingsRow {...row} aria-haspopup="dialog" onClick={() => setSheetOpen(true)} />
      <OptionSheet open={isSheetOpen} onOpenChange={setSheetOpen} title={question} {...choice} />
    </>
  )
}

function OptionDropdown<Value extends string>({
  label,
  options,
  value,
  onSelect,
  children,
}: Choice<Value> & { label: string; children: ReactNode }) {
  // asChild makes the given row itself the trigger, so that row has to pass on the props it
  // receives.
  return (
    <DropdownMenu modal={false}>
      <DropdownMenuTrigger asChild>{children}</DropdownMenuTrigger>
      <DropdownMenuContent align="end" className="w-64">
        <DropdownMenuLabel>{label}</DropdownMenuLabel>
        <DropdownMenuRadioGroup
          aria-label={label}
          value={value ?? ''}
          onValueChange={(next) => onSelect(next as Value)}
        >
          {options.map((option) => (
            <DropdownMenuRadioItem key={option.value} value={option.value}>
              {option.icon}
              <span className="truncate">{option.label}</span>
            </DropdownMenuRadioItem>
          ))}
        </DropdownMenuRadioGroup>
      </DropdownMenuContent>
    </DropdownMenu>
  )
}

function OptionSheet<Value extends string>({
  options,
  value,
  onSelect,
  ...sheet
}: Choice<Value> & { open: boolean; onOpenChange: (open: boolean) => void; title?: string }) {
  // sheet holds just open, onOpenChange and title. The heading drawn inside is hidden from screen
  // readers, as the same title is already given to the sheet.
  return (
    <BottomSheet {...sheet}>
      <div className="flex flex-col overflow-y-auto p-3 pt-5">
        {sheet.title && (
          <p aria-hidden className="px-3 pb-2 text-body-1 font-semibold">
            {sheet.title}
          </p>
        )}
        {options.map((option) => (
          <button
            key={option.value}
            type="button"
            aria-pressed={option.value === value}
            onClick={() => {
              // Pressing the option already chosen calls onSelect again, so callers must cope with
              // an unchanged value.
              onSelect(option.value)
              // These are plain buttons, so the sheet has to be closed here by hand.
              sheet.onOpenChange(false)
            }}
            className="focus-ring hover-overlay flex min-h-12 shrink-0 items-center gap-3 rounded-large px-3 text-left [&_svg]:size-5"
          >
            {option.icon}
            <span className="flex-1">{option.label}</span>
            {option.value === value && <CheckIcon aria-hidden className="text-main" />}
          </button>
        ))}
      </div>
    </BottomSheet>
  )
}
