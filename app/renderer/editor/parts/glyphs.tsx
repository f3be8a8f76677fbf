import type { ComponentProps } from 'react'

/** The sign of a transition. */
export function FilledPathIcon(props: ComponentProps<'svg'>) {
  return (
    <svg aria-hidden width="16" height="16" viewBox="0 0 16 16" {...props}>
      <path
        fill="currentColor"
        fillRule="evenodd"
        d="M1 3.4a.9.9 0 0 1 1.45-.71L8 7l5.55-4.31A.9.9 0 0 1 15 3.4v9.2a.9.9 0 0 1-1.45.71L8 9l-5.55 4.31A.9.9 0 0 1 1 12.6Zm1.3.85v7.5L7 8Zm11.4 0L9 8l4.7 3.75Z"
      />
    </svg>
  )
}

export function PlayheadMarkerIcon(props: ComponentProps<'svg'>) {
  return (
    <svg aria-hidden width="12" height="17" viewBox="0 0 12 17" {...props}>
      <path
        d="M4 1h4a3 3 0 0 1 3 3v5.6a3 3 0 0 1-.7 1.9L6 15.7l-4.3-4.2A3 3 0 0 1 1 9.6V4a3 3 0 0 1 3-3Z"
        strokeWidth="2"
        strokeLinejoin="round"
        className="fill-background stroke-on-background"
      />
    </svg>
  )
}

export function RecordMarkIcon(props: ComponentProps<'svg'>) {
  return (
    <svg aria-hidden width="24" height="24" viewBox="0 0 24 24" {...props}>
      <circle cx="12" cy="12" r="8.5" fill="none" stroke="currentColor" strokeWidth="1.6" />
      <circle cx="12" cy="12" r="3.8" fill="currentColor" />
    </svg>
  )
}
