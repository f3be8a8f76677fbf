import type { ReactNode } from 'react'

/** What the window shows before the application itself: one card in its middle. */
export function CardScreen({ children }: { children: ReactNode }) {
  return (
    <main className="grid min-h-dvh place-items-center bg-surface-variant p-6 dark:bg-background">
      <section className="flex w-full max-w-md flex-col gap-6 rounded-card border border-outline bg-surface p-8 text-center text-balance shadow-medium">
        {children}
      </section>
    </main>
  )
}
