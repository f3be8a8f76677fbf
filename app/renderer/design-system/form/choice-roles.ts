import type { FieldState } from './form-field.tsx'

/** The colour role of each intent a choice control can take; `main` uses its solid form. */
export const CHOICE_ROLES = {
  main: 'role-main-solid',
  support: 'role-support',
  accent: 'role-accent',
  basic: 'role-basic',
  success: 'role-success',
  alert: 'role-alert',
  error: 'role-error',
  info: 'role-info',
  neutral: 'role-neutral',
} as const

export type ChoiceIntent = keyof typeof CHOICE_ROLES

/** A field's state replaces the control's own intent. */
export function choiceRoleOf(intent: ChoiceIntent, state: FieldState | undefined): string {
  return CHOICE_ROLES[state ?? intent]
}
