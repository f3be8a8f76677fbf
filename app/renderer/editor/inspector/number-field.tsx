/*
 * A labelled text field for a number, edited as a draft. Each change of the text goes through
 * `numberOf`: an acceptable number is drafted, while other text is only shown and marks the field
 * invalid. Leaving the field settles what is pending.
 */
import { FieldLabel, FormField, TextField } from '../../design-system/index.ts'
import { type EditingProps, useLiveEdit } from './live-edit.ts'
import { parseNumberInput } from './number-texts.ts'

type NumberFieldProps = EditingProps<number> & {
  label: string
  unit?: string
  disabled?: boolean
  isValid?: (value: number) => boolean
}

export function NumberField({ label, unit, disabled, isValid, ...editing }: NumberFieldProps) {
  const live = useLiveEdit<number, string>(editing)

  function numberOf(text: string): number | undefined {
    const number = parseNumberInput(text)
    // Without `isValid`, whatever number can be read is accepted. With a range of 0 to 100, `140`
    // gives nothing, just as `-` does.
    return number === undefined || isValid?.(number) === false ? undefined : number
  }

  return (
    <FormField
      className="min-w-0"
      disabled={disabled}
      isInvalid={live.shown !== undefined && numberOf(live.shown) === undefined}
    >
      <FieldLabel className="truncate text-caption text-on-surface-muted">{label}</FieldLabel>
      <div className="relative">
        <TextField
          inputMode="decimal"
          autoComplete="off"
          className={`h-8 rounded-large pl-2.5 tabular-nums ${unit ? 'pr-7' : 'pr-2'}`}
          value={live.shown ?? String(Math.round(editing.value))}
          onValueChange={(text) => live.change(text, numberOf(text))}
          onFocus={({ currentTarget }) => currentTarget.select()}
          onBlur={live.settle}
          onKeyDown={({ key, currentTarget }) => {
            // Applies by way of `onBlur`, so Enter and the blur it causes settle once.
            if (key === 'Enter') currentTarget.blur()
            // The focus stays in the field; a later blur finds nothing pending.
            if (key === 'Escape') live.revert()
          }}
        />
        {unit && (
          <span className="pointer-events-none absolute inset-y-0 right-2.5 flex items-center text-caption text-on-surface-muted">
            {unit}
          </span>
        )}
      </div>
    </FormField>
  )
}
