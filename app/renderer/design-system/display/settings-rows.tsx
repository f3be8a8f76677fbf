import type { ComponentProps, ReactNode } from 'react'

import { cn } from '../variants.ts'

/** The look of one row of a settings card, for rows that are links or buttons as well. */
export const settingsRowClassName =
  'hover-overlay flex min-h-11 w-full items-center gap-2.5 px-3.5 py-2.5 text-left outline-none md:min-h-10'

/** A card of settings rows with a line between each two. */
export function SettingsGroup({ className, ...rest }: ComponentProps<'div'>) {
  return (
    <div
      className={cn(
        'flex flex-col divide-y divide-outline overflow-hidden rounded-extra-large border border-outline bg-surface dark:bg-surface-variant',
        // A focused row's outline follows the card's corners.
        '*:first:rounded-t-[11px] *:last:rounded-b-[11px]',
        className,
      )}
      {...rest}
    />
  )
}

export function SettingsValueRow({ label, value }: { label: ReactNode; value: ReactNode }) {
  return (
    <div className="flex flex-col gap-0.5 px-3.5 py-2.5">
      <span className="text-caption text-on-surface-muted">{label}</span>
      <span className="text-body-1 wrap-break-word">{value}</span>
    </div>
  )
}

export function SettingsGroupHeading({ children }: { children: ReactNode }) {
  return <h3 className="text-caption font-medium text-on-surface-muted">{children}</h3>
}
