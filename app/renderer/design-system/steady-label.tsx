import type { ReactNode } from 'react'

/** A text that always takes the room of its bold form, so that choosing it moves nothing beside it. */
export function SteadyLabel({ children }: { children: ReactNode }) {
  if (typeof children !== 'string') return children
  return (
    <span className="inline-grid justify-items-center">
      {children}
      <span
        aria-hidden
        data-text={children}
        className="invisible h-0 overflow-hidden font-semibold before:content-[attr(data-text)]"
      />
    </span>
  )
}
