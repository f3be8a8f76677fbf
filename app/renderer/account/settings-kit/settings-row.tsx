/*
 * Draws one settings row, as a link when it has an address and as a button otherwise. Both forms
 * share the same content and look, and the link adds a chevron.
 */
import { ChevronRightIcon } from 'lucide-react'
import type { ComponentProps, ReactNode } from 'react'
import { Link } from 'react-router'

import { cn, settingsRowClassName } from '../../design-system/index.ts'

export type SettingsRowProps = Omit<ComponentProps<'button'>, 'value'> & {
  icon: ReactNode
  label: ReactNode
  value?: ReactNode
  /** Makes the row a link. */
  href?: string
  replace?: boolean
  isActive?: boolean
}

export function SettingsRow({
  icon,
  label,
  value,
  href,
  replace,
  isActive = false,
  className,
  ...rest
}: SettingsRowProps) {
  // Spread after the caller's props on the button, so an aria-current passed in is replaced, even
  // by undefined when the row is not active. The caller's className is merged in instead.
  const row = {
    'aria-current': isActive ? ('page' as const) : undefined,
    className: cn(
      settingsRowClassName,
      'text-body-2 focus-visible:outline-2 focus-visible:-outline-offset-2 focus-visible:outline-focus focus-visible:outline-solid',
      isActive && 'bg-wash/6',
      className,
    ),
  }
  const content = (
    <>
      <span aria-hidden className="shrink-0 text-on-surface-muted [&_svg]:size-4">
        {icon}
      </span>
      <span className={cn('min-w-0 flex-1 truncate', isActive && 'font-medium')}>{label}</span>
      {value && <span className="truncate text-caption text-on-surface-muted">{value}</span>}
    </>
  )
  // The remaining props are meant for a button and go to the button only, so an onClick given
  // together with href has no effect.
  if (href === undefined) {
    return (
      <button type="button" {...rest} {...row}>
        {content}
      </button>
    )
  }
  return (
    <Link to={href} replace={replace} {...row}>
      {content}
      <ChevronRightIcon aria-hidden className="size-4 shrink-0 text-on-surface-muted" />
    </Link>
  )
}
