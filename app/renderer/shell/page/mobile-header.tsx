/*
 * Lays out a header in three columns, with the title in the middle and the action at the right
 * end. The caller decides by two flags whether the bar sticks to the top and whether the title is
 * seen.
 */
import type { ReactNode } from 'react'

import { cn } from '../../design-system/index.ts'

export type MobileHeaderProps = {
  title?: ReactNode
  action?: ReactNode
  isSticky: boolean
  isTitleShown: boolean
}

/** The title stays in the middle of the window, whatever stands beside it. */
export function MobileHeader({ title, action, isSticky, isTitleShown }: MobileHeaderProps) {
  // The outer columns share the free width equally, so the empty spans must stay to hold their
  // places. A title that is not shown stays mounted, which lets it fade.
  return (
    <header
      className={cn(
        'grid grid-cols-[1fr_auto_1fr] items-center px-6 pt-4 pb-6',
        isSticky && 'sticky top-0 z-10 border-b border-outline bg-background pb-2',
      )}
    >
      <span />
      {title ? (
        <span
          aria-hidden={!isTitleShown}
          className={cn(
            'pointer-events-none truncate text-center text-headline-2 font-semibold transition-[opacity,translate] duration-200',
            !isTitleShown && '-translate-y-1 opacity-0',
          )}
        >
          {title}
        </span>
      ) : (
        <span />
      )}
      <div className="justify-self-end">{action}</div>
    </header>
  )
}
