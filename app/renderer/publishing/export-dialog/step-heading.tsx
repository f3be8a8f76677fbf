import { takeLostFocus } from '../../design-system/index.ts'

export function StepHeading({ title, description }: { title: string; description: string }) {
  return (
    <header className="px-8 text-center">
      <h2
        ref={takeLostFocus}
        tabIndex={-1}
        className="text-headline-2 font-semibold text-balance outline-none"
      >
        {title}
      </h2>
      <p className="mt-1 text-body-2 text-balance wrap-anywhere text-on-surface-muted">
        {description}
      </p>
    </header>
  )
}

/** A large sign of how something has ended. */
export function OutcomeBadge({ kind }: { kind: 'done' | 'scheduled' }) {
  return (
    <svg aria-hidden viewBox="0 0 96 96" className="mx-auto size-24 text-on-main">
      <circle cx="48" cy="48" r="48" className="fill-main/10" />
      <circle cx="48" cy="48" r="39" className="fill-main/15" />
      <circle cx="48" cy="48" r="30" className="fill-main" />
      <path
        d={
          kind === 'done'
            ? 'M36 49l8 8 16-18'
            : 'M39 38h18a3 3 0 0 1 3 3v16a3 3 0 0 1-3 3H39a3 3 0 0 1-3-3V41a3 3 0 0 1 3-3zM42 34v7M54 34v7M43 50l4 4 7-7'
        }
        fill="none"
        stroke="currentColor"
        strokeWidth={kind === 'done' ? 5 : 3}
        strokeLinecap="round"
        strokeLinejoin="round"
      />
    </svg>
  )
}
