/*
 * Shows a message in a bordered box with an optional icon in a round disc before it. The intent
 * picks the icon and the disc's colours from one table, while the box itself looks the same for
 * each intent. The alert role makes screen readers announce the message when it appears.
 */
import { CircleCheckIcon, CircleXIcon, InfoIcon, TriangleAlertIcon } from 'lucide-react'
import type { ComponentProps, ReactNode } from 'react'

import { cn } from '../variants.ts'

const BANNER_TONES = {
  surface: { icon: null, disc: '' },
  neutral: { icon: null, disc: '' },
  danger: { icon: <CircleXIcon />, disc: 'role-error bg-role/15 text-role' },
  success: { icon: <CircleCheckIcon />, disc: 'role-success bg-role/15 text-role' },
  alert: { icon: <TriangleAlertIcon />, disc: 'role-alert bg-role/15 text-on-role-container' },
  info: { icon: <InfoIcon />, disc: 'role-info bg-role/15 text-role' },
}

export type AlertBannerIntent = keyof typeof BANNER_TONES

export type AlertBannerProps = ComponentProps<'div'> & {
  intent?: AlertBannerIntent
  /** In place of the intent's own icon; `false` shows none. */
  icon?: ReactNode
}

export function AlertBanner({
  intent = 'neutral',
  icon,
  className,
  children,
  ...rest
}: AlertBannerProps) {
  return (
    <div
      role="alert"
      className={cn(
        'flex w-full items-center gap-3 rounded-panel border border-outline bg-surface py-3 pr-4 pl-3 text-left text-body-2 text-on-surface shadow-small',
        className,
      )}
      {...rest}
    >
      <AlertBannerIcon intent={intent} icon={icon} />
      {children}
    </div>
  )
}

function AlertBannerIcon({ intent, icon }: { intent: AlertBannerIntent; icon: ReactNode }) {
  const tone = BANNER_TONES[intent]
  // `false` is tested first because `??` would let it through only by chance of being neither null
  // nor undefined. An `info` banner without an icon prop gets the table's icon, with `false` it
  // gets none, and a `neutral` one has no icon unless the caller passes one.
  const shownIcon = icon === false ? null : (icon ?? tone.icon)
  if (!shownIcon) return null
  return (
    // On one line the icon stands in its middle, beside several at the top.
    <span aria-hidden className="flex max-h-9 shrink-0 items-center self-stretch">
      <span className={cn('grid size-8 place-items-center rounded-full [&_svg]:size-4', tone.disc)}>
        {shownIcon}
      </span>
    </span>
  )
}
