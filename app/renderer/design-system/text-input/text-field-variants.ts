/*
 * Holds the class recipes for the bordered text field and for the inline text. Both take the same
 * flags for addons, icons, state and trailing marks, but differ in height, padding and in what
 * they look like at rest. The state variants use shared role classes, so a caller must also pass
 * the matching entry of STATE_ROLES in className.
 */
import { tv } from '../variants.ts'

/**
 * Success, alert and error all give border-role below; the class from here is what tells them
 * apart.
 */
export const STATE_ROLES = {
  none: 'role-main',
  success: 'role-success',
  alert: 'role-alert',
  error: 'role-error',
} as const

/**
 * A corner is squared where an addon touches the field, since the addon brings the rounded outer
 * corner.
 */
const SHARED_FLAGS = {
  isLeadingAddonVisible: { true: 'rounded-l-none', false: '' },
  isTrailingAddonVisible: { true: 'rounded-r-none', false: '' },
}

export const textFieldVariants = tv({
  base: [
    'w-full appearance-none truncate border bg-surface text-body-1 text-on-surface caret-main shadow-field outline-none md:text-body-2 dark:bg-white/5',
    'transition-[border-color,box-shadow,background-color] duration-150 placeholder:text-on-surface-muted focus:border-role focus:ring-3 focus:ring-role/15',
    // The browser paints autofilled fields itself; only an inner shadow can cover that.
    'autofill:shadow-[inset_0_0_0_100px_var(--color-surface)] autofill:[-webkit-text-fill-color:var(--color-on-surface)]',
  ],
  variants: {
    asChild: { true: 'min-h-10', false: 'h-10' },
    inputSize: { md: '', sm: 'h-9' },
    shape: { default: 'rounded-field', full: 'rounded-full' },
    state: {
      none: 'border-outline-field hover:not-focus:border-outline-high',
      success: 'border-role',
      alert: 'border-role',
      error: 'border-role',
    },
    isLeadingIconVisible: { true: 'pl-9', false: 'pl-3' },
    trailingMarks: { 0: 'pr-3', 1: 'pr-9', 2: 'pr-18' },
    ...SHARED_FLAGS,
    readOnly: {
      true: 'pointer-events-none cursor-default bg-wash/4 shadow-none dark:bg-wash/4',
    },
    disabled: {
      true: 'cursor-not-allowed border-outline bg-wash/4 text-on-surface/40 shadow-none hover:border-outline dark:bg-wash/4',
    },
  },
})

/**
 * At rest the border is made transparent, not removed, so the text does not shift when editing
 * begins. The readOnly flag takes away pointer events: it must mean a locked text, not one that is
 * merely closed, or a click could no longer open it.
 */
export const inlineEditVariants = tv({
  base: [
    'w-full appearance-none truncate border bg-surface align-middle leading-6 text-on-surface caret-neutral outline-none',
    'transition-[border-color,box-shadow,background-color] duration-150 placeholder:text-on-surface-muted focus:border-role focus:ring-1 focus:ring-role focus:ring-inset',
  ],
  variants: {
    asChild: { true: 'min-h-11', false: 'h-11' },
    shape: { default: 'rounded-medium', pill: 'rounded-full' },
    state: {
      none: 'border-outline',
      success: 'border-role',
      alert: 'border-role',
      error: 'border-role',
    },
    isLeadingIconVisible: { true: 'pl-10', false: 'pl-4' },
    trailingMarks: { 0: 'pr-4', 1: 'pr-10', 2: 'pr-20' },
    ...SHARED_FLAGS,
    isEditing: {
      true: '',
      false:
        'cursor-pointer border-transparent bg-transparent placeholder:text-neutral/80 hover:bg-wash/8 focus:border-transparent focus:ring-0 focus-visible:ring-3 focus-visible:ring-focus',
    },
    readOnly: { true: 'pointer-events-none cursor-default hover:bg-transparent' },
    disabled: {
      true: 'cursor-not-allowed text-on-surface/40 hover:bg-transparent',
    },
    boldSpan: { true: 'font-semibold text-on-surface' },
    dynamicScaling: { true: 'field-sizing-content w-auto max-w-full min-w-25' },
  },
})
