/*
 * Holds the layout that side panels share: a full-height column, a body that scrolls within it,
 * and titled sections to stack in that body. The scrolling depends on `min-h-0` in both frame and
 * body, without which a flex child refuses to shrink below its content and would push what follows
 * out of view.
 */
import type { ComponentProps, ReactNode } from 'react'

import { Button, cn } from '../../../design-system/index.ts'

/** The ring of every tile that can be chosen; `aria-pressed` says that it is. */
export const TILE_RING =
  'focus-ring cursor-pointer ring-offset-2 ring-offset-surface transition-shadow not-aria-pressed:ring-outline-high hover:ring-2 aria-pressed:ring-2 aria-pressed:ring-main-solid'

/** A header, a `PanelBody` that scrolls, and what stays in view below it. */
export function PanelFrame({ children }: { children: ReactNode }) {
  return <div className="flex h-full min-h-0 flex-col">{children}</div>
}

/**
 * Children are kept from shrinking, so a long list scrolls and is not squeezed. Other props, such
 * as `role`, go to the element itself.
 */
export function PanelBody({ className, ...rest }: ComponentProps<'div'>) {
  return (
    <div
      className={cn(
        'flex min-h-0 flex-1 flex-col gap-4 scroll-column overflow-x-hidden pt-1 pb-4 scrollbar-thin *:shrink-0',
        className,
      )}
      {...rest}
    />
  )
}

type PanelSectionProps = {
  title: string
  seeAll?: { label: string; onClick: () => void }
  children?: ReactNode
}

/**
 * The header has a fixed height, so sections line up whether or not they have a "see all" button.
 */
export function PanelSection({ title, seeAll, children }: PanelSectionProps) {
  return (
    <section aria-label={title} className="flex min-w-0 flex-col gap-2">
      <div className="flex h-6 items-center justify-between gap-2">
        <h3 className="truncate text-body-2 font-semibold">{title}</h3>
        {seeAll && (
          <Button
            variant="link"
            size="sm"
            className="cursor-pointer text-caption font-medium"
            onClick={seeAll.onClick}
          >
            {seeAll.label}
          </Button>
        )}
      </div>
      {children}
    </section>
  )
}
