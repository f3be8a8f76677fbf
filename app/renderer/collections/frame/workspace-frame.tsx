import type { ComponentProps } from 'react'

import { cn } from '../../design-system/index.ts'
import { SidebarPeekOverlay } from '../../shell/sidebar/index.ts'

/** The whole window beside the sidebar. */
export function WorkspaceFrame({ children, ...rest }: ComponentProps<'main'>) {
  return (
    <main className="flex h-dvh min-w-0 flex-1 overflow-hidden" {...rest}>
      <SidebarPeekOverlay />
      {children}
    </main>
  )
}

/** Holds the header and the stage; they arrange themselves by its width. */
export function MainArea({ className, ...rest }: ComponentProps<'div'>) {
  return <div className={cn('@container flex min-w-0 flex-1 flex-col', className)} {...rest} />
}

/** With little room the title takes a line of its own. */
export function MainHeader(props: ComponentProps<'header'>) {
  return (
    <header
      className="flex h-14 shrink-0 items-center gap-x-2 px-3 @max-xl:h-22 @max-xl:flex-wrap @max-xl:content-center"
      {...props}
    />
  )
}

export function StageFrame(props: ComponentProps<'div'>) {
  return (
    <div
      className="mx-3 mb-3 flex min-h-0 flex-1 overflow-hidden rounded-panel border border-outline bg-surface"
      {...props}
    />
  )
}
