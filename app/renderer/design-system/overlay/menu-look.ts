import { tv } from '../variants.ts'

/** The panel of menus and lists that open from a control. */
export const menuPanelVariants = tv({
  base: 'max-h-(--available-height) min-w-32 origin-(--transform-origin) overflow-y-auto rounded-extra-large border border-outline bg-surface-variant-2 p-1 text-on-surface shadow-medium outline-none transition-[opacity,scale,translate] duration-150 ease-standard data-ending-style:scale-95 data-ending-style:opacity-0 data-starting-style:scale-95 data-starting-style:opacity-0 motion-reduce:scale-100 motion-reduce:translate-none',
})

export const menuRowVariants = tv({
  base: 'flex min-h-9 cursor-default items-center gap-2 rounded-large px-2.5 py-2 text-body-2 outline-none select-none data-disabled:pointer-events-none data-disabled:opacity-dim-2 data-highlighted:bg-panel-hovered [&_svg]:size-4 [&_svg]:shrink-0',
  variants: {
    /** Lines the row up with rows that carry a leading mark. */
    inset: { true: 'pl-8' },
  },
})
