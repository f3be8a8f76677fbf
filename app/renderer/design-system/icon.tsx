import type { ComponentProps, ReactElement } from 'react'

import { createSlot } from './slot.tsx'
import { tv, type VariantProps } from './variants.ts'

const iconVariants = tv({
  base: 'shrink-0',
  variants: {
    size: {
      current: 'size-[1em]',
      xs: 'size-3.5',
      sm: 'size-4',
      md: 'size-5',
      lg: 'size-6',
      xl: 'size-8',
    },
    intent: {
      current: '',
      muted: 'text-on-surface-muted',
      main: 'text-main',
      success: 'text-success',
      alert: 'text-alert',
      error: 'text-error',
    },
  },
  defaultVariants: { size: 'current', intent: 'current' },
})

const IconSlot = createSlot('Icon')

export type IconProps = Omit<ComponentProps<'svg'>, 'children' | 'ref'> &
  VariantProps<typeof iconVariants> & {
    /** The one drawing the icon frames. */
    children: ReactElement
    /** Read by screen readers in the drawing's place. */
    label?: string
  }

export function Icon({ size, intent, label, className, children, ...rest }: IconProps) {
  return (
    <>
      <IconSlot
        aria-hidden
        className={iconVariants({ size, intent, className })}
        // Slots are typed for HTML elements, yet pass everything on as it is.
        {...({ focusable: false, ...rest } as object)}
      >
        {children}
      </IconSlot>
      {label && <span className="sr-only">{label}</span>}
    </>
  )
}
