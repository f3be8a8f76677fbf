import { tv } from '../variants.ts'

/** A field whose value is chosen in a panel: a button that looks like a text field. */
export const fieldButtonVariants = tv({
  base: [
    'focus-ring flex h-10 w-full items-center justify-between gap-2 rounded-field border border-outline-field bg-surface px-3 text-body-2 text-on-surface transition-colors duration-150 dark:bg-white/5',
    'hover:border-outline-high data-popup-open:border-main aria-invalid:border-error',
    'disabled:cursor-not-allowed disabled:border-outline disabled:bg-wash/5 disabled:text-on-surface/40 disabled:[&_svg]:opacity-dim-3',
  ],
})
