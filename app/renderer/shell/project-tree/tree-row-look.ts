import { tv } from '../../design-system/index.ts'

/** The look that projects and folders share in the sidebar. */
export const treeRowVariants = tv({
  // Rows lie too close together for a ring around them.
  base: 'peer/row focus-ring focus-visible:-outline-offset-3 flex h-8 w-full min-w-0 items-center gap-2 rounded-large px-2 text-left text-body-2 font-normal text-on-surface-muted transition-colors duration-100 hover:bg-wash/5 hover:text-on-surface',
  variants: {
    isActive: {
      true: 'bg-neutral-container font-medium text-on-surface hover:bg-neutral-container',
    },
    isInFolder: { true: 'pl-9' },
    /** Something is being dragged over it that may be dropped here. */
    isDropOver: {
      true: 'bg-main/10 text-main inset-ring-1 inset-ring-main hover:bg-main/10 hover:text-main',
    },
  },
})

/** The button that opens the menu of a project or a folder. */
export const OPTIONS_BUTTON =
  'focus-ring grid place-items-center rounded-medium text-on-surface-muted hover:bg-wash/8 hover:text-on-surface focus-visible:bg-neutral-container data-popup-open:bg-neutral-container data-popup-open:text-on-surface'

/**
 * Lays that button over the end of its row, where it shows while the row is in use. It follows the
 * row's `peer`: a rule that looked into the rows instead would slow scrolling down.
 */
export const AT_ROW_END =
  'absolute opacity-0 transition-opacity duration-100 group-hover/row:opacity-100 peer-focus-visible/row:opacity-100 focus-visible:opacity-100 data-popup-open:opacity-100'
