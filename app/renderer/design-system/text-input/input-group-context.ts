import { createContext, useContext } from 'react'

import { type FieldState, useOptionalField } from '../form/form-field.tsx'

export type InputGroupContextValue = {
  state?: FieldState
  disabled?: boolean
  readOnly?: boolean
  isLeadingIconVisible?: boolean
  isTrailingIconVisible?: boolean
  isLeadingAddonVisible?: boolean
  isTrailingAddonVisible?: boolean
  isClearButtonVisible?: boolean
  /** Escape must not clear the input. */
  isClearKeyDisabled?: boolean
  onClear?: () => void
  isStandalone?: boolean
}

export const InputGroupContext = createContext<InputGroupContextValue>({ isStandalone: true })

export function useInputGroup(): InputGroupContextValue {
  return useContext(InputGroupContext)
}

export type ControlFlags = { state?: FieldState; disabled?: boolean; readOnly?: boolean }

/** A control's state and flags: its own first, then its group's, then its field's. */
export function useControlFlags(own: ControlFlags): Required<Omit<ControlFlags, 'state'>> & {
  state?: FieldState
} {
  const group = useInputGroup()
  const field = useOptionalField()
  return {
    state: own.state ?? group.state ?? field.state,
    disabled: Boolean(own.disabled || group.disabled || field.disabled),
    readOnly: Boolean(own.readOnly || group.readOnly || field.readOnly),
  }
}

/** What a control takes from the field around it. */
export function useFieldAttributes() {
  const field = useOptionalField()
  return {
    id: field.id,
    name: field.name,
    required: field.isRequired,
    'aria-describedby': field.description,
    'aria-invalid': field.isInvalid,
  }
}

/** Whether a key press asks the group to clear its input. */
export function isClearKey(key: string, group: InputGroupContextValue): boolean {
  return (
    key === 'Escape' &&
    group.isClearButtonVisible === true &&
    group.onClear !== undefined &&
    !group.isClearKeyDisabled
  )
}
