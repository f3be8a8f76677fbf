import type { LucideIcon } from 'lucide-react'
import type { ComponentProps, ReactNode } from 'react'

export function BriefLine({
  icon: LineIcon,
  children,
  ...rest
}: ComponentProps<'li'> & { icon: LucideIcon }) {
  return (
    <li className="flex items-start gap-3 border-t border-outline px-5 py-3 text-body-2" {...rest}>
      <LineIcon aria-hidden className="mt-0.5 size-4 shrink-0 text-on-surface-muted" />
      {children}
    </li>
  )
}

type BriefValueLineProps = {
  icon: LucideIcon
  label: string
  hint?: string | null
  picture?: ReactNode
  value: string
  tooltip?: string
}

export function BriefValueLine({
  icon,
  label,
  hint,
  picture,
  value,
  tooltip = value,
}: BriefValueLineProps) {
  return (
    <BriefLine icon={icon}>
      <div className="min-w-0 flex-1">
        <p className="font-semibold">{label}</p>
        {hint && <p className="text-caption text-on-surface-muted">{hint}</p>}
      </div>
      <p title={tooltip} className="flex max-w-3/5 items-center gap-2 self-center font-medium">
        {picture}
        <span className="truncate">{value}</span>
      </p>
    </BriefLine>
  )
}

export function BriefChip({ icon: ChipIcon, label }: { icon: LucideIcon; label: string }) {
  return (
    <li
      title={label}
      className="flex h-8 max-w-full items-center gap-1.5 rounded-full bg-neutral-container px-3 text-caption font-medium"
    >
      <ChipIcon aria-hidden className="size-3.5 shrink-0 text-on-surface-muted" />
      <span className="truncate">{label}</span>
    </li>
  )
}
