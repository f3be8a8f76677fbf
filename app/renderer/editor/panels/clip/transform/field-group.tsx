import type { ReactNode } from 'react'

/** Fields side by side under one name. */
export function FieldGroup({ title, children }: { title: string; children: ReactNode }) {
  return (
    <div role="group" aria-label={title} className="flex flex-col gap-1.5">
      <span className="text-caption-highlight">{title}</span>
      {children}
    </div>
  )
}
