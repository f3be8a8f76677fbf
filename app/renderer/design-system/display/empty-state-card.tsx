/*
 * Shows a centred card with a picture, a title and an optional description for a place that has
 * nothing to list. One variant switches the classes of four slots together, and without one the
 * card takes the `page` look.
 */
import type { ReactNode } from 'react'

import { tv, type VariantProps } from '../variants.ts'

const emptyStateVariants = tv({
  slots: {
    card: 'flex w-full flex-col items-center justify-center rounded-card border border-outline bg-surface text-center',
    picture: 'object-contain',
    text: 'flex flex-col gap-1.5',
    heading: 'text-balance',
  },
  variants: {
    variant: {
      page: {
        card: 'gap-6 px-8 py-12',
        picture: 'size-28',
        text: 'max-w-[420px]',
        heading: 'text-headline-2',
      },
      compact: { card: 'gap-3 p-6', picture: 'size-16', text: 'w-full', heading: 'text-body-1' },
    },
  },
  defaultVariants: { variant: 'page' },
})

export type EmptyStateCardProps = VariantProps<typeof emptyStateVariants> & {
  illustration: string
  illustrationClassName?: string
  title: string
  description?: string
  testId?: string
  children?: ReactNode
}

/**
 * An empty description is left out like a missing one, so no empty paragraph adds a gap. The
 * picture has an empty `alt` because it is decoration, and screen readers pass over it.
 */
export function EmptyStateCard({ variant, description, ...props }: EmptyStateCardProps) {
  const { card, picture, text, heading } = emptyStateVariants({ variant })
  return (
    <div data-testid={props.testId} className={card()}>
      <img
        alt=""
        src={props.illustration}
        className={picture({ className: props.illustrationClassName })}
      />
      <div className={text()}>
        <h2 className={heading()}>{props.title}</h2>
        {description && <p className="text-body-2 text-on-surface-muted">{description}</p>}
      </div>
      {props.children}
    </div>
  )
}
