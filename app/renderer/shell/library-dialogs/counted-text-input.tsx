/*
 * A labelled text field with a counter of its characters below it, controlled by the caller.
 */
import { CharacterCounter, FieldLabel, FormField, TextField } from '../../design-system/index.ts'

export type CountedTextInputProps = {
  value: string
  onChange: (text: string) => void
  label: string
  placeholder?: string
  maxLength: number
  disabled?: boolean
  autoFocus?: boolean
}

export function CountedTextInput({
  value,
  onChange,
  label,
  maxLength,
  ...rest
}: CountedTextInputProps) {
  // Focus selects the whole text, so that typing replaces it. The counter uses `length`, which
  // counts UTF-16 units: an emoji such as 😀 takes two.
  return (
    <FormField>
      <FieldLabel className="text-on-surface-muted">{label}</FieldLabel>
      <TextField
        value={value}
        maxLength={maxLength}
        onValueChange={onChange}
        onFocus={(event) => event.currentTarget.select()}
        {...rest}
      />
      <CharacterCounter value={value.length} max={maxLength} className="self-end" />
    </FormField>
  )
}
