/*
 * Gives gallery pages their common layout: sections under a heading, and rows with a caption
 * beside the examples.
 */
import type { ReactNode } from 'react'

/** One titled part of the gallery. */
export function Sheet({ title, children }: { title: string; children: ReactNode }) {
  return (
    <section className="flex flex-col gap-4">
      <h2 className="text-headline-2">{title}</h2>
      {children}
    </section>
  )
}

/** A labelled row of examples. */
export function Row({ label, children }: { label: string; children: ReactNode }) {
  // The caption has a fixed width and does not shrink, so the examples of successive rows start at
  // the same edge and wrap beside it, not beneath it.
  return (
    <div className="flex items-center gap-4">
      <span className="w-32 shrink-0 text-caption text-on-surface-muted">{label}</span>
      <div className="flex flex-1 flex-wrap items-center gap-3">{children}</div>
    </div>
  )
}
