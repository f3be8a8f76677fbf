import type { ReactNode } from 'react'

import { Spinner } from '../design-system/spinner.tsx'

/** What the window shows until the page has started; the start document holds the same element. */
export function HydrateFallback({ children }: { children?: ReactNode }) {
  return (
    <main
      aria-busy="true"
      data-state="hydrate-fallback"
      className="flex min-h-dvh items-center justify-center bg-surface-variant dark:bg-background"
    >
      <Spinner size="md" intent="main" />
      {children}
    </main>
  )
}
