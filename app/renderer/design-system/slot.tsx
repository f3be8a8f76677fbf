import type { ReactElement, ReactNode } from 'react'

// A slot draws no element of its own: it lends its attributes, look and handlers to its single child.
export { createSlot, Slot, Slottable } from '@radix-ui/react-slot'

export type SlottedElement = ReactElement<{ children?: ReactNode }>

/** With `asChild` a headless part draws onto the element it is given, else around it. */
export function slotted(
  asChild: boolean | undefined,
  children: ReactNode,
): { render: ReactElement } | { children: ReactNode } {
  return asChild ? { render: children as ReactElement } : { children }
}
